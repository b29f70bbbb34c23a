#pragma once

#include <string_view>

#include "engine/core/Utf8.h"

namespace Tessivar {

// What every login name keeps to.
struct LoginName {
  static constexpr std::string_view kForbiddenCharacters = "()#|@^*%§!?:;.,$~";

  // As the service counts.
  static size_t Length(std::string_view name) { return Engine::Utf8::ToUtf16(name).size(); }

  static bool HasForbiddenCharacter(std::string_view name) {
    auto characters = Engine::Utf8::ToUtf16(name), forbidden = Engine::Utf8::ToUtf16(kForbiddenCharacters);
    return characters.find_first_of(forbidden) != characters.npos;
  }
};

}  // namespace Tessivar
