#pragma once

namespace Tessivar {

// Makes the screens about the publisher's other games known to data files.
void RegisterMoreGames();

}  // namespace Tessivar
