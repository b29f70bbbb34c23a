#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "engine/widgets/Button.h"
#include "screens/table/GameFollower.h"

namespace Tessivar {

// The buttons of the person at the device: pass, look through what may be played, play, give a card, and ask why the
// selected cards can't be played. Only those that fit the moment are there, and only those that are allowed react.
class LocalGameActionsController : public GameFollower {
 public:
  enum Actions : uint32_t {
    None = 0,
    Pass = 1,
    SelectPrevious = 2,
    SelectNext = 4,
    Play = 8,
    Why = 16,
    Give = 32,
    Select = SelectPrevious | SelectNext,
    Standard = Pass | Select | Play | Why
  };

  // Hidden while the device changes hands. Nobody hears then what the next player may play.
  void SetVisible(bool visible);
  // Whether it is his turn, and he has his cards before him.
  bool IsLocalPlayerToAct() const { return _visible && _allowedCombinations; }

  void OnPassActionButtonClicked();
  void OnSelectPreviousActionButtonClicked();
  void OnSelectNextActionButtonClicked();
  void OnPlayActionButtonClicked();
  void OnGiveActionButtonClicked();
  void OnWhyButtonClicked();
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnCreated() override;
  void ShowGame() override;
  void ObserveGame(RulesEngine::GameController* gameController) override;
  void OnUpdate() override;

 private:
  using Hand = RulesEngine::Hand;
  struct ActionControl {
    Engine::Ref<Engine::Object> buttonContainer;
    std::vector<Engine::Ref<Engine::Button>> buttons;
    float deactivatedOffset = 0;  // how far a button that does not react is sunk, by its parent's height
    void Describe(Engine::Fields& fields);
  };
  struct ActionControlAnchorTarget {
    Engine::Ref<Engine::Button> button;
    Engine::Vec2 anchorMin, anchorMax;
  };

  void OnMustPlay(const GameControllerNotification& notification) { Announce(notification, Standard); }
  void OnMustGiveCard(const MustGiveCardNotification& notification) { Announce(notification, Give); }
  void Announce(const GameControllerNotification& notification, Actions actions);
  void OnExpectedToPlay(const PlayerIsExpectedToPlayNotification& notification);
  void OnFinishedReplaying(const FinishedReplayingNotification& notification);
  void OnQuickRules(const QuickRulesDidSelectCombinationsNotification& notification);

  void Bind();
  void Unbind();
  void Reload(RulesEngine::Player* currentPlayer);
  bool IsLocal(const RulesEngine::Player* player) const;
  void OnHandDidChange(const Hand& hand, const RulesEngine::CardSet* cardsAdded, const RulesEngine::CardSet*);
  void PostCurrentCombination(const Hand& hand);
  void PostAllowedCombinations();
  std::string Explanation() const;

  void ShowActions(Actions actions);
  void UpdateVisibleGroups();
  void UpdateEnabledButtons();
  Actions EnabledActions();
  void ActivateButtons(uint32_t actions, bool animated);
  void ActivateButton(Engine::Button& button, bool isActive, float deactivatedOffset, bool animated);

  std::optional<int32_t> IndexOf(const Hand& hand) const;
  void SetAutoSelectIndex(std::optional<int32_t> index);
  void UpdateWithAutoSelection();
  template <class Request>
  void Submit(Request request);

  ActionControl _passActionControl, _selectActionControl, _playActionControl, _whyActionControl, _giveActionControl;
  float _deactivatedOffsetSpeed = 12;
  bool _visible = true, _mustAutoSelect = false;
  uint32_t _currentActions = None;
  std::shared_ptr<Hand> _currentHandToPlay;
  std::optional<std::vector<Hand>> _allowedCombinations;  // none while the local player is not to act
  std::optional<int32_t> _autoSelectIndex;
  Engine::Subscription _handSubscription;
  std::vector<ActionControlAnchorTarget> _actionControlAnchorTargets;  // of those that still slide
};

}  // namespace Tessivar
