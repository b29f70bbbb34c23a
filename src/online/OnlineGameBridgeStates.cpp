// How states that the server sends become games that can be shown, or played on.
#include <fmt/format.h>

#include "engine/core/Jobs.h"
#include "engine/core/Log.h"
#include "foundation/EventManager.h"
#include "online/OnlineGameBridge.h"
#include "rules/TessivarProtoExtensions.h"
#include "server/OstrelayHelper.h"

namespace Tessivar {

using PlayerDescriptor = RulesEngine::PlayerDescriptor;
using PlayerType = PlayerDescriptor::PlayerType;

namespace {

// Whoever is asked to move plays at once.
void GiveToBots(RulesEngine::GameSettings& settings) {
  // Puts a new descriptor in place of the old one instead of changing it, so whatever else shares
  // the old pointer is unaffected. Name and id are kept; players who resolve to anything but Human
  // are skipped.
  for (auto& data : settings.playerGameData) {
    auto& person = *data.playerDescriptor;
    if (person.ResolvedType() != PlayerType::Human) continue;
    data.playerDescriptor = std::make_shared<PlayerDescriptor>(PlayerType::Rabbit, PlayerType::Rabbit,
                                                               person.Nickname(), person.QuenlorId());
  }
}

std::string ListOf(const google::protobuf::RepeatedField<int32_t>& ids) {
  return fmt::format("{}", fmt::join(ids, ", "));
}

std::string ListOf(const OnlineGameBridge::OnlinePlayers& players) {
  std::string lines;
  for (int i = 0; i < players.size(); ++i) {
    // Counts from 1, to match the player ids in the other lines of the log.
    lines += fmt::format("\n#{} {} - {}", i + 1, players[i].name(), players[i].w_w_w_id());
  }
  return lines;
}

}  // namespace

// --- Who plays

std::optional<TessivarProto::Settings> OnlineGameBridge::FinalizeSettings(const TessivarProto::Settings& initial,
                                                                          const OnlinePlayers& players) {
  // Places for people are counted by public type, arrivals by a positive id. Three entries of
  // which one has id 0 count as two arrivals, and fit settings with two places for people.
  auto places = std::count_if(initial.players().begin(), initial.players().end(), OnlineGameSettings::IsForPeople);
  auto came = std::count_if(players.begin(), players.end(), [](auto& player) { return player.w_w_w_id() > 0; });
  auto describe = [&] {
    auto shown = OnlineGameSettings::Disclosed(initial);
    return fmt::format("FinalizeSettings mismatch humanOrUnknownCount:{} onlinePlayersCount:{}\n{}", places, came,
                       RulesEngine::TessivarProtoExtensions::PrettyPrint(&shown, 0));
  };
  // On a mismatch there are no settings at all, and so GenerateOpaqueState gives no replay: a game
  // with an empty or surplus place isn't started.
  if (!QlorTester::Test(places == came, Severity::Error, kModuleName, describe, 5)) return std::nullopt;
  auto settings = initial;
  // Pairs place and arrival by index. This relies on AreUsable, which demands that places for
  // people come before those of bots; a bot's place is left as it was.
  for (int i = 0; i < std::min(settings.players_size(), players.size()); ++i) {
    auto& player = *settings.mutable_players(i);
    if (!OnlineGameSettings::IsForPeople(player)) continue;
    OnlineGameSettings::SetPlayer(player, PlayerType::Human, players[i].name(), players[i].w_w_w_id());
  }
  return settings;
}

OnlineGameBridge::PlayerDescriptors OnlineGameBridge::GeneratePlayerDescriptors(const TessivarProto::Settings& settings,
                                                                                const OnlinePlayers& players) {
  PlayerDescriptors descriptors;
  // The result is in the order of the seats, while settings and players are in the order of the
  // players. With seats mapped to 2, 0, 3, 1, the first descriptor is that of player index 2.
  for (auto seated : settings.seat_to_player_index()) {
    auto index = static_cast<int>(seated);
    auto& player = settings.players(index);
    bool isForPeople = OnlineGameSettings::IsForPeople(player);
    // Whoever has come takes precedence over what the settings say about his place.
    if (isForPeople && index < players.size()) {
      descriptors.push_back(
          std::make_shared<PlayerDescriptor>(PlayerType::Human, players[index].name(), players[index].w_w_w_id()));
    } else if (isForPeople && player.global_id() <= 0) {
      // A place for people that nobody has taken yet: with two arrivals, index 2 ends up here
      // unless the settings already hold a positive id for it.
      descriptors.push_back(std::make_shared<PlayerDescriptor>(PlayerType::Unknown, player.name(), -1));
    } else {
      // Bots, and people whom the settings already name. This name comes from the settings, so
      // ShownName shortens it and removes control characters.
      descriptors.push_back(std::make_shared<PlayerDescriptor>(
          static_cast<PlayerType>(player.public_type()), static_cast<PlayerType>(player.resolved_type()),
          OnlineGameSettings::ShownName(player.name()), player.global_id()));
    }
  }
  return descriptors;
}

// --- To the table

// On the pool: an error that came out of here would be the end of the program.
bool OnlineGameBridge::Rebuild(const GameContext& context, const OnlineGameRecord& record) {
  try {
    auto state = record.Read();
    if (!state) return false;
    // Has to happen before StartWithState, which receives these settings.
    if (context.purpose == Purpose::ForOthers) GiveToBots(*state->settings);
    QlorLogger::Info("OnlineGameBridge", [&] {
      return fmt::format("Reload replayLastAction:{}  currentPlayerMustPlay:{}", context.replayLastAction,
                         context.currentPlayerMustPlay);
    });
    auto& controller = *context.gameController;
    bool isPlayable = controller.StartWithState(state->settings, state->replay, context.replayLastAction,
                                                context.currentPlayerMustPlay, context.gameId);
    // A game for the table is only started here, and OnReloaded takes it from there. The other
    // purposes have no such next step, so their remaining actions are sent at once, on this
    // thread.
    if (isPlayable && context.purpose != Purpose::Table) controller.SendRemainingActions();
    return isPlayable;
  } catch (...) {
    QlorLogger::Error("OnlineGameBridge", [] { return Engine::Log::CurrentException(); });
    return false;
  }
}

// Copies all that Rebuild will read, the seat colours of the bridge included, so that the pool
// needn't touch the bridge.
OnlineGameRecord OnlineGameBridge::RecordOf(const StatusReport& report) const {
  return {report.game_id(), report.data(), report.configuration().data(), report.players(), _seatColors};
}

bool OnlineGameBridge::IsKnownAsUnplayable(const OnlineGameRecord& record) const {
  // Remembers one state, the last that failed in Reload. An empty state never matches, because it
  // says nothing about the settings the game would be built from.
  return !record.state.empty() && record.state == _unplayableState;
}

void OnlineGameBridge::Reload(const SharedContext& context, OnlineGameRecord record) {
  if (IsKnownAsUnplayable(record)) {
    // Trying again would fail again, so the context is dropped at once and without a job.
    // OnReloaded can therefore run before Reload returns.
    OnReloaded(context, false);
    return;
  }
  // Goes from the main thread to the pool and back: the rebuilding is done in the job, while
  // members of the bridge are touched in the queued event.
  Engine::Jobs::Run([self = Engine::Ref<OnlineGameBridge>(this), context, record = std::move(record)] {
    bool isPlayable = Rebuild(*context, record);
    // Worked out while the job still has the controller to itself, before the context is handed
    // back.
    bool mayOweCard = isPlayable && context->currentPlayerMustPlay &&
                      (context->gameController->IsBestCardDue() || !context->replayLastAction);
    EventManager::QueueEvent([self, context, isPlayable, mayOweCard, record] {
      if (!self) return;
      if (!isPlayable) self->_unplayableState = record.state;
      bool isWanted = self->OnReloaded(context, isPlayable);
      // The table may take its time to reach the card that is due, so a second run from the same
      // record sends it ahead. A context that was dropped meanwhile gets no such run, and an empty
      // state doesn't either.
      if (isWanted && mayOweCard && !record.state.empty()) self->SendAhead(context, record, false);
    });
  });
}

bool OnlineGameBridge::OnReloaded(const SharedContext& context, bool isPlayable) {
  auto place = std::find(_onScreenGameContexts.begin(), _onScreenGameContexts.end(), context);
  // The context was taken off the list while the job ran, so its result no longer matters. The
  // caller learns this from the false.
  if (place == _onScreenGameContexts.end()) return false;
  context->ready = isPlayable;
  if (!isPlayable) _onScreenGameContexts.erase(place);
  // Judged after the erase, so that the failed context doesn't count as something still to be
  // shown.
  if (!isPlayable && !_currentContext && _onScreenGameContexts.empty()) _hasNothingToShow = true;
  PushNextGameContextOnScreen();
  return true;
}

// Before the first move there is no state, and only the game's report tells how it was set up.
void OnlineGameBridge::ReloadOnScreenGameContextFromState(const SharedContext& context, const std::string& state) {
  // A state is enough by itself: Read then uses neither the settings nor the players, which stay
  // empty here. The colours aren't part of it and are added.
  if (!state.empty()) return Reload(context, {context->gameId, state, {}, {}, _seatColors});
  auto self = Engine::Ref<OnlineGameBridge>(this);
  auto onReport = [self, context](const StatusReport& report) {
    if (!self) return;
    auto record = self->RecordOf(report);
    // With the state emptied, Read builds the opening position from the settings, even if the
    // report brings a state.
    if (context->currentPlayerMustPlay) record.state.clear();  // his turn is the first one
    self->Reload(context, std::move(record));
  };
  // Without an answer the context would wait on the list for good; a failed reload takes it off
  // and lets the next one through.
  AskForGame(context->gameId, onReport, [self, context] {
    if (self) self->OnReloaded(context, false);
  });
}

// --- For others

void OnlineGameBridge::ReloadStateInBackgroundAndPlay(OnlineGameRecord record) {
  // Unlike at the table, a state found in the report is kept and played on from there. Nothing on
  // the screen waits for this game, so no step is given for a missing answer.
  if (!record.state.empty()) return PlayForAnotherPlayerInBackground(std::move(record));
  auto onReport = [self = Engine::Ref<OnlineGameBridge>(this)](const StatusReport& report) {
    if (self) self->PlayForAnotherPlayerInBackground(self->RecordOf(report));
  };
  AskForGame(record.gameId, onReport);
}

void OnlineGameBridge::PlayForAnotherPlayerInBackground(OnlineGameRecord record) {
  // Only Reload marks a state as unplayable; a failure in the background is logged by Rebuild and
  // then forgotten.
  if (IsKnownAsUnplayable(record)) return;
  PlayInBackground(MakeContext(record.gameId, true, true, Purpose::ForOthers), std::move(record));
}

void OnlineGameBridge::PlayInBackground(const SharedContext& context, OnlineGameRecord record) {
  // Holds the context but not the bridge, so the run can finish after the bridge is gone. The
  // result is dropped, as nobody waits for it.
  Engine::Jobs::Run([context, record = std::move(record)] { Rebuild(*context, record); });
}

// --- What the server tells

void OnlineGameBridge::ActionRequired(const async::ActionRequiredRequest& request) {
  bool isCurrent = request.game_id() == _currentGameId;
  Diagnose("ActionRequired", "Action Required", [&] {
    return fmt::format("game: #{:X}{}{}\nturn: {}\nnext players: {}\n{}", request.game_id(),
                       isCurrent ? " (current game)" : " (another game)",
                       request.state().empty() ? "\n[Empty State]" : "", request.turn_index(),
                       ListOf(request.next_player_ids()), ListOf(request.players()));
  });
  // An id of 0 means that no game is current. Without the second test, a request with id 0 would
  // pass as the current game.
  if (!isCurrent || _currentGameId == 0) return;
  // Comes before Advance, so that a repeated message counts as a sign of life too.
  OnServerSpoke();
  if (!Advance({request.turn_index(), true})) return;
  auto context = MakeContext(request.game_id(), true, true);
  // The request has a single clock, which is put down to the first of the next players.
  if (!request.next_player_ids().empty() && request.has_player_clock()) {
    auto& clock = *context->clocks.Add();
    clock.set_player_id(request.next_player_ids(0));
    *clock.mutable_clock() = request.player_clock();
  }
  // Must come before the reload, which may call OnReloaded at once, and that ignores a context it
  // can't find on the list.
  RegisterOnScreenGameContext(context);
  ReloadOnScreenGameContextFromState(context, request.state());
}

void OnlineGameBridge::GameStateUpdated(const async::GameStateUpdatedRequest& request) {
  if (request.game_id() != _currentGameId || _currentGameId == 0) {
    return QlorLogger::Warning(
        kModuleName, [&] { return fmt::format("Game State Updated in another game #{:X}", request.game_id()); });
  }
  Diagnose("GameStateUpdated", "Game State Updated", [&] {
    return fmt::format("game: #{:X}\nplayer: #{}\nturn: #{}", request.game_id(), request.player_id(),
                       request.turn_index());
  });
  OnServerSpoke();
  // Refuses a turn that is already known, among them the one Commit has just entered for a move
  // made here.
  if (!Advance({request.turn_index(), false})) return;
  auto context = MakeContext(request.game_id(), false, false);
  context->clocks = request.clock();
  RegisterOnScreenGameContext(context);
  ReloadOnScreenGameContextFromState(context, request.state());
}

void OnlineGameBridge::PlayerTimeout(const async::PlayerTimeoutRequest& request) {
  bool isCurrent = request.game_id() == _currentGameId;
  Diagnose("PlayerTimeout", "Player Timeout", [&] {
    return fmt::format("game: #{:X}{}{}\ngame status: {}\nturn: {}\noffender: {}\nnext players: {}\n{}",
                       request.game_id(), isCurrent ? " (current game)" : " (another game)",
                       request.state().empty() ? "\n[Empty State]" : "", OstrelayHelper::NameOf(request.game_status()),
                       request.turn_index(), request.offender_id(), ListOf(request.next_player_ids()),
                       ListOf(request.players()));
  });
  if (isCurrent) OnServerSpoke();
  // An aborted game has nothing left to play, so it leaves before anything is noted or started.
  if (request.game_status() == async::ABORTED) return GameAborted(request.game_id());
  _playedInBackground.insert({request.game_id(), request.turn_index()});
  // Works for games other than the current one too. The colours stay null because this run isn't
  // shown, and the settings are missing because an empty state makes the next step ask for a
  // report.
  ReloadStateInBackgroundAndPlay({request.game_id(), request.state(), {}, request.players(), {}});
}

void OnlineGameBridge::PlayerReplaced(const async::PlayerReplacedRequest& request) {
  if (request.game_id() != _currentGameId || _currentGameId == 0) {
    return QlorLogger::Warning(kModuleName,
                               [&] { return fmt::format("Player Replaced in another game #{:X}", request.game_id()); });
  }
  // Beyond this and the log nothing changes here: neither the stage nor a context is touched.
  OnServerSpoke();
  Diagnose("PlayerReplaced", "Player Replaced", [&] {
    return fmt::format("game: #{:X}\nplayer: #{} ({})\nbecome robot: {}", request.game_id(), request.player_id(),
                       OstrelayHelper::NameOf(request.status()), request.become_robot());
  });
}

// Nobody is left who could go on.
void OnlineGameBridge::GameAborted(int64_t gameId) {
  if (gameId != _currentGameId || _currentGameId == 0) return;
  _isAborted = true;
  UpdateNotice();
}

bool OnlineGameBridge::Advance(Stage stage) {
  // The stage can only rise here, and an equal one is refused as well: after turn 12 with true,
  // the same message again gives false and its caller stops. Commit sets the stage back when a
  // move has failed.
  if (stage <= _stage) return false;
  _stage = stage;
  return true;
}

}  // namespace Tessivar
