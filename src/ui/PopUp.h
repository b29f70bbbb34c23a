#pragma once

#include <string>

#include "engine/scene/Component.h"

namespace Tessivar {

class UINavigationManager;

// On the root of every popup: closes it, by code or by its data. The back key belongs to the topmost popup; what it
// does there is said by the popup's FocusableLayer, nothing unless given:
//
//   <object name="Rules" template="widgets/popup" id="rules">
//     <FocusableLayer OnBackAction="rules.Close"/>
class PopUp : public Engine::Component {
 public:
  Engine::Event<> fadedOut;  // nobody sees it any more, but it is still there
  Engine::Event<> closed;    // it is gone

  // Fades the popup out and destroys it. Nothing reacts to the player until that is done and `closed` has been told, or
  // until the popup has gone in another way. Who asks is for the log; without a name it is the popup itself.
  void Close(const std::string& requester = "");
  bool IsClosing() const { return _isClosing; }

  void Describe(Engine::Fields& fields) override;

 protected:
  void OnDestroyed() override { AllowInput(); }

 private:
  void Finish();
  void AllowInput();

  bool _isClosing = false;
  std::string _requester;
  Engine::Ref<UINavigationManager> _blocked;  // while it ignores the player
};

}  // namespace Tessivar
