#pragma once

#include "engine/core/Utf8.h"
#include "engine/drawing/Image.h"
#include "hub/signin/SSOBasePanel.h"

namespace Tessivar {

// The second question to who wants an account: his name and password.
class SSOChooseALoginNamePanel : public SSOBasePanel {
 public:
  enum class LoginState : int32_t { Empty, Searching, Available, Unavailable };

  std::string LoginName() const { return std::string(Engine::Utf8::Trimmed(_ui.loginNameInputField->Text())); }
  void SetLoginName(const std::string& name) { _ui.loginNameInputField->SetText(name); }
  const std::string& Password() const { return _ui.passwordInputField->Text(); }
  void SetPassword(const std::string& password) { _ui.passwordInputField->SetText(password); }
  static bool IsLongEnough(const std::string& loginName);
  bool AreRequirementsMet() const;

  void Show() override;
  void ShowLoginNameState(LoginState state);
  // From 0 to 4; anything else shows nothing.
  void ShowPasswordStrength(int32_t strength);
  // Leads on to the password. Without a name an Enter was pressed twice, and the name comes next.
  void OnLoginNameEntered() { (LoginName().empty() ? _ui.loginNameInputField : _ui.passwordInputField)->Select(); }
  void ToggleInputFieldContentType() { SetContentType(_ui.showPasswordToggle.Get(), *_ui.passwordInputField); }

  void Describe(Engine::Fields& fields) override;

 protected:
  void OnCreated() override;

 private:
  // How a field's icon looks, and the colour of what stands below it.
  struct Verdict {
    Engine::Sprite icon;
    Engine::Color color;
    void Describe(Engine::Fields& fields);
  };
  void UpdateYesButtonState() { SetYesButtonPressable(AreRequirementsMet()); }
  void ShowLoginNameVerdict(const Verdict& verdict, const char* key);

  struct UI {
    Engine::Ref<Engine::InputField> loginNameInputField;
    Engine::Ref<Engine::Image> loginNameIcon;
    Engine::Sprite placeholderLoginNameIcon;
    Verdict validLoginName, invalidLoginName;
    Engine::Ref<Engine::Object> invalidLoginNameIndicator;  // may be none
    Engine::Ref<Engine::Object> searchingLoginNameSpinner;
    Engine::Ref<Engine::Label> loginNameMessage;
    Engine::Ref<Engine::InputField> passwordInputField;
    Engine::Ref<Engine::Toggle> showPasswordToggle;  // may be none
    Engine::Ref<Engine::Image> passwordIcon;
    Engine::Sprite placeholderPasswordIcon;
    Verdict strongPassword, mediumPassword, weakPassword;
    Engine::Ref<Engine::Label> passwordMessage;
  };
  UI _ui;
  LoginState _currentState = LoginState::Empty;
};

}  // namespace Tessivar
