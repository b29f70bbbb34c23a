#pragma once

#include <memory>
#include <vector>

#include "engine/drawing/CanvasGroup.h"
#include "engine/widgets/Button.h"
#include "screens/table/GameControllerNotifications.h"

namespace Tessivar {

// The chart of all combinations. While it is the turn of the person at the device it greys out what he can't play, and
// a tap on the rest selects such cards in his hand. It marks the combination that he has selected.
class QuickRulesContentController : public Engine::Component {
 public:
  using Hand = RulesEngine::Hand;
  using SharedGameController = std::shared_ptr<RulesEngine::GameController>;

  struct FadeGroupToCombinations {
    Engine::Ref<Engine::CanvasGroup> fadeGroup;
    Engine::Ref<Engine::Button> button;
    std::vector<Hand::Combination> combinations;
    // Shown when it can be played, when it is selected, too, and when it is but can't be played; and the text that
    // turns dark on the selected one.
    Engine::Ref<Engine::Object> playable, chosen, refused;
    Engine::Ref<Engine::Graphic> name;
    bool isAvailable = false, isSelected = false;
    void Describe(Engine::Fields& fields);
  };
  struct FadeGroupToCardsCount {
    Engine::Ref<Engine::CanvasGroup> fadeGroup;
    int32_t cardCount = 0;
    void Describe(Engine::Fields& fields);
  };

  void SetGameController(SharedGameController gameController);
  void Reset();
  // By its place in the list of those that have combinations.
  void OnCombinationSelected(int32_t idx);
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnEnabled() override;
  void OnLateUpdate() override;

 private:
  // Whether the person at the device has his cards before him and is to play.
  bool IsLocalPlayerToPlay() const;
  void HighlightAllCombinations();
  void HighlightAvailableCombinations();
  void SelectCombination(Hand::Combination combination);
  void Show(const FadeGroupToCombinations& entry) const;
  void UpdateAspect();
  void UpdateLayout();

  Engine::Ref<Engine::Object> _leftColumnContainer, _rightColumnContainer, _singleColumnContainer;
  Engine::Ref<Engine::Object> _simpleCardsCombinationsContent, _fiveCardsCombinationsContent, _extraContent;
  float _unavailableCombinationOpacity = 0.5f;
  Engine::Color _nameColor, _selectedNameColor;
  std::vector<FadeGroupToCombinations> _fadeGroupToCombinations;
  std::vector<FadeGroupToCardsCount> _fadeGroupToCardsCount;
  SharedGameController _gameController;
  float _containerAspect = 0;
  bool _needsLayout = false;
};

}  // namespace Tessivar
