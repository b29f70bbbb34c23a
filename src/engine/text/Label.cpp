/*
 * Hands the current text to a TextLayout whenever it is measured or drawn, then asks that layout
 * with the style of the moment. Nothing is marked as changed, so the setters only store. The
 * label's own text and a text that is merely measured use two layouts, so measuring a foreign text
 * leaves the placed one alone.
 */
#include "engine/text/Label.h"

#include "engine/drawing/SpriteLibrary.h"
#include "engine/scene/Fields.h"
#include "engine/scene/World.h"
#include "engine/text/GlyphPages.h"

namespace Engine {

void Label::TakeText(TextLayout& layout, const std::string& text) const {
  layout.SetText(text, _tags, Font::Named(_font),
                 [](std::string_view name) { return SpriteLibrary::Shared().Find(name); });
}

float Label::ShownSize() {
  if (!_isAutoSized) return _style.size;
  TakeText(_layout, _text);
  return _layout.FittingSize(_style, Transform().Size(), _smallestSize, _largestSize);
}

// The size goes into a copy of the style, so the font size that was set survives auto-sizing.
const TextLayout& Label::Layout() {
  auto style = _style;
  style.size = ShownSize();
  TakeText(_layout, _text);
  _layout.Place(style, Transform().Rect());
  return _layout;
}

TextStyle Label::WidestStyle() const {
  auto style = _style;
  // The fitted size would depend on the rectangle; the largest one does not.
  if (_isAutoSized) style.size = _largestSize;
  return style;
}

Vec2 Label::PreferredSize(float width) {
  TakeText(_layout, _text);
  return _layout.PreferredSize(WidestStyle(), width);
}

Vec2 Label::PreferredSizeOf(const std::string& text, float width) {
  TakeText(_measured, text);
  return _measured.PreferredSize(WidestStyle(), width);
}

SizeWish Label::WishedSize(Axis axis) {
  if (axis == kHorizontal) return {0, PreferredSize().x, -1};
  // The height holds for the present width, so the width has to be settled first.
  return {0, PreferredSize(Transform().Size().x).y, -1};
}

void Label::Draw(DrawList& frame) {
  GlyphPages::Shared().SetFrame(World::Current().Frame());
  auto colorOf = [this](const std::optional<Engine::Color>& own) {
    // A tag's colour fades with the label: 0.5 in a label at 0.5 gives 0.25.
    return Tinted(own ? own->WithAlpha(own->a * Color().a) : Color());
  };
  _painter.Paint(frame, Layout(), colorOf, {Tinted(_outline.color), _outline.width});
}

void Label::Describe(Fields& fields) {
  Graphic::Describe(fields);
  fields("text", _text);
  fields("font", _font);
  fields("size", _style.size);
  fields("alignment", _style.alignment);
  fields("autoSize", _isAutoSized);
  fields("minSize", _smallestSize);
  fields("maxSize", _largestSize);
  fields("wrapped", _style.isWrapped);
  fields("overflow", _style.overflow);
  fields("lineSpacing", _style.lineSpacing);
  fields("outline", _outline.color);
  fields("outlineWidth", _outline.width);
}

}  // namespace Engine
