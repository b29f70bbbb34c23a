#pragma once

namespace Tessivar {

// Makes the components of the players' lists known to data files.
void RegisterPlayers();

}  // namespace Tessivar
