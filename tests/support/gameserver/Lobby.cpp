/*
 * Runs the tables at which people gather before a game, and tells those in the lobby who and what
 * is there. A table lives in _tables under its future game's id from Create until its last player
 * leaves or Open hands it to Games. It opens by itself once its people seats are filled, or when
 * its first player asks and the count fits. Requests that can't be met throw a Refusal or get a
 * denial message before anything is changed. TellLists sends the compressed lists separately from
 * these requests.
 */
#include "tests/support/gameserver/Lobby.h"

#include <zlib.h>

using namespace Tessivar;

namespace {

// compressBound gives the worst case, so the buffer has room even for data that doesn't shrink.
// compress takes size as the capacity and puts the real length there, to which the string is then
// cut.
std::string Deflated(const google::protobuf::Message& message) {
  std::string raw = message.SerializeAsString();
  uLongf size = compressBound(raw.size());
  std::string deflated(size, '\0');
  compress(reinterpret_cast<Bytef*>(deflated.data()), &size, reinterpret_cast<const Bytef*>(raw.data()), raw.size());
  deflated.resize(size);
  return deflated;
}

void CheckIsInLobby(const Person& person) {
  if (!person.place.isInLobby) throw Refusal{async::PLAYER_NOT_IN_LOBBY};
}

}  // namespace

void Lobby::Enter(Person& person, int64_t id) {
  if (person.place.isInLobby) throw Refusal{async::PLAYER_ALREADY_IN_LOBBY};
  // A fresh place also drops the subscription and the lists remembered from before, so nothing of
  // an earlier stay affects what TellLists does.
  person.place = {};
  person.place.isInLobby = true;
  person.Send(async::LobbyEnteredRequest(), id);
}

void Lobby::Exit(Person& person, int64_t id) {
  CheckIsInLobby(person);
  person.place = {};
  person.Send(async::LobbyExitedRequest(), id);
}

void Lobby::SendPlayer(Person& person, const async::AskPlayerInfoRequest& request, int64_t id) {
  async::LobbyPlayerInfoRequest answer;
  *answer.mutable_player() = _people.Get(request.player_id()).player;
  person.Send(answer, id);
}

// --- Tables

void Lobby::Create(Person& person, const async::LobbyCreateGameRequest& request, int64_t id) {
  CheckIsInLobby(person);
  auto& configuration = request.configuration();
  // The creator needs a seat himself, so a game for bots alone is refused. Seats count from 1:
  // with 3 of them, a first player of 0 or 4 is a bad request.
  if (PeopleSeats(configuration) == 0 || configuration.first_player() < 1 ||
      configuration.first_player() > SeatCount(configuration)) {
    throw Refusal{async::BAD_REQUEST};
  }
  int64_t gameId = _games.NewId();
  Table& table = _tables[gameId];
  table.details.set_game_id(gameId);
  *table.details.mutable_configuration() = configuration;
  table.password = request.password();
  table.start.set_data(request.initial_state());
  table.start.set_summary_data(request.initial_summary_data());
  Sit(table, person, request.user_data());
  async::LobbyGameCreatedRequest answer;
  *answer.mutable_game() = table.details;
  // The answer goes out before the table may open, so the creator hears of his table before its
  // game. With a single people seat it opens right here, and the table reference is no longer
  // valid afterwards.
  person.Send(answer, id);
  StartWhenFull(gameId);
}

// Players and user data are parallel lists: the same index belongs to the same person, which Leave
// relies on. The local id is set after the copy, which would overwrite it, and is the seat's
// position from 1, so the third to sit down gets 3.
void Lobby::Sit(Table& table, const Person& person, const std::string& userData) {
  auto& player = *table.details.add_players();
  player = person.player;
  player.set_id(table.details.players_size());
  auto& data = *table.details.add_user_data();
  data.set_player_id(player.id());
  data.set_data(userData);
}

// The first reason found wins, so a wrong password is reported only if nobody at the table is the
// person himself or ignores him. Minimums are inclusive: with a minimum karma of 50, 50 gets in
// and 49 doesn't. There is no check for a full table, because such a table has already left
// _tables.
std::optional<Lobby::JoinError> Lobby::ReasonToDeny(const Person& person, const std::string& password,
                                                    int64_t gameId) const {
  using Denied = async::LobbyJoinDeniedRequest;
  auto found = _tables.find(gameId);
  if (found == _tables.end()) return Denied::UNKNOWN_GAME;
  auto& [details, wanted, start] = found->second;
  for (auto& player : details.players()) {
    if (player.w_w_w_id() == person.Id()) return Denied::PLAYER_DUPLICATE;
    if (_people.Get(player.w_w_w_id()).ignored.count(person.Id())) return Denied::IGNORED;
  }
  if (password != wanted) return Denied::PASSWORD_MISMATCH;
  if (person.player.karma() < details.configuration().min_karma()) return Denied::NOT_ENOUGH_KARMA;
  if (person.player.rank_score() < details.configuration().min_rankscore()) return Denied::NOT_ENOUGH_RANKSCORE;
  return {};
}

void Lobby::Join(Person& person, const async::LobbyJoinGameRequest& request, int64_t id) {
  CheckIsInLobby(person);
  int64_t gameId = request.game_id();
  if (auto reason = ReasonToDeny(person, request.password(), gameId)) {
    async::LobbyJoinDeniedRequest denial;
    denial.set_game_id(gameId);
    denial.set_cause(*reason);
    return person.Send(denial, id);
  }
  // The lookup can't create a table here, as ReasonToDeny has already turned down unknown ids.
  Table& table = _tables[gameId];
  Sit(table, person, request.user_data());
  async::LobbyNewPlayerRequest news;
  *news.mutable_game() = table.details;
  // This is the account's id, not the seat number that Sit gave.
  news.set_joining_player(person.Id());
  person.Send(news, id);
  TellOthers(table, person, news);
  StartWhenFull(gameId);
}

void Lobby::TellOthers(const Table& table, const Person& person, const google::protobuf::Message& news) const {
  for (auto& player : table.details.players()) {
    if (player.w_w_w_id() != person.Id()) _people.Get(player.w_w_w_id()).Send(news);
  }
}

void Lobby::Leave(Person& person, const async::LobbyLeaveGameRequest& request, int64_t id) {
  auto found = _tables.find(request.game_id());
  if (found == _tables.end()) throw Refusal{async::UNKNOWN_GAME, request.game_id()};
  auto& details = found->second.details;
  auto& players = *details.mutable_players();
  auto seat = std::find_if(players.begin(), players.end(), [&](auto& it) { return it.w_w_w_id() == person.Id(); });
  if (seat == players.end()) throw Refusal{async::UNKNOWN_PLAYER, request.game_id()};
  // The index comes from the seat's iterator, so this has to happen before the player is erased.
  details.mutable_user_data()->erase(details.user_data().begin() + (seat - players.begin()));
  players.erase(seat);
  // Closes the gap in the local ids: when the first of three leaves, 2 and 3 become 1 and 2.
  // Whoever is first now may start the game.
  for (int i = 0; i < players.size(); ++i) {
    players[i].set_id(i + 1);
    details.mutable_user_data(i)->set_player_id(i + 1);
  }
  async::LobbyPlayerLeftGameRequest news;
  *news.mutable_game() = details;
  *news.mutable_leaving_player() = person.player;
  person.Send(news, id);
  TellOthers(found->second, person, news);
  // Comes last, since details and players refer into the table. It also ensures that a table in
  // _tables has a first player, whom Start reads without checking.
  if (players.empty()) _tables.erase(found);
}

void Lobby::Start(Person& person, const async::LobbyStartGameRequest& request, int64_t id) {
  using Denied = async::LobbyStartGameDeniedRequest;
  auto deny = [&](Denied::StartError cause) {
    Denied denial;
    denial.set_game_id(request.game_id());
    denial.set_cause(cause);
    person.Send(denial, id);
  };
  auto found = _tables.find(request.game_id());
  if (found == _tables.end()) return deny(Denied::UNKNOWN_GAME);
  auto& details = found->second.details;
  if (details.players(0).w_w_w_id() != person.Id()) return deny(Denied::ACCESS_DENIED);
  // Works on a copy, so a denial leaves the table's settings as they were. A table whose people
  // seats were filled would have opened already, so this succeeds only if the new data changes
  // their number: two people at a table for four can start if it now has seats for two.
  auto configuration = details.configuration();
  if (!request.data().empty()) configuration.set_data(request.data());
  int people = details.players_size();
  if (people < configuration.min_players() || people != PeopleSeats(configuration)) {
    return deny(Denied::NOT_ENOUGH_PLAYER);
  }
  *details.mutable_configuration() = configuration;
  Open(request.game_id(), &person, id);
}

void Lobby::StartWhenFull(int64_t gameId) {
  auto& details = _tables[gameId].details;
  if (details.players_size() == PeopleSeats(details.configuration())) Open(gameId, nullptr, 0);
}

// Everybody is told exactly once: it opens the game on his screen.
void Lobby::Open(int64_t gameId, const Person* starter, int64_t id) {
  // Taking the table out first means nobody can join or leave it any more. The callers make sure
  // that it exists.
  Table table = std::move(_tables.extract(gameId).mapped());
  // If set, stateOf replaces the creator's initial state, and it sees the final seating.
  if (stateOf) table.start.set_data(stateOf(table.details));
  for (auto& player : table.details.players()) {
    async::GameCreatedRequest news;
    news.set_local_player_id(player.id());
    *news.mutable_details() = table.details;
    auto& member = _people.Get(player.w_w_w_id());
    // For the starter this is the answer to his request, so it carries the id; a table that filled
    // up has no starter.
    member.Send(news, &member == starter ? id : 0);
  }
  // Begun only after everybody was told, because the first turn follows at once and clients must
  // know the game by then.
  _games.Begin(_games.Add(table.details, std::move(table.start)));
}

// --- Lists

void Lobby::SubscribeToObservableGames(Person& person, bool subscribe, int64_t id) {
  CheckIsInLobby(person);
  person.place.seesObservableGames = subscribe;
  // Forgets the list kept for him, so a new subscription doesn't build on an old one.
  person.place.observableGames.clear();
  async::SubscribedToObservableGameListRequest answer;
  answer.set_subscribed(subscribe);
  person.Send(answer, id);
}

// The lists are built and compressed once, then offered to everybody in the lobby. Each person's
// place holds his own record of them, which Tell is given along with the message.
void Lobby::TellLists() {
  async::LobbyPlayerListRequest::PlayerList present;
  for (auto& [id, person] : _people.All()) {
    if (!person.place.isInLobby) continue;
    auto& player = *present.add_players();
    player.set_w_w_w_id(id);
    player.set_name(person.player.name());
    player.set_karma(person.player.karma());
    player.set_rank_score(person.player.rank_score());
    player.set_rank(person.player.rank());
    player.set_nb_games(person.player.nb_games());
    player.set_language(person.player.language());
  }
  // With nobody in the lobby there is no one to tell, which saves building and compressing the
  // other lists.
  if (present.players().empty()) return;
  async::GameList open;
  for (auto& [id, table] : _tables) *open.add_games() = table.details;
  async::LobbyPlayerListRequest players;
  players.set_player_list(Deflated(present));
  async::LobbyGameListRequest tables;
  tables.set_game_list(Deflated(open));
  async::ObservableGameListRequest observable;
  observable.set_game_list(Deflated(_games.Observable()));
  for (auto& [id, person] : _people.All()) {
    if (!person.place.isInLobby) continue;
    person.Tell(person.place.players, players);
    person.Tell(person.place.tables, tables);
    if (person.place.seesObservableGames) person.Tell(person.place.observableGames, observable);
  }
}
