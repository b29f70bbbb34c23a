#pragma once

#include <array>

#include "bots/BotManager.h"
#include "tests/support/Playout.h"

// A game of the rules in which every seat is played by a bot. It asks them as a game controller does, one move at a
// time, without an application: each decision has ended when the call returns.
class BotTable : public Playout, public Tessivar::RulesEngine::IContext {
 public:
  using BotManager = Tessivar::RulesEngine::BotManager;
  using BotType = BotManager::BotType;

  BotTable(uint32_t seed, std::array<BotType, 4> types) : _types(types) { Start(seed); }

  Player* CurrentPlayer() const override { return _current; }
  BotManager& ManagerOf(const Player* player) { return *_managers[SeatOf(player)]; }

  // Returns whether the bot moved.
  bool AskForMove() {
    using Tessivar::RulesEngine::PlayType;
    uint32_t before = MovesCount();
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
    return MovesCount() == before + 1;
  }

  // Returns false when somebody stopped moving.
  bool PlayToTheEnd() {
    while (!Current().IsOver()) {
      if (!AskForMove()) return false;
    }
    return true;
  }

  void GameDidStart(Game* game) override {
    auto shared = std::shared_ptr<Game>(std::shared_ptr<void>(), game);  // the table owns it
    for (size_t seat = 0; seat < _types.size(); ++seat) {
      std::shared_ptr<Player> player(std::shared_ptr<void>(), game->Players()[seat]);
      _managers.push_back(std::make_unique<BotManager>(_types[seat], shared, player));
    }
  }
  void GameSetDidStart(Game* game, GameSet*, GameTurn*, Player* next) override {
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
    _table = expectation.tableCards ? *expectation.tableCards : Hand();
    _nextPlayerHasOneCard = expectation.nextPlayerHasOneCard;
  }
  void PlayerIsExpectedToGiveCard(Game*, GameSet*, Player* player, Player* recipient, bool) override {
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
    return std::find(players.begin(), players.end(), player) - players.begin();
  }

  std::array<BotType, 4> _types;
  std::vector<std::unique_ptr<BotManager>> _managers;
  Player* _current = nullptr;
  Player* _recipient = nullptr;
  Hand _table;
  bool _nextPlayerHasOneCard = false;
};
