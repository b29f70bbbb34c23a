#pragma once

#include "engine/drawing/DrawnComponent.h"

namespace Engine {

// On a label's object: the caret of the field that the label belongs to, or what is selected in it.
class TextCaret : public DrawnComponent {
 public:
  // Bytes of the shown text; the caret stands at the end of an empty selection.
  struct Selection {
    size_t begin = 0, end = 0;
    bool IsEmpty() const { return begin == end; }
  };

  static constexpr float kWidth = 2;

  void Select(Selection selection);
  void Draw(DrawList& frame) override;

 private:
  Selection _selection;
  double _shownSince = 0;
};

}  // namespace Engine
