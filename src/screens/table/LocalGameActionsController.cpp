/*
 * Turns the announcements of a game into buttons for the local player, and his clicks into moves.
 * An announcement binds the hand and the allowed combinations of the current player, then shows a
 * group of buttons. While these are bound, a change of the hand updates the buttons or corrects
 * the selection, and observers hear which kind of combination is selected. A click on a move
 * unbinds first and calls the game controller last. The optional _allowedCombinations marks the
 * turn: none means that the local player is not to act, an empty list that he has nothing to play.
 */
#include "screens/table/LocalGameActionsController.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/scene/Fields.h"
#include "engine/scene/World.h"
#include "foundation/CoreApplication.h"
#include "foundation/QlorLogger.h"
#include "screens/table/WhyMessage.h"
#include "ui/Focusable.h"

namespace Tessivar {

using RulesEngine::Player;
using RulesEngine::PlayType;

namespace {

auto& Notifications() { return CoreApplication::Instance()->NotificationCenter(); }

}  // namespace

void LocalGameActionsController::ActionControl::Describe(Engine::Fields& fields) {
  fields("container", buttonContainer);
  fields("buttons", buttons);
  fields("sunk", deactivatedOffset);
}

void LocalGameActionsController::Describe(Engine::Fields& fields) {
  fields("pass", _passActionControl);
  fields("select", _selectActionControl);
  fields("play", _playActionControl);
  fields("why", _whyActionControl);
  fields("give", _giveActionControl);
  fields("slideSpeed", _deactivatedOffsetSpeed);
  fields("OnPass", &LocalGameActionsController::OnPassActionButtonClicked);
  fields("OnSelectPrevious", &LocalGameActionsController::OnSelectPreviousActionButtonClicked);
  fields("OnSelectNext", &LocalGameActionsController::OnSelectNextActionButtonClicked);
  fields("OnPlay", &LocalGameActionsController::OnPlayActionButtonClicked);
  fields("OnGive", &LocalGameActionsController::OnGiveActionButtonClicked);
  fields("OnWhy", &LocalGameActionsController::OnWhyButtonClicked);
}

// --- Which game

void LocalGameActionsController::OnCreated() { ShowActions(None); }

// Bind returns at once when the local player has no move to make and clears nothing then, so
// Unbind has to end the former turn first.
void LocalGameActionsController::ShowGame() {
  Unbind();
  Bind();
  Reload(GameController() ? GameController()->CurrentPlayer() : nullptr);
}

void LocalGameActionsController::SetVisible(bool visible) {
  _visible = visible;
  // While the bar is hidden this posts a null player and no kinds, even if combinations are bound,
  // which makes observers forget the former holder's options.
  PostAllowedCombinations();
  // Bound combinations imply a hand, because Bind sets the hand first. When the bar is being
  // hidden the call posts nothing.
  if (_allowedCombinations) PostCurrentCombination(*_currentHandToPlay);
  UpdateVisibleGroups();
}

void LocalGameActionsController::ObserveGame(RulesEngine::GameController* gameController) {
  auto& center = Notifications();
  for (auto* name : {MustPlayHandOrPassNotification::identifier, MustPassNotification::identifier,
                     MustPlayHandNotification::identifier, MustPlayM1Notification::identifier}) {
    UntilNextGame(center.AddObserver(this, name, &LocalGameActionsController::OnMustPlay, gameController));
  }
  UntilNextGame(center.AddObserver(this, MustGiveCardNotification::identifier,
                                   &LocalGameActionsController::OnMustGiveCard, gameController));
  UntilNextGame(center.AddObserver(this, PlayerIsExpectedToPlayNotification::identifier,
                                   &LocalGameActionsController::OnExpectedToPlay, gameController));
  UntilNextGame(center.AddObserver(this, FinishedReplayingNotification::identifier,
                                   &LocalGameActionsController::OnFinishedReplaying, gameController));
  UntilNextGame(center.AddObserver(this, QuickRulesDidSelectCombinationsNotification::identifier,
                                   &LocalGameActionsController::OnQuickRules));
}

// --- Whose turn

bool LocalGameActionsController::IsLocal(const Player* player) const {
  return player && GameController() && player == GameController()->LocalHumanPlayer();
}

// Leaves _allowedCombinations empty unless the local player is current and his next move is still
// open. The other methods take that as the sign to leave the selection alone.
void LocalGameActionsController::Bind() {
  auto* player = GameController() ? GameController()->CurrentPlayer() : nullptr;
  if (!IsLocal(player) || GameController()->IsNextMoveSettled()) return;
  auto& shared = GameController()->PlayerGameDataForPlayer(player)->player;
  // Shares the ownership of the player but points to the hand inside him, so the hand can't vanish
  // as long as this pointer is held.
  _currentHandToPlay = std::shared_ptr<Hand>(shared, &player->HandToPlay());
  _handSubscription = _currentHandToPlay->HandDidChange().Subscribe(
      this, [this](const Hand& hand, const RulesEngine::CardSet* added, const RulesEngine::CardSet* removed) {
        OnHandDidChange(hand, added, removed);
      });
  PostCurrentCombination(*_currentHandToPlay);
  // Set after the subscription: until then OnHandDidChange returns at once, so it never works with
  // a half-bound turn.
  _allowedCombinations = GameController()->AllowedCombinations();
  PostAllowedCombinations();
}

// Ends the turn for this bar. The pointer to the hand stays; what counts is that the combinations
// are gone. They are reset before the post, which therefore tells observers that nobody is to act.
void LocalGameActionsController::Unbind() {
  _autoSelectIndex.reset();
  _mustAutoSelect = false;
  _handSubscription.End();
  _allowedCombinations.reset();
  PostAllowedCombinations();
}

// While steps wait, or a move that is still to be repeated, what the player must do has not been announced: the
// announcement shows the buttons.
void LocalGameActionsController::Reload(Player* currentPlayer) {
  // IsLocal comes first because it also makes sure that there is a game controller, which the
  // conditions after it use without a check.
  bool isDue = IsLocal(currentPlayer) && GameController()->IsCurrentPlayerAsked() &&
               !GameController()->HasGameActions() && GameController()->RemainingActionsToReplayCount() == 0;
  auto mustPlay = isDue ? currentPlayer->MustPlay() : std::nullopt;
  if (!mustPlay) return ShowActions(None);
  bool plays = HasFlag(*mustPlay, PlayType::Pass) || HasFlag(*mustPlay, PlayType::PlayHand) ||
               HasFlag(*mustPlay, PlayType::PlayM1);
  // Playing or passing wins over giving: Pass with PlayHand leads to Standard, GiveCard alone to
  // Give, and none of these flags to no buttons.
  ShowActions(plays ? Standard : HasFlag(*mustPlay, PlayType::GiveCard) ? Give : None);
}

// Announcements during a replay are skipped, and OnFinishedReplaying catches up once at the end.
// The binding has to come before ShowActions, since Give selects a card from the bound
// combinations straight away. For any other player the bar ends up unbound and without buttons.
void LocalGameActionsController::Announce(const GameControllerNotification& notification, Actions actions) {
  auto& context = notification.Context();
  if (context.GameController()->IsReplaying()) return;
  Unbind();
  Bind();
  ShowActions(IsLocal(context.CurrentPlayer()) ? actions : None);
}

void LocalGameActionsController::OnExpectedToPlay(const PlayerIsExpectedToPlayNotification& notification) {
  if (!notification.Context().GameController()->IsReplaying()) ShowActions(None);
}

void LocalGameActionsController::OnFinishedReplaying(const FinishedReplayingNotification& notification) {
  Unbind();
  Bind();
  Reload(notification.Context().CurrentPlayer());
}

// The order of the allowed combinations decides, not that of the chosen kinds. If hands of the
// kinds A, B and C are allowed in this order and C and B are chosen, the B hand is selected.
// Without a match the selection stays.
void LocalGameActionsController::OnQuickRules(const QuickRulesDidSelectCombinationsNotification& notification) {
  if (!_allowedCombinations) return;
  auto& kinds = notification.Combinations();
  auto found = std::find_if(_allowedCombinations->begin(), _allowedCombinations->end(), [&](auto& hand) {
    return std::find(kinds.begin(), kinds.end(), hand.CombinationType()) != kinds.end();
  });
  if (found != _allowedCombinations->end()) _currentHandToPlay->SetCards(*found);
}

// --- What is selected

void LocalGameActionsController::PostAllowedCombinations() {
  using AllowedCombinationsDidChange = LocalHumanPlayerAllowedCombinationsDidChangeNotification;
  // A null player says that nobody here is to act. A player with an empty set says something else:
  // it is his turn, but he has nothing to play.
  if (!IsLocalPlayerToAct()) {
    return Notifications().PostNotification(AllowedCombinationsDidChange(nullptr, {}));
  }
  // A set, because many allowed hands can be of one kind and observers only need to know the kind.
  std::set<Hand::Combination> kinds;
  for (auto& hand : *_allowedCombinations) kinds.insert(hand.CombinationType());
  Notifications().PostNotification(AllowedCombinationsDidChange(GameController()->CurrentPlayer(), std::move(kinds)));
}

void LocalGameActionsController::PostCurrentCombination(const Hand& hand) {
  if (!_visible) return;
  Notifications().PostNotification(LocalHumanPlayerCurrentCombinationDidChangeNotification(
      GameController()->CurrentPlayer(), hand.CombinationType()));
}

// The rules may allow only one of two cards that look the same: the other one stands for it.
std::optional<int32_t> LocalGameActionsController::IndexOf(const Hand& hand) const {
  if (!_allowedCombinations) return {};
  auto found = std::find(_allowedCombinations->begin(), _allowedCombinations->end(), hand);
  // Only a single card gets this second chance. If the allowed card at index 2 compares as equal
  // to the selected one, the result is 2, and UpdateWithAutoSelection later puts the allowed card
  // in its place.
  if (found == _allowedCombinations->end() && hand.Count() == 1) {
    found = std::find_if(_allowedCombinations->begin(), _allowedCombinations->end(),
                         [&](auto& allowed) { return allowed.CompareTo(hand, false) == 0; });
  }
  if (found == _allowedCombinations->end()) return {};
  return static_cast<int32_t>(found - _allowedCombinations->begin());
}

void LocalGameActionsController::OnHandDidChange(const Hand& hand, const RulesEngine::CardSet* cardsAdded,
                                                 const RulesEngine::CardSet*) {
  if (!_allowedCombinations) return;  // a nested change has ended the turn
  // Normally any selection is left to the player and only the buttons follow it. When a card is to
  // be given, a selection that is not allowed is replaced at once.
  if (!_mustAutoSelect || IndexOf(hand)) {
    UpdateEnabledButtons();
  } else {
    // Exactly one card is given: the one touched last, or else the first that may be.
    auto touched = !hand.Empty() && cardsAdded ? IndexOf(Hand(*cardsAdded)) : std::nullopt;
    // If the card at index 3 is touched while another is selected, only the added one is looked up
    // and replaces both. If the last card is taken away, nothing is found and index 0 is selected
    // again. The corrected hand is an allowed one, so the change it causes takes the other branch
    // and the correction doesn't repeat itself.
    SetAutoSelectIndex(touched.value_or(0));
    UpdateWithAutoSelection();
  }
  PostCurrentCombination(hand);
}

// Wraps around at both ends: among 4 combinations -1 becomes 3 and 4 becomes 0. With none to
// choose from, -1 or 0 can remain, which UpdateWithAutoSelection has to catch.
void LocalGameActionsController::SetAutoSelectIndex(std::optional<int32_t> index) {
  auto count = _allowedCombinations ? static_cast<int32_t>(_allowedCombinations->size()) : 0;
  if (index && *index < 0) index = count - 1;
  if (index && *index >= count) index = 0;
  _autoSelectIndex = index;
  QlorLogger::Trace("LocalGameActionsController", [&] {
    return fmt::format("_AutoSelectIndex: {} among {}", index ? std::to_string(*index) : "",
                       _allowedCombinations ? std::to_string(count) : "");
  });
}

void LocalGameActionsController::UpdateWithAutoSelection() {
  if (!_autoSelectIndex || !_allowedCombinations) return;
  auto index = static_cast<size_t>(*_autoSelectIndex);
  // Also catches -1, which the cast has turned into a huge number, and 0 in an empty list.
  if (index >= _allowedCombinations->size()) return;
  Hand wanted = (*_allowedCombinations)[index];
  // Setting cards that are selected already would only announce a change that is none.
  if (!(wanted == *_currentHandToPlay)) _currentHandToPlay->SetCards(wanted);
}

void LocalGameActionsController::OnSelectPreviousActionButtonClicked() {
  // Without an index the search starts at the end: -1 wraps to the last combination, while the
  // next button starts with the first one.
  SetAutoSelectIndex(_autoSelectIndex ? *_autoSelectIndex - 1 : -1);
  UpdateWithAutoSelection();
}

void LocalGameActionsController::OnSelectNextActionButtonClicked() {
  SetAutoSelectIndex(_autoSelectIndex ? *_autoSelectIndex + 1 : 0);
  UpdateWithAutoSelection();
}

// --- Moves

// A move empties the selection: nothing here may react to that any more.
template <class Request>
void LocalGameActionsController::Submit(Request request) {
  auto controller = GameController();
  if (!controller) return;
  Unbind();
  // Without animation, so that the buttons stop reacting and sink at once. The request comes last
  // because it may lead straight to the next announcement, whose buttons must not be switched off
  // again afterwards.
  ActivateButtons(None, false);
  request(*controller);
}

void LocalGameActionsController::OnPassActionButtonClicked() {
  Submit([](auto& controller) { controller.Pass(); });
}
void LocalGameActionsController::OnPlayActionButtonClicked() {
  // Has to run before Submit, which drops the combinations. It matters when the selected card only
  // stands for the allowed one, as IndexOf accepts.
  UpdateWithAutoSelection();  // the very cards that are allowed
  Submit([](auto& controller) { controller.PlaySelectedHand(); });
}
void LocalGameActionsController::OnGiveActionButtonClicked() {
  Submit([](auto& controller) { controller.GiveSelectedCard(); });
}

void LocalGameActionsController::OnWhyButtonClicked() {
  // The explanation is passed on as a function, so that the slip can ask for it again in another
  // language. By then the bar may have gone, hence the reference and the empty text. The call
  // below is only a test whether there is anything to say.
  auto explain = [bar = Engine::Ref(this)] { return bar ? bar->Explanation() : ""; };
  if (!explain().empty()) Notifications().PostNotification(LocalPlayerMessageNotification(this, explain));
}

// Why what is selected can't be played; empty while it isn't the local player's turn.
std::string LocalGameActionsController::Explanation() const {
  auto* player = GameController() ? GameController()->CurrentPlayer() : nullptr;
  if (!player || !_currentHandToPlay || !_allowedCombinations) return "";
  auto mustPlay = player->MustPlay();
  bool mustPlayM1 = mustPlay && HasFlag(*mustPlay, PlayType::PlayM1);
  return WhyMessage::LocalizedContextualHelpMessage(GameController()->TableCards(), *_currentHandToPlay,
                                                    *_allowedCombinations, mustPlayM1,
                                                    GameController()->NextPlayerHasOneCard());
}

// --- The buttons

// What appears has its state already: it would be seen to change.
void LocalGameActionsController::ShowActions(Actions actions) {
  _currentActions = actions;
  // Set before the selection below, since the change of the hand is judged by this flag.
  _mustAutoSelect = actions == Give;
  if (_mustAutoSelect) {
    // A card to be given is suggested from the start, so the give button can react without a
    // touch.
    SetAutoSelectIndex(0);
    UpdateWithAutoSelection();
  }
  if (actions != None) UpdateEnabledButtons();
  UpdateVisibleGroups();
  // The combinations are bound but empty: passing is the only move left, and the pass button is
  // marked as such. Without a binding nothing is marked.
  bool mustPass = actions == Standard && _allowedCombinations && _allowedCombinations->empty();
  for (auto& button : _passActionControl.buttons) {
    if (auto* focusable = button->Owner().Find<Focusable>()) focusable->SetOnlyChoice(mustPass);
  }
}

void LocalGameActionsController::UpdateVisibleGroups() {
  // A group appears if it shares any bit with the current actions. Standard is 1 + 6 + 8 + 16 =
  // 31, so Select with its bits 2 and 4 is shown, and Give with 32 is not.
  auto show = [this](const ActionControl& control, uint32_t actions) {
    if (control.buttonContainer) control.buttonContainer->SetActive(_visible && (_currentActions & actions) != 0);
  };
  show(_passActionControl, Pass);
  show(_selectActionControl, Select);
  show(_playActionControl, Play);
  show(_giveActionControl, Give);
  show(_whyActionControl, Why);
}

// Also refreshes _autoSelectIndex from the hand, so that previous and next go on from whatever the
// player has selected by touch.
LocalGameActionsController::Actions LocalGameActionsController::EnabledActions() {
  uint32_t enabled = None;
  if (_currentActions == Give) {
    if (_currentHandToPlay && _currentHandToPlay->Count() == 1) enabled = Give;
  } else if (_currentActions == Standard && _allowedCombinations) {
    // With nothing to play there is nothing to look through either: only passing and the question
    // why are left.
    if (_allowedCombinations->empty()) return static_cast<Actions>(Pass | Why);
    _autoSelectIndex = _currentHandToPlay->Empty() ? std::nullopt : IndexOf(*_currentHandToPlay);
    // Play and Why exclude each other. An allowed selection gives 6 + 8 = 14, any other, even an
    // empty one, 6 + 16 = 22; the right to pass adds 1. The test asks whether there is an index,
    // so index 0 counts as well.
    enabled = Select | (_autoSelectIndex ? Play : Why);
    if (GameController()->CanPass()) enabled |= Pass;
  }
  return static_cast<Actions>(enabled);
}

void LocalGameActionsController::UpdateEnabledButtons() { ActivateButtons(EnabledActions(), true); }

void LocalGameActionsController::ActivateButtons(uint32_t actions, bool animated) {
  // The position in the list decides the meaning: of the select buttons the first is previous and
  // the second next. Missing buttons are skipped.
  auto activate = [&](const ActionControl& control, size_t index, Actions action) {
    if (index < control.buttons.size() && control.buttons[index]) {
      ActivateButton(*control.buttons[index], (actions & action) != 0, control.deactivatedOffset, animated);
    }
  };
  activate(_passActionControl, 0, Pass);
  activate(_selectActionControl, 0, SelectPrevious);
  activate(_selectActionControl, 1, SelectNext);
  activate(_playActionControl, 0, Play);
  activate(_giveActionControl, 0, Give);
  activate(_whyActionControl, 0, Why);
}

void LocalGameActionsController::ActivateButton(Engine::Button& button, bool isActive, float deactivatedOffset,
                                                bool animated) {
  button.SetInteractable(isActive);
  auto& rect = button.Transform();
  float sunk = isActive ? 0 : deactivatedOffset;
  // Both anchors move down by the same share, so the button keeps its height. With an offset of
  // 0.25 it spans -0.25 to 0.75 instead of 0 to 1; x stays as it is.
  ActionControlAnchorTarget target{&button, {rect.AnchorMin().x, -sunk}, {rect.AnchorMax().x, 1 - sunk}};
  // A button has one target at most. An older one left in the list would pull it the other way in
  // every frame.
  std::erase_if(_actionControlAnchorTargets, [&](auto& sliding) { return sliding.button.Get() == &button; });
  if (animated) {
    _actionControlAnchorTargets.push_back(target);
  } else {
    rect.SetAnchors(target.anchorMin, target.anchorMax);
  }
}

void LocalGameActionsController::OnUpdate() {
  constexpr float kArrived = 0.001f;
  // The share of the remaining way covered in this frame. At the default speed of 12, a frame of
  // 0.02 s covers 0.24 of it; one of 0.1 s would give 1.2 and is cut to 1, so the button never
  // slides past its target.
  float share = std::min(Engine::World::Current().DeltaTime() * _deactivatedOffsetSpeed, 1.0f);
  // The predicate does the moving too: each target is advanced by one step, and dropped when its
  // button has gone or when the step has become too small to see.
  std::erase_if(_actionControlAnchorTargets, [&](auto& target) {
    if (!target.button) return true;
    auto& rect = target.button->Transform();
    auto min = glm::mix(rect.AnchorMin(), target.anchorMin, share);
    auto max = glm::mix(rect.AnchorMax(), target.anchorMax, share);
    bool hasArrived =
        glm::distance(min, rect.AnchorMin()) < kArrived && glm::distance(max, rect.AnchorMax()) < kArrived;
    rect.SetAnchors(min, max);
    return hasArrived;
  });
}

}  // namespace Tessivar
