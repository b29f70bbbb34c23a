#pragma once

#include <functional>

#include "engine/text/InputField.h"
#include "ui/StatusWidgets.h"

namespace Tessivar {

// Asks for the password of a private game. An empty one means that everybody may come.
class PasswordPopup : public Engine::Component {
 public:
  using Completion = std::function<void(const std::string& password)>;

  // Called back once, when the popup is gone.
  void Init(const std::string& password, Completion completion);
  void OnInputFieldValueChanged(const std::string& value);
  void OnOkButtonClicked() { Dismiss(_password); }
  // The password stays as it was.
  void OnBackClicked() { Dismiss(_initialPassword); }
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnCreated() override;

 private:
  void UpdateUI() { _passwordButton->SetStatus(_password.empty() ? "public" : "private"); }
  void Dismiss(const std::string& password);

  Engine::Ref<StatusButton> _passwordButton;
  Engine::Ref<Engine::InputField> _passwordInputField;
  Engine::Ref<Engine::Button> _okButton;
  Completion _completion;
  std::string _initialPassword, _password;
};

}  // namespace Tessivar
