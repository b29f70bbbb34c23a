/*
 * Lets four bots play a game by passing what the game reports on to them. The callbacks keep whose
 * move it is, what lies on the table and who receives a card; AskForMove turns this state into the
 * matching question for the bots. Their answers come in through Pass, PlayHand and GiveCard, which
 * apply them through Playout or, while _notes has a value, only write them down.
 */
#pragma once

#include <array>
#include <optional>
#include <utility>

#include "bots/BotManager.h"
#include "tests/support/Playout.h"

// A game of the rules in which every seat is played by a bot. It asks them as a game controller does, one move at a
// time, without an application: each decision has ended when the call returns.
class BotTable : public Playout, public Tessivar::RulesEngine::IContext {
 public:
  using BotManager = Tessivar::RulesEngine::BotManager;
  using BotType = BotManager::BotType;

  BotTable(uint32_t seed, std::array<BotType, 4> types, bool isTutorial = false) : _types(types) {
    // Start has to be called here and not by the base's constructor: only now do the game's
    // callbacks reach these overrides, and GameDidStart reads _types.
    Start(seed, nullptr, isTutorial);
  }

  Player* CurrentPlayer() const override { return _current; }
  BotManager& ManagerOf(const Player* player) { return *_managers[SeatOf(player)]; }

  // Returns whether the bot moved.
  bool AskForMove() {
    using Tessivar::RulesEngine::PlayType;
    uint32_t before = MovesCount();
    // Kept in a local variable, because the callbacks of the move change _current while the bots
    // are still being told. MustPlay has to hold a value, so somebody must be expected to move.
    Player* player = _current;
    switch (*player->MustPlay()) {
      case PlayType::GiveBestCard:
        player->GiveBestCard(_recipient);
        break;
      case PlayType::GiveCard:
        Tell([&](BotManager& bot) { bot.MustGiveCard(player, _recipient); });
        break;
      case PlayType::PlayM1:
        Tell([&](BotManager& bot) { bot.MustPlayM1(player, Table()); });
        break;
      case PlayType::Pass:
        Tell([&](BotManager& bot) { bot.MustPass(player); });
        break;
      case PlayType::PlayHand:
        Tell([&](BotManager& bot) { bot.MustPlayHand(player, Table(), _nextPlayerHasOneCard); });
        break;
      default:
        Tell([&](BotManager& bot) { bot.MustPlayHandOrPass(player, Table(), _nextPlayerHasOneCard); });
    }
    // Neither no move nor two moves count as an answer: exactly one has to be added.
    return MovesCount() == before + 1;
  }

  // What the bot would do: the moves that it submits, as "pass" or the names of the cards. None is applied.
  std::vector<std::string> AskOnly() {
    return Note([this] { AskForMove(); });
  }
  template <class Ask>
  std::vector<std::string> Note(Ask ask) {
    _notes.emplace();
    ask();
    // No move was applied, so _current is still the player who was asked; the next question starts
    // with an empty hand to play.
    _current->HandToPlay().Clear();
    // Hands the notes over and, in the same step, lets moves be applied again.
    return *std::exchange(_notes, std::nullopt);
  }

  // Returns false when somebody stopped moving.
  bool PlayToTheEnd() {
    while (!Current().IsOver()) {
      if (!AskForMove()) return false;
    }
    return true;
  }

  void Pass(Player* player) override { _notes ? _notes->push_back("pass") : Playout::Pass(player); }
  void PlayHand(Player* player, const Hand& hand) override {
    _notes ? _notes->push_back(NamesOf(hand.Set())) : Playout::PlayHand(player, hand);
  }
  void GiveCard(Player* player, const Card* card, Player* recipient) override {
    _notes ? _notes->push_back(NamesOf(card)) : Playout::GiveCard(player, card, recipient);
  }

  void GameDidStart(Game* game) override {
    // Shares no ownership: this pointer deletes nothing and must not be used after the game has
    // ended its life, and a weak_ptr made from it is expired at once. The players below are handed
    // over in the same way.
    auto shared = std::shared_ptr<Game>(std::shared_ptr<void>(), game);  // the table owns it
    for (size_t seat = 0; seat < _types.size(); ++seat) {
      std::shared_ptr<Player> player(std::shared_ptr<void>(), game->Players()[seat]);
      _managers.push_back(std::make_unique<BotManager>(_types[seat], shared, player));
    }
  }
  void GameSetDidStart(Game* game, GameSet*, GameTurn*, Player* next) override {
    // Set before the bots are told, since they can ask this context for CurrentPlayer during the
    // call.
    _current = next ? next : game->CurrentPlayer();
    Tell([&](BotManager& bot) { bot.GameSetDidStart(*this); });
  }
  void GameTurnDidStart(Game*, GameSet*, GameTurn*, Player* next) override {
    _current = next;
    Tell([&](BotManager& bot) { bot.GameTurnDidStart(*this); });
  }
  void GameTurnDidProgress(Game*, GameSet*, GameTurn*, Player* next) override {
    _current = next;
    Tell([&](BotManager& bot) { bot.GameTurnDidProgress(*this); });
  }
  void PlayerDidPlay(Game*, GameSet*, GameTurn*, Player* player, const Hand& hand, bool noMoreCards) override {
    Tell([&](BotManager& bot) { bot.PlayerDidPlay(*this, player, hand, noMoreCards); });
  }
  void PlayerDidPass(Game*, GameSet*, GameTurn*, Player* player) override {
    Tell([&](BotManager& bot) { bot.PlayerDidPass(*this, player); });
  }
  void PlayerIsExpectedToPlay(Game* game, GameSet* set, GameTurn* turn, Player* player,
                              const PlayExpectation& expectation) override {
    Playout::PlayerIsExpectedToPlay(game, set, turn, player, expectation);
    _current = player;
    // A copy, so that it can be used after the callback. An empty hand stands for no cards on the
    // table, and Table turns it into null for the bots.
    _table = expectation.tableCards ? *expectation.tableCards : Hand();
    _nextPlayerHasOneCard = expectation.nextPlayerHasOneCard;
  }
  void PlayerIsExpectedToGiveCard(Game* game, GameSet* set, Player* player, Player* recipient, bool best) override {
    Playout::PlayerIsExpectedToGiveCard(game, set, player, recipient, best);
    _current = player;
    _recipient = recipient;
  }

 protected:
  const Hand* Table() const { return _table.Empty() ? nullptr : &_table; }

 private:
  template <class Call>
  void Tell(Call call) {
    for (auto& manager : _managers) call(*manager);
  }
  size_t SeatOf(const Player* player) {
    auto& players = Current().Players();
    // A player who isn't in this game gives the number of players, which is no seat and must not
    // be used as an index.
    return std::find(players.begin(), players.end(), player) - players.begin();
  }

  static std::string NamesOf(Tessivar::RulesEngine::CardSet cards) {
    std::string names;
    for (const Card* card : cards) {
      names += (names.empty() ? "" : " ") + std::to_string(card->value) + Card::GetColorString(card->color);
    }
    return names;
  }

  std::array<BotType, 4> _types;
  std::optional<std::vector<std::string>> _notes;
  std::vector<std::unique_ptr<BotManager>> _managers;
  Player* _current = nullptr;
  Player* _recipient = nullptr;
  Hand _table;
  bool _nextPlayerHasOneCard = false;
};
