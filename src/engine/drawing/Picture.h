#pragma once

#include <cstdint>
#include <filesystem>
#include <span>
#include <vector>

#include "engine/core/Geometry.h"

namespace Engine {

// A pixel is four bytes red, green, blue, alpha, the colours premultiplied by alpha.
using Pixel = uint32_t;

inline Pixel PackPixel(const Color& color, float opacity = 1) {
  auto byte = [](float value) { return static_cast<uint32_t>((value < 0 ? 0 : value > 1 ? 1 : value) * 255 + 0.5f); };
  float alpha = color.a * opacity;
  return byte(color.r * alpha) | byte(color.g * alpha) << 8 | byte(color.b * alpha) << 16 | byte(alpha) << 24;
}

// Pixels in memory, the top row first.
struct Picture {
  int width = 0, height = 0;
  std::vector<Pixel> pixels;

  Pixel At(int x, int y) const { return pixels[static_cast<size_t>(y) * width + x]; }
};

// Reads a PNG or JPEG file's bytes; throws std::runtime_error for anything else, and for pictures larger than any
// screen can show.
Picture DecodePicture(std::span<const uint8_t> file);

// As a PNG file, without its alpha: a screen is opaque.
std::vector<uint8_t> EncodePng(const Picture& picture);
void SavePng(const Picture& picture, const std::filesystem::path& path);

// Smaller in the same shape, so that it fits; unchanged if it does already.
Picture Shrunk(const Picture& picture, int maxWidth, int maxHeight);

}  // namespace Engine
