/*
 * Turns a set of status flags into text and back, so that ReadGameStatus restores what TextOf
 * wrote.
 */
#include "webservices/GameStatus.h"

#include <charconv>

#include "webservices/JsonFields.h"

namespace Tessivar {

namespace {

constexpr std::pair<std::string_view, GameStatus> kNames[] = {
    {"reserved", GameStatus::reserved},         {"ended", GameStatus::ended},
    {"disconnected", GameStatus::disconnected}, {"proposed", GameStatus::proposed},
    {"scheduled", GameStatus::scheduled},       {"published", GameStatus::published}};

// The sum of the six flags, 1 + 2 + 4 + 8 + 16 + 32. A new flag must be added here and to kNames,
// or TextOf writes it as a number.
constexpr int32_t kAll = 63;

GameStatus FromName(std::string_view name) {
  size_t start = name.find_first_not_of(' ');
  name = start == name.npos ? "" : name.substr(start, name.find_last_not_of(' ') - start + 1);
  for (auto& [known, status] : kNames) {
    if (known == name) return status;
  }
  throw UnreadableReply("The reply holds an unknown game status");
}

}  // namespace

std::string TextOf(GameStatus status) {
  auto number = static_cast<int32_t>(status);
  if (number == 0 || (number & ~kAll) != 0) return std::to_string(number);
  std::string text;
  for (auto& [name, flag] : kNames) {
    if (Has(status, flag)) text.append(text.empty() ? "" : ", ").append(name);
  }
  return text;
}

GameStatus ReadGameStatus(std::string_view text) {
  int32_t number = 0;
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  if (error == std::errc() && end == text.data() + text.size()) return static_cast<GameStatus>(number);
  auto status = GameStatus::None;
  // For "ended, proposed" the first round reads 2, the second trims the space and adds 8, giving
  // 10. Empty text, or nothing between two commas, reaches FromName as an empty name and throws.
  for (size_t start = 0, comma = 0; comma != text.npos; start = comma + 1) {
    comma = text.find(',', start);
    status = status | FromName(text.substr(start, comma - start));
  }
  return status;
}

}  // namespace Tessivar
