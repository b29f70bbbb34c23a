/*
 * Puts a game server and several devices into one test and turns the answers of the workflows,
 * which come by callback, into plain return values. SignIn connects a device and EnterLobby takes
 * it on into the lobby; Open, Join and Report then send a request from it and wait for the answer.
 * Table and OddTable make the configurations that Open needs. The helpers wait through Await,
 * which lets the clients work until a condition holds.
 */
#pragma once

#include <gtest/gtest.h>

#include "Tessivar.pb.h"
#include "tests/support/GameClient.h"

// A game server and the people who play on it, each with a device.
struct OnlinePlayers : testing::Test {
  using Device = GameClients::Device;
  using LobbyWorkflow = Tessivar::LobbyWorkflow;
  static constexpr int32_t kAnna = 7, kBen = 8, kCleo = 9, kDora = 10;

  // Made before the clients, which get a reference to it, and destroyed after them.
  GameServer server{&AccountOf};
  GameClients clients{server};

  static std::string NameOf(int32_t id) {
    // The ids are consecutive and in the order of the names: 9 - 7 = 2 gives "Cleo". An id outside
    // 7 to 10 would read past the array.
    return std::array{"Anna", "Ben", "Cleo", "Dora"}[static_cast<size_t>(id - kAnna)];
  }
  // The server's view of a token: "token of Ben" belongs to id 8, and a text that fits none of the
  // four has no account.
  static std::optional<GameServer::Account> AccountOf(const std::string& token) {
    for (int32_t id = kAnna; id <= kDora; ++id) {
      if (token == "token of " + NameOf(id)) return GameServer::Account{id, NameOf(id)};
    }
    return {};
  }

  // A failed ASSERT ends only this function. The helper that called it goes on, so after a wait in
  // vain Open still returns 0 and Join -1.
  void Await(const std::function<bool()>& isDone) { ASSERT_TRUE(clients.Await(isDone)); }

  Device SignIn(int32_t id) {
    auto device = clients.Add(NameOf(id), id);
    device.Connection().Connect();
    Await([&] { return device.IsSignedIn(); });
    return device;
  }
  Device EnterLobby(int32_t id) {
    auto device = SignIn(id);
    Lobby(device).EnterLobby({});
    Await([&] { return IsInLobby(device); });
    return device;
  }
  static LobbyWorkflow& Lobby(const Device& device) { return *device.manager.LobbyWorkflow(); }
  static Tessivar::GeneralWorkflow& General(const Device& device) { return *device.manager.GeneralWorkflow(); }
  static bool IsInLobby(const Device& device) { return Lobby(device).State() == LobbyWorkflow::LobbyState::InLobby; }

  // For so many people; bots have the other seats. Ids are those of invited players.
  static Tessivar::async::GameConfiguration Table(int people, const std::vector<int32_t>& ids = {}) {
    TessivarProto::Settings settings;
    for (int i = 0; i < 4; ++i) {
      auto& player = *settings.add_players();
      constexpr int kHuman = 0, kUnknown = -1, kRabbit = 8;
      // Table(2) gives a human, an unknown and two rabbits. With ids the second is a human as
      // well, since it is known who is invited.
      int type = i >= people ? kRabbit : i == 0 || !ids.empty() ? kHuman : kUnknown;
      player.set_public_type(type);
      player.set_resolved_type(type);
      player.set_global_id(i < static_cast<int>(ids.size()) ? ids[static_cast<size_t>(i)] : -1);
      // Player i sits at seat i, so seats and player indices are the same at this table.
      settings.add_seat_to_player_index(static_cast<uint32_t>(i));
    }
    Tessivar::async::GameConfiguration configuration;
    configuration.set_name("Evening");
    configuration.set_min_players(2);
    configuration.set_max_players(4);
    configuration.set_first_player(1);
    configuration.set_game_mode(Tessivar::async::GameConfiguration::ASYNCHRONOUS);
    configuration.set_timeout(7200);
    configuration.set_data(settings.SerializeAsString());
    return configuration;
  }

  // Nobody can play at it: a seat is for a player who isn't there.
  static Tessivar::async::GameConfiguration OddTable() {
    auto table = Table(4);
    TessivarProto::Settings settings;
    settings.ParseFromString(table.data());
    settings.set_seat_to_player_index(0, 77);
    table.set_data(settings.SerializeAsString());
    return table;
  }

  int64_t Open(const Device& device, const Tessivar::async::GameConfiguration& configuration,
               const std::string& password = {}) {
    // 0 means no answer yet, which is what Await looks at. An error comes back negative, so error
    // 5 gives -5 and can't be taken for a game's id.
    int64_t id = 0;
    auto onCreated = [&](auto error, auto* game) { id = error ? -*error : game->game_id(); };
    Lobby(device).CreateGame(onCreated, configuration, password);
    Await([&] { return id != 0; });
    return id;
  }
  // 0, or why not.
  int Join(const Device& device, int64_t gameId, const std::string& password = {}) {
    // -1 means no answer yet. A denial is returned as it is and an error with 100 added, so denial
    // 3 gives 3 and error 3 gives 103.
    int result = -1;
    auto onJoined = [&](auto error, auto denial, auto*) { result = error ? 100 + *error : denial ? *denial : 0; };
    Lobby(device).JoinGame(onJoined, gameId, password);
    Await([&] { return result >= 0; });
    return result;
  }
  // How the game stands; empty with an error.
  Tessivar::async::StatusReport Report(const Device& device, int64_t gameId) {
    // Empty only until the answer comes. An error puts in an empty report, so that the wait ends
    // then, too.
    std::optional<Tessivar::async::StatusReport> report;
    auto onReport = [&](auto, auto* answer) { report = answer ? *answer : Tessivar::async::StatusReport(); };
    General(device).GetGameInformation(onReport, gameId);
    Await([&] { return report.has_value(); });
    return report.value_or(Tessivar::async::StatusReport());
  }
  // Counts from the server's start, so a test that wants only the new requests has to compare with
  // an earlier count.
  int CountOf(const std::string& request) const {
    auto all = server.Received();
    return static_cast<int>(std::count(all.begin(), all.end(), request));
  }
};
