/*
 * Turns what is known of an online game into settings and a replay that a controller can start
 * with. A saved state is parsed; without one, an opening position is generated from the settings
 * of the table and the players who came. Both ways meet in Read, which checks the settings and
 * adds the colours. It reads the record without changing it, which lets Rebuild call it from a
 * pool thread.
 */
#include "online/OnlineGameRecord.h"

#include <fmt/format.h>

#include <stdexcept>

#include "controller/GameController.h"
#include "online/OnlineGameBridge.h"

namespace Tessivar {

using RulesEngine::GameController;
using RulesEngine::Replay;
using Severity = QlorTester::Severity;

namespace {

constexpr auto kModuleName = "OnlineGameBridge";

}  // namespace

std::optional<OnlineGameRecord::OpaqueState> OnlineGameRecord::Read() const {
  auto replay = state.empty() ? GenerateOpaqueState() : ReadOpaqueState();
  if (!replay) return std::nullopt;
  if (!OnlineGameSettings::AreUsable(replay->Settings())) {
    QlorLogger::Error(kModuleName, [&] { return fmt::format("The settings of game #{:X} can't be used", gameId); });
    return std::nullopt;
  }
  // A copy, because the colours here and the bots in Rebuild are written into it.
  auto settings = std::make_shared<RulesEngine::GameSettings>(*replay->LoadGameSettings());
  for (size_t seat = 0; seat < seatColors.size(); ++seat) {
    // Colours come by seat, but the data is kept by player: if seat 0 maps to 2, the first colour
    // goes to playerGameData[2].
    settings->playerGameData[settings->seatToPlayerIndex[seat]].playerColor = seatColors[seat];
  }
  return OpaqueState{std::move(settings), std::move(*replay)};
}

std::optional<Replay> OnlineGameRecord::ReadOpaqueState() const {
  std::optional<Replay> replay(std::in_place);
  try {
    QuenlorNetProto::GameOnDisk gameOnDisk;
    // Thrown so that unreadable bytes end in the same log line as a failure in Load.
    if (!gameOnDisk.ParseFromString(state)) throw std::runtime_error("it is no record of a game");
    replay->Load(std::move(gameOnDisk));
  } catch (const std::runtime_error& error) {
    QlorLogger::Error(kModuleName,
                      [&] { return fmt::format("The state of game #{:X} can't be read: {}", gameId, error.what()); });
    return std::nullopt;
  }
  // A mismatch is reported, but the replay is still returned.
  QlorTester::Test(
      replay->GameId() == gameId, Severity::Error, kModuleName,
      [&] {
        return fmt::format("ReadOpaqueState: Saved game id #{} mismatch with server game id #{}", replay->GameId(),
                           gameId);
      },
      6);
  QlorTester::Test(
      GameController::IsVersionCompatible(replay->RulesEngineVersion()), Severity::Error, kModuleName,
      [&] {
        return fmt::format(
            "ReadOpaqueState: Saved rules engine version {} is not compatible with current rules engine version {}",
            replay->RulesEngineVersion(), GameController::kRulesEngineVersion);
      },
      7);
  return replay;
}

std::optional<Replay> OnlineGameRecord::GenerateOpaqueState() const {
  auto initial = OnlineGameSettings::Read(data);
  if (!initial) {
    QlorLogger::Error(kModuleName, [&] { return fmt::format("The settings of game #{:X} can't be used", gameId); });
    return std::nullopt;
  }
  auto settings = OnlineGameBridge::FinalizeSettings(*initial, players);
  // FinalizeSettings has already reported why, so no second line is logged.
  if (!settings) return std::nullopt;
  return Replay::GenerateInitialState(std::move(*settings), gameId, GameController::kRulesEngineVersion);
}

}  // namespace Tessivar
