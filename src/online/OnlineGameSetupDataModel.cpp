/*
 * Holds the options of an online game's setup and turns them into the configuration that the game
 * server gets. A setter that accepts a value changes the field, raises the event and writes the
 * store at once. Loading passes the stored values through the same setters, so they meet the same
 * checks and are written back. For the server, the seats are sorted into player indexes, and the
 * settings carry the mapping between the two. The last two functions work on finished settings
 * instead and touch no model.
 */
#include "online/OnlineGameSetupDataModel.h"

#include <fmt/format.h>

#include <algorithm>
#include <numeric>

#include "controller/GameController.h"
#include "engine/core/Utf8.h"
#include "foundation/KeyValueStore.h"
#include "foundation/QlorTester.h"
#include "foundation/Text.h"
#include "webservices/StringCipher.h"
#include "webservices/UniqueId.h"

namespace Tessivar {

using Severity = QlorTester::Severity;

namespace {

constexpr auto kModuleName = "OnlineGameSetupDataModel";
constexpr auto kCipherConstant = "GameSetup";

}  // namespace

// --- Options

std::unique_ptr<OnlineGameSetupDataModel> OnlineGameSetupDataModel::CreateGameSetupDataModel(
    const std::string& gameModeKey) {
  // The setters raise their events while loading, before the caller has the model, so a screen has
  // to read the loaded values itself once it gets it.
  auto model = std::make_unique<OnlineGameSetupDataModel>(gameModeKey);
  model->LoadPlayersFromStore();
  model->LoadSettingsFromStore();
  return model;
}

void OnlineGameSetupDataModel::Store(std::string_view key, int32_t value) const {
  KeyValueStore::SetInt(KeyOf(key), value);
  KeyValueStore::Save();
}

void OnlineGameSetupDataModel::Store(std::string_view key, const std::string& value) const {
  KeyValueStore::SetString(KeyOf(key), value);
  KeyValueStore::Save();
}

void OnlineGameSetupDataModel::LoadSettingsFromStore() {
  // A missing key leaves the option empty, and then the getter's default holds. The fallback 0
  // therefore never stands in for a value that was not stored.
  auto load = [this](const char* key, auto take) {
    if (KeyValueStore::HasKey(KeyOf(key))) take(KeyValueStore::GetInt(KeyOf(key), 0));
  };
  auto loadText = [this](const char* key, auto take) {
    if (KeyValueStore::HasKey(KeyOf(key))) take(KeyValueStore::GetString(KeyOf(key), ""));
  };
  load("Ranked", [this](int32_t stored) { SetRanked(stored > 0); });
  load("Timeout", [this](int32_t stored) { SetTimeout(stored); });
  // The range is checked before the cast: 0 to 2 are None, All and Buddies. A stored 3 is passed
  // over and the option stays empty.
  load("Observers", [this](int32_t stored) {
    if (stored >= 0 && stored <= 2) SetObservers(static_cast<ObserversType>(stored));
  });
  load("ObservedContent", [this](int32_t stored) {
    if (stored >= 0 && stored <= 1) SetObservedContent(static_cast<ObservedContentType>(stored));
  });
  load("MinKarma", [this](int32_t stored) { SetMinKarma(stored); });
  load("MinRankScore", [this](int32_t stored) { SetMinRankScore(stored); });
  loadText("GameName", [this](const std::string& stored) { SetGameName(stored); });
  // Empty text means no password and isn't decrypted. If decryption yields nothing, the password
  // becomes empty too, and SetPassword writes that over the stored text.
  loadText("Password", [this](const std::string& stored) {
    auto password = stored.empty() ? "" : StringCipher::Decrypt(stored, UniqueId::GetUniqueId(kCipherConstant));
    SetPassword(password.value_or(""));
  });
  load("InstantBotHotswap", [this](int32_t stored) { SetInstantBotHotswap(stored > 0); });
}

// Zero is accepted. A negative value such as -1 is reported, and the option, the event and the
// store stay untouched.
void OnlineGameSetupDataModel::SetTimeout(int32_t timeout) {
  if (!QlorTester::Test(timeout >= 0, Severity::Error, kModuleName, "Timeout must be positive", 1)) return;
  Set(_timeout, timeout, onTimeoutModified, "Timeout");
}

// At 3600 seconds the choice still counts, at 3601 the answer is None. The default timeout of
// 14400 gives None as well. The choice itself is kept and counts again when the timeout is
// shortened.
OnlineGameSetupDataModel::ObserversType OnlineGameSetupDataModel::Observers() const {
  return Timeout() > kObservabilityTimeoutLimit ? ObserversType::None : _observers.value_or(ObserversType::All);
}

// The default name is built at each call and not stored, so it follows whoever has the first seat.
// While that seat is empty, the nickname in it is empty.
std::string OnlineGameSetupDataModel::GameName() const {
  if (_gameName && !_gameName->empty()) return *_gameName;
  auto& user = Players().front();
  return Text("GameSetup.Online.DefaultGameNameFormat", user ? user->Nickname() : "");
}

// Texts don't go through Set, which casts its value to an integer for the store. Subscribers get
// the shortened name, not the one passed in. Empty text brings back the default name.
void OnlineGameSetupDataModel::SetGameName(const std::string& gameName) {
  _gameName = OnlineGameSettings::ShownName(gameName);
  onGameNameModified(*_gameName);
  Store("GameName", *_gameName);
}

void OnlineGameSetupDataModel::SeatUser(int32_t quenlorId, const std::string& name) {
  // This must be read before SetHumanPlayer overwrites the seat. An empty first seat doesn't count
  // as somebody else, nor does the same id under a new name.
  bool isSomebodyElse = GetPlayer(0) && GetPlayer(0)->QuenlorId() != quenlorId;
  SetHumanPlayer(0, quenlorId, name);
  if (!isSomebodyElse) return;
  SetGameName("");
  SetPassword("");
  // Only seats whose public type is Human are opened again; bots keep theirs.
  for (int32_t seat : {1, 2, 3}) {
    if (GetPlayer(seat) && GetPlayer(seat)->PublicType() == PlayerType::Human) SetUnknown(seat);
  }
}

// Subscribers get the plain password, the store gets the encrypted one. The key must be made here
// just as in LoadSettingsFromStore, or the stored text can't be read again.
void OnlineGameSetupDataModel::SetPassword(const std::string& password) {
  _password = password;
  onPasswordModified(password);
  Store("Password", password.empty() ? "" : StringCipher::Encrypt(password, UniqueId::GetUniqueId(kCipherConstant)));
}

// --- What the server is told

std::array<size_t, 4> OnlineGameSetupDataModel::SeatOrder() const {
  // Each seat must hold a player, for the pointers are used unchecked. GenerateGameConfiguration
  // makes sure of it before it comes here.
  auto rank = [this](size_t seat) {
    auto type = Players()[seat]->ResolvedType();
    return type == PlayerType::Human ? 0 : type == PlayerType::Unknown ? 1 : 2;
  };
  std::array<size_t, 4> seats{0, 1, 2, 3};
  // The sort must be stable to keep the order of the seats within a kind. Human, bot, human, open
  // have the ranks 0, 2, 0, 1 and give the seats 0, 2, 3, 1.
  std::stable_sort(seats.begin(), seats.end(), [&](size_t a, size_t b) { return rank(a) < rank(b); });
  return seats;
}

OnlineGameSetupDataModel::Seats OnlineGameSetupDataModel::OrderedPlayers() const {
  Seats players;
  auto order = SeatOrder();
  std::transform(order.begin(), order.end(), players.begin(), [this](size_t seat) { return Players()[seat]; });
  return players;
}

TessivarProto::Settings OnlineGameSetupDataModel::GenerateSettings() {
  RulesEngine::GameSettings settings;
  settings.seed = RandomSeed();
  auto order = SeatOrder();
  // SeatOrder leads from index to seat, and seatToPlayerIndex is its inverse. The order 0, 2, 3, 1
  // makes it 0, 3, 1, 2: the bot in seat 1 is player 3.
  for (uint32_t index = 0; index < order.size(); ++index) {
    settings.seatToPlayerIndex[order[index]] = index;
    settings.playerGameData[index].playerDescriptor = Players()[order[index]];
  }
  settings.observedContent = ObservedContent();
  return settings.ToProtobuf();
}

std::optional<async::GameConfiguration> OnlineGameSetupDataModel::GenerateGameConfiguration() {
  auto& seats = Players();
  auto seated = std::count_if(seats.begin(), seats.end(), [](auto& player) { return player != nullptr; });
  auto describe = [&] { return fmt::format("{} players are expected (only {} in data model)", seats.size(), seated); };
  // An empty seat must end it here, since SeatOrder would follow its null pointer.
  if (!QlorTester::Test(seated == std::ssize(seats), Severity::Error, kModuleName, describe, 2)) return std::nullopt;

  using Configuration = async::GameConfiguration;
  DrawAnotherSeed();  // who is further in one of two games would know the hands of the other
  auto settings = GenerateSettings();
  // Read once for both fields below, so that they agree: a long timeout makes the table neither
  // lurkable nor open to a chosen group.
  auto observers = Observers();
  Configuration configuration;
  configuration.set_name(Engine::Utf8::Clean(GameName()));
  // Only whether there is a password is told here, not the password itself.
  configuration.set_private_(!Password().empty());
  configuration.set_lurkable(observers != ObserversType::None);
  configuration.set_rated(Ranked());
  configuration.set_min_players(2);
  configuration.set_max_players(static_cast<int32_t>(seats.size()));
  configuration.set_min_karma(MinKarma());
  // From seat to player index, then to the server's count from 1. With the indexes 0, 3, 1, 2, a
  // first player in seat 2 has index 1 and is sent as 2.
  configuration.set_first_player(static_cast<int32_t>(settings.seat_to_player_index(FirstPlayerSeat())) + 1);
  configuration.set_game_mode(InstantBotHotswap() ? Configuration::SYNCHRONOUS : Configuration::ASYNCHRONOUS);
  configuration.set_timeout(Timeout());
  configuration.set_data(settings.SerializeAsString());
  configuration.set_observable_by(observers == ObserversType::All       ? Configuration::ALL
                                  : observers == ObserversType::Buddies ? Configuration::BUDDIES
                                                                        : Configuration::DEFAULT_OBSERVERS);
  configuration.set_min_rankscore(MinRankScore());
  configuration.set_rules_engine_version(RulesEngine::GameController::kRulesEngineVersion);
  return configuration;
}

// --- Settings of a table that begins early

void OnlineGameSetupDataModel::FillWithOnlinePlayersInSettings(TessivarProto::Settings& settings,
                                                               const OnlinePlayers& onlinePlayers) {
  // Both lists are matched by index, up to the end of the shorter one. With two people online,
  // places 2 and 3 stay as they are. Whoever meets a place that isn't for people is not moved on
  // to a later one.
  for (int i = 0; i < std::min(settings.players_size(), onlinePlayers.size()); ++i) {
    auto& player = *settings.mutable_players(i);
    if (!OnlineGameSettings::IsForPeople(player)) continue;
    OnlineGameSettings::SetPlayer(player, PlayerType::Human, onlinePlayers[i].name(), onlinePlayers[i].w_w_w_id());
  }
}

void OnlineGameSetupDataModel::ReplaceUnknownPlayersWithBotsInSettings(TessivarProto::Settings& settings) {
  for (int i = 0; i < settings.players_size(); ++i) {
    auto& player = *settings.mutable_players(i);
    auto type = static_cast<PlayerType>(player.public_type());
    // A human without a positive id is a place that nobody has taken. Those who joined must
    // therefore be filled in before, or bots get their places.
    bool isOpen = type == PlayerType::Unknown || (type == PlayerType::Human && player.global_id() <= 0);
    if (!isOpen) continue;
    OnlineGameSettings::SetPlayer(player, PlayerType::Rabbit, NicknameForPlayer(PlayerType::Rabbit, i), -1);
  }
}

}  // namespace Tessivar
