/*
 * Follows the shape of the view and settles how large things are shown. Aspect and orientation are
 * worked out afresh from the current world's screen on a read or an update, and their events are
 * raised only when the stored value changes. The display mode is kept once known: a stored choice
 * comes first, then the kind of device and its diagonal.
 */
#include "foundation/Preferences.h"

#include <algorithm>
#include <cmath>

#include "engine/platform/Device.h"
#include "engine/scene/World.h"
#include "foundation/KeyValueStore.h"
#include "foundation/ScreenExtension.h"

namespace Tessivar {

using Engine::Device;

namespace {

constexpr auto kDisplayModeKey = "DisplayMode";

// The tolerance is relative: near 1.5, a difference below 0.0000015 is no change. Against the
// starting 0 a positive aspect always differs, so the first one seen raises the event.
bool AreAlike(float a, float b) { return a == b || std::abs(a - b) < 1e-6f * std::max(std::abs(a), std::abs(b)); }

}  // namespace

float Preferences::Aspect() {
  UpdateAspect();
  return _aspect;
}

Preferences::Orientation Preferences::InterfaceOrientation() {
  UpdateInterfaceOrientation();
  return _orientation;
}

void Preferences::Update() {
  UpdateAspect();
  UpdateInterfaceOrientation();
}

void Preferences::UpdateAspect() {
  float aspect = Engine::World::Exists() ? Engine::World::Current().Screen().Aspect() : 0;
  bool isSeen = aspect > 0 && std::isfinite(aspect);  // a minimised window has no size
  if (!isSeen || AreAlike(aspect, _aspect)) return;
  // Stored before the event, so a handler that calls Aspect() does not raise it again.
  _aspect = aspect;
  AspectDidChange();
}

void Preferences::UpdateInterfaceOrientation() {
  UpdateAspect();
  if (_aspect == 0) return;
  // A square view, at exactly 1, counts as horizontal.
  auto orientation = _aspect < 1 ? Orientation::Vertical : Orientation::Horizontal;
  if (orientation == _orientation) return;
  _orientation = orientation;
  InterfaceOrientationDidChange();
}

Preferences::DisplayMode Preferences::InterfaceDisplayMode() {
  // Unknown means not settled yet, so setting it hands the choice back to the device.
  if (_displayMode == DisplayMode::Unknown) _displayMode = ReadDisplayMode();
  if (_displayMode == DisplayMode::Unknown) _displayMode = DisplayModeOfDevice();
  return _displayMode;
}

void Preferences::SetInterfaceDisplayMode(DisplayMode mode) {
  _displayMode = mode;
  KeyValueStore::SetString(kDisplayModeKey, Engine::NameOf(mode));
  InterfaceDisplayModeDidChange();
}

Preferences::DisplayMode Preferences::ReadDisplayMode() {
  if (!KeyValueStore::HasKey(kDisplayModeKey)) return DisplayMode::Unknown;
  return Engine::EnumFromName<DisplayMode>(KeyValueStore::GetString(kDisplayModeKey, ""))
      .value_or(DisplayMode::Unknown);
}

// A limit belongs to the larger mode: a handheld of 7.9 inches is Small, one of 8 is Regular.
Preferences::DisplayMode Preferences::DisplayModeOfDevice() {
  float diagonal = ScreenExtension::DiagonalLengthInch();
  switch (Device::Current().type) {
    case Device::Type::Handheld:
      return diagonal < 8 ? DisplayMode::Small : DisplayMode::Regular;
    case Device::Type::Console:
      return DisplayMode::Small;
    case Device::Type::Desktop:
      return diagonal < 16 ? DisplayMode::Regular : DisplayMode::Big;
    case Device::Type::Other:
      break;
  }
  return DisplayMode::Unknown;
}

bool Preferences::IsDesktop() { return Device::Current().type == Device::Type::Desktop; }

}  // namespace Tessivar
