#pragma once

#include <functional>
#include <string>

// Hands web addresses and store pages to the system's browser.
namespace Engine::Links {

// Only http and https addresses are opened; false when the address is another kind or nothing can open it.
bool Open(const std::string& address);

using Opener = std::function<bool(const std::string& address)>;
// Is asked instead of the system; an empty one restores that.
void SetOpener(Opener opener);

}  // namespace Engine::Links
