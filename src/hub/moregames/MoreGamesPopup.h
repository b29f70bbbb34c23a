/*
 * Declares a popup whose current filter decides which group of products is on show. The toggle
 * handlers pass their state to Show, which calls SetCurrentFilter only for a tab newly switched
 * on, and groups that have arrived stay in a map for the next visit.
 */
#pragma once

#include <map>

#include "hub/moregames/BaseGroupOfProductPopup.h"
#include "webservices/ShowcaseEndpoints.h"

namespace Tessivar {

// The publisher's other games, by four tabs.
class MoreGamesPopup : public BaseGroupOfProductPopup {
 public:
  static MoreGamesPopup& InstantiateMoreGames();

  GameProductTag CurrentFilter() const { return _currentFilter; }
  // Reloads and reports the screen even if the filter is already the current one, unlike the
  // toggle handlers.
  void SetCurrentFilter(GameProductTag filter);

  void ShowFeatured(bool isOn) { Show(GameProductTag::featured, isOn); }
  void ShowGamer(bool isOn) { Show(GameProductTag::gamer, isOn); }
  void ShowFamily(bool isOn) { Show(GameProductTag::family, isOn); }
  void ShowBoard(bool isOn) { Show(GameProductTag::board, isOn); }
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnStarted() override;
  void OnDestroyed() override;

 private:
  void Show(GameProductTag filter, bool isOn);
  void Load(GameProductTag filter);

  Engine::Ref<Engine::Object> _spinner;
  std::map<GameProductTag, Products> _groupOfProducts;  // once they have come
  GameProductTag _currentFilter = GameProductTag::featured;
};

}  // namespace Tessivar
