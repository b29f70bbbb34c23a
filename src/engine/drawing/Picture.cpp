/*
 * Converts between PNG or JPEG bytes and premultiplied pixels, and shrinks pictures. Decoding
 * checks the size in the header before SDL_image may allocate anything, then copies and
 * premultiplies row by row. Failures in reading and writing are thrown as std::runtime_error, and
 * the surfaces free themselves on the way out.
 */
#include "engine/drawing/Picture.h"

#include <SDL.h>
#include <SDL_image.h>

#include <algorithm>
#include <cstring>
#include <fstream>
#include <memory>
#include <stdexcept>

namespace Engine {
namespace {

constexpr int kLargestSide = 4096;

using Surface = std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)>;

// The size as the file's own header has it: a small file may announce a picture that fills all memory.
void CheckAnnouncedSize(std::span<const uint8_t> file) {
  // Highest byte first, as both formats have it: 0x02, 0x80 is 640. It doesn't look for the file's
  // end, so callers check the length before.
  auto number = [&](size_t at, int bytes) {
    uint32_t value = 0;
    for (int i = 0; i < bytes; ++i) value = value << 8 | file[at + i];
    return value;
  };
  uint32_t width = 0, height = 0;
  constexpr uint8_t kPng[] = {0x89, 'P', 'N', 'G', '\r', '\n', 0x1a, '\n'};
  if (file.size() >= 24 && std::memcmp(file.data(), kPng, sizeof kPng) == 0) {
    width = number(16, 4);
    height = number(20, 4);
  } else if (file.size() >= 4 && file[0] == 0xff && file[1] == 0xd8) {
    // Goes from segment to segment until one holds the size. Nine bytes must be left, because the
    // width ends at at + 8. If none is found, the size stays 0 and is refused below.
    for (size_t at = 2; at + 9 <= file.size() && file[at] == 0xff;) {
      uint8_t marker = file[at + 1];
      // The three exceptions lie in the same range but hold tables or are reserved, and have no
      // size.
      bool startsFrame = marker >= 0xc0 && marker <= 0xcf && marker != 0xc4 && marker != 0xc8 && marker != 0xcc;
      if (startsFrame) {
        height = number(at + 5, 2);
        width = number(at + 7, 2);
        break;
      }
      // A second 0xff is mere filling. Otherwise the length counts its own two bytes but not the
      // marker's: 16 moves on by 18.
      at += marker == 0xff ? 1 : 2 + number(at + 2, 2);
    }
  } else {
    throw std::runtime_error("neither a PNG nor a JPEG picture");
  }
  if (width == 0 || height == 0) throw std::runtime_error("a picture without a size");
  // A side of 4096 still passes; such a square takes 64 MiB of pixels.
  if (width > kLargestSide || height > kLargestSide) throw std::runtime_error("a picture too large to show");
}

Pixel Premultiply(Pixel pixel) {
  uint32_t alpha = pixel >> 24;
  if (alpha == 255) return pixel;
  // Adding 127 rounds to the nearest: 200 at alpha 128 becomes 100.
  auto scaled = [&](int shift) { return ((pixel >> shift & 255) * alpha + 127) / 255 << shift; };
  return scaled(0) | scaled(8) | scaled(16) | alpha << 24;
}

// The right and bottom edges are exclusive, and the area must not be empty. As colours are
// premultiplied, clear pixels don't tint the result. Even 4096 by 4096 pixels of 255 fit into the
// 32-bit sums.
Pixel Average(const Picture& picture, int left, int top, int right, int bottom) {
  uint32_t sums[4] = {}, count = (right - left) * (bottom - top);
  for (int y = top; y < bottom; ++y) {
    for (int x = left; x < right; ++x) {
      for (int i = 0; i < 4; ++i) sums[i] += picture.At(x, y) >> 8 * i & 255;
    }
  }
  Pixel average = 0;
  for (int i = 0; i < 4; ++i) average |= (sums[i] + count / 2) / count << 8 * i;
  return average;
}

}  // namespace

Picture DecodePicture(std::span<const uint8_t> file) {
  CheckAnnouncedSize(file);
  // The 1 lets SDL_image close the stream, also on failure.
  Surface loaded(IMG_Load_RW(SDL_RWFromConstMem(file.data(), static_cast<int>(file.size())), 1), SDL_FreeSurface);
  if (!loaded) throw std::runtime_error(IMG_GetError());
  Surface rgba(SDL_ConvertSurfaceFormat(loaded.get(), SDL_PIXELFORMAT_RGBA32, 0), SDL_FreeSurface);
  if (!rgba) throw std::runtime_error(SDL_GetError());

  Picture picture{rgba->w, rgba->h, {}};
  picture.pixels.resize(static_cast<size_t>(rgba->w) * rgba->h);
  for (int y = 0; y < rgba->h; ++y) {
    auto* row = &picture.pixels[static_cast<size_t>(y) * rgba->w];
    // A surface's rows may be padded, so its pitch, not its width, leads to the next one.
    std::memcpy(row, static_cast<uint8_t*>(rgba->pixels) + static_cast<size_t>(y) * rgba->pitch, rgba->w * 4u);
    for (int x = 0; x < rgba->w; ++x) row[x] = Premultiply(row[x]);
  }
  return picture;
}

std::vector<uint8_t> EncodePng(const Picture& picture) {
  // Borrows the picture's pixels without a copy; the const_cast is only for SDL's signature, as
  // they are just read.
  Surface surface(SDL_CreateRGBSurfaceWithFormatFrom(const_cast<Pixel*>(picture.pixels.data()), picture.width,
                                                     picture.height, 32, picture.width * 4, SDL_PIXELFORMAT_RGBA32),
                  SDL_FreeSurface);
  Surface opaque(surface ? SDL_ConvertSurfaceFormat(surface.get(), SDL_PIXELFORMAT_RGB24, 0) : nullptr,
                 SDL_FreeSurface);
  // A PNG is never much larger than its pixels.
  std::vector<uint8_t> file(picture.pixels.size() * 4 + (1 << 16));
  auto* stream = SDL_RWFromMem(file.data(), static_cast<int>(file.size()));
  bool isWritten = opaque && IMG_SavePNG_RW(opaque.get(), stream, 0) == 0;
  // The position is the file's length and must be read before closing; that is why the save above
  // leaves the stream open.
  file.resize(isWritten ? SDL_RWtell(stream) : 0);
  SDL_RWclose(stream);
  if (!isWritten) throw std::runtime_error(std::string("a picture can't be written: ") + SDL_GetError());
  return file;
}

void SavePng(const Picture& picture, const std::filesystem::path& path) {
  auto file = EncodePng(picture);
  std::ofstream stream(path, std::ios::binary);
  stream.write(reinterpret_cast<const char*>(file.data()), static_cast<std::streamsize>(file.size()));
  // Also catches a file that couldn't be opened, since the stream stays failed.
  if (!stream.flush()) throw std::runtime_error("can't write " + path.string());
}

Picture Shrunk(const Picture& picture, int maxWidth, int maxHeight) {
  // 400 by 300 into 200 by 200 gives 0.5, thus 200 by 150. Very thin pictures keep at least one
  // pixel.
  double scale = std::min({1.0, maxWidth * 1.0 / picture.width, maxHeight * 1.0 / picture.height});
  if (scale >= 1) return picture;
  Picture small{
      std::max(1, static_cast<int>(picture.width * scale)), std::max(1, static_cast<int>(picture.height * scale)), {}};
  small.pixels.reserve(static_cast<size_t>(small.width) * small.height);
  // Each block ends where the next begins: 5 pixels into 2 make blocks of 2 and 3. As the result
  // is never larger than the source, no block is empty, which Average relies on.
  auto begin = [](int i, int from, int to) { return static_cast<int>(static_cast<int64_t>(i) * from / to); };
  for (int y = 0; y < small.height; ++y) {
    int top = begin(y, picture.height, small.height), bottom = begin(y + 1, picture.height, small.height);
    for (int x = 0; x < small.width; ++x) {
      int left = begin(x, picture.width, small.width), right = begin(x + 1, picture.width, small.width);
      small.pixels.push_back(Average(picture, left, top, right, bottom));
    }
  }
  return small;
}

}  // namespace Engine
