// How moves that are made here reach the server.
#include <fmt/format.h>

#include <algorithm>

#include "engine/core/Jobs.h"
#include "foundation/EventManager.h"
#include "online/OnlineGameBridge.h"
#include "server/OstrelayHelper.h"

namespace Tessivar {

// Carries a finished move to Commit by value, so that the controller it was read from isn't needed
// on the main thread.
struct OnlineGameBridge::Move {
  GameWorkflow::Commit commit;
  std::vector<com::velmarch::FinalScore> finalScores;  // once the game is over
  std::string description;
  SharedContext context;  // of which it is the only one
};

namespace {

using RulesEngine::GameController;

// Ids are one above the index of the player, so index 0 goes out as 1. Without a current game set
// the list stays empty.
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
    // The size already counts the new entry, so ranks begin at 1. Scores of 30, 10, 10 and 20 put
    // players 2, 3, 4 and 1 on ranks 1 to 4: equals get different ranks.
    score.set_game_rank(static_cast<int32_t>(scores.size()));
    score.set_game_score(static_cast<float>(player->Score()));
  }
  return scores;
}

}  // namespace

void OnlineGameBridge::OnMoveSubmitted(const SharedContext& context) {
  if (context->isMoveSent) return;
  _isMoveUnconfirmed = true;
  // The replay is saved into a string, so the second run shares nothing with the game at the
  // table. Since that string holds the whole state, settings, players and colours can be left out.
  SendAhead(context, {context->gameId, context->gameController->Replay().Save().SerializeAsString(), {}, {}, {}}, true);
}

void OnlineGameBridge::SendAhead(const SharedContext& context, OnlineGameRecord record, bool isMoveInRecord) {
  auto ahead = MakeContext(context->gameId, !isMoveInRecord, !isMoveInRecord, Purpose::AheadOfTable);
  // Through this link SendLastEventToServer books the move on the context of the table, and both
  // runs share one isMoveSent.
  ahead->table = context;
  PlayInBackground(ahead, std::move(record));
}

void OnlineGameBridge::SendLastEventToServer(Engine::Ref<OnlineGameBridge> self, const SharedContext& context,
                                             GameController& controller, RulesEngine::Replay& replay,
                                             const Player& player) {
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
  move.context = context->table ? context->table : context;
  // Commit changes plain members of the bridge, so it belongs on the main thread. From elsewhere
  // it goes through the event queue, and self is tested when the event runs.
  if (Engine::Jobs::IsMainThread()) {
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

// The table makes the same move as whatever runs ahead of it: it leaves with the first of them.
void OnlineGameBridge::Commit(const Move& move) {
  // The flag lies in the shared context, so even a const Move can set it. The first to arrive sets
  // it and goes on; the second finds it set and sends nothing.
  if (std::exchange(move.context->isMoveSent, true)) return;
  Diagnose("SendLastEventToServer", "Send Last Event To Server", [&] { return move.description; });
  int64_t gameId = move.commit.gameId;
  // A move made for somebody else, or in a game that was left meanwhile, still goes to the server
  // but leaves the state of the table alone.
  bool isAtTable = move.context->purpose == Purpose::Table && gameId == _currentGameId;
  if (isAtTable) {
    _isMoveUnconfirmed = true;
    // When the server reports this same turn through GameStateUpdated, the stage is equal and
    // Advance refuses it, so the player's own move isn't shown to him again.
    Advance({move.commit.turnIndex, false});
  }
  if (!IsAuthenticated()) return;  // the next sign-in brings the game as the server knows it
  // Takes copies of what the answer needs, because the Move may be gone by then.
  auto onCommited = [self = Engine::Ref<OnlineGameBridge>(this), gameId, isAtTable,
                     isLast = !move.finalScores.empty()](OptionalErrorCode error) {
    if (error) {
      QlorLogger::Warning(kModuleName, [&] {
        return fmt::format("Failed to CommitAction for game #{:X} ({})", gameId, OstrelayHelper::NameOf(*error));
      });
    }
    if (!self) return;
    // Compared anew, as another game may have become current while the request was under way.
    bool isCurrent = self->_currentGameId == gameId;
    if (error && isCurrent) {
      // The stage was raised for the move that has now failed. Left there, it would make Advance
      // refuse the states up to that turn.
      self->_stage = {};
      self->ReloadCurrentGame();
    }
    if (error) return;
    if (isAtTable && isCurrent) self->_isMoveUnconfirmed = false;
    if (isLast) self->ConfirmOutcome(gameId);  // he may have seen it before, and left
  };
  _manager->GameWorkflow()->CommitAction(onCommited, move.commit);
  // Follows the commit directly instead of waiting for onCommited; the last state is handed over
  // before the scores.
  if (!move.finalScores.empty()) _manager->GameWorkflow()->GameOver({}, gameId, move.finalScores);
}

}  // namespace Tessivar
