#pragma once

namespace QuenlorNet::Analytics {

// Names this room's components and offers its services to the application.
void RegisterAnalytics();

}  // namespace QuenlorNet::Analytics
