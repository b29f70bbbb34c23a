#pragma once

namespace Tessivar {

// Makes this room's components, data assets and services known. Once, before the first scene.
void RegisterUserInterface();

}  // namespace Tessivar
