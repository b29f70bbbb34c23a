#pragma once

#include <cstdint>

#include "engine/core/EnumNames.h"
#include "engine/core/Event.h"

namespace Tessivar {

// How the interface lays itself out: the view's aspect ratio, its orientation, and how large things are shown.
class Preferences {
 public:
  enum class Orientation { Unknown, Horizontal, Vertical };
  enum class DisplayMode : int32_t { Unknown, Small, Regular, Big };

  // Width over height. Reading these two looks at the view first.
  float Aspect();
  Orientation InterfaceOrientation();

  void Update();
  void UpdateAspect();
  void UpdateInterfaceOrientation();

  // The user's choice; without one, what suits the device.
  DisplayMode InterfaceDisplayMode();
  void SetInterfaceDisplayMode(DisplayMode mode);

  static bool IsDesktop();

  Engine::Event<> AspectDidChange;
  Engine::Event<> InterfaceOrientationDidChange;
  Engine::Event<> InterfaceDisplayModeDidChange;

 private:
  static DisplayMode ReadDisplayMode();
  static DisplayMode DisplayModeOfDevice();

  float _aspect = 0;
  Orientation _orientation = Orientation::Unknown;
  DisplayMode _displayMode = DisplayMode::Unknown;
};

}  // namespace Tessivar

template <>
struct Engine::EnumNames<Tessivar::Preferences::DisplayMode> {
  using DisplayMode = Tessivar::Preferences::DisplayMode;
  static constexpr std::pair<std::string_view, DisplayMode> kNames[] = {{"Unknown", DisplayMode::Unknown},
                                                                        {"Small", DisplayMode::Small},
                                                                        {"Regular", DisplayMode::Regular},
                                                                        {"Big", DisplayMode::Big}};
};
