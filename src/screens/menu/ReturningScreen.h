#pragma once

#include "engine/scene/Template.h"
#include "screens/menu/MenuScreen.h"
#include "screens/menu/NavigationAction.h"

namespace Tessivar {

// A screen that several others lead to. It goes back to the one it was opened from.
class ReturningScreen : public MenuScreen {
 public:
  NavigationAction BackNavigationAction() const { return _backNavigationAction; }
  void SetBackNavigationAction(NavigationAction action) { _backNavigationAction = action; }
  // Is given the setup that it goes back to.
  std::function<void(Engine::Object&)> whenBack;
  void OnBackClicked() { PerformNavigationAction(_backNavigationAction); }

  void Describe(Engine::Fields& fields) override;

 protected:
  // It takes the whole screen.
  void OnEnabled() override;

  ReturningScreen(const char* transitionName, const char* moduleName)
      : MenuScreen(transitionName, transitionName), _moduleName(moduleName) {}

 private:
  void PerformNavigationAction(NavigationAction action);

  const char* _moduleName;
  NavigationAction _backNavigationAction = NavigationAction::MainScreen;
  Engine::Template<Engine::Object> _localGameSetup, _onlineGameSetup;
};

}  // namespace Tessivar
