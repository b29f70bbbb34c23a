#pragma once

#include <string>

#include "engine/drawing/Graphic.h"
#include "engine/layout/LayoutSource.h"
#include "engine/text/TextLayout.h"
#include "engine/text/TextPainter.h"

namespace Engine {

// Shows text in its rectangle, as it stands. For text with tags there is RichLabel.
class Label : public Graphic, public LayoutSource {
 public:
  Label() = default;

  const std::string& Text() const { return _text; }
  void SetText(std::string text) { _text = std::move(text); }

  // By name: "Lato Black".
  const std::string& FontName() const { return _font; }

  float FontSize() const { return _style.size; }
  void SetFontSize(float size) { _style.size = size; }

  // The largest size at which the text fits its rectangle, between two limits, takes the place of the font size.
  bool IsAutoSized() const { return _isAutoSized; }
  void SetAutoSized(bool isAutoSized) { _isAutoSized = isAutoSized; }

  // The size at which the text is shown. Like everything here it is right at once after any change.
  float ShownSize();

  Alignment TextAlignment() const { return _style.alignment; }
  void SetTextAlignment(Alignment alignment) { _style.alignment = alignment; }
  void SetWrapped(bool isWrapped) { _style.isWrapped = isWrapped; }
  void SetOverflow(TextOverflow overflow) { _style.overflow = overflow; }
  void SetLineSpacing(float spacing) { _style.lineSpacing = spacing; }

  // What a text would need in a width, whether or not the label shows it.
  Vec2 PreferredSize(float width = TextLayout::kAnyWidth);
  Vec2 PreferredSizeOf(const std::string& text, float width = TextLayout::kAnyWidth);

  // The text as it is placed now.
  const TextLayout& Layout();

  SizeWish WishedSize(Axis axis) override;
  void Draw(DrawList& frame) override;
  // "text", "font", "size", "alignment", "autoSize", "minSize", "maxSize", "wrapped", "overflow", "lineSpacing",
  // "outline", "outlineWidth"
  void Describe(Fields& fields) override;

 protected:
  explicit Label(TextLayout::Tags tags) : _tags(tags) {}

 private:
  void TakeText(TextLayout& layout, const std::string& text) const;
  TextStyle WidestStyle() const;

  std::string _text, _font = "Lato Bold";
  TextStyle _style;
  bool _isAutoSized = false;
  float _smallestSize = 10, _largestSize = 40;

  TextLayout::Tags _tags = TextLayout::Tags::Ignored;
  TextLayout _layout, _measured;
  TextPainter _painter;
  TextPainter::Outline _outline;  // around the letters, for texts on pictures; 0 wide there is none
};

}  // namespace Engine
