/*
 * Draws a blinking caret or a selection's highlight over the label on the same object. Select
 * stores only bytes and restarts the blink; Draw asks the label's layout for their places again,
 * so a new layout is followed by itself.
 */
#include "engine/text/TextCaret.h"

#include <cmath>

#include "engine/scene/World.h"
#include "engine/text/Label.h"

namespace Engine {

namespace {

constexpr double kBlinkSeconds = 1;
constexpr Color kSelectionColor{0.953f, 0.765f, 0.392f, 0.45f};

}  // namespace

// A caret that has just moved is seen.
void TextCaret::Select(Selection selection) {
  if (selection.begin != _selection.begin || selection.end != _selection.end || !IsShown()) {
    _shownSince = World::Current().Time();
  }
  _selection = selection;
}

void TextCaret::Draw(DrawList& frame) {
  auto* label = Owner().Find<Label>();
  if (!label) return;
  auto& layout = label->Layout();
  Rect caret = layout.CaretAt(_selection.end);
  if (!_selection.IsEmpty()) {
    Rect begin = layout.CaretAt(_selection.begin);
    frame.AddQuad(nullptr, {begin.x, begin.y, caret.x - begin.x, begin.height}, {}, kSelectionColor);
    label->Draw(frame);  // once more, over its selection
    return;
  }
  // Seen in the first half of a blink: 0.3 seconds after a move it shows, after 0.7 it is hidden.
  bool isSeen = std::fmod(World::Current().Time() - _shownSince, kBlinkSeconds) < kBlinkSeconds / 2;
  if (isSeen) frame.AddQuad(nullptr, {caret.x, caret.y, kWidth, caret.height}, {}, label->Color());
}

}  // namespace Engine
