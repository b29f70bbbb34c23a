/*
 * Passes the button names, the axis names and the drag threshold to Fields, each under its own
 * key.
 */
#include "engine/input/InputModule.h"

#include "engine/scene/Fields.h"

namespace Engine {

void InputModule::Describe(Fields& fields) {
  fields("submitButton", _submitButton);
  fields("cancelButton", _cancelButton);
  fields("horizontalAxis", _horizontalAxis);
  fields("verticalAxis", _verticalAxis);
  fields("dragThreshold", _dragThreshold);
}

}  // namespace Engine
