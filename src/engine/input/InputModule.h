#pragma once

#include <string>

#include "engine/input/Input.h"
#include "engine/scene/Component.h"

namespace Engine {

// Beside an event system: which named inputs steer the interface, and how far a press moves before it is a drag.
class InputModule : public Component {
 public:
  const std::string& SubmitButton() const { return _submitButton; }
  const std::string& CancelButton() const { return _cancelButton; }
  const std::string& HorizontalAxis() const { return _horizontalAxis; }
  const std::string& VerticalAxis() const { return _verticalAxis; }
  float DragThreshold() const { return _dragThreshold; }

  bool IsSubmitDown() const { return Input::Current().Button(_submitButton).wentDown; }  // went down in this frame
  bool IsCancelDown() const { return Input::Current().Button(_cancelButton).wentDown; }

  void Describe(Fields& fields) override;

 private:
  std::string _submitButton = "Submit", _cancelButton = "Cancel";
  std::string _horizontalAxis = "Horizontal", _verticalAxis = "Vertical";
  float _dragThreshold = 6;  // pixels at 96 dots per inch
};

}  // namespace Engine
