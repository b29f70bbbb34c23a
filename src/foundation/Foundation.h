#pragma once

namespace QuenlorNet::Foundation {

// Makes this room's components and data assets known to data files.
void RegisterFoundation();

}  // namespace QuenlorNet::Foundation
