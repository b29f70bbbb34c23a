/*
 * Keeps won games as JSON text, one file per game mode. Adding an entry reads the whole board,
 * sorts it, inserts the new score and replaces the file. Reading alone changes nothing on disk, so
 * a damaged board is moved aside only when an entry is added. The helpers report trouble by
 * throwing; AddLocalEntry and GetLocalEntries catch, log and return a plain result.
 */
#include "progression/leaderboards/LocalLeaderboardData.h"

#include <algorithm>
#include <system_error>

#include "engine/platform/Files.h"
#include "foundation/QlorLogger.h"
#include "webservices/JsonFields.h"

namespace Tessivar {

namespace {

constexpr auto kModuleName = "LocalLeaderboardData";
using Entries = std::vector<LocalLeaderboardEntry>;

// Adds no data of its own, so Read can cut it down to the plain entry without loss. The names must
// match the keys in Write.
struct StoredEntry : LocalLeaderboardEntry {
  void Describe(JsonFields& fields) {
    fields("loginName", loginName);
    fields("quenlorId", quenlorId);
    fields("score", score);
  }
};

struct LocalLeaderboardEntries {
  std::vector<StoredEntry> entries;
  void Describe(JsonFields& fields) { fields("entries", entries); }
};

// Throws for a file that makes no sense.
Entries Read(const std::filesystem::path& file) {
  if (!std::filesystem::exists(file)) return {};
  auto text = Engine::Files::Read(file);
  if (!text) throw std::runtime_error("it can't be read");
  LocalLeaderboardEntries stored;
  // It may be longer than any reply of the web service.
  JsonFields::Read(JsonFields::Json::parse(*text, nullptr, false), stored);
  return {stored.entries.begin(), stored.entries.end()};
}

// One that makes no sense is kept under another name, and a new one begun.
Entries ReadOrSetAside(const std::filesystem::path& file) try {
  return Read(file);
} catch (const std::exception& error) {
  auto aside = Engine::Files::SetAside(file);
  // If nothing could be set aside, the error ends AddLocalEntry before Write can replace the
  // damaged file.
  if (aside.empty()) throw;
  QlorLogger::Error(kModuleName, "A damaged local leaderboard was set aside",
                    {{"error", error.what()}, {"file", aside.string()}});
  return {};
}

void Write(const std::filesystem::path& file, const Entries& entries) {
  Table list = Table::array();
  for (auto& entry : entries) {
    list.push_back({{"loginName", entry.loginName}, {"quenlorId", entry.quenlorId}, {"score", entry.score}});
  }
  // Invalid UTF-8 in a login name would make dump throw; this handler writes a replacement
  // character instead.
  auto text = Table{{"entries", std::move(list)}}.dump(-1, ' ', false, Table::error_handler_t::replace);
  if (auto error = Engine::Files::Replace(file, text)) throw std::system_error(error);
}

}  // namespace

std::filesystem::path LocalLeaderboardData::GetFullPath(GameMode gameMode) {
  return Engine::Files::PersistentFolder() / (Engine::NameOf(gameMode) + "_LocalLeaderboard.dat");
}

bool LocalLeaderboardData::AddLocalEntry(GameMode gameMode, const std::string& loginName, int32_t quenlorId,
                                         uint32_t score) try {
  auto file = GetFullPath(gameMode);
  auto entries = ReadOrSetAside(file);
  std::stable_sort(entries.begin(), entries.end(), [](auto& a, auto& b) { return a.score < b.score; });
  // Lands behind equal scores, so a tie is not first: with 3, 5, 5 stored, another 5 goes to index
  // 3, a 2 to index 0.
  auto place = std::upper_bound(entries.begin(), entries.end(), score,
                                [](uint32_t added, auto& entry) { return added < entry.score; });
  // Must be asked before insert, which invalidates the iterator.
  bool isFirst = place == entries.begin();
  entries.insert(place, {loginName, quenlorId, score});
  Write(file, entries);
  return isFirst;
} catch (const std::exception& error) {
  QlorLogger::Error(kModuleName, "Unable to add a new local leaderboard entry", {{"error", error.what()}});
  return false;
}

Entries LocalLeaderboardData::GetLocalEntries(GameMode gameMode) try {
  return Read(GetFullPath(gameMode));
} catch (const std::exception& error) {
  QlorLogger::Error(kModuleName, "Unable to get the local leaderboard entries", {{"error", error.what()}});
  return {};
}

}  // namespace Tessivar
