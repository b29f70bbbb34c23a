/*
 * Defines the messages by which the table's parts learn what happens in a game, on the screen and
 * at the device. Events of a game share a base that copies the game's context and makes the
 * controller the subject, so an observer can be tied to one game. Each class has an identifier,
 * which is both the name it is posted under and the one observers register for. The data is set in
 * the constructor and only read afterwards.
 */
#pragma once

#include <functional>
#include <optional>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "controller/GameController.h"
#include "engine/scene/Component.h"
#include "foundation/Notification.h"

namespace Tessivar {

using RulesEngine::GameController;

// Declared, not included: a pointer to it is all that this header needs.
class GameScreen;

// An event of a game, announced to whoever cares. Its subject is the game's controller, its name that of its class.
class GameControllerNotification : public Notification {
 public:
  // The subject is taken from the context that is passed in, since the base is built before the
  // copy in this class exists.
  GameControllerNotification(std::string_view name, const GameController::Context& context)
      : Notification(name, context.GameController()), _context(context) {}
  const GameController::Context& Context() const { return _context; }

 private:
  // A copy, so observers can read it without relying on the one the game passed in.
  GameController::Context _context;
};

// An event that says nothing more.
#define TESSIVAR_PLAIN_NOTIFICATION(Name)                                                                      \
  class Name : public GameControllerNotification {                                                             \
   public:                                                                                                     \
    static constexpr auto identifier = #Name;                                                                  \
    explicit Name(const GameController::Context& context) : GameControllerNotification(identifier, context) {} \
  }

// What the current player has to do now.
TESSIVAR_PLAIN_NOTIFICATION(MustPlayHandOrPassNotification);
// These say no more than their names, so an observer that needs the player or the cards has to get
// them from the context.
TESSIVAR_PLAIN_NOTIFICATION(MustPassNotification);
TESSIVAR_PLAIN_NOTIFICATION(MustPlayHandNotification);
TESSIVAR_PLAIN_NOTIFICATION(MustPlayM1Notification);

// The start and the progress of a turn or a set have nothing to add to the context. Their
// completion has, so it gets a class of its own further down.
TESSIVAR_PLAIN_NOTIFICATION(GameTurnDidStartNotification);
TESSIVAR_PLAIN_NOTIFICATION(GameTurnDidProgressNotification);
TESSIVAR_PLAIN_NOTIFICATION(GameSetDidStartNotification);
TESSIVAR_PLAIN_NOTIFICATION(GameSetDidProgressNotification);
TESSIVAR_PLAIN_NOTIFICATION(GameDidStartNotification);
TESSIVAR_PLAIN_NOTIFICATION(GameDidCompleteNotification);
// The game screen answers this by setting its present controller once more, which shows what the
// replay left out.
TESSIVAR_PLAIN_NOTIFICATION(FinishedReplayingNotification);

#undef TESSIVAR_PLAIN_NOTIFICATION

class MustGiveCardNotification : public GameControllerNotification {
 public:
  // Templates such as GameScreen's Observe read this constant from the class. Any further
  // notification needs one of the same name, or it can't be observed that way.
  static constexpr auto identifier = "MustGiveCardNotification";
  MustGiveCardNotification(const GameController::Context& context, RulesEngine::Player* recipient)
      : GameControllerNotification(identifier, context), _recipient(recipient) {}
  RulesEngine::Player* Recipient() const { return _recipient; }

 private:
  // A plain pointer, here as in the classes below: it doesn't keep the player alive, so don't use
  // it once the game has let go of him.
  RulesEngine::Player* _recipient;
};

// For every player, before what he must do is known.
class PlayerIsExpectedToPlayNotification : public GameControllerNotification {
 public:
  static constexpr auto identifier = "PlayerIsExpectedToPlayNotification";
  // Taken by value and moved on, so a caller that passes a temporary pays for no copy.
  PlayerIsExpectedToPlayNotification(const GameController::Context& context, RulesEngine::PlayExpectation expectation)
      : GameControllerNotification(identifier, context), _expectation(std::move(expectation)) {}
  // Whoever reads this has to check for null before looking at the cards.
  const RulesEngine::Hand* TableCards() const { return _expectation.tableCards; }  // none on an empty table
  bool NextPlayerHasOneCard() const { return _expectation.nextPlayerHasOneCard; }
  bool MustPlayM1() const { return _expectation.mustPlayM1; }
  bool CanPass() const { return _expectation.canPass; }
  // A reference into this notification. Copy the finder if it is needed after the notification is
  // gone.
  const auto& AllowedCombinationsFinder() const { return _expectation.allowedCombinationsFinder; }

 private:
  // Kept in one piece, so a new member of the expectation needs just another accessor here.
  RulesEngine::PlayExpectation _expectation;
};

// Tells who played what, and whether that emptied his hand. The player is passed explicitly
// because the rules may have gone on to the next one by the time this is handled, so the current
// player is no substitute.
class PlayerDidPlayNotification : public GameControllerNotification {
 public:
  static constexpr auto identifier = "PlayerDidPlayNotification";
  PlayerDidPlayNotification(const GameController::Context& context, RulesEngine::Player* player,
                            const RulesEngine::Hand& playedHand, bool noMoreCards)
      : GameControllerNotification(identifier, context),
        _player(player),
        _playedHand(playedHand),
        _noMoreCards(noMoreCards) {}
  RulesEngine::Player* Player() const { return _player; }
  const RulesEngine::Hand& PlayedHand() const { return _playedHand; }
  bool NoMoreCards() const { return _noMoreCards; }

 private:
  RulesEngine::Player* _player;
  // A copy, though the constructor takes a reference: the hand stays as it was played, even if the
  // game changes or frees its own.
  RulesEngine::Hand _playedHand;
  bool _noMoreCards;
};

class PlayerDidPassNotification : public GameControllerNotification {
 public:
  static constexpr auto identifier = "PlayerDidPassNotification";
  PlayerDidPassNotification(const GameController::Context& context, RulesEngine::Player* player)
      : GameControllerNotification(identifier, context), _player(player) {}
  RulesEngine::Player* Player() const { return _player; }

 private:
  // The one who passed, who need not be the current player any more.
  RulesEngine::Player* _player;
};

// Says who is to get a card and whether it has to be the best one. The giver isn't among the
// arguments. MustGiveCardNotification names the recipient as well, but without that flag.
class PlayerIsExpectedToGiveCardNotification : public GameControllerNotification {
 public:
  static constexpr auto identifier = "PlayerIsExpectedToGiveCardNotification";
  PlayerIsExpectedToGiveCardNotification(const GameController::Context& context, RulesEngine::Player* recipient,
                                         bool giveBestCard)
      : GameControllerNotification(identifier, context), _recipient(recipient), _giveBestCard(giveBestCard) {}
  RulesEngine::Player* Recipient() const { return _recipient; }
  bool GiveBestCard() const { return _giveBestCard; }

 private:
  RulesEngine::Player* _recipient;
  bool _giveBestCard;
};

// The giver's side of a gift, with the card and both players. Player is the one who gave,
// Recipient the one who got.
class PlayerDidGiveCardNotification : public GameControllerNotification {
 public:
  static constexpr auto identifier = "PlayerDidGiveCardNotification";
  PlayerDidGiveCardNotification(const GameController::Context& context, RulesEngine::Player* player,
                                const RulesEngine::Card* card, RulesEngine::Player* recipient)
      : GameControllerNotification(identifier, context), _player(player), _card(card), _recipient(recipient) {}
  RulesEngine::Player* Player() const { return _player; }
  const RulesEngine::Card* Card() const { return _card; }
  RulesEngine::Player* Recipient() const { return _recipient; }

 private:
  RulesEngine::Player* _player;
  // Not owned either: it points to a card that belongs to somebody else.
  const RulesEngine::Card* _card;
  RulesEngine::Player* _recipient;
};

// The receiver's side of a gift. Player is here the one who got the card, the reverse of
// PlayerDidGiveCardNotification, and the giver isn't named.
class PlayerDidReceiveCardNotification : public GameControllerNotification {
 public:
  static constexpr auto identifier = "PlayerDidReceiveCardNotification";
  PlayerDidReceiveCardNotification(const GameController::Context& context, RulesEngine::Player* player,
                                   const RulesEngine::Card* card)
      : GameControllerNotification(identifier, context), _player(player), _card(card) {}
  RulesEngine::Player* Player() const { return _player; }
  const RulesEngine::Card* Card() const { return _card; }

 private:
  RulesEngine::Player* _player;
  const RulesEngine::Card* _card;
};

class GameTurnDidCompleteNotification : public GameControllerNotification {
 public:
  static constexpr auto identifier = "GameTurnDidCompleteNotification";
  // Winner and index travel together, so an observer needn't search the seats for the player.
  GameTurnDidCompleteNotification(const GameController::Context& context, RulesEngine::Player* winner,
                                  int32_t winnerIndex)
      : GameControllerNotification(identifier, context), _winner(winner), _winnerIndex(winnerIndex) {}
  RulesEngine::Player* Winner() const { return _winner; }
  int32_t WinnerIndex() const { return _winnerIndex; }  // his seat

 private:
  RulesEngine::Player* _winner;
  int32_t _winnerIndex;
};

// Sums up a finished set: its winner, its loser and what each player had left.
class GameSetDidCompleteNotification : public GameControllerNotification {
 public:
  static constexpr auto identifier = "GameSetDidCompleteNotification";
  // The counts are taken by value and moved, since the list is built for this message.
  GameSetDidCompleteNotification(const GameController::Context& context, std::vector<int32_t> playersCardsCount,
                                 RulesEngine::Player* winner, int32_t winnerIndex, RulesEngine::Player* loser,
                                 int32_t loserIndex)
      : GameControllerNotification(identifier, context),
        _playersCardsCount(std::move(playersCardsCount)),
        _winner(winner),
        _winnerIndex(winnerIndex),
        _loser(loser),
        _loserIndex(loserIndex) {}
  // With {0, 5, 2}, the player at seat 1 was left with five cards and the one at seat 0 with none.
  const std::vector<int32_t>& PlayersCardsCount() const { return _playersCardsCount; }  // left over, by seat
  RulesEngine::Player* Winner() const { return _winner; }
  int32_t WinnerIndex() const { return _winnerIndex; }
  RulesEngine::Player* Loser() const { return _loser; }
  int32_t LoserIndex() const { return _loserIndex; }

 private:
  std::vector<int32_t> _playersCardsCount;
  RulesEngine::Player* _winner;
  int32_t _winnerIndex;
  RulesEngine::Player* _loser;
  int32_t _loserIndex;
};

// --- Of the screen

// The table shows another game, or none, from now on.
class GameScreenDidSwitchGameControllerNotification : public Notification {
 public:
  static constexpr auto identifier = "GameScreenDidSwitchGameControllerNotification";
  // The sender becomes the subject, from which GameScreen() finds the screen again.
  GameScreenDidSwitchGameControllerNotification(Engine::Entity* gameScreen,
                                                std::shared_ptr<RulesEngine::GameController> gameController)
      : Notification(identifier, gameScreen), _gameController(std::move(gameController)) {}
  // Null when the table shows no game any more, so check it before use.
  const std::shared_ptr<RulesEngine::GameController>& GameController() const { return _gameController; }
  // Defined beside the screen itself, as the cast needs the complete type.
  Tessivar::GameScreen* GameScreen() const;  // none when somebody else announces it
  // Whether it is about the screen that a component belongs to: while scenes change there are two.
  bool Concerns(const Engine::Component& component) const;

 private:
  // Shared, so the game lives at least as long as this message about it.
  std::shared_ptr<RulesEngine::GameController> _gameController;
};

// --- Of the person at the device

class LocalHumanPlayerCurrentCombinationDidChangeNotification : public Notification {
 public:
  static constexpr auto identifier = "LocalHumanPlayerCurrentCombinationDidChangeNotification";
  // The subject is the player rather than a game, so an observer can tell whose selection has
  // changed.
  LocalHumanPlayerCurrentCombinationDidChangeNotification(Engine::Entity* player,
                                                          RulesEngine::Hand::Combination currentCombination)
      : Notification(identifier, player), _currentCombination(currentCombination) {}
  RulesEngine::Hand::Combination CurrentCombination() const { return _currentCombination; }

 private:
  RulesEngine::Hand::Combination _currentCombination;
};

class LocalHumanPlayerAllowedCombinationsDidChangeNotification : public Notification {
 public:
  static constexpr auto identifier = "LocalHumanPlayerAllowedCombinationsDidChangeNotification";
  using Combinations = std::optional<std::set<RulesEngine::Hand::Combination>>;  // none: it is not his turn
  // None and an empty set are different things: none means that it isn't his turn, an empty set
  // that it is but no combination is allowed.
  LocalHumanPlayerAllowedCombinationsDidChangeNotification(Engine::Entity* player, Combinations allowedCombinations)
      : Notification(identifier, player), _allowedCombinations(std::move(allowedCombinations)) {}
  // Check that there is a value before reading the set.
  const Combinations& AllowedCombinations() const { return _allowedCombinations; }

 private:
  Combinations _allowedCombinations;
};

// A short text for the person at the device. It is asked for again when the language changes.
class LocalPlayerMessageNotification : public Notification {
 public:
  static constexpr auto identifier = "LocalPlayerMessageNotification";
  using Words = std::function<std::string()>;
  // There must be a function in it: Message() calls it without a check, and an empty std::function
  // throws.
  LocalPlayerMessageNotification(Engine::Entity* sender, Words words)
      : Notification(identifier, sender), _words(std::move(words)) {}
  // Makes the text anew on each call, so it follows the language of that moment.
  std::string Message() const { return _words(); }
  // For whoever keeps the message on display and asks again later. What the function has captured
  // must live as long as such a copy.
  const Words& InAnyLanguage() const { return _words; }

 private:
  Words _words;
};

// The player chose kinds of combinations by name: the first of them that he may play is to be selected.
class QuickRulesDidSelectCombinationsNotification : public Notification {
 public:
  static constexpr auto identifier = "QuickRulesDidSelectCombinationsNotification";
  QuickRulesDidSelectCombinationsNotification(Engine::Entity* sender,
                                              std::vector<RulesEngine::Hand::Combination> combinations)
      : Notification(identifier, sender), _combinations(std::move(combinations)) {}
  // The order counts. If the first of two kinds isn't allowed but the second is, the second is to
  // be selected; if both are, the first.
  const std::vector<RulesEngine::Hand::Combination>& Combinations() const { return _combinations; }

 private:
  std::vector<RulesEngine::Hand::Combination> _combinations;
};

}  // namespace Tessivar
