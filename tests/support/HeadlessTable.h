/*
 * Plays online games without a screen and prepares the tables and records for them. HeadlessTable
 * queues the contexts it is handed, and each call of Play either takes over the next one or makes
 * at most one move for its account, so a test calls it again and again until IsOver. TableFor
 * makes a configuration whose deals follow from a seed. GameUpTo plays a configuration with random
 * moves until a chosen moment and keeps the record and the player in turn.
 */
#pragma once

#include <algorithm>
#include <deque>

#include "online/OnlineGameBridge.h"
#include "online/OnlineGameSetupDataModel.h"
#include "rules/Croupier.h"
#include "tests/support/Playout.h"

// A table without a screen: what it is given is played as fast as it comes.
struct HeadlessTable : Tessivar::BridgedTable {
  using GameController = Tessivar::RulesEngine::GameController;
  int32_t account;
  // Contexts not yet taken over. Play takes one a call from the front, so they are played in the
  // order they came.
  std::deque<std::shared_ptr<GameController>> waiting;
  std::shared_ptr<GameController> game;
  Tessivar::GameScreen::Clocks clocks;
  Notice notice = Notice::None;
  // When false, Play still runs steps and takes over contexts, but makes no move.
  bool isPlaying = true;

  explicit HeadlessTable(int32_t newAccount) : account(newAccount) {}
  bool IsLoaded() const override { return true; }
  void PushNextContext(std::shared_ptr<GameController> next, Tessivar::GameScreen::Clocks newClocks, bool) override {
    waiting.push_back(std::move(next));
    // These belong to the newest context, even while older ones still wait.
    clocks = std::move(newClocks);
  }
  void SetNotice(Notice newNotice) override { notice = newNotice; }

  // A person in a hurry: he always gets rid of as many cards as he may.
  void Play() {
    while (game && game->HasGameActions()) game->ExecuteNextGameAction();
    // A waiting context goes before a move, because it replaces the game that a move would be made
    // in. Its own steps run at the start of the next call, before anybody is asked.
    if (!waiting.empty()) {
      game = std::move(waiting.front());
      waiting.pop_front();
      game->ReplayRemainingActions();
      return;
    }
    bool isCovered = notice != Notice::None;
    // Stays null without a game, while a notice covers the table, or when nobody is asked; then
    // the call ends without a move.
    auto* player = game && isPlaying && !isCovered && game->IsCurrentPlayerAsked() ? game->CurrentPlayer() : nullptr;
    // Leaves the turns of others alone: when several tables show the same game, only the one whose
    // account is in turn moves.
    if (!player || game->PlayerGameDataForPlayer(player)->playerDescriptor->QuenlorId() != account) return;
    auto& allowed = game->AllowedCombinations();
    if (allowed.empty()) return game->Pass();
    // Among equally long combinations the first wins: with counts 1, 3, 3 it is the second entry.
    player->HandToPlay() =
        *std::max_element(allowed.begin(), allowed.end(), [](auto& a, auto& b) { return a.Count() < b.Count(); });
    Tessivar::RulesEngine::HasFlag(*player->MustPlay(), Tessivar::RulesEngine::PlayType::GiveCard)
        ? game->GiveSelectedCard()
        : game->PlaySelectedHand();
  }
  // A game that has ended is not enough: steps may still be left to run, or a newer context may be
  // waiting to replace it.
  bool IsOver() const { return game && game->Game()->IsOver() && !game->HasGameActions() && waiting.empty(); }
  std::vector<uint32_t> Scores() const {
    std::vector<uint32_t> scores;
    for (auto& seat : game->PlayerGameDatas()) scores.push_back(seat.player->Score());
    return scores;
  }
};

// The deals of this seed make a short game.
inline Tessivar::async::GameConfiguration TableFor(
    std::array<Tessivar::RulesEngine::PlayerDescriptor::PlayerType, 4> types, uint32_t seed = 1) {
  using namespace Tessivar;
  using PlayerType = RulesEngine::PlayerDescriptor::PlayerType;
  OnlineGameSetupDataModel model("Online.Test");
  for (int32_t seat = 0; seat < 4; ++seat) {
    auto type = types[static_cast<size_t>(seat)];
    type == PlayerType::Human ? model.SetHumanPlayer(seat, 0) : model.SetBot(seat, type);
  }
  auto configuration = *model.GenerateGameConfiguration();
  // The seed is inside the serialized settings, so they are read, changed and written back before
  // the first player is worked out from the same seed.
  auto settings = *OnlineGameSettings::Read(configuration.data());
  settings.set_seed(seed);
  configuration.set_data(settings.SerializeAsString());
  LCGRandomGenerator generator(seed);
  // Croupier gives a seat, but the configuration wants a player, counted from 1. If seat 2 is
  // first and holds player index 3, first_player becomes 4.
  int32_t first = RulesEngine::Croupier::FirstPlayerIndex(RulesEngine::GameBox(), generator);
  configuration.set_first_player(static_cast<int32_t>(settings.seat_to_player_index(first)) + 1);
  return configuration;
}

// A record of a game at this table up to a moment, and whose turn it is then, as the server tells him. Empty when the
// moment never comes.
struct GameUpTo {
  using Player = Tessivar::RulesEngine::Player;
  // The first two players of the table are people.
  using Moment = bool (*)(const Tessivar::RulesEngine::Game& game, Player& first, Player& second);
  std::string state;
  // Counted from 1, so 0 means that the moment never came.
  int32_t firstPlayer = 0;

  GameUpTo(const Tessivar::async::GameConfiguration& configuration,
           const Tessivar::OnlineGameBridge::OnlinePlayers& players, Moment isThere = IsNearlyLost) {
    using namespace Tessivar;
    auto begun = OnlineGameRecord{1, "", configuration.data(), players, {}}.Read();
    auto& seats = begun->settings->seatToPlayerIndex;
    RulesEngine::Replay record;
    Playout playout;
    playout.Start(begun->settings->seed, &record);
    auto& game = playout.Current();
    // Turns seatToPlayerIndex around: with seats {2, 0, 3, 1}, player 0 is found at seat 1.
    auto seatOf = [&](uint32_t index) { return std::find(seats.begin(), seats.end(), index) - seats.begin(); };
    // The generator has a fixed seed, so the same configuration leads to the same moves every
    // time. The moment is tested before each move, so it may already be there at the start.
    for (LCGRandomGenerator random(1); !isThere(game, *game.Players()[seatOf(0)], *game.Players()[seatOf(1)]);) {
      playout.PlayRandomMove(random);
      if (game.IsOver()) return;
    }
    record.SetGameId(1);
    record.SetRulesEngineVersion(RulesEngine::Replay::kRulesEngineVersion);
    record.SetSettings(begun->replay.Settings());
    record.SetStateSummary(begun->replay.StateSummary());
    state = record.Save().SerializeAsString();
    // From the current player back to his seat, and from there to his index: with seats {2, 0, 3,
    // 1}, seat 2 holds player 3, which makes 4.
    auto& inTurn = game.Players();
    auto seat = std::find(inTurn.begin(), inTurn.end(), game.CurrentPlayer()) - inTurn.begin();
    firstPlayer = static_cast<int32_t>(seats[static_cast<size_t>(seat)]) + 1;
  }

  // Somebody has not much to lose.
  static bool IsNearlyLost(const Tessivar::RulesEngine::Game& game, Player&, Player&) {
    auto& players = game.Players();
    return std::any_of(players.begin(), players.end(), [](auto* player) { return player->Score() >= 85; });
  }
  // The first player ends the set with his next move, and the second one loses it.
  static bool IsSetNearlyWon(const Tessivar::RulesEngine::Game& game, Player& first, Player& second) {
    auto& players = game.Players();
    // The second player must hold strictly more cards than everybody else: if he has 5, another
    // hand of 5 spoils the moment.
    auto isBetter = [&](auto* player) { return player == &second || player->Hand().Count() < second.Hand().Count(); };
    return game.CurrentPlayer() == &first && first.Hand().Count() == 1 &&
           first.MustPlay() == Tessivar::RulesEngine::PlayType::PlayHand &&
           std::all_of(players.begin(), players.end(), isBetter);
  }
  // The second player's score and the cards left in his hand must reach 100: 92 points with 8
  // cards will do, with 7 they won't.
  static bool IsGameNearlyWon(const Tessivar::RulesEngine::Game& game, Player& first, Player& second) {
    return IsSetNearlyWon(game, first, second) && second.Score() + second.Hand().Count() >= 100;
  }
};
