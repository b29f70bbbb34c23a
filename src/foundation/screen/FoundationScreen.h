#pragma once

namespace QuenlorNet::Foundation {

// Makes this room's components known to data files and to the application.
void RegisterFoundationScreen();

}  // namespace QuenlorNet::Foundation
