#pragma once

#include <string>

namespace Engine {

// Shows a message in a small window of the system's, and waits until it is closed. For what has to be said when there
// is no game to say it.
void ShowMessageBox(const std::string& title, const std::string& message);

}  // namespace Engine
