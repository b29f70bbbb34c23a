#include "engine/core/WithoutTags.h"

namespace Engine {

// A word joiner after a bracket that could begin a tag: it has no width, and no tag has it there.
std::string WithoutTags(std::string_view text) {
  auto isLetter = [](char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); };
  std::string safe;
  safe.reserve(text.size());
  for (size_t i = 0; i < text.size(); ++i) {
    safe += text[i];
    bool couldBegin = text[i] == '<' && (i + 1 == text.size() || isLetter(text[i + 1]) || text[i + 1] == '/');
    if (couldBegin) safe += "\u2060";
  }
  return safe;
}

}  // namespace Engine
