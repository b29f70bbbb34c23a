#pragma once

namespace Tessivar {

// Makes this room's components and services known. Once, before the first scene.
void RegisterOnline();

}  // namespace Tessivar
