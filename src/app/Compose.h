#pragma once

namespace Tessivar {

// The scene that the game opens with.
inline constexpr const char* kFirstScene = "Splash";

// Adds to the engine what makes it this game: the names of all its components, and its services. Both the program and
// the app driver call it once the application stands, before any scene is loaded.
void Compose();

}  // namespace Tessivar
