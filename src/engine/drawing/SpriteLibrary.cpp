/*
 * Builds the table of sprites from an index file and looks them up by name. The constructor reads
 * the index alone: each page becomes a Texture with a function that calls ReadPage later, and
 * sprites share these textures. ReadPage unpacks a page's strips in parallel and throws if the
 * file doesn't fit. Names that aren't found lead to a checkered placeholder.
 */
#include "engine/drawing/SpriteLibrary.h"

#include <zlib.h>

#include <cstdlib>
#include <cstring>
#include <fstream>
#include <iterator>
#include <pugixml.hpp>
#include <sstream>
#include <stdexcept>
#include <vector>

#include "engine/core/Jobs.h"
#include "engine/core/Log.h"
#include "engine/scene/Fields.h"

namespace Engine {
namespace {

constexpr size_t kStripLength = 1 << 19;  // as the packer writes them

// Reads a page's strips, which lie behind their sizes, on all threads of the pool.
Texture::Pixels ReadPage(const std::filesystem::path& path, size_t pixelCount) {
  std::ifstream stream(path, std::ios::binary);
  std::string file(std::istreambuf_iterator<char>(stream), {});
  Texture::Pixels pixels(pixelCount);
  // Rounds up: 1,000,000 pixels make two strips, of 524,288 and 475,712 pixels, and the packed
  // data begins at byte 8, behind two sizes.
  size_t stripCount = (pixelCount + kStripLength - 1) / kStripLength, at = stripCount * sizeof(uint32_t);
  std::vector<std::shared_ptr<Job>> jobs;
  // Atomic because the jobs write it, too. A file that can't be opened reads as empty and fails
  // here, before its sizes are touched.
  std::atomic<bool> isWhole = at <= file.size();
  for (size_t strip = 0; strip < stripCount && isWhole; ++strip) {
    uint32_t size;
    std::memcpy(&size, &file[strip * sizeof size], sizeof size);
    // `at` never passes the end of the file, so this subtraction can't wrap round, as adding to
    // `at` might.
    if (size > file.size() - at) {
      isWhole = false;
      break;
    }
    jobs.push_back(Jobs::Run([&, strip, size, from = reinterpret_cast<const Bytef*>(&file[at])] {
      size_t first = strip * kStripLength;
      uLongf wanted = std::min(kStripLength, pixelCount - first) * sizeof(Pixel), length = wanted;
      int result = uncompress(reinterpret_cast<Bytef*>(&pixels[first]), &length, from, size);
      // A strip that unpacks without error but too short counts as broken, too.
      if (result != Z_OK || length != wanted) isWhole = false;
    }));
    at += size;
  }
  // The jobs refer to the file, the pixels and the flag on this stack, so they must be done before
  // the function returns or throws, also after an early break.
  for (auto& job : jobs) job->Wait();
  if (!isWhole) throw std::runtime_error(path.string() + " is missing or broken");
  return pixels;
}

// Attributes of the index, which counts from the upper left corner.
Rect ReadRect(pugi::xml_attribute attribute, const Texture& page) {
  Vec4 place{0};
  if (!attribute || !ParseField(attribute.value(), place)) return {};
  // Rectangles count y from below: on a page 1024 high, one that is 50 high and starts 100 from
  // the top gets y = 1024 - 100 - 50 = 874.
  return {place.x, page.Height() - place.y - place.w, place.z, place.w};
}

Sprite ReadSprite(pugi::xml_node node, const std::shared_ptr<Texture>& page) {
  Sprite sprite;
  sprite.texture = page;
  sprite.rect = ReadRect(node.attribute("plain"), *page);
  sprite.light = ReadRect(node.attribute("tinted"), *page);
  // With nothing but a tinted part, that part becomes the whole picture and `light` stays empty,
  // so EachLayer draws it once, in the chosen colour.
  if (sprite.rect.width <= 0) std::swap(sprite.rect, sprite.light);
  ParseField(node.attribute("size").value(), sprite.size);
  if (auto attribute = node.attribute("color")) ParseField(attribute.value(), sprite.color);
  if (auto attribute = node.attribute("borders")) {
    Vec4 borders{0};
    ParseField(attribute.value(), borders);
    sprite.borders = {borders.x, borders.y, borders.z, borders.w};
  }
  if (auto attribute = node.attribute("filled")) {
    std::istringstream rows(attribute.value());  // from the top
    // Filled backwards, as row 0 of the cells is the lowest: the first number goes to filled[15].
    for (auto row = sprite.filled.rbegin(); row != sprite.filled.rend(); ++row) rows >> *row;
  }
  return sprite;
}

std::filesystem::path ArtFolder() {
  if (const char* named = std::getenv("GAME_ART")) return named;
  std::error_code error;
  // If the link can't be read, the path is empty and this gives "art" in the working directory.
  return std::filesystem::read_symlink("/proc/self/exe", error).parent_path() / "art";
}

}  // namespace

SpriteLibrary::SpriteLibrary(const std::filesystem::path& folder) {
  pugi::xml_document index;
  if (auto result = index.load_file((folder / "index.xml").c_str()); !result) {
    Log::Error("No pictures: " + (folder / "index.xml").string() + ": " + result.description());
    return;
  }
  pugi::xml_node art = index.document_element();
  int levels = art.attribute("levels").as_int();
  std::vector<std::shared_ptr<Texture>> pages;
  for (pugi::xml_node page : art.children("page")) {
    Vec2 size{0};
    ParseField(page.attribute("size").value(), size);
    int width = size.x, height = size.y;
    // Pages are numbered from 0 in the order of the index. The path and count are captured by
    // value because the loading happens after this constructor has returned.
    auto path = folder / ("page-" + std::to_string(pages.size()));
    pages.push_back(std::make_shared<Texture>(
        width, height, levels,
        [path, count = Texture::PixelCount(width, height, levels)] { return ReadPage(path, count); }));
  }
  for (pugi::xml_node sprite : art.children("sprite")) {
    size_t page = sprite.attribute("page").as_uint();
    // A sprite whose page isn't in the index is left out; of two with the same name, the later one
    // stays.
    if (page < pages.size()) _sprites[sprite.attribute("name").value()] = ReadSprite(sprite, pages[page]);
  }
}

SpriteLibrary& SpriteLibrary::Shared() {
  static SpriteLibrary library(ArtFolder());
  return library;
}

const Sprite* SpriteLibrary::Find(std::string_view name) const {
  auto found = _sprites.find(name);
  return found == _sprites.end() ? nullptr : &found->second;
}

const Sprite& SpriteLibrary::Get(std::string_view name) {
  if (const Sprite* found = Find(name)) return *found;
  // The sprites don't change after construction, so Find needs no lock; it guards the set of
  // missing names.
  std::lock_guard lock(_mutex);
  if (_missing.emplace(name).second) Log::Error("There is no picture \"" + std::string(name) + '"');
  return Placeholder();
}

const Sprite& SpriteLibrary::Placeholder() {
  static const Sprite placeholder = [] {
    constexpr int kSize = 64, kSquare = 16;
    Picture picture{kSize, kSize, {}};
    for (int i = 0; i < kSize * kSize; ++i) {
      // Adds the square's column and row: pixel 16 lies in column 1, row 0, which is odd and so
      // black, while pixel 1040 lies in column 1, row 1 and is magenta.
      bool isDark = (i % kSize / kSquare + i / kSize / kSquare) % 2;
      picture.pixels.push_back(PackPixel(isDark ? kBlack : Color{1, 0, 1, 1}));
    }
    return Sprite(std::make_shared<Texture>(std::move(picture)));
  }();
  return placeholder;
}

}  // namespace Engine
