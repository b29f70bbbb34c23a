#pragma once

#include <functional>
#include <string>

// Hands addresses to the system's own program for them: web and store pages, mail.
namespace Engine::Links {

// Only http, https and mailto; false when it is of another kind or nothing can open it.
bool Open(const std::string& address);

using Opener = std::function<bool(const std::string& address)>;
// Is asked instead of the system; an empty one restores that.
void SetOpener(Opener opener);

}  // namespace Engine::Links
