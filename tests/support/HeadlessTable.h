#pragma once

#include <algorithm>
#include <deque>

#include "online/OnlineGameBridge.h"
#include "online/OnlineGameSetupDataModel.h"
#include "rules/Croupier.h"

// A table without a screen: what it is given is played as fast as it comes.
struct HeadlessTable : Tessivar::BridgedTable {
  using GameController = Tessivar::RulesEngine::GameController;
  int32_t account;
  std::deque<std::shared_ptr<GameController>> waiting;
  std::shared_ptr<GameController> game;
  Tessivar::GameScreen::Clocks clocks;
  Notice notice = Notice::None;
  bool isPlaying = true;

  explicit HeadlessTable(int32_t newAccount) : account(newAccount) {}
  bool IsLoaded() const override { return true; }
  void PushNextContext(std::shared_ptr<GameController> next, Tessivar::GameScreen::Clocks newClocks) override {
    waiting.push_back(std::move(next));
    clocks = std::move(newClocks);
  }
  void SetNotice(Notice newNotice) override { notice = newNotice; }

  // A person in a hurry: he always gets rid of as many cards as he may.
  void Play() {
    while (game && game->HasGameActions()) game->ExecuteNextGameAction();
    if (!waiting.empty()) {
      game = std::move(waiting.front());
      waiting.pop_front();
      game->ReplayRemainingActions();
      return;
    }
    bool isCovered = notice != Notice::None;
    auto* player = game && isPlaying && !isCovered && game->IsCurrentPlayerAsked() ? game->CurrentPlayer() : nullptr;
    if (!player || game->PlayerGameDataForPlayer(player)->playerDescriptor->QuenlorId() != account) return;
    auto& allowed = game->AllowedCombinations();
    if (allowed.empty()) return game->Pass();
    player->HandToPlay() =
        *std::max_element(allowed.begin(), allowed.end(), [](auto& a, auto& b) { return a.Count() < b.Count(); });
    Tessivar::RulesEngine::HasFlag(*player->MustPlay(), Tessivar::RulesEngine::PlayType::GiveCard)
        ? game->GiveSelectedCard()
        : game->PlaySelectedHand();
  }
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
  auto settings = *OnlineGameSettings::Read(configuration.data());
  settings.set_seed(seed);
  configuration.set_data(settings.SerializeAsString());
  LCGRandomGenerator generator(seed);
  int32_t first = RulesEngine::Croupier::FirstPlayerIndex(RulesEngine::GameBox(), generator);
  configuration.set_first_player(static_cast<int32_t>(settings.seat_to_player_index(first)) + 1);
  return configuration;
}

// A record of a game at this table in which somebody has lost nearly all, and whose turn it is, as the server tells
// him.
struct NearlyLostGame {
  std::string state;
  int32_t firstPlayer = 0;

  NearlyLostGame(const Tessivar::async::GameConfiguration& configuration,
                 const Tessivar::OnlineGameBridge::OnlinePlayers& players) {
    Tessivar::OnlineGameRecord record{1, "", configuration.data(), players, {}};
    auto opaque = record.Read();
    HeadlessTable table(0);
    auto game = std::make_shared<HeadlessTable::GameController>();
    using PlayerDescriptor = Tessivar::RulesEngine::PlayerDescriptor;
    for (auto& player : opaque->settings->playerGameData) {
      player.playerDescriptor = std::make_shared<PlayerDescriptor>(PlayerDescriptor::PlayerType::Human, "Player", 0);
    }
    game->StartWithState(opaque->settings, opaque->replay, true, true);
    table.PushNextContext(game, {});
    auto isNearlyLost = [&] {
      auto& seats = game->PlayerGameDatas();
      return std::any_of(seats.begin(), seats.end(), [](auto& seat) { return seat.player->Score() >= 60; });
    };
    while (!isNearlyLost()) table.Play();
    while (game->HasGameActions()) game->ExecuteNextGameAction();
    state = game->Replay().Save().SerializeAsString();
    firstPlayer = game->IndexOfPlayer(game->CurrentPlayer()) + 1;
  }
};
