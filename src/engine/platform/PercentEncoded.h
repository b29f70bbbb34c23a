#pragma once

#include <string>
#include <string_view>

namespace Engine {

// A text as one part of an address or of a form, whatever it holds: all but letters, digits and -._~ as %XX.
std::string PercentEncoded(std::string_view text);

// The same for a segment of a path, where "." and ".." would lead elsewhere: they read as "_" and "__".
std::string PathSegment(std::string_view text);

}  // namespace Engine
