/*
 * Keeps an ordered palette of colors that can be found by index, name or type and stepped through
 * in a ring. The palette owns its colors through unique pointers, so their addresses stay valid
 * while it grows. Each color points back to its palette and asks it for its position and
 * neighbours.
 */
#include "foundation/PlayerColor.h"

#include <algorithm>
#include <stdexcept>

namespace Tessivar {

namespace {

// Compares addresses, so a color of the same name from another palette is not found.
auto Find(const std::vector<std::unique_ptr<PlayerColor>>& colors, const PlayerColor* color) {
  return std::find_if(colors.begin(), colors.end(), [color](auto& own) { return own.get() == color; });
}

}  // namespace

// The type is derived from the name, so a color registered under a name outside ColorType throws
// here.
PlayerColor::ColorType PlayerColor::Type() const {
  if (auto type = Engine::EnumFromName<ColorType>(_name)) return *type;
  throw std::invalid_argument("'" + _name + "' is not a color type");
}

uint32_t PlayerColor::Index() const { return _palette->IndexOf(this); }
const PlayerColor* PlayerColor::Next() const { return _palette->Next(this); }
const PlayerColor* PlayerColor::Previous() const { return _palette->Previous(this); }

void PlayerColorPalette::RegisterColorWithName(const std::string& name) {
  if (ColorByName(name)) throw std::invalid_argument("Color " + name + "is already registered");
  _colors.emplace_back(new PlayerColor(name, this));
}

void PlayerColorPalette::RegisterPlayerColorWithType(PlayerColor::ColorType type) {
  RegisterColorWithName(Engine::NameOf(type));
}

// An index past the end throws std::out_of_range, while an unknown name gives null in ColorByName.
const PlayerColor* PlayerColorPalette::ColorAtIndex(uint32_t index) const { return _colors.at(index).get(); }

uint32_t PlayerColorPalette::IndexOf(const PlayerColor* color) const {
  auto found = Find(_colors, color);
  if (found == _colors.end()) throw std::out_of_range("The color is not registered in this palette");
  return static_cast<uint32_t>(found - _colors.begin());
}

const PlayerColor* PlayerColorPalette::ColorByName(const std::string& name) const {
  auto found = std::find_if(_colors.begin(), _colors.end(), [&](auto& color) { return color->Name() == name; });
  return found == _colors.end() ? nullptr : found->get();
}

const PlayerColor* PlayerColorPalette::ColorByType(PlayerColor::ColorType type) const {
  return ColorByName(Engine::NameOf(type));
}

const PlayerColor* PlayerColorPalette::Next(const PlayerColor* color) const { return Neighbour(color, 1); }

const PlayerColor* PlayerColorPalette::Previous(const PlayerColor* color) const {
  // One step back is size - 1 steps forward, which avoids a negative index: among 4 colors, index
  // 0 gives (0 + 3) % 4 = 3.
  return Neighbour(color, _colors.size() - 1);
}

const PlayerColor* PlayerColorPalette::Neighbour(const PlayerColor* color, size_t steps) const {
  auto found = Find(_colors, color);
  // Returning here also covers an empty palette, so the remainder below never divides by zero.
  if (found == _colors.end()) return nullptr;
  return _colors[(found - _colors.begin() + steps) % _colors.size()].get();
}

}  // namespace Tessivar
