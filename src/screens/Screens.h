#pragma once

namespace Tessivar {

// Makes this room's components and data assets known. Once, before the first scene.
void RegisterScreens();

}  // namespace Tessivar
