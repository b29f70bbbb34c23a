#pragma once

#include <cstdint>
#include <string>
#include <string_view>

using hb_font_t = struct hb_font_t;
using FT_Face = struct FT_FaceRec_*;

namespace Engine {

// A typeface from the machine's font folders, opened once and kept. Measures are in ems: parts of the font size.
class Font {
 public:
  // "Lato Black" is the file Lato-Black.ttf. A missing one is reported once and replaced by what there is.
  static const Font& Named(std::string_view name);
  // Draws nothing.
  static const Font& Nothing();

  // This font, or the first fallback that has the character.
  const Font& For(char32_t character) const;
  bool Has(char32_t character) const;

  struct Glyph {
    uint32_t id = 0;
    float advance = 0;
  };
  Glyph GlyphFor(char32_t character) const;

  // A line reaches as far above the capitals as below them, so that a label in the middle of a button looks it.
  float Ascent() const { return _ascent; }
  float Descent() const { return _descent; }  // downwards
  float CapitalHeight() const { return _ascent - _descent; }
  float Height() const { return _ascent + _descent; }
  float UnderlineDepth() const { return _underlineDepth; }
  float UnderlineThickness() const { return _underlineThickness; }

  // Glyph positions come in font units, so they never depend on the size at which the text is shown.
  hb_font_t* Shaper() const { return _shaper; }
  float UnitsPerEm() const { return _unitsPerEm; }

  // None if no font could be opened at all.
  FT_Face Face() const { return _face; }

  // Drawn heavier than the file has it: the only Chinese, Japanese and Korean font at hand is a light one, and so is
  // that with the emoji.
  bool IsEmboldened() const { return _isEmboldened; }

 private:
  explicit Font(const std::string& path);
  static const Font* Open(std::string_view name);

  hb_font_t* _shaper;
  FT_Face _face = nullptr;
  float _unitsPerEm = 1000;
  float _ascent = 1, _descent = 0.2f, _underlineDepth = 0.1f, _underlineThickness = 0.06f;
  bool _isEmboldened = false;
};

}  // namespace Engine
