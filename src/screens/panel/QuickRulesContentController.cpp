/*
 * Keeps two things up to date: what the chart allows and marks, and how its blocks are arranged.
 * Reset does the first on enabling, on a new game and when the allowed combinations change: it
 * sets isAvailable, then isSelected, and Show turns both flags into visible marks. A change of the
 * selected hand alone updates only isSelected. The arrangement waits for OnLateUpdate, which
 * switches between two columns and one when the container's aspect crosses 1.
 */
#include "screens/panel/QuickRulesContentController.h"

#include <algorithm>
#include <set>

#include "engine/scene/Fields.h"
#include "foundation/CoreApplication.h"
#include "hub/CommunityHub.h"
#include "hub/CommunityHubLayout.h"
#include "screens/table/GameScreen.h"

namespace Tessivar {

void QuickRulesContentController::FadeGroupToCombinations::Describe(Engine::Fields& fields) {
  fields("fadeGroup", fadeGroup);
  fields("button", button);
  fields("combinations", combinations);
  fields("playable", playable);
  fields("chosen", chosen);
  fields("refused", refused);
  fields("name", name);
}

void QuickRulesContentController::FadeGroupToCardsCount::Describe(Engine::Fields& fields) {
  fields("fadeGroup", fadeGroup);
  fields("cardCount", cardCount);
}

void QuickRulesContentController::Describe(Engine::Fields& fields) {
  fields("leftColumn", _leftColumnContainer);
  fields("rightColumn", _rightColumnContainer);
  fields("singleColumn", _singleColumnContainer);
  fields("simpleCards", _simpleCardsCombinationsContent);
  fields("fiveCards", _fiveCardsCombinationsContent);
  fields("extra", _extraContent);
  fields("unavailableOpacity", _unavailableCombinationOpacity);
  fields("nameColor", _nameColor);
  fields("selectedNameColor", _selectedNameColor);
  fields("combinations", _fadeGroupToCombinations);
  fields("cardCounts", _fadeGroupToCardsCount);
  fields("OnCombinationSelected", &QuickRulesContentController::OnCombinationSelected);
}

void QuickRulesContentController::OnEnabled() {
  // _containerAspect starts at 0, which counts as tall, so without this a container that is tall
  // from the start would show no crossing and would not be arranged.
  _needsLayout = true;
  Reset();
  auto& center = CoreApplication::Instance()->NotificationCenter();
  auto onAllowed = [this](const Notification&) { Reset(); };
  auto onCurrent = [this](const Notification& notification) {
    SelectCombination(
        static_cast<const LocalHumanPlayerCurrentCombinationDidChangeNotification&>(notification).CurrentCombination());
  };
  WhileEnabled(center.AddObserver(this, LocalHumanPlayerAllowedCombinationsDidChangeNotification::identifier,
                                  NotificationHandler(onAllowed)));
  WhileEnabled(center.AddObserver(this, LocalHumanPlayerCurrentCombinationDidChangeNotification::identifier,
                                  NotificationHandler(onCurrent)));
}

void QuickRulesContentController::SetGameController(SharedGameController gameController) {
  _gameController = std::move(gameController);
  Reset();
}

// --- What can be played

// Nobody else's cards may show in what is greyed out: neither an opponent's, nor those of the next one at this device
// before it is in his hands.
bool QuickRulesContentController::IsLocalPlayerToPlay() const {
  // Compares the controllers themselves, since the screen may show another game. A true result
  // also means that _gameController is not null, which Reset relies on.
  auto* screen = GameScreen::FindGameScreen();
  return _gameController && screen && screen->GameController() == _gameController && screen->IsLocalPlayerToAct();
}

void QuickRulesContentController::Reset() {
  if (!IsLocalPlayerToPlay()) {
    HighlightAllCombinations();
    return SelectCombination(Hand::Combination::Empty);
  }
  HighlightAvailableCombinations();
  SelectCombination(_gameController->CurrentPlayer()->HandToPlay().CombinationType());
}

void QuickRulesContentController::HighlightAllCombinations() {
  auto show = [](Engine::CanvasGroup& group) {
    // Full alpha but no taps: out of turn the chart is for reading only.
    group.SetAlpha(1);
    group.SetInteractable(false);
  };
  for (auto& entry : _fadeGroupToCombinations) {
    show(*entry.fadeGroup);
    entry.isAvailable = false;
    Show(entry);
  }
  for (auto& entry : _fadeGroupToCardsCount) show(*entry.fadeGroup);
}

void QuickRulesContentController::HighlightAvailableCombinations() {
  std::set<Hand::Combination> combinations;
  std::set<int32_t> counts;
  // If a pair and a five-card hand are allowed, counts holds 2 and 5, and a group for 3 cards
  // drops to the unavailable opacity, by default 0.5.
  for (auto& hand : _gameController->AllowedCombinations()) {
    combinations.insert(hand.CombinationType());
    counts.insert(static_cast<int32_t>(hand.Count()));
  }
  auto show = [this](Engine::CanvasGroup& group, bool isAvailable) {
    group.SetAlpha(isAvailable ? 1 : _unavailableCombinationOpacity);
    group.SetInteractable(isAvailable);
  };
  for (auto& entry : _fadeGroupToCombinations) {
    // One allowed combination is enough for an entry; an entry that lists none stays unavailable.
    entry.isAvailable = std::any_of(entry.combinations.begin(), entry.combinations.end(),
                                    [&](auto combination) { return combinations.count(combination) > 0; });
    show(*entry.fadeGroup, entry.isAvailable);
    Show(entry);
  }
  for (auto& entry : _fadeGroupToCardsCount) show(*entry.fadeGroup, counts.count(entry.cardCount) > 0);
}

void QuickRulesContentController::SelectCombination(Hand::Combination combination) {
  for (auto& entry : _fadeGroupToCombinations) {
    auto& all = entry.combinations;
    entry.isSelected = std::find(all.begin(), all.end(), combination) != all.end();
    // Unselected, the normal state is fully transparent; the button's other state colours are
    // kept.
    auto colors = entry.button->StateColors();
    colors.normal = entry.isSelected ? Engine::kWhite : Engine::Color(1, 1, 1, 0);
    entry.button->SetStateColors(colors);
    Show(entry);
  }
}

// At most one of the three marks is on. Available and selected gives chosen, available alone
// playable, selected alone refused, and neither gives none. Each part is optional.
void QuickRulesContentController::Show(const FadeGroupToCombinations& entry) const {
  bool isChosen = entry.isSelected && entry.isAvailable;
  if (entry.playable) entry.playable->SetActive(entry.isAvailable && !isChosen);
  if (entry.chosen) entry.chosen->SetActive(isChosen);
  if (entry.refused) entry.refused->SetActive(entry.isSelected && !entry.isAvailable);
  if (entry.name) entry.name->SetColor(isChosen ? _selectedNameColor : _nameColor);
}

void QuickRulesContentController::OnCombinationSelected(int32_t idx) {
  auto& application = *CoreApplication::Instance();
  // A copy, because the notification takes it over and the entry must keep its list. An index out
  // of range, a negative one too, makes at() throw.
  auto combinations = _fadeGroupToCombinations.at(static_cast<size_t>(idx)).combinations;
  application.NotificationCenter().PostNotification(
      QuickRulesDidSelectCombinationsNotification(this, std::move(combinations)));
  if (application.Preferences()->InterfaceDisplayMode() != Preferences::DisplayMode::Small) return;
  auto* hub = application.CommunityHub();
  if (hub && hub->CommunityHubLayout()) hub->CommunityHubLayout()->SetIsCollapsed(true, true);
}

// --- Columns

void QuickRulesContentController::OnLateUpdate() {
  // Comes before the flag is read, so that a crossing is arranged in the same frame.
  UpdateAspect();
  if (std::exchange(_needsLayout, false)) UpdateLayout();
}

void QuickRulesContentController::UpdateAspect() {
  auto size = Transform().Size();
  float aspect = size.x / size.y;
  // From 1.4 to 1.2 nothing happens; from 1.2 to 0.9 the flag is set.
  if ((aspect < 1) != (_containerAspect < 1)) _needsLayout = true;
  _containerAspect = aspect;
}

void QuickRulesContentController::UpdateLayout() {
  // Exactly 1 is wide, as in UpdateAspect. The blocks are moved, not copied, and none stays behind
  // in a container that is switched off below.
  bool isWide = _containerAspect >= 1;
  auto& five = isWide ? _leftColumnContainer : _singleColumnContainer;
  auto& others = isWide ? _rightColumnContainer : _singleColumnContainer;
  _extraContent->SetParent(others.Get(), false);
  _fiveCardsCombinationsContent->SetParent(five.Get(), false);
  _simpleCardsCombinationsContent->SetParent(others.Get(), false);
  _leftColumnContainer->SetActive(isWide);
  _rightColumnContainer->SetActive(isWide);
  _singleColumnContainer->SetActive(!isWide);
}

}  // namespace Tessivar
