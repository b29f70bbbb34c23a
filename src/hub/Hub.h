#pragma once

namespace Tessivar {

// Makes the panel beside the screens known to data files and to the application.
void RegisterHub();

}  // namespace Tessivar
