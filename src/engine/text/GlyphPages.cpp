/*
 * Draws glyphs with FreeType and packs them into page textures, remembering where each one lies.
 * Find answers from _glyphs or has Render draw the picture, for which MakeRoom chooses a page,
 * emptying an old one if it can. The frame given to SetFrame decides which pages are too recent to
 * be emptied, so it must be kept up to date.
 */
#include "engine/text/GlyphPages.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H

#include <algorithm>
#include <cmath>

namespace Engine {

namespace {

constexpr int kPageSize = 1024;
// Not a hard limit: more pages are added while the oldest is still in use.
constexpr size_t kUsualPages = 6;
constexpr int kGap = 1;           // clear texels between glyphs
constexpr int kEmboldening = 28;  // the part of the size by which strokes grow

Picture ToPicture(const FT_Bitmap& bitmap) {
  Picture picture{static_cast<int>(bitmap.width), static_cast<int>(bitmap.rows), {}};
  picture.pixels.reserve(static_cast<size_t>(picture.width) * picture.height);
  for (int y = 0; y < picture.height; ++y) {
    for (int x = 0; x < picture.width; ++x) {
      // Coverage goes into all four bytes alike: 0x80 becomes 0x80808080. Rows are found by pitch,
      // as they may be padded.
      picture.pixels.push_back(bitmap.buffer[y * bitmap.pitch + x] * 0x01010101u);
    }
  }
  return picture;
}

}  // namespace

GlyphPages& GlyphPages::Shared() {
  static GlyphPages pages;
  return pages;
}

const GlyphPages::Glyph& GlyphPages::Find(const Font& font, uint32_t id, float size, int phase) {
  // 12.3 pixels become 49 quarters, or 12.25 pixels. The clamp keeps the number between 4 and
  // 1024, which fits the key.
  float quarters = std::clamp(std::round(size * 4), 4.0f, kLargestSize * 4);
  Key key{&font, id, static_cast<uint16_t>(quarters), static_cast<uint8_t>(phase)};
  if (auto known = _glyphs.find(key); known != _glyphs.end()) {
    if (known->second.page >= 0) Use(known->second.page);
    return known->second;
  }
  auto glyph = Render(key);
  // Blanks and failures are stored too and not drawn again. The reference holds until the glyph's
  // page is emptied.
  return _glyphs.emplace(key, glyph).first->second;
}

GlyphPages::Glyph GlyphPages::Render(const Key& key) {
  FT_Face face = key.font->Face();
  if (!face) return {};
  // FreeType counts in 64ths, so a quarter is 16; at 72 dpi a point is a pixel.
  FT_Set_Char_Size(face, key.quarters * 16, 0, 72, 72);
  if (FT_Load_Glyph(face, key.id, FT_LOAD_NO_BITMAP | FT_LOAD_TARGET_LIGHT)) return {};
  FT_GlyphSlot slot = face->glyph;
  if (slot->format != FT_GLYPH_FORMAT_OUTLINE) return {};
  // At 12.25 pixels this is 784 / 28 = 28 units, or 0.44 pixels.
  if (key.font->IsEmboldened()) FT_Outline_Embolden(&slot->outline, key.quarters * 16 / kEmboldening);
  FT_Outline_Translate(&slot->outline, key.phase * 64 / kPhases, 0);
  if (FT_Render_Glyph(slot, FT_RENDER_MODE_NORMAL)) return {};

  auto& bitmap = slot->bitmap;
  int width = static_cast<int>(bitmap.width), height = static_cast<int>(bitmap.rows);
  // A picture larger than this would not fit even an empty page.
  if (width == 0 || height == 0 || std::max(width, height) > kPageSize - 2 * kGap) return {};
  Glyph glyph;
  glyph.page = MakeRoom(width, height);
  glyph.width = width;
  glyph.height = height;
  glyph.left = slot->bitmap_left;
  glyph.top = slot->bitmap_top;
  // Taken only now, since MakeRoom may grow _pages and move its elements.
  auto& page = _pages[glyph.page];
  page.texture->Write(page.x, page.y, ToPicture(bitmap));
  glyph.uv = page.texture->Coordinates(page.x, page.y, width, height);
  page.x += width + kGap;
  page.rowHeight = std::max(page.rowHeight, height + kGap);
  return glyph;
}

bool GlyphPages::HasRoom(Page& page, int width, int height) {
  // At x = 1000 a glyph 30 wide would end at 1031 with its gap, so it starts a new row.
  if (page.x + width + kGap > kPageSize) {
    page.x = kGap;
    page.y += page.rowHeight;
    page.rowHeight = 0;
  }
  return page.y + height + kGap <= kPageSize;
}

// A page with room at its (x, y).
int GlyphPages::MakeRoom(int width, int height) {
  if (!_pages.empty()) {
    if (HasRoom(_pages[_newest], width, height)) return _newest;
    auto oldest = std::min_element(_pages.begin(), _pages.end(),
                                   [](const Page& a, const Page& b) { return a.lastFrame < b.lastFrame; });
    // Pages used in this frame or the last one stay: in frame 10, one last used in 8 may go, one
    // used in 9 may not.
    if (_pages.size() >= kUsualPages && oldest->lastFrame + 1 < _frame) {
      _newest = static_cast<int>(oldest - _pages.begin());
      Empty(_newest);
      return _newest;
    }
  }
  _newest = static_cast<int>(_pages.size());
  _pages.push_back({std::make_shared<Texture>(kPageSize, kPageSize), kGap, kGap, 0, _frame});
  return _newest;
}

void GlyphPages::Empty(int index) {
  auto& page = _pages[index];
  // Forgotten along with the texels, or Find would hand out places that now belong to other
  // glyphs.
  std::erase_if(_glyphs, [index](const auto& entry) { return entry.second.page == index; });
  page.texture->Write(0, 0, {kPageSize, kPageSize, std::vector<Pixel>(kPageSize * kPageSize)});
  page.x = page.y = kGap;
  page.rowHeight = 0;
  page.lastFrame = _frame;
  ++_version;
}

}  // namespace Engine
