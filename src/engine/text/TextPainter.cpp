/*
 * Turns a layout's glyphs and underlines into quads and keeps them while the pixel grid, the
 * layout and the glyph pages stay the same. Update must run before PaintOutline, which draws the
 * kept quads. Places go from the layout's units to pixels, are rounded there if the grid is
 * aligned, and go back to units. A quad with a negative page is an underline and has no texture.
 */
#include "engine/text/TextPainter.h"

#include <algorithm>
#include <cmath>
#include <glm/gtc/constants.hpp>

#include "engine/drawing/Sprite.h"
#include "engine/text/GlyphPages.h"

namespace Engine {

TextPainter::PixelGrid TextPainter::GridOf(const DrawList& frame) {
  PixelGrid grid{frame.PixelsPerUnit()};
  if (frame.Views().empty()) return grid;
  Mat4 toClip = frame.Views().back() * frame.Transform();
  // Half the screen, divided by w, turns clip coordinates into pixels. The grid is aligned only if
  // a unit to the right or up is `scale` pixels that way, without turning, tilt or perspective.
  Vec2 half = frame.Screen() / 2.0f / toClip[3][3];
  Vec2 across = Vec2(toClip[0]) * half, up = Vec2(toClip[1]) * half;
  // Differences that would not show within a line of text.
  float tolerance = grid.scale * 1e-4f, aslant = std::abs(toClip[3][3]) * 1e-6f;
  grid.isAligned = std::abs(toClip[0][3]) < aslant && std::abs(toClip[1][3]) < aslant &&
                   std::abs(across.y) < tolerance && std::abs(up.x) < tolerance &&
                   std::abs(across.x - grid.scale) < tolerance && std::abs(up.y - grid.scale) < tolerance;
  if (grid.isAligned) {
    // Only the fraction of a pixel is kept, so moving by whole pixels leaves the grid equal and
    // the quads in use: 10.5 and 300.5 both give 0.5.
    Vec2 origin = Vec2(toClip[3]) * half + frame.Screen() / 2.0f;
    // Rounded, or a label that rests would seem to move by its last digits.
    grid.origin = glm::round((origin - glm::floor(origin)) * 256.0f) / 256.0f;
  }
  return grid;
}

const std::shared_ptr<Texture>& TextPainter::TextureOf(const Quad& quad) {
  static const std::shared_ptr<Texture> kNone;
  return quad.page < 0 ? kNone : GlyphPages::Shared().PageTexture(quad.page);
}

void TextPainter::Update(const DrawList& frame, const TextLayout& layout) {
  auto& pages = GlyphPages::Shared();
  auto grid = GridOf(frame);
  bool isSame = grid == _grid && layout.Version() == _layoutVersion && pages.Version() == _pagesVersion;
  if (isSame) {
    // No glyph is looked up on this path, so the pages are told here that they are still in use.
    for (int page : _pages) pages.Use(page);
    return;
  }
  _grid = grid;
  _layoutVersion = layout.Version();
  _quads.clear();
  _pages.clear();
  for (auto& glyph : layout.Glyphs()) AddGlyph(glyph);
  for (auto& stretch : layout.Stretches()) {
    if (layout.StyleOf(stretch.span).isUnderlined) AddUnderline(stretch, layout.MainFont());
  }
  // Read after the lookups, so that a change they cause themselves does not make the next Update
  // start over.
  _pagesVersion = pages.Version();
}

void TextPainter::AddGlyph(const TextLayout::Glyph& glyph) {
  auto& pages = GlyphPages::Shared();
  float size = glyph.size * _grid.scale;
  bool isSharp = _grid.isAligned && size <= GlyphPages::kLargestSize;
  Vec2 pixel = glyph.origin * _grid.scale + _grid.origin;
  int phase = 0;
  if (isSharp) {
    // Splits x into a whole pixel and a phase. With 4 phases, 10.3 becomes 41 quarters, pixel 10
    // and phase 1; rounding down keeps the phase from going negative left of 0.
    float quarters = std::round(pixel.x * GlyphPages::kPhases);
    pixel = {std::floor(quarters / GlyphPages::kPhases), std::round(pixel.y)};
    phase = static_cast<int>(quarters - pixel.x * GlyphPages::kPhases);
  }
  auto& found = pages.Find(*glyph.font, glyph.id, size, phase);
  if (found.page < 0) return;
  // Above the largest size, the image is taken to be of that size and is stretched: by 2 for a
  // glyph twice as large.
  float stretch = isSharp ? 1 : std::max(1.0f, size / GlyphPages::kLargestSize);
  Vec2 corner = (pixel + Vec2(found.left, found.top - found.height) * stretch - _grid.origin) / _grid.scale;
  Vec2 extent = Vec2(found.width, found.height) * stretch / _grid.scale;
  _quads.push_back({found.page, glyph.span, {corner.x, corner.y, extent.x, extent.y}, found.uv});
  if (std::find(_pages.begin(), _pages.end(), found.page) == _pages.end()) _pages.push_back(found.page);
}

void TextPainter::AddUnderline(const TextLayout::Stretch& stretch, const Font& font) {
  // At least one pixel, so that small text keeps its line. As the thickness is in whole pixels,
  // rounding the lower edge alone sets both edges on pixel borders.
  float thickness = std::max(1.0f, std::round(font.UnderlineThickness() * stretch.size * _grid.scale));
  float middle = (stretch.origin.y - font.UnderlineDepth() * stretch.size) * _grid.scale + _grid.origin.y;
  float bottom = middle - thickness / 2;
  if (_grid.isAligned) bottom = std::round(bottom);
  _quads.push_back({-1,
                    stretch.span,
                    {stretch.origin.x, (bottom - _grid.origin.y) / _grid.scale, stretch.width, thickness / _grid.scale},
                    {}});
}

// The letters all around themselves.
void TextPainter::PaintOutline(DrawList& frame, const Outline& outline) const {
  constexpr int kDirections = 8;
  // Copies stand 45 degrees apart: at a width of 2, the second is shifted by about 1.41 both ways.
  // Underlines are among the quads and get an outline too.
  for (int i = 0; i < kDirections; ++i) {
    float angle = glm::two_pi<float>() * static_cast<float>(i) / kDirections;
    Vec2 shift = Vec2(std::cos(angle), std::sin(angle)) * outline.width;
    for (auto& quad : _quads) {
      Rect rect{quad.rect.x + shift.x, quad.rect.y + shift.y, quad.rect.width, quad.rect.height};
      frame.AddQuad(TextureOf(quad), rect, quad.uv, outline.color);
    }
  }
}

// Drawn in a single colour of its own, like an arrow, a picture takes the text's; all others stay as they are.
void TextPainter::AddPicture(DrawList& frame, const TextLayout::Picture& picture, const Color& textColor) {
  auto& sprite = *picture.sprite;
  bool takesColor = sprite.light.width <= 0 && sprite.color != kWhite;
  // A picture that keeps its own colour still fades with the text: 0.8 under a text at 0.5 gives
  // 0.4.
  Color shown = takesColor ? textColor : sprite.color.WithAlpha(sprite.color.a * textColor.a);
  sprite.EachLayer(shown, [&](const Rect& texels, const Color& color, DrawList::Blend blend) {
    frame.AddQuad(sprite.texture, picture.rect, sprite.Coordinates(texels), color, blend);
  });
}

}  // namespace Engine
