#pragma once

#include <functional>

#include "engine/text/Label.h"

namespace Tessivar {

// Says how something ended, until the player has read it.
class SSOOKPanel : public Engine::Component {
 public:
  enum class MessageType : int32_t { Standard, Error };
  using Action = std::function<void()>;

  void Show(const std::string& title, const std::string& message, Action onOkAction, MessageType messageType,
            bool isTyping = false);  // the player, while it comes
  void Hide();
  void OnOkButtonClicked();

  void Describe(Engine::Fields& fields) override;

 protected:
  void OnUpdate() override;

 private:
  struct UI {
    Engine::Ref<Engine::Label> title, message;
    Engine::Ref<Engine::Object> standardIllustration, errorIllustration;  // may be none
  };
  UI _ui;
  Action _onOkAction;
  bool _isError = false;
  float _secondsUnread = 0;  // as long an Enter still belongs to what was asked before an error
};

}  // namespace Tessivar
