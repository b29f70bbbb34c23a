#pragma once

#include <memory>
#include <unordered_map>
#include <vector>

#include "engine/drawing/Texture.h"
#include "engine/text/Font.h"

namespace Engine {

// Pictures of letters, each made at the size and the fraction of a pixel at which the screen shows it, on a few pages.
// When the pages are full, the one not seen for longest is emptied.
class GlyphPages {
 public:
  static constexpr int kPhases = 4;  // positions within a pixel, across
  static constexpr float kLargestSize = 256;

  struct Glyph {
    int page = -1;  // none for blanks
    float width = 0, height = 0;
    float left = 0, top = 0;  // of the picture, from the origin on the baseline, y up
    Rect uv;
  };

  static GlyphPages& Shared();

  // Sizes are in pixels and rounded to quarters.
  const Glyph& Find(const Font& font, uint32_t id, float size, int phase);

  const std::shared_ptr<Texture>& PageTexture(int page) const { return _pages[page].texture; }
  // A page stays as it is in the frames in which it is used; finding a glyph on it counts.
  void SetFrame(uint64_t frame) { _frame = frame; }
  void Use(int page) { _pages[page].lastFrame = _frame; }
  // Changes when a page is emptied: what remembers glyphs must find them again.
  uint32_t Version() const { return _version; }
  size_t PageCount() const { return _pages.size(); }

 private:
  struct Key {
    const Font* font;
    uint32_t id;
    uint16_t quarters;
    uint8_t phase;
    bool operator==(const Key&) const = default;
  };
  struct Hash {
    size_t operator()(const Key& key) const {
      uint64_t number = static_cast<uint64_t>(key.id) << 20 ^ static_cast<uint64_t>(key.quarters) << 4 ^ key.phase;
      return (number ^ reinterpret_cast<uintptr_t>(key.font)) * 0x9E3779B97F4A7C15u >> 16;
    }
  };
  // Filled in rows from the top.
  struct Page {
    std::shared_ptr<Texture> texture;
    int x = 0, y = 0, rowHeight = 0;
    uint64_t lastFrame = 0;
  };

  Glyph Render(const Key& key);
  int MakeRoom(int width, int height);
  static bool HasRoom(Page& page, int width, int height);
  void Empty(int page);

  std::vector<Page> _pages;
  int _newest = 0;
  std::unordered_map<Key, Glyph, Hash> _glyphs;
  uint64_t _frame = 0;
  uint32_t _version = 0;
};

}  // namespace Engine
