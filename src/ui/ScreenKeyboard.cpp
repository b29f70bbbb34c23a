#include "ui/ScreenKeyboard.h"

#include <algorithm>

#include "engine/drawing/Canvas.h"
#include "engine/input/EventSystem.h"
#include "engine/input/Input.h"
#include "engine/platform/Device.h"
#include "engine/scene/Object.h"
#include "engine/scene/World.h"
#include "engine/text/InputField.h"

namespace Tessivar {

namespace {
// No system tells before the keyboard is there: as much as the usual ones take.
constexpr float kUprightHeight = 0.42f, kWideHeight = 0.56f;
// On nearly square screens a little more, so that the room above has the shape of a phone's held sideways there, too.
constexpr float kSquareHeight = 0.59f, kSquareAspect = 1.07f;
}  // namespace

bool ScreenKeyboard::IsShown() {
  auto* system = Engine::EventSystem::Current();
  auto* selected = system ? system->Selected() : nullptr;
  auto* field = selected ? selected->Find<Engine::InputField>() : nullptr;
  return field && field->IsFocused() && Engine::Device::Current().type == Engine::Device::Type::Handheld;
}

bool ScreenKeyboard::MayHaveChanged() {
  auto press = Engine::Input::Current().Primary();
  return IsShown() || !(press.isHeld || press.wentUp);
}

float ScreenKeyboard::Height() {
  if (!IsShown()) return 0;
  auto size = Engine::World::Current().Screen().size;
  if (size.x < size.y) return kUprightHeight;
  return size.x < size.y * kSquareAspect ? kSquareHeight : kWideHeight;
}

float AboveKeyboard::CoveredHeight() const {
  float share = ScreenKeyboard::Height();
  auto* canvas = share > 0 ? Engine::Canvas::Around(Owner()) : nullptr;
  if (!canvas || !Owner().Parent()) return 0;
  auto& screen = canvas->Owner().Transform();
  float below = Owner().Parent()->Transform().RectIn(screen).y - screen.Rect().y;
  return std::max(screen.Size().y * share - below, 0.0f);
}

void AboveKeyboard::OnLateUpdate() {
  if (!ScreenKeyboard::MayHaveChanged()) return;
  float covered = CoveredHeight();
  if (covered == _raisedBy) return;
  auto& transform = Transform();
  transform.SetOffsetMin(transform.OffsetMin() + Engine::Vec2(0, covered - _raisedBy));
  _raisedBy = covered;
}

}  // namespace Tessivar
