#pragma once

#include <array>
#include <memory>
#include <optional>
#include <string>

#include "online/OnlineGameSettings.h"
#include "screens/setup/GameSetupDataModel.h"
#include "server/Protocol.h"

namespace Tessivar {

// What is chosen on a setup screen for online games: who sits where, and by which rules people meet. All of it is
// stored at once, for each screen apart.
class OnlineGameSetupDataModel : public GameSetupDataModel {
 public:
  enum class ObserversType : int32_t { None, All, Buddies };
  using ObservedContentType = RulesEngine::GameSettings::ObservedContentType;

  static constexpr int32_t kMinTimeout = 7200, kMidTimeout = 14400, kMaxTimeout = 1296000;  // seconds
  static constexpr int32_t kObservabilityTimeoutLimit = 3600;
  static constexpr size_t kGameNameCharactersLimit = OnlineGameSettings::kNameCharactersLimit;

  explicit OnlineGameSetupDataModel(std::string gameModeKey) : GameSetupDataModel(std::move(gameModeKey)) {}
  // As it was left last time.
  static std::unique_ptr<OnlineGameSetupDataModel> CreateGameSetupDataModel(const std::string& gameModeKey);

  // The first seat is the user's. If somebody else had it the last time, his guests go, and what he called and locked
  // his table with.
  void SeatUser(int32_t quenlorId, const std::string& name);

  bool Ranked() const { return _ranked.value_or(false); }
  void SetRanked(bool ranked) { Set(_ranked, ranked, onRankedModified, "Ranked"); }
  // How long each player may think, all his turns together, in seconds.
  int32_t Timeout() const { return _timeout.value_or(kMidTimeout); }
  void SetTimeout(int32_t timeout);
  // Nobody may watch a game that goes on for long, whatever was chosen.
  ObserversType Observers() const;
  void SetObservers(ObserversType observers) { Set(_observers, observers, onObserversModified, "Observers"); }
  ObservedContentType ObservedContent() const { return _observedContent.value_or(ObservedContentType::PublicData); }
  void SetObservedContent(ObservedContentType content) {
    Set(_observedContent, content, onObservedContentModified, "ObservedContent");
  }
  int32_t MinKarma() const { return _minKarma.value_or(0); }
  void SetMinKarma(int32_t minKarma) { Set(_minKarma, minKarma, onMinKarmaModified, "MinKarma"); }
  int32_t MinRankScore() const { return _minRankScore.value_or(0); }
  void SetMinRankScore(int32_t score) { Set(_minRankScore, score, onMinRankScoreModified, "MinRankScore"); }
  // Without one, the game is named after the user, who has the first seat.
  std::string GameName() const;
  void SetGameName(const std::string& gameName);
  // Stored for this device only: a copy of the stored values doesn't tell it.
  std::string Password() const { return _password.value_or(""); }
  void SetPassword(const std::string& password);
  // Whether a bot plays at once for who has no link.
  bool InstantBotHotswap() const { return _instantBotHotswap.value_or(false); }
  void SetInstantBotHotswap(bool isInstant) {
    Set(_instantBotHotswap, isInstant, onInstantBotHotswapModified, "InstantBotHotswap");
  }

  // By player index: people, then open places, then bots; each kind in the order of the seats. The server numbers
  // whoever joins from 1, and so it numbers the people of this list.
  Seats OrderedPlayers() const;
  // What the game server is told of the game, which has cards of its own each time. None, after reporting it, while a
  // seat is empty.
  std::optional<async::GameConfiguration> GenerateGameConfiguration();

  // For a table that begins before it is full: first those who joined take their places, then bots take the others.
  using OnlinePlayers = google::protobuf::RepeatedPtrField<com::velmarch::Player>;
  static void FillWithOnlinePlayersInSettings(TessivarProto::Settings& settings, const OnlinePlayers& onlinePlayers);
  static void ReplaceUnknownPlayersWithBotsInSettings(TessivarProto::Settings& settings);

  Engine::Event<bool> onRankedModified;
  Engine::Event<int32_t> onTimeoutModified;
  Engine::Event<ObserversType> onObserversModified;
  Engine::Event<ObservedContentType> onObservedContentModified;
  Engine::Event<int32_t> onMinKarmaModified, onMinRankScoreModified;
  Engine::Event<std::string> onGameNameModified, onPasswordModified;
  Engine::Event<bool> onInstantBotHotswapModified;

 private:
  // By player index, the seat.
  std::array<size_t, std::tuple_size_v<Seats>> SeatOrder() const;
  TessivarProto::Settings GenerateSettings();
  void LoadSettingsFromStore();
  template <class T>
  void Set(std::optional<T>& option, T value, Engine::Event<T>& event, std::string_view key) {
    option = value;
    event(value);
    Store(key, static_cast<int32_t>(value));
  }
  void Store(std::string_view key, int32_t value) const;
  void Store(std::string_view key, const std::string& value) const;

  std::optional<bool> _ranked, _instantBotHotswap;
  std::optional<int32_t> _timeout, _minKarma, _minRankScore;
  std::optional<ObserversType> _observers;
  std::optional<ObservedContentType> _observedContent;
  std::optional<std::string> _gameName, _password;
};

}  // namespace Tessivar
