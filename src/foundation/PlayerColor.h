#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/EnumNames.h"

namespace Tessivar {

class PlayerColorPalette;

// A colour that a player wears at the table. The palette owns it; colours are told apart by identity.
class PlayerColor {
 public:
  enum class ColorType : int32_t { Blue, Yellow, Purple, Green };

  const std::string& Name() const { return _name; }
  // Throws std::invalid_argument for a colour whose name is no colour type's.
  ColorType Type() const;
  uint32_t Index() const;
  const PlayerColor* Next() const;
  const PlayerColor* Previous() const;

 private:
  friend class PlayerColorPalette;
  PlayerColor(std::string name, const PlayerColorPalette* palette) : _name(std::move(name)), _palette(palette) {}

  std::string _name;
  const PlayerColorPalette* _palette;
};

// The ring of colours of a table, in the order of their registration.
class PlayerColorPalette {
 public:
  PlayerColorPalette() = default;
  PlayerColorPalette(const PlayerColorPalette&) = delete;
  PlayerColorPalette& operator=(const PlayerColorPalette&) = delete;

  // Throws std::invalid_argument when the name is taken.
  void RegisterColorWithName(const std::string& name);
  void RegisterPlayerColorWithType(PlayerColor::ColorType type);

  int32_t ColorsCount() const { return static_cast<int32_t>(_colors.size()); }
  const PlayerColor* First() const { return ColorAtIndex(0); }
  const PlayerColor* Last() const { return ColorAtIndex(static_cast<uint32_t>(_colors.size()) - 1); }
  // Both throw std::out_of_range when there is no such colour here.
  const PlayerColor* ColorAtIndex(uint32_t index) const;
  uint32_t IndexOf(const PlayerColor* color) const;

  // None when there is no such colour here.
  const PlayerColor* ColorByName(const std::string& name) const;
  const PlayerColor* ColorByType(PlayerColor::ColorType type) const;
  const PlayerColor* Next(const PlayerColor* color) const;
  const PlayerColor* Previous(const PlayerColor* color) const;

 private:
  // A colour's neighbour so many steps further round the ring.
  const PlayerColor* Neighbour(const PlayerColor* color, size_t steps) const;

  std::vector<std::unique_ptr<PlayerColor>> _colors;
};

}  // namespace Tessivar

template <>
struct Engine::EnumNames<Tessivar::PlayerColor::ColorType> {
  using ColorType = Tessivar::PlayerColor::ColorType;
  static constexpr std::pair<std::string_view, ColorType> kNames[] = {{"Blue", ColorType::Blue},
                                                                      {"Yellow", ColorType::Yellow},
                                                                      {"Purple", ColorType::Purple},
                                                                      {"Green", ColorType::Green}};
};
