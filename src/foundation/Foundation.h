#pragma once

namespace Tessivar {

// Makes this room's components and data assets known to data files.
void RegisterFoundation();

}  // namespace Tessivar
