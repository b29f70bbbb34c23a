#pragma once

namespace Tessivar {

// Makes this room's components known to data files and to the application.
void RegisterFoundationScreen();

}  // namespace Tessivar
