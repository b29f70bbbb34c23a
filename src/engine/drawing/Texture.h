#pragma once

#include <functional>
#include <memory>

#include "engine/drawing/Picture.h"

namespace Engine {

// A picture that can be drawn. The renderer uploads it when it is first drawn.
//
// Texture coordinates go from 0 to 1 with y up, as rectangles do: (0, 0) is the picture's lower left corner.
class Texture {
 public:
  // Pixels of all levels one after the other, each level half as wide and high as the one before.
  using Pixels = std::vector<Pixel>;
  static size_t PixelCount(int width, int height, int levels);

  // Clear at first; for pages that are filled bit by bit.
  Texture(int width, int height);
  explicit Texture(Picture picture);
  // Pixels that are read when the texture is first drawn, on the main thread, and not kept.
  Texture(int width, int height, int levels, std::function<Pixels()> load);

  static std::shared_ptr<Texture> FromFile(std::span<const uint8_t> pngOrJpeg) {
    return std::make_shared<Texture>(DecodePicture(pngOrJpeg));
  }

  int Width() const { return _width; }
  int Height() const { return _height; }
  int Levels() const { return _levels; }

  // Replaces a rectangle counted in pixels from the upper left corner; what lies outside is left out.
  void Write(int x, int y, const Picture& part);

  // The texture coordinates of a rectangle counted in pixels from the upper left corner.
  Rect Coordinates(float x, float y, float width, float height) const {
    return {x / _width, 1 - (y + height) / _height, width / _width, height / _height};
  }

  // Another one after each write, and never one that any other texture had.
  uint64_t Version() const { return _version; }

  // For renderers: the pixels, read now if need be, and the rows written since the texture had a version.
  Pixels LoadPixels() const;
  const Pixels& KeptPixels() const { return _pixels; }
  struct Rows {
    int first = 0, end = 0;
  };
  Rows RowsWrittenSince(uint64_t version) const;

 private:
  int _width, _height, _levels = 1;
  Pixels _pixels;
  std::function<Pixels()> _load;
  uint64_t _version;
  std::vector<uint64_t> _rowVersions;  // once something is written
};

}  // namespace Engine
