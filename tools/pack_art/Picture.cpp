/*
 * Draws an SVG file into texels, once as it stands and once more for each filter directly under
 * its root. DrawPictures takes size, borders and colour from the root's attributes and leaves the
 * drawing to librsvg and cairo through Draw. If the root names a colour, the file is drawn in
 * black and in white, and comparing the two parts what follows the colour from what doesn't.
 * FilledCells works on a finished picture and marks on a coarse grid where something is drawn.
 */
#include "Picture.h"

#include <cairo.h>
#include <librsvg/rsvg.h>

#include <algorithm>
#include <cmath>
#include <fstream>
#include <iterator>
#include <memory>
#include <pugixml.hpp>
#include <sstream>
#include <stdexcept>

namespace {

constexpr double kPixelRatio = 2;  // of the sharpest screens, 1440 high
constexpr int kLargestSide = 2048;

// Makes a C library's release function part of the pointer's type, so the pointers below need no
// stored deleter.
template <auto Free>
struct Freed {
  void operator()(auto* thing) const { Free(thing); }
};
using Surface = std::unique_ptr<cairo_surface_t, Freed<cairo_surface_destroy>>;
using Canvas = std::unique_ptr<cairo_t, Freed<cairo_destroy>>;
using Drawing = std::unique_ptr<RsvgHandle, Freed<g_object_unref>>;

// Takes over the error: its message is copied before the error is freed, as the exception outlives
// it. Some failures come without one and get a general text.
void Check(bool succeeded, GError* error) {
  if (succeeded) return;
  std::string message = error ? error->message : "cannot be drawn";
  g_clear_error(&error);
  throw std::runtime_error(message);
}

// Swaps red and blue and leaves alpha and green: 0x80112233 becomes 0x80332211. Cairo's colours
// are already multiplied by alpha, and they stay so.
uint32_t FromCairo(uint32_t argb) { return (argb & 0xff00ff00) | ((argb >> 16) & 0xff) | ((argb & 0xff) << 16); }

Texels Draw(const std::string& svg, int width, int height, const std::string& style) {
  GError* error = nullptr;
  Drawing drawing(rsvg_handle_new_from_data(reinterpret_cast<const guint8*>(svg.data()), svg.size(), &error));
  Check(drawing != nullptr, error);
  // The style has to be set between loading and drawing to take effect. The file is parsed anew on
  // every call, so no style carries over to the next.
  Check(rsvg_handle_set_stylesheet(drawing.get(), reinterpret_cast<const guint8*>(style.data()), style.size(), &error),
        error);
  Surface surface(cairo_image_surface_create(CAIRO_FORMAT_ARGB32, width, height));
  Canvas canvas(cairo_create(surface.get()));
  RsvgRectangle viewport{0, 0, double(width), double(height)};
  Check(rsvg_handle_render_document(drawing.get(), canvas.get(), &viewport, &error), error);
  // Cairo may still hold back drawing, so it is flushed before the memory is read directly.
  cairo_surface_flush(surface.get());

  Texels texels{width, height, std::vector<uint32_t>(size_t(width) * height)};
  const unsigned char* row = cairo_image_surface_get_data(surface.get());
  // Rows are stepped by cairo's stride, which may be longer than width * 4 bytes.
  for (int y = 0; y < height; ++y, row += cairo_image_surface_get_stride(surface.get())) {
    auto source = reinterpret_cast<const uint32_t*>(row);
    std::transform(source, source + width, &texels.data[size_t(y) * width], FromCairo);
  }
  return texels;
}

// What each texel gains when the colour turns from black to white; no alpha, so that drawing it only adds.
Texels Difference(const Texels& black, const Texels& white) {
  Texels difference = black;
  for (size_t i = 0; i < black.data.size(); ++i) {
    uint32_t gained = 0;
    for (int shift = 0; shift < 24; shift += 8) {
      // A channel that goes from 0x20 to 0xa0 gains 0x80. One that gets darker, as a filter may
      // cause, counts as 0 instead of wrapping around.
      int more = int(white.data[i] >> shift & 0xff) - int(black.data[i] >> shift & 0xff);
      gained |= uint32_t(std::max(0, more)) << shift;
    }
    difference.data[i] = gained;
  }
  return difference;
}

bool IsOneColor(const Texels& black) {
  return std::all_of(black.data.begin(), black.data.end(), [](uint32_t texel) { return (texel & 0xffffff) == 0; });
}

void DrawTintable(Picture& picture, const std::string& svg, int width, int height, const std::string& style) {
  Texels black = Draw(svg, width, height, ":root{color:#000}" + style);
  Texels white = Draw(svg, width, height, ":root{color:#fff}" + style);
  // Equal drawings don't use the colour at all. This has to be asked first, because a picture that
  // is black by itself would pass the next test too and be taken for tintable.
  if (black == white) {
    picture.plain = std::move(black);
  } else if (IsOneColor(black)) {
    picture.tinted = std::move(white);
  } else {
    picture.tinted = Difference(black, white);
    picture.plain = std::move(black);
  }
}

// Reads numbers between white space and stops at the first thing that is none, so "0,0,10,10"
// yields a single 0.
std::vector<float> Numbers(const char* text) {
  std::istringstream stream(text);
  return {std::istream_iterator<float>(stream), {}};
}

// A missing attribute means four zeros, and a single number counts for all four sides.
std::array<float, 4> ReadBorders(const pugi::xml_node& root) {
  std::vector<float> borders = Numbers(root.attribute("data-slice").value());
  if (borders.empty()) return {};
  if (borders.size() == 1) borders.resize(4, borders[0]);
  if (borders.size() != 4) throw std::runtime_error("data-slice needs one number or four");
  return {borders[0], borders[1], borders[2], borders[3]};
}

}  // namespace

Cells FilledCells(const Picture& picture) {
  constexpr int kReach = 12;  // of the smallest version's texels
  Cells cells{};
  for (const Texels* part : {&picture.plain, &picture.tinted}) {
    // An empty part has no rows, so the divisions by its height and width are never reached.
    for (int y = 0; y < part->height; ++y) {
      int lowest = std::max(0, y - kReach) * kCells / part->height;
      int highest = std::min(part->height - 1, y + kReach) * kCells / part->height;
      for (int x = 0; x < part->width; ++x) {
        // Only a texel that is zero in every channel counts as empty; in a tinted difference the
        // colour alone marks it, as alpha is 0 there.
        if (part->data[size_t(y) * part->width + x] == 0) continue;
        int first = std::max(0, x - kReach) * kCells / part->width;
        int last = std::min(part->width - 1, x + kReach) * kCells / part->width;
        // Sets the bits from first to last: for 2 and 4 that is 32 - 4 = 28, binary 11100.
        // Starting from 2u keeps this right for bit 31 too, where the shift gives 0 and the
        // subtraction wraps.
        for (int row = lowest; row <= highest; ++row) cells[row] |= (2u << last) - (1u << first);
      }
    }
  }
  return cells;
}

std::vector<Picture> DrawPictures(const std::filesystem::path& file, const std::string& name) {
  std::ifstream stream(file, std::ios::binary);
  std::string svg(std::istreambuf_iterator<char>(stream), {});
  pugi::xml_document document;
  if (auto result = document.load_string(svg.c_str()); !result) throw std::runtime_error(result.description());
  pugi::xml_node root = document.document_element();
  std::vector<float> box = Numbers(root.attribute("viewBox").value());
  if (box.size() != 4 || box[2] <= 0 || box[3] <= 0) throw std::runtime_error("the root needs a viewBox");

  // A viewBox 100 wide with a data-size of 60 gives 2 * 60 / 100 = 1.2 texels per unit, so 120
  // across. Without data-size the box's own width counts and the density is 2.
  double density = kPixelRatio * root.attribute("data-size").as_float(box[2]) / box[2];
  // Shrinks both sides alike if the longer one would pass the limit: a box of 3000 by 100 ends at
  // 2048 by 68.
  density = std::min(density, kLargestSide / double(std::max(box[2], box[3])));
  int width = std::max(1, int(std::lround(box[2] * density)));
  int height = std::max(1, int(std::lround(box[3] * density)));

  Picture picture{name, box[2], box[3], ReadBorders(root), root.attribute("color").value(), {}, {}};
  std::vector<Picture> pictures;
  auto draw = [&](const std::string& suffix, const std::string& style) {
    // The reference holds only until the next picture is added, so it must not be kept beyond this
    // call.
    Picture& drawn = pictures.emplace_back(picture);
    drawn.name += suffix;
    if (drawn.color.empty()) {
      drawn.plain = Draw(svg, width, height, style);
    } else {
      DrawTintable(drawn, svg, width, height, style);
    }
  };
  draw("", "");
  // A filter with the id "glow" adds a picture whose name ends in "-glow", drawn with that filter
  // on the whole root. Filters nested deeper, in defs for instance, add none.
  for (pugi::xml_node filter : root.children("filter")) {
    std::string id = filter.attribute("id").value();
    draw("-" + id, ":root{filter:url(#" + id + ")}");
  }
  return pictures;
}
