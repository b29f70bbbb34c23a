#pragma once

#include <array>
#include <memory>
#include <optional>
#include <string>

#include "rules/GameSettings.h"

namespace Tessivar {

// Who sits where in the game that is being set up. Each kind of game finds its last choice again: every change is
// stored under the key of its mode.
class GameSetupDataModel : public Engine::Entity {
 public:
  using PlayerDescriptor = RulesEngine::PlayerDescriptor;
  using PlayerType = PlayerDescriptor::PlayerType;
  // Shared with whoever shows it, and with the game.
  using Descriptor = std::shared_ptr<PlayerDescriptor>;
  using Seats = std::array<Descriptor, RulesEngine::Player::kPlayerCount>;

  // All seats are empty until they are loaded or set.
  explicit GameSetupDataModel(std::string gameModeKey) : _gameModeKey(std::move(gameModeKey)) {}
  // Neither tells anybody nor stores anything.
  void LoadPlayersFromStore();

  // What somebody is called who was given no name.
  static std::string NicknameForPlayer(PlayerType playerType, int32_t playerIndex);

  // These replace whoever sits there. A seat that does not exist is a std::invalid_argument, here and below.
  Descriptor SetBot(int32_t playerIndex, PlayerType botType);
  Descriptor SetUnknown(int32_t playerIndex) { return SetBot(playerIndex, PlayerType::Unknown); }
  Descriptor SetHumanPlayer(int32_t playerIndex, int32_t quenlorId, std::optional<std::string> nickname = {});
  void RemovePlayer(int32_t playerIndex);

  Descriptor GetPlayer(int32_t playerIndex) const;
  const Seats& Players() const { return _players; }
  int32_t PlayersCount() const;
  int32_t HumanPlayersCount() const;

  // Decides the deals of the game; the same until another one is drawn.
  uint32_t RandomSeed();
  // Who will start the game.
  int32_t FirstPlayerSeat();

  Engine::Event<PlayerDescriptor*> onPlayerModified;
  Engine::Event<PlayerDescriptor*> onPlayerAdded;
  Engine::Event<PlayerDescriptor*> onPlayerRemoved;

 protected:
  // Under which a value of this game is stored.
  std::string KeyOf(std::string_view value) const;
  // For the next game that is set up here.
  void DrawAnotherSeed();

 private:
  static void CheckBounds(int32_t playerIndex);
  Descriptor CreatePlayerDescriptorFromStore(int32_t playerIndex) const;
  Descriptor SetPlayer(int32_t playerIndex, Descriptor newPlayer);
  void Follow(int32_t playerIndex);
  std::string KeyOf(int32_t playerIndex, std::string_view value) const;
  void SavePrefs(int32_t playerIndex) const;
  void CleanPrefs(int32_t playerIndex) const;

  std::string _gameModeKey;
  Seats _players;
  std::array<Engine::Subscription, std::tuple_size_v<Seats>> _subscriptions;
  std::optional<uint32_t> _randomSeed;
};

}  // namespace Tessivar
