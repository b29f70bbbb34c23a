#include "app/Compose.h"

#include "foundation/Foundation.h"
#include "foundation/screen/FoundationScreen.h"

namespace Tessivar {

void Compose() {
  QuenlorNet::Foundation::RegisterFoundation();
  QuenlorNet::Foundation::RegisterFoundationScreen();
}

}  // namespace Tessivar
