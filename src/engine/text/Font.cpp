/*
 * Finds font files by name, opens each with both FreeType, for drawing, and HarfBuzz, for shaping
 * and measuring, and keeps them for the life of the process. Named leads to Open, which asks
 * FindFile for a path and remembers the outcome, failures included. For picks a fallback,
 * character by character, through the same Open. Measures are divided by the units per em, so they
 * hold at any text size.
 */
#include "engine/text/Font.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include <hb.h>

#include <algorithm>
#include <array>
#include <cstdlib>
#include <filesystem>
#include <functional>
#include <map>
#include <vector>

#include "engine/core/Log.h"

namespace Engine {

namespace {

// The constructor looks for these two in the file's path, so they must be spelt as in the file
// name.
constexpr std::string_view kLightFallback = "DroidSansFallbackFull", kEmoji = "Symbola_hint";
// The order counts: For takes the first that has the character, and Named tries the first two as
// replacements.
constexpr std::array<std::string_view, 4> kFallbacks = {"DejaVuSans Bold", kLightFallback, "NanumGothicBold", kEmoji};

std::vector<std::string> Folders() {
  std::vector<std::string> folders = {"/usr/share/fonts", "/usr/local/share/fonts"};
  if (auto* home = std::getenv("HOME")) folders.push_back(std::string(home) + "/.local/share/fonts");
  return folders;
}

// Never destroyed: labels of static storage may outlive every other static object here.
using FontsByName = std::map<std::string, const Font*, std::less<>>;
FontsByName& NewFonts() { return *new FontsByName; }

// The first file of that name below the font folders, or nothing.
std::string FindFile(const std::string& name) {
  namespace fs = std::filesystem;
  // "Lato-Black.ttf" gives "lato", so the first place tried is
  // /usr/share/fonts/truetype/lato/Lato-Black.ttf.
  std::string family = name.substr(0, name.find('-'));
  std::transform(family.begin(), family.end(), family.begin(), [](unsigned char c) { return std::tolower(c); });
  std::error_code error;
  for (auto& folder : Folders()) {
    // Where Debian puts it; searching everything takes longer than drawing the first frame may.
    auto usual = folder + "/truetype/" + family + "/" + name;
    if (fs::exists(usual, error)) return usual;
  }
  for (auto& folder : Folders()) {
    auto options = fs::directory_options::skip_permission_denied;
    // With an error code nothing throws: a folder that is missing or fails midway only ends its
    // own search.
    for (fs::recursive_directory_iterator file(folder, options, error), end; !error && file != end;
         file.increment(error)) {
      if (file->path().filename() == name) return file->path();
    }
  }
  return {};
}

FT_Library Library() {
  static FT_Library library = [] {
    FT_Library created = nullptr;
    if (FT_Init_FreeType(&created)) Log::Error("The font library can't be started.");
    return created;
  }();
  return library;
}

}  // namespace

// The empty shaper has no glyphs, so Has and GlyphFor also work on a font that could not be
// opened.
Font::Font(const std::string& path) : _shaper(hb_font_get_empty()) {
  hb_blob_t* file = hb_blob_create_from_file(path.c_str());
  unsigned size = 0;
  auto* bytes = reinterpret_cast<const FT_Byte*>(hb_blob_get_data(file, &size));
  // FreeType reads from these bytes without copying them, so the blob must live as long as the
  // face.
  if (size == 0 || !Library() || FT_New_Memory_Face(Library(), bytes, size, 0, &_face)) {
    _face = nullptr;
    return;
  }
  hb_face_t* face = hb_face_create(file, 0);
  _shaper = hb_font_create(face);
  // Gives up only this reference; the shaper holds its own.
  hb_face_destroy(face);

  _unitsPerEm = _face->units_per_EM;
  float height = _face->height / _unitsPerEm;
  hb_glyph_extents_t capital{};
  hb_font_get_glyph_extents(_shaper, GlyphFor('H').id, &capital);
  // With a line height of 1.2 and capitals of 0.7, the ascent is 0.95 and the descent 0.25, which
  // leaves 0.25 above the capitals too.
  _ascent = (height + capital.y_bearing / _unitsPerEm) / 2;
  _descent = height - _ascent;
  _underlineThickness = _face->underline_thickness / _unitsPerEm;
  // FreeType counts upwards from the baseline: -100 of 1000 units becomes a depth of 0.1.
  _underlineDepth = -_face->underline_position / _unitsPerEm;
  _isEmboldened = path.find(kLightFallback) != path.npos || path.find(kEmoji) != path.npos;
}

const Font* Font::Open(std::string_view name) {
  static auto& opened = NewFonts();
  if (auto known = opened.find(name); known != opened.end()) return known->second;
  std::string file(name);
  std::replace(file.begin(), file.end(), ' ', '-');
  auto path = FindFile(file + ".ttf");
  const Font* font = path.empty() ? nullptr : new Font(path);
  if (font && !font->_face) {
    Log::Error("The font file " + path + " can't be read.");
    font = nullptr;
  }
  // A null is remembered as well, so a missing font costs the search through the folders only
  // once.
  return opened.emplace(name, font).first->second;
}

const Font& Font::Named(std::string_view name) {
  // Holds only names that had to be replaced, which keeps the error below to one per name.
  static auto& replaced = NewFonts();
  if (auto known = replaced.find(name); known != replaced.end()) return *known->second;
  if (auto* font = Open(name)) return *font;

  Log::Error("There is no font named \"" + std::string(name) + "\" on this machine.");
  const Font* replacement = nullptr;
  for (auto fallback : {std::string_view("Lato Bold"), kFallbacks[0], kFallbacks[1]}) {
    if (!replacement) replacement = Open(fallback);
  }
  return *replaced.emplace(name, replacement ? replacement : &Nothing()).first->second;
}

const Font& Font::Nothing() {
  static const Font nothing{std::string()};
  return nothing;
}

Font::Glyph Font::GlyphFor(char32_t character) const {
  hb_codepoint_t glyph = 0;
  if (!hb_font_get_nominal_glyph(_shaper, character, &glyph)) return {};
  return {glyph, hb_font_get_glyph_h_advance(_shaper, glyph) / _unitsPerEm};
}

bool Font::Has(char32_t character) const {
  hb_codepoint_t glyph;
  return hb_font_get_nominal_glyph(_shaper, character, &glyph);
}

const Font& Font::For(char32_t character) const {
  if (Has(character)) return *this;
  for (auto name : kFallbacks) {
    auto* font = Open(name);
    // Open, unlike Named, gives null for a missing font, so an absent fallback is passed over
    // instead of being replaced.
    if (font && font->Has(character)) return *font;
  }
  // Nobody has the character, so the caller gets this font's glyph 0.
  return *this;
}

}  // namespace Engine
