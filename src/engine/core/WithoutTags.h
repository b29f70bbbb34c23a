#pragma once

#include <string>
#include <string_view>

namespace Engine {

// Makes text that people wrote safe to put into a text with tags: it will be shown as it stands.
std::string WithoutTags(std::string_view text);

}  // namespace Engine
