#pragma once

namespace Tessivar {

// Makes achievements and leaderboards known to data files and to the application.
void RegisterProgression();

}  // namespace Tessivar
