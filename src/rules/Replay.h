#pragma once

#include <GameOnDisk.pb.h>
#include <Tessivar.pb.h>

#include <functional>
#include <string>
#include <vector>

#include "rules/GameSettings.h"
#include "rules/IPlayerToEngine.h"

namespace Tessivar::RulesEngine {

class Game;

// The record of a game: its settings, every accepted move and the latest scores. Moves are submitted to it as they are
// to the engine. Saved games and the state of online games are such records.
class Replay : public IPlayerToEngine {
 public:
  static constexpr int32_t kRulesEngineVersion = 1;

  // Submits one recorded move again, as a player of the given game.
  using ReplayAction = std::function<void(IPlayerToEngine* playerToEngine, Game* game)>;

  // Starts an empty record, of this game's moves if there is one.
  void Reset(const Game* game);
  // The state of a new online game, before any move.
  static Replay GenerateInitialState(TessivarProto::Settings settings, int64_t gameId, int32_t rulesEngineVersion);
  static TessivarProto::StateSummary GenerateInitialStateSummary();

  void Pass(Player* player) override;
  void PlayHand(Player* player, const Hand& hand) override;
  void GiveCard(Player* player, const Card* card, Player* recipient) override;

  uint32_t ActionsCount() const { return _pbCommit.actions_size(); }
  int64_t GameId() const { return _pbGameOnDisk.game_id(); }
  void SetGameId(int64_t gameId) { _pbGameOnDisk.set_game_id(gameId); }
  int32_t RulesEngineVersion() const { return _pbGameOnDisk.rules_engine_version(); }
  void SetRulesEngineVersion(int32_t version) { _pbGameOnDisk.set_rules_engine_version(version); }
  const TessivarProto::Settings& Settings() const { return _pbSettings; }
  void SetSettings(TessivarProto::Settings settings) { _pbSettings = std::move(settings); }
  // The scores by seat; a record that was just reset has none.
  const TessivarProto::StateSummary& StateSummary() const { return _pbStateSummary; }
  void SetStateSummary(TessivarProto::StateSummary summary) { _pbStateSummary = std::move(summary); }

  void SaveGameSettings(const GameSettings& gameSettings) { SetSettings(gameSettings.ToProtobuf()); }
  std::optional<GameSettings> LoadGameSettings() const { return GameSettings::FromProtobuf(_pbSettings); }

  // The envelope with everything recorded so far.
  const QuenlorNetProto::GameOnDisk& Save();
  // Throws std::runtime_error, and changes nothing, when a part can't be read. Which game and version it is, is for the
  // caller to check.
  void Load(QuenlorNetProto::GameOnDisk gameOnDisk);

  // All moves in order; those of an unknown type are reported and left out. Throws std::runtime_error when a move names
  // a seat or a card that does not exist: the record can't be used then.
  std::vector<ReplayAction> GenerateReplayActions() const;

  std::string PrettyPrint() const;

 private:
  TessivarProto::Event* AddEvent(TessivarProto::Event::Type type, const Player* player);
  uint32_t SeatOf(const Player* player) const;
  std::string ListActions() const;

  const Game* _game = nullptr;
  QuenlorNetProto::GameOnDisk _pbGameOnDisk;
  TessivarProto::Commit _pbCommit;
  TessivarProto::Settings _pbSettings;
  TessivarProto::StateSummary _pbStateSummary;
};

}  // namespace Tessivar::RulesEngine
