#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace Engine::Base64 {

std::string Encode(std::string_view bytes);
// None for what is no Base64.
std::optional<std::string> Decode(std::string_view text);

}  // namespace Engine::Base64
