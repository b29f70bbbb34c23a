/*
 * Names the places that menu code can navigate to and gives each value a text form, which
 * ReturningScreen puts into its error message.
 */
#pragma once

#include "engine/core/EnumNames.h"

namespace Tessivar {

// Where one can go outside a game.
enum class NavigationAction : int32_t {
  MainScreen,
  LocalGameSetup,
  OnlineGameSetup,
  AroundMeGameSetup,
  GameScreen,
  Leaderboard,
  Achievement
};

}  // namespace Tessivar

template <>
struct Engine::EnumNames<Tessivar::NavigationAction> {
  using Action = Tessivar::NavigationAction;
  // The names are not derived from the enum, so a new enumerator needs an entry here too.
  static constexpr std::pair<std::string_view, Action> kNames[] = {
      {"MainScreen", Action::MainScreen},           {"LocalGameSetup", Action::LocalGameSetup},
      {"OnlineGameSetup", Action::OnlineGameSetup}, {"AroundMeGameSetup", Action::AroundMeGameSetup},
      {"GameScreen", Action::GameScreen},           {"Leaderboard", Action::Leaderboard},
      {"Achievement", Action::Achievement}};
};
