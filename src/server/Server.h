#pragma once

namespace Tessivar {

// Makes the game server's client known to data files and to the application.
void RegisterServer();

}  // namespace Tessivar
