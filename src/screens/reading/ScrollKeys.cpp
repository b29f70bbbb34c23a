/*
 * Binds the scroll view that the arrow keys are passed to.
 */
#include "screens/reading/ScrollKeys.h"

#include "engine/scene/Fields.h"

namespace Tessivar {

void ScrollKeys::Describe(Engine::Fields& fields) { fields("view", _view); }

}  // namespace Tessivar
