#include "webservices/JsonFields.h"

#include <array>

namespace Tessivar {

JsonFields::Json JsonFields::Parse(std::string_view text) {
  // Copying, writing or comparing a deep value would overflow the stack; members are found by looking at one after the
  // other.
  constexpr size_t kMostLevels = 64, kMostMembers = 1000;
  std::array<size_t, kMostLevels + 1> members{};  // of the object that is open on each level
  auto checkSize = [&members](int depth, Json::parse_event_t event, Json&) {
    auto level = static_cast<size_t>(depth);
    bool isBegun = event == Json::parse_event_t::object_start || event == Json::parse_event_t::array_start;
    if (isBegun && level >= kMostLevels) throw UnreadableReply("The reply is nested too deeply");
    if (isBegun) members[level + 1] = 0;
    bool isFull = event == Json::parse_event_t::key && ++members[level] > kMostMembers;
    if (isFull) throw UnreadableReply("The reply has too many members");
    return true;
  };
  try {
    return Json::parse(text, checkSize);
  } catch (const Json::exception&) {  // its text may quote the whole reply
    throw UnreadableReply("The reply is no JSON");
  }
}

}  // namespace Tessivar
