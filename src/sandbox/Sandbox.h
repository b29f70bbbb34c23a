#pragma once

namespace Tessivar {

// Makes this room's components known. Once, before the first scene.
void RegisterSandbox();

}  // namespace Tessivar
