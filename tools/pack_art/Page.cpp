/*
 * Packs pictures onto pages and turns a page into the bytes of its file. LayOut gives large
 * pictures a page of their own and hands the others, highest first, to Fullest, which tries
 * Shelves at many widths and keeps the best result. What that page took is struck off the front of
 * the list until nothing is left. FileOf copies the texels to their places, halves the page level
 * by level and deflates it all in strips. Places and widths stay multiples of kMargin, so that the
 * halvings come out even.
 */
#include "Page.h"

#include <zlib.h>

#include <algorithm>
#include <stdexcept>

namespace {

// Pictures start at multiples of this, and their edges are continued for as much, so that they don't mix on any level.
constexpr int kMargin = 1 << (kLevels - 1);
constexpr int kLongestSide = 4096;
constexpr int kLargestArea = 2048 * 2048;
constexpr int kLarge = 1000;
// Counted in texels of four bytes, hence 2 MiB.
constexpr size_t kStripLength = 1 << 19;

// Rounds up to a multiple of kMargin, which is 8: 13 becomes 16, while 16 and 0 stay.
int Aligned(int size) { return (size + kMargin - 1) / kMargin * kMargin; }

// A picture with its margins, both parts side by side.
struct Cell {
  const Picture* picture;
  int width = 0, height = 0;

  explicit Cell(const Picture* shown) : picture(shown) {
    // A part of 100 by 50 takes 120 by 72: 104 by 56 when aligned, and 8 more on every side.
    // Widths add up, but the height is simply that of the last part, which relies on both parts
    // being equally high.
    for (const Texels* part : {&shown->plain, &shown->tinted}) {
      if (part->IsEmpty()) continue;
      width += Aligned(part->width) + 2 * kMargin;
      height = Aligned(part->height) + 2 * kMargin;
    }
  }
  bool IsLarge() const { return std::max(picture->plain.width, picture->tinted.width) > kLarge; }
  // Returns the places of the texels themselves, inside the margins. With two parts 100 wide, a
  // cell at 0 has the plain one at x = 8 and the tinted one at 8 + 120 = 128.
  Placed At(int x, int y) const {
    Placed placed{picture, {}, {}};
    x += kMargin;
    y += kMargin;
    if (!picture->plain.IsEmpty()) {
      placed.plain = {x, y, picture->plain.width, picture->plain.height};
      x += Aligned(picture->plain.width) + 2 * kMargin;
    }
    if (!picture->tinted.IsEmpty()) placed.tinted = {x, y, picture->tinted.width, picture->tinted.height};
    return placed;
  }
};

// Fills one page of this width, highest cells first, from the start of the list.
Page Shelves(const std::vector<Cell>& cells, int width) {
  Page page{width, 0, {}};
  int x = 0, y = 0;
  for (const Cell& cell : cells) {
    if (x + cell.width > width) {
      x = 0;
      // The next shelf starts below everything placed so far.
      y = page.height;
    }
    int height = std::max(page.height, y + cell.height);
    // Stops at the first cell that doesn't fit instead of trying smaller ones, so the page holds
    // an unbroken run from the start of the list; Fullest and LayOut count on that. The first cell
    // may exceed the area but never the longest side.
    if (height > kLongestSide || (width * height > kLargestArea && !page.pictures.empty())) break;
    page.height = height;
    page.pictures.push_back(cell.At(x, y));
    x += cell.width;
  }
  return page;
}

// The width that leaves the least of a page empty.
Page Fullest(const std::vector<Cell>& cells) {
  Page best;
  double most = 0;
  // No width below the widest cell is tried, as that cell would stick out. The list must not be
  // empty.
  int widest = std::max_element(cells.begin(), cells.end(), [](auto& a, auto& b) { return a.width < b.width; })->width;
  for (int width = widest; width <= kLongestSide; width += kMargin) {
    Page page = Shelves(cells, width);
    double used = 0;
    for (size_t i = 0; i < page.pictures.size(); ++i) used += double(cells[i].width) * cells[i].height;
    // A full page of many pictures is better than a fuller one of few.
    double worth = used / (double(page.width) * page.height + kLargestArea / 8);
    // The constant in the divisor is 524288. A page of 1024 by 512 without gaps is worth 0.5,
    // while one of 2048 by 2048 that is nine tenths full is worth 0.8. Of equals the narrower page
    // stays.
    if (worth > most) {
      most = worth;
      best = std::move(page);
    }
  }
  if (best.pictures.empty()) throw std::runtime_error(cells[0].picture->name + " is too large for a page");
  return best;
}

// Copies a part to its place and continues its edges into the margin.
void Copy(const Texels& part, const Place& place, Texels& page) {
  if (part.IsEmpty()) return;
  // Rows above and below the part repeat its first and last row. Sideways a part 13 wide gets 8
  // texels on the left and 11 on the right, which fills the 32 that its cell reserved.
  for (int y = -kMargin; y < Aligned(part.height) + kMargin; ++y) {
    const uint32_t* from = &part.data[size_t(std::clamp(y, 0, part.height - 1)) * part.width];
    uint32_t* to = &page.data[size_t(place.y + y) * page.width + place.x];
    std::fill(to - kMargin, to, from[0]);
    std::copy(from, from + part.width, to);
    std::fill(to + part.width, to + Aligned(part.width) + kMargin, from[part.width - 1]);
  }
}

Texels Halved(const Texels& texels) {
  Texels half{texels.width / 2, texels.height / 2, {}};
  half.data.reserve(size_t(half.width) * half.height);
  for (int y = 0; y < half.height; ++y) {
    const uint32_t* upper = &texels.data[size_t(2 * y) * texels.width];
    const uint32_t* lower = upper + texels.width;
    for (int x = 0; x < half.width; ++x, upper += 2, lower += 2) {
      uint32_t mean = 0;
      for (int shift = 0; shift < 32; shift += 8) {
        // Starting at 2 rounds to the nearest: 1, 2, 2, 2 gives 9 / 4 = 2. The largest mean is
        // 1022 / 4 = 255, so no channel spills into the next.
        uint32_t sum = 2;
        for (uint32_t texel : {upper[0], upper[1], lower[0], lower[1]}) sum += texel >> shift & 0xff;
        mean |= sum / 4 << shift;
      }
      half.data.push_back(mean);
    }
  }
  return half;
}

std::string Deflated(const uint32_t* texels, size_t count) {
  uLong size = count * sizeof texels[0];
  // Room for the worst case; compress2 then sets packed to the true length, to which the text is
  // cut.
  uLongf packed = compressBound(size);
  std::string out(packed, '\0');
  compress2(reinterpret_cast<Bytef*>(out.data()), &packed, reinterpret_cast<const Bytef*>(texels), size, 1);
  out.resize(packed);
  return out;
}

}  // namespace

std::vector<Page> LayOut(std::vector<const Picture*> pictures) {
  std::vector<Page> pages;
  std::vector<Cell> cells;
  for (const Picture* picture : pictures) {
    Cell cell(picture);
    if (cell.IsLarge()) {
      pages.push_back({cell.width, cell.height, {cell.At(0, 0)}});
    } else {
      cells.push_back(cell);
    }
  }
  // Shelves relies on falling heights. Being stable, the sort keeps equally high pictures in the
  // order given.
  std::stable_sort(cells.begin(), cells.end(), [](auto& a, auto& b) { return a.height > b.height; });
  while (!cells.empty()) {
    pages.push_back(Fullest(cells));
    // Fullest throws rather than return an empty page, so every round removes something and the
    // loop ends.
    cells.erase(cells.begin(), cells.begin() + pages.back().pictures.size());
  }
  return pages;
}

std::string FileOf(const Page& page) {
  Texels texels{page.width, page.height, std::vector<uint32_t>(size_t(page.width) * page.height)};
  for (const Placed& placed : page.pictures) {
    Copy(placed.picture->plain, placed.plain, texels);
    Copy(placed.picture->tinted, placed.tinted, texels);
  }
  std::vector<uint32_t> all;
  for (int level = 0; level < kLevels; ++level) {
    if (level > 0) texels = Halved(texels);
    all.insert(all.end(), texels.data.begin(), texels.data.end());
  }
  std::string sizes, strips;
  // The number of strips isn't written, so a reader has to work it out from the page's size. A
  // page of 2048 by 2048 has 5570560 texels on its four levels, which makes 11 strips, the last
  // one shorter, and 44 bytes of sizes.
  for (size_t at = 0; at < all.size(); at += kStripLength) {
    std::string strip = Deflated(&all[at], std::min(kStripLength, all.size() - at));
    uint32_t size = strip.size();
    sizes.append(reinterpret_cast<const char*>(&size), sizeof size);
    strips += strip;
  }
  return sizes + strips;
}
