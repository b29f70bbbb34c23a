#pragma once

#include <vector>

#include "engine/drawing/DrawList.h"
#include "engine/text/TextLayout.h"

namespace Engine {

// Draws a placed text, letters sharp on the screen's pixels. What it drew is kept until the text or its size on the
// screen changes.
class TextPainter {
 public:
  struct Outline {
    Color color;
    float width = 0;
  };
  // `colorOf` gives the colour to show for a span's own, or for none.
  template <class ColorOf>
  void Paint(DrawList& frame, const TextLayout& layout, ColorOf colorOf, const Outline& outline) {
    Update(frame, layout);
    if (outline.width > 0) PaintOutline(frame, outline);
    for (auto& quad : _quads) {
      frame.AddQuad(TextureOf(quad), quad.rect, quad.uv, colorOf(layout.StyleOf(quad.span).color));
    }
    for (auto& picture : layout.Pictures()) {
      AddPicture(frame, picture, colorOf(layout.StyleOf(picture.span).color));
    }
  }

 private:
  struct Quad {
    int page;  // none: a plain area
    uint32_t span;
    Rect rect, uv;
  };
  // Where the text's own space lies on the screen's pixels.
  struct PixelGrid {
    float scale = 1;
    bool isAligned = false;  // neither turned, mirrored nor seen aslant
    Vec2 origin{0};          // the part below a whole pixel
    bool operator==(const PixelGrid&) const = default;
  };

  void PaintOutline(DrawList& frame, const Outline& outline) const;
  static PixelGrid GridOf(const DrawList& frame);
  static const std::shared_ptr<Texture>& TextureOf(const Quad& quad);
  static void AddPicture(DrawList& frame, const TextLayout::Picture& picture, const Color& textColor);
  void Update(const DrawList& frame, const TextLayout& layout);
  void AddGlyph(const TextLayout::Glyph& glyph);
  void AddUnderline(const TextLayout::Stretch& stretch, const Font& font);

  PixelGrid _grid;
  uint32_t _layoutVersion = 0, _pagesVersion = 0;
  std::vector<Quad> _quads;
  std::vector<int> _pages;  // that the quads lie on
};

}  // namespace Engine
