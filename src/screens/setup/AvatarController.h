#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/scene/Template.h"
#include "engine/text/InputField.h"
#include "engine/widgets/Button.h"
#include "hub/AccountAvatar.h"
#include "rules/PlayerDescriptor.h"
#include "screens/application/AssetBinder.h"

namespace Tessivar {

// A seat of a game that is being set up: who sits there, in the colour of the seat. People can be renamed in it.
class AvatarController : public Engine::Component {
 public:
  void Init(std::shared_ptr<RulesEngine::PlayerDescriptor> playerDescriptor, const Tessivar::PlayerColor* playerColor);
  const std::shared_ptr<RulesEngine::PlayerDescriptor>& PlayerDescriptor() const { return _playerDescriptor; }
  const Tessivar::PlayerColor* PlayerColor() const { return _playerColor; }

  // Whether the name can be changed; that of a computer player never can.
  bool Editable() const { return _editable && _playerDescriptor && !_playerDescriptor->IsBot(); }
  void SetEditable(bool editable);
  // Whether the slot can be pressed.
  bool Selectable() const { return _selectable; }
  void SetSelectable(bool selectable);
  // Without one there is no close button.
  const std::function<void()>& CloseAction() const { return _closeAction; }
  void SetCloseAction(std::function<void()> closeAction);

  Engine::Event<AvatarController&> onAvatarControllerClicked;

  void Describe(Engine::Fields& fields) override;

 protected:
  void OnUpdate() override;

 private:
  struct UI {
    Engine::Ref<Engine::Object> portraitContainer, infoContainer;
    Engine::Ref<Engine::Button> closeButton, button;
    Engine::Ref<Engine::Image> background, portrait, portraitOverlay, avatarImage;
    Engine::Ref<Engine::InputField> nickname;
    Engine::Ref<Engine::Label> fixedName;                            // in its place where it can't be changed
    std::vector<Engine::Ref<Engine::Graphic>> colored, inked;        // what wears the seat's colour, and its ink
    std::vector<Engine::Ref<Engine::Graphic>> coloredWhileEmpty;     // while nobody sits there, too
    Engine::Ref<Engine::Object> whileSelectable, whileUnselectable;  // what a press does, or else who this is
    Engine::Ref<Engine::Object> whileEmpty;                          // if there are words for that
    void Describe(Engine::Fields& fields);
  };

  void OnAvatarButtonClicked() { onAvatarControllerClicked(*this); }
  void OnNicknameEndEdit(const std::string& nickname);
  void OnCloseButtonClicked();
  void SetNeedsUpdate() { _needsUpdate = true; }
  void ShowEmptySlot();
  void ShowPlayer();
  void ShowPortrait();

  UI _ui;
  Engine::Color _emptyColor;
  const Tessivar::PlayerColor* _playerColor = nullptr;
  std::shared_ptr<RulesEngine::PlayerDescriptor> _playerDescriptor;
  Engine::Subscription _subscription;
  bool _editable = false, _selectable = false, _needsUpdate = true;
  std::function<void()> _closeAction;
  AccountAvatar _accountAvatar;
};

}  // namespace Tessivar
