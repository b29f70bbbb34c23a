#include "webservices/JsonFields.h"

namespace Tessivar {

namespace {

using Json = JsonFields::Json;

// Goes through a text without keeping anything of it, and refuses what only an attack would hold.
class SizeCheck : public nlohmann::json_sax<Json> {
 public:
  bool null() override { return TakeValue(); }
  bool boolean(bool) override { return TakeValue(); }
  bool number_integer(number_integer_t) override { return TakeValue(); }
  bool number_unsigned(number_unsigned_t) override { return TakeValue(); }
  bool number_float(number_float_t, const string_t&) override { return TakeValue(); }
  bool string(string_t&) override { return TakeValue(); }
  bool binary(binary_t&) override { return TakeValue(); }
  bool start_object(size_t) override { return Open(false); }
  bool start_array(size_t) override { return Open(true); }
  bool end_object() override { return Close(); }
  bool end_array() override { return Close(); }

  // A member's name is compared with all those before it.
  bool key(string_t&) override {
    constexpr size_t kMostComparisons = 50'000'000;
    _comparisons += _levels.back().members++;
    return Require(_comparisons <= kMostComparisons, "The reply has too many members");
  }

  bool parse_error(size_t, const std::string&, const Json::exception&) override { return false; }

 private:
  struct Level {
    bool isList;
    size_t members = 0;
  };

  static bool Require(bool isRight, const char* fault) {
    if (!isRight) throw UnreadableReply(fault);
    return true;
  }
  bool TakeValue() {
    constexpr size_t kMostElements = 100'000;  // of all lists together
    bool isElement = !_levels.empty() && _levels.back().isList;
    return Require(!isElement || ++_elements <= kMostElements, "The reply has too long lists");
  }
  // Copying, writing or comparing a deep value would overflow the stack.
  bool Open(bool isList) {
    constexpr size_t kMostLevels = 64;
    TakeValue();
    _levels.push_back({isList});
    return Require(_levels.size() <= kMostLevels, "The reply is nested too deeply");
  }
  bool Close() {
    _levels.pop_back();
    return true;
  }

  std::vector<Level> _levels;
  size_t _elements = 0, _comparisons = 0;
};

}  // namespace

// A callback of the parser's own could check the same, but takes quadratic time for lists.
JsonFields::Json JsonFields::Parse(std::string_view text) {
  SizeCheck check;
  // The parser's own error may quote the whole reply.
  if (!Json::sax_parse(text, &check)) throw UnreadableReply("The reply is no JSON");
  return Json::parse(text);
}

}  // namespace Tessivar
