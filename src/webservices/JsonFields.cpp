#include "webservices/JsonFields.h"

namespace Tessivar {

JsonFields::Json JsonFields::Parse(std::string_view text) {
  // Copying, writing or comparing a deep value would overflow the stack.
  constexpr int kMostLevels = 64;
  auto checkDepth = [](int depth, Json::parse_event_t event, Json&) {
    bool isBegun = event == Json::parse_event_t::object_start || event == Json::parse_event_t::array_start;
    if (isBegun && depth >= kMostLevels) throw UnreadableReply("The reply is nested too deeply");
    return true;
  };
  try {
    return Json::parse(text, checkDepth);
  } catch (const Json::exception&) {  // its text may quote the whole reply
    throw UnreadableReply("The reply is no JSON");
  }
}

}  // namespace Tessivar
