/*
 * Keeps the occupants of the seats, mirrors changes to them into the key-value store and supplies
 * the seed of the deal. The setters clear the seat through RemovePlayer and then fill it through
 * SetPlayer, which subscribes to the new descriptor, stores it and announces it. Later edits of a
 * descriptor reach the store through that subscription. Loading fills the seats straight from the
 * store, without added or removed events.
 */
#include "screens/setup/GameSetupDataModel.h"

#include <fmt/format.h>

#include <algorithm>
#include <stdexcept>

#include "foundation/KeyValueStore.h"
#include "foundation/Text.h"
#include "rules/Croupier.h"

namespace Tessivar {

namespace {

constexpr int32_t kLastSeat = RulesEngine::Player::kPlayerCount - 1;

}  // namespace

// --- The seats

std::string GameSetupDataModel::NicknameForPlayer(PlayerType playerType, int32_t playerIndex) {
  return Text(fmt::format("Nickname.{}.{}", Engine::NameOf(playerType), playerIndex));
}

void GameSetupDataModel::CheckBounds(int32_t playerIndex) {
  if (playerIndex >= 0 && playerIndex <= kLastSeat) return;
  throw std::invalid_argument(fmt::format("Index is to be between 0 and {}", kLastSeat));
}

// Replacing somebody raises onPlayerRemoved before onPlayerAdded, so listeners briefly see the
// seat empty. Bots get -1 as their id.
GameSetupDataModel::Descriptor GameSetupDataModel::SetBot(int32_t playerIndex, PlayerType botType) {
  // Must come first: it also checks the index, which SetPlayer uses unchecked.
  RemovePlayer(playerIndex);
  auto nickname = NicknameForPlayer(botType, playerIndex);
  return SetPlayer(playerIndex, std::make_shared<PlayerDescriptor>(botType, std::move(nickname), -1));
}

GameSetupDataModel::Descriptor GameSetupDataModel::SetHumanPlayer(int32_t playerIndex, int32_t quenlorId,
                                                                  std::optional<std::string> nickname) {
  RemovePlayer(playerIndex);
  if (!nickname) nickname = NicknameForPlayer(PlayerType::Human, playerIndex);
  return SetPlayer(playerIndex, std::make_shared<PlayerDescriptor>(PlayerType::Human, *nickname, quenlorId));
}

// The seat is filled before Follow and SavePrefs, as both read the descriptor from _players.
// Listeners to onPlayerAdded therefore find the seat both occupied and stored.
GameSetupDataModel::Descriptor GameSetupDataModel::SetPlayer(int32_t playerIndex, Descriptor newPlayer) {
  _players[playerIndex] = newPlayer;
  Follow(playerIndex);
  SavePrefs(playerIndex);
  onPlayerAdded(newPlayer.get());
  return newPlayer;
}

void GameSetupDataModel::Follow(int32_t playerIndex) {
  // Captures the seat rather than the descriptor, because the store keys are built from the seat.
  auto modified = [this, playerIndex](PlayerDescriptor* player) {
    onPlayerModified(player);
    SavePrefs(playerIndex);
  };
  _subscriptions[playerIndex] = _players[playerIndex]->onPlayerModified.Subscribe(this, modified);
}

// An empty seat raises no event. Otherwise the seat is already empty when listeners are told, and
// the local pointer keeps the descriptor alive until they have returned.
void GameSetupDataModel::RemovePlayer(int32_t playerIndex) {
  CheckBounds(playerIndex);
  if (!_players[playerIndex]) return;
  _subscriptions[playerIndex].End();
  CleanPrefs(playerIndex);
  auto removed = std::exchange(_players[playerIndex], nullptr);
  onPlayerRemoved(removed.get());
}

GameSetupDataModel::Descriptor GameSetupDataModel::GetPlayer(int32_t playerIndex) const {
  CheckBounds(playerIndex);
  return _players[playerIndex];
}

// A seat whose public type is Unknown holds a descriptor but does not count, so this can be lower
// than the number of filled seats.
int32_t GameSetupDataModel::PlayersCount() const {
  auto isThere = [](auto& player) { return player && player->PublicType() != PlayerType::Unknown; };
  return static_cast<int32_t>(std::count_if(_players.begin(), _players.end(), isThere));
}

int32_t GameSetupDataModel::HumanPlayersCount() const {
  auto isHuman = [](auto& player) { return player && player->PublicType() == PlayerType::Human; };
  return static_cast<int32_t>(std::count_if(_players.begin(), _players.end(), isHuman));
}

// --- The store

void GameSetupDataModel::LoadPlayersFromStore() {
  for (int32_t seat = 0; seat <= kLastSeat; ++seat) {
    _players[seat] = CreatePlayerDescriptorFromStore(seat);
    Follow(seat);
  }
}

GameSetupDataModel::Descriptor GameSetupDataModel::CreatePlayerDescriptorFromStore(int32_t playerIndex) const {
  // With no type stored, or a name the enum doesn't have, seat 0 becomes a person and the others
  // PublicRandom.
  auto type = Engine::EnumFromName<PlayerType>(KeyValueStore::GetString(KeyOf(playerIndex, "PlayerType"), ""))
                  .value_or(playerIndex == 0 ? PlayerType::Human : PlayerType::PublicRandom);
  auto nickname = KeyValueStore::GetString(KeyOf(playerIndex, "Nickname"), "");
  // Only people choose their names; the computer's players have theirs in the language of today.
  if (nickname.empty() || type != PlayerType::Human) nickname = NicknameForPlayer(type, playerIndex);
  auto quenlorId = KeyValueStore::GetInt(KeyOf(playerIndex, "QuenlorId"), 0);
  return std::make_shared<PlayerDescriptor>(type, std::move(nickname), quenlorId);
}

std::string GameSetupDataModel::KeyOf(std::string_view value) const {
  return fmt::format("GameSetup.{}.{}", _gameModeKey, value);
}

// With the mode key "Online.Local", the nickname of seat 0 is under
// "GameSetup.Online.Local.Player0.Nickname". Another format would no longer find choices stored
// earlier.
std::string GameSetupDataModel::KeyOf(int32_t playerIndex, std::string_view value) const {
  return KeyOf(fmt::format("Player{}.{}", playerIndex, value));
}

// The seat must be occupied. It is the public type that is written, so that is what a later load
// brings back.
void GameSetupDataModel::SavePrefs(int32_t playerIndex) const {
  auto& player = *_players[playerIndex];
  KeyValueStore::SetInt(KeyOf(playerIndex, "QuenlorId"), player.QuenlorId());
  KeyValueStore::SetString(KeyOf(playerIndex, "Nickname"), player.Nickname());
  KeyValueStore::SetString(KeyOf(playerIndex, "PlayerType"), Engine::NameOf(player.PublicType()));
  KeyValueStore::Save();
}

void GameSetupDataModel::CleanPrefs(int32_t playerIndex) const {
  // The same three names as in SavePrefs; a value added there has to be added here to be cleared
  // with the seat.
  for (auto* value : {"QuenlorId", "Nickname", "PlayerType"}) KeyValueStore::DeleteKey(KeyOf(playerIndex, value));
}

// --- The deal

uint32_t GameSetupDataModel::RandomSeed() {
  // Drawn on first use and then kept. Being optional, it lets zero count as a seed like others.
  if (!_randomSeed) _randomSeed = LCGRandomGenerator().Rand();
  return *_randomSeed;
}

// From the last one, since the clock counts seconds: two games may be set up within one.
void GameSetupDataModel::DrawAnotherSeed() { _randomSeed = LCGRandomGenerator(RandomSeed()).Rand(); }

int32_t GameSetupDataModel::FirstPlayerSeat() {
  // A fresh generator from the kept seed, so asking again gives the same seat and leaves the seed
  // as it was.
  LCGRandomGenerator generator(RandomSeed());
  return RulesEngine::Croupier::FirstPlayerIndex(RulesEngine::GameBox(), generator);
}

}  // namespace Tessivar
