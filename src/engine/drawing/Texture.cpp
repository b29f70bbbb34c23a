/*
 * Holds a texture's pixels, or a function that loads them, and keeps track of changes for
 * renderers. Write stamps the rows it touches with a new version, and RowsWrittenSince compares
 * these stamps with the version a renderer has. LoadPixels returns the right number of pixels even
 * when loading fails.
 */
#include "engine/drawing/Texture.h"

#include <algorithm>
#include <atomic>

#include "engine/core/Log.h"

namespace Engine {
namespace {

uint64_t NextVersion() {
  // One counter for all textures, atomic so that two threads can't get the same number.
  static std::atomic<uint64_t> last = 0;
  return ++last;
}

}  // namespace

size_t Texture::PixelCount(int width, int height, int levels) {
  size_t count = 0;
  for (int level = 0; level < levels; ++level) {
    // Sides stop at 1: 8 x 2 with three levels has 16 + 4 + 2 = 22 pixels.
    count += static_cast<size_t>(std::max(1, width >> level)) * std::max(1, height >> level);
  }
  return count;
}

Texture::Texture(int width, int height)
    : _width(width), _height(height), _pixels(static_cast<size_t>(width) * height), _version(NextVersion()) {}

Texture::Texture(Picture picture)
    : _width(picture.width), _height(picture.height), _pixels(std::move(picture.pixels)), _version(NextVersion()) {}

Texture::Texture(int width, int height, int levels, std::function<Pixels()> load)
    : _width(width), _height(height), _levels(levels), _load(std::move(load)), _version(NextVersion()) {}

void Texture::Write(int x, int y, const Picture& part) {
  int left = std::max(0, x), right = std::min(_width, x + part.width);
  int top = std::max(0, y), bottom = std::min(_height, y + part.height);
  // A texture with a load function keeps no pixels that could be overwritten.
  if (_load || left >= right || top >= bottom) return;
  for (int row = top; row < bottom; ++row) {
    auto* from = &part.pixels[static_cast<size_t>(row - y) * part.width + (left - x)];
    std::copy_n(from, right - left, &_pixels[static_cast<size_t>(row) * _width + left]);
  }
  _version = NextVersion();
  // Rows that were never written get 0, which is older than any version.
  _rowVersions.resize(_height);
  std::fill(_rowVersions.begin() + top, _rowVersions.begin() + bottom, _version);
}

Texture::Rows Texture::RowsWrittenSince(uint64_t version) const {
  auto isNewer = [version](uint64_t row) { return row > version; };
  auto first = std::find_if(_rowVersions.begin(), _rowVersions.end(), isNewer);
  // Gives one span, gaps included: if rows 2 and 5 are newer, it is 2 to 6, end excluded. If none
  // is, both ends are equal.
  auto last = std::find_if(_rowVersions.rbegin(), std::make_reverse_iterator(first), isNewer);
  return {static_cast<int>(first - _rowVersions.begin()), static_cast<int>(last.base() - _rowVersions.begin())};
}

Texture::Pixels Texture::LoadPixels() const {
  if (!_load) return _pixels;
  auto expected = PixelCount(_width, _height, _levels);
  try {
    auto pixels = _load();
    if (pixels.size() == expected) return pixels;
    Log::Error("A texture's pixels don't fit its size");
  } catch (...) {
    Log::Error("A texture can't be loaded: " + Log::CurrentException());
  }
  return Pixels(expected, PackPixel({1, 0, 1, 0.5f}));
}

}  // namespace Engine
