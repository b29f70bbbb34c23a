/*
 * Passes on what is said to those in the same place and keeps it for people who ask later. Say and
 * SendHistory both leave out private lines of others and lines from people the reader ignores.
 */
#include "tests/support/gameserver/Chat.h"

using namespace Tessivar;

namespace {

constexpr size_t kLinesKept = 50;

bool Hears(const Person& person, int64_t gameId) {
  return gameId == 0 ? person.place.isInLobby : person.place.game == gameId;
}

}  // namespace

void Chat::Say(Person& person, const async::MulticastChatRequest& request, int64_t id) {
  int64_t gameId = request.game_id();
  if (!Hears(person, gameId)) throw Refusal{gameId ? async::WRONG_STATE : async::PLAYER_NOT_IN_LOBBY, gameId};
  async::ClientChatRequest news;
  news.set_game_id(gameId);
  news.set_text(request.text());
  news.set_code(request.code());
  *news.mutable_sender() = person.player;
  *news.mutable_recipient_ids() = request.recipient_ids();

  Line line{{}, {request.recipient_ids().begin(), request.recipient_ids().end()}};
  // Added to private lines only: one name in an empty set would hide a public line from everybody
  // else.
  if (!line.readers.empty()) line.readers.insert(person.Id());
  line.entry.set_from(person.player.name());
  line.entry.set_text(request.text());
  line.entry.set_player_id(person.Id());
  line.entry.set_timestamp(_games.Now());
  line.entry.set_code(request.code());

  for (auto& [readerId, reader] : _people.All()) {
    bool isWanted = Hears(reader, gameId) && line.IsFor(reader) && !reader.ignored.count(person.Id());
    // The sender's own copy is the answer to the request and carries its id.
    if (isWanted) reader.Send(news, &reader == &person ? id : 0);
  }
  auto& lines = _lines[gameId];
  lines.push_back(std::move(line));
  // Private lines count towards the limit too.
  if (lines.size() > kLinesKept) lines.pop_front();
}

void Chat::SendHistory(Person& person, int64_t gameId, int64_t id) {
  // Throws for those who aren't in the game, before anything is read.
  if (gameId) _games.Get(person, gameId);
  async::ClientChatHistoryRequest answer;
  answer.set_game_id(gameId);
  for (auto& line : _lines[gameId]) {
    if (line.IsFor(person) && !person.ignored.count(line.entry.player_id())) *answer.add_entry() = line.entry;
  }
  person.Send(answer, id);
}
