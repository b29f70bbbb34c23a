#include "app/Compose.h"

namespace Tessivar {

void Compose() {}

}  // namespace Tessivar
