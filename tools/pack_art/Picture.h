#pragma once

#include <array>
#include <cstdint>
#include <filesystem>
#include <string>
#include <vector>

// Texels from the top row down, each R, G, B, A in memory, premultiplied.
struct Texels {
  int width = 0, height = 0;
  std::vector<uint32_t> data;

  bool IsEmpty() const { return data.empty(); }
  bool operator==(const Texels&) const = default;
};

// One SVG file, drawn. What uses `currentColor` can be shown in any colour: `tinted` is multiplied by that colour and
// added to `plain`. Either may be empty.
struct Picture {
  std::string name;                // "icons/back"
  float width = 0, height = 0;     // in the file's own units
  std::array<float, 4> borders{};  // of a nine-slice: left, top, right, bottom
  std::string color;               // the file's own for `currentColor`
  Texels plain, tinted;
};

// Which of 16 x 16 cells have something in them or so near that it shows: a word for each row, the top one first, its
// lowest bit for the left cell.
constexpr int kCells = 16;
using Cells = std::array<uint16_t, kCells>;
Cells FilledCells(const Picture& picture);

// The root element may say more than SVG does:
//   data-slice="left top right bottom"   the borders that keep their size when the picture is stretched, or one for all
//   data-size="width"                    the greatest width it is shown at, in units of a screen 720 high, if not its
//   own
// Each filter right under the root gives a second picture, seen through it: "achievements/70" and
// "achievements/70-night".
std::vector<Picture> DrawPictures(const std::filesystem::path& file, const std::string& name);
