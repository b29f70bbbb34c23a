#pragma once

#include "tests/support/AppDriver.h"
#include "ui/UINavigationManager.h"

// Keys alone, or a gamepad alone.
struct FocusDevice {
  const char* name;
  std::function<void(AppDriver&)> next, press, back;

  // Goes round until the control has the focus, and presses it. It may be given as a path, or by its text.
  bool Press(AppDriver& app, const std::string& control) const {
    for (int i = 0; i < 30; ++i) {
      auto* focused = Tessivar::UINavigationManager::Current()->CurrentFocusable();
      auto* wanted = app.Find(control);
      if (focused && wanted && wanted->FindInParents<Tessivar::Focusable>() == focused) {
        press(app);
        return true;
      }
      next(app);
    }
    return false;
  }
};

inline const FocusDevice kFocusDevices[] = {
    {"keys", [](AppDriver& app) { app.Press("Tab"); }, [](AppDriver& app) { app.Press("Enter"); },
     [](AppDriver& app) { app.Press("Escape"); }},
    {"pad", [](AppDriver& app) { app.PressPad("rightshoulder"); }, [](AppDriver& app) { app.PressPad("a"); },
     [](AppDriver& app) { app.PressPad("b"); }},
};
