/*
 * Asks for the application's instance only when there is one, so that texts can be requested
 * without an application.
 */
#include "foundation/Text.h"

#include "foundation/CoreApplication.h"

namespace Tessivar {

LocalizationManager* Translations() {
  return CoreApplication::HasInstance() ? CoreApplication::Instance()->LocalizationManager() : nullptr;
}

}  // namespace Tessivar
