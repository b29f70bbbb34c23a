#include "online/Online.h"

namespace Tessivar {

void RegisterOnline() {}

}  // namespace Tessivar
