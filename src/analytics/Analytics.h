#pragma once

namespace Tessivar {

// Names this room's components and offers its services to the application.
void RegisterAnalytics();

}  // namespace Tessivar
