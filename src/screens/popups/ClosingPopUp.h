#pragma once

#include <functional>
#include <string>

#include "engine/scene/Component.h"

namespace Tessivar {

// Fades a popup out and destroys it; then comes the action. Nothing reacts to the player until that has run, or until
// the popup has gone in another way.
class ClosingPopUp : public Engine::Component {
 public:
  static void Close(Engine::Object& popup, const std::string& requester, std::function<void()> action);

 protected:
  void OnDestroyed() override { Release(); }

 private:
  void Release();

  std::string _requester;  // empty once input is released
};

}  // namespace Tessivar
