// How moves that are made here reach the server.
#include <fmt/format.h>

#include <algorithm>

#include "engine/core/Jobs.h"
#include "foundation/EventManager.h"
#include "online/OnlineGameBridge.h"
#include "server/OstrelayHelper.h"

namespace Tessivar {

struct OnlineGameBridge::Move {
  GameWorkflow::Commit commit;
  std::vector<com::velmarch::FinalScore> finalScores;  // once the game is over
  std::string description;
  bool isAtTable = false;
};

namespace {

using RulesEngine::GameController;

GameWorkflow::LocalIds NextPlayerIds(const GameController& controller) {
  GameWorkflow::LocalIds ids;
  auto* gameSet = controller.Game()->GameSet();  // none after the last move of the game
  if (!gameSet) return ids;
  for (auto* player : gameSet->NextPlayers()) ids.push_back(controller.IndexOfPlayer(player) + 1);
  return ids;
}

// The fewest points win; of equals, who sits first.
std::vector<com::velmarch::FinalScore> FinalScores(const GameController& controller) {
  std::vector<const RulesEngine::Player*> players;
  for (auto& seat : controller.PlayerGameDatas()) players.push_back(seat.player.get());
  std::stable_sort(players.begin(), players.end(), [](auto* a, auto* b) { return a->Score() < b->Score(); });
  std::vector<com::velmarch::FinalScore> scores;
  for (auto* player : players) {
    auto& score = scores.emplace_back();
    score.set_player_id(controller.IndexOfPlayer(player) + 1);
    score.set_game_rank(static_cast<int32_t>(scores.size()));
    score.set_game_score(static_cast<float>(player->Score()));
  }
  return scores;
}

}  // namespace

void OnlineGameBridge::SendLastEventToServer(Engine::Ref<OnlineGameBridge> self, GameController& controller,
                                             RulesEngine::Replay& replay, const Player& player) {
  Move move;
  auto& commit = move.commit;
  commit.gameId = controller.Game()->GameId();
  commit.localPlayerId = controller.IndexOfPlayer(&player) + 1;
  commit.nextState = replay.Save().SerializeAsString();
  commit.nextPlayerIds = NextPlayerIds(controller);
  commit.nextSummaryData = replay.StateSummary().SerializeAsString();
  commit.turnIndex = static_cast<int32_t>(replay.ActionsCount());
  if (controller.Game()->IsOver()) move.finalScores = FinalScores(controller);
  move.description = fmt::format("game: #{:X}\n#{} player: {} seat:{}\nturn: {}\nnext players: {}", commit.gameId,
                                 commit.localPlayerId, player.Name(), controller.SeatOfPlayer(&player),
                                 commit.turnIndex, fmt::join(commit.nextPlayerIds, ", "));
  move.isAtTable = Engine::Jobs::IsMainThread();
  if (move.isAtTable) {
    if (self) self->Commit(move);
  } else {
    EventManager::QueueEvent([self, move = std::move(move)] {
      if (self) self->Commit(move);
    });
  }
}

void OnlineGameBridge::InvalidSendLastEventToServer(const GameController& controller, const Player& player) {
  QlorTester::ReportError(
      kModuleName,
      [&] {
        return fmt::format("Forbidden try to SendLastEventToServer {} in {:X}", player.Name(),
                           controller.Game()->GameId());
      },
      4);
}

void OnlineGameBridge::Commit(const Move& move) {
  Diagnose("SendLastEventToServer", "Send Last Event To Server", [&] { return move.description; });
  int64_t gameId = move.commit.gameId;
  if (move.isAtTable) _isMoveUnconfirmed = true;
  if (!IsAuthenticated()) return;  // the next sign-in brings the game as the server knows it
  auto onCommited = [self = Engine::Ref<OnlineGameBridge>(this), gameId,
                     isAtTable = move.isAtTable](OptionalErrorCode error) {
    if (error) {
      QlorLogger::Warning(kModuleName, [&] {
        return fmt::format("Failed to CommitAction for game #{:X} ({})", gameId, OstrelayHelper::NameOf(*error));
      });
    }
    if (!self || self->_currentGameId != gameId) return;
    if (error) return self->ReloadCurrentGame();
    if (isAtTable) self->_isMoveUnconfirmed = false;
  };
  _manager->GameWorkflow()->CommitAction(onCommited, move.commit);
  if (!move.finalScores.empty()) _manager->GameWorkflow()->GameOver({}, gameId, move.finalScores);
}

}  // namespace Tessivar
