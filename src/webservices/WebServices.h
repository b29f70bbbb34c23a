#pragma once

namespace Tessivar {

// Adds the services of this room to the application's.
void RegisterWebServices();

}  // namespace Tessivar
