/*
 * Runs a popup that shows one group of products at a time, chosen by a filter. A chosen group is
 * shown at once if the map already holds it; otherwise the wall is emptied and the cache manager
 * is asked. The answer is stored under its own filter and shown only if that filter is still the
 * current one.
 */
#include "hub/moregames/MoreGamesPopup.h"

#include "analytics/AnalyticsEvents.h"
#include "engine/scene/Fields.h"
#include "foundation/CoreApplication.h"
#include "foundation/Text.h"
#include "hub/moregames/CrossPromoCacheManager.h"
#include "ui/AlertController.h"
#include "ui/InterfaceSkin.h"

namespace Tessivar {

MoreGamesPopup& MoreGamesPopup::InstantiateMoreGames() {
  return Instantiate<MoreGamesPopup>(CoreApplication::Instance()->InterfaceSkin()->MoreGamesPopupTemplate,
                                     "MoreGamesPopup", "Try to InstantiateMoreGames twice");
}

void MoreGamesPopup::Describe(Engine::Fields& fields) {
  BaseGroupOfProductPopup::Describe(fields);
  fields("spinner", _spinner);
  fields("ShowFeatured", &MoreGamesPopup::ShowFeatured);
  fields("ShowGamer", &MoreGamesPopup::ShowGamer);
  fields("ShowFamily", &MoreGamesPopup::ShowFamily);
  fields("ShowBoard", &MoreGamesPopup::ShowBoard);
}

void MoreGamesPopup::OnStarted() {
  AnalyticsEvents::LogCrossPromoOpenedEvent(CROSSPROMO_OPENED::crosspromo_type::more_games);
  // Calls this directly because the current filter begins as featured, so Show would see no change
  // and nothing would load.
  SetCurrentFilter(GameProductTag::featured);
}

void MoreGamesPopup::OnDestroyed() { CrossPromoCacheManager::CancelLoadMoreGame(); }

void MoreGamesPopup::Show(GameProductTag filter, bool isOn) {
  // Changing tabs can report both the toggle going off and the one coming on; only the latter
  // acts, and only if it is a different tab.
  if (isOn && filter != _currentFilter) SetCurrentFilter(filter);
}

void MoreGamesPopup::SetCurrentFilter(GameProductTag filter) {
  _currentFilter = filter;
  auto stored = _groupOfProducts.find(filter);
  _spinner->SetActive(stored == _groupOfProducts.end());
  stored != _groupOfProducts.end() ? ReloadProducts(&stored->second) : Load(filter);

  using Action = CROSSPROMO_SCREEN_DISPLAY::screen_previous_nav_action;
  auto action = filter == GameProductTag::featured ? Action::click_filter_featured
                : filter == GameProductTag::gamer  ? Action::click_filter_gamer
                : filter == GameProductTag::family ? Action::click_filter_family
                                                   : Action::click_filter_boardgame;
  AnalyticsEvents::LogCrossPromoScreenDisplayEvent(CROSSPROMO_SCREEN_DISPLAY::screen_current::more_games, action);
}

// What comes for a tab that was left meanwhile is kept for later.
void MoreGamesPopup::Load(GameProductTag filter) {
  CrossPromoCacheManager::CancelLoadMoreGame();
  const Products none;
  // An empty list takes the former tab's games off the wall while the new ones are on their way.
  ReloadProducts(&none);
  auto show = [this, filter](const Products& products) {
    _groupOfProducts[filter] = products;
    if (filter != _currentFilter) return;
    _spinner->SetActive(false);
    // Passes the map's own copy, not the argument; std::map keeps an entry's address when others
    // are added.
    ReloadProducts(&_groupOfProducts[filter]);
  };
  auto fail = [this, filter] {
    // A failure for a tab already left raises no alert. Nothing is stored, so choosing that tab
    // again makes a new request.
    if (filter != _currentFilter) return;
    AlertController::InstantiateAlertController(Text("Standard.Error.Title"), Text("SSO.Error.UnableToConnect"))
        .AddAction(Text("Standard.Alert.Ok"), AlertController::ButtonStyle::Default, Guarded([this] { Dismiss(); }));
  };
  CrossPromoCacheManager::LoadMoreGame(filter, Guarded(show), Guarded(fail));
}

}  // namespace Tessivar
