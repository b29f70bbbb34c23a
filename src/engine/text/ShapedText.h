#pragma once

#include <vector>

#include "engine/text/Font.h"
#include "engine/text/TaggedText.h"

namespace Engine {

// A text as glyphs with their advances in ems: everything that does not depend on the size or the room it gets.
class ShapedText {
 public:
  // One code point, in the text's own order.
  struct Character {
    uint32_t start = 0;  // its byte in the text
    float advance = 0;
    uint32_t span = 0;
    uint8_t level = 0;  // odd ones run from right to left
    bool isSpace = false, isNewline = false, isPicture = false;
    bool isJoined = false;        // belongs to the character before it, like an accent
    bool mayBreakBefore = false;  // a line may begin here
  };
  struct Glyph {
    uint32_t id;
    uint32_t character;
    float advance, x, y;
  };
  // Neighbours shaped together, with glyphs in the order in which they are seen. Pictures and controls have no font.
  struct Run {
    uint32_t begin = 0, end = 0;  // characters
    const Font* font = nullptr;
    uint32_t firstGlyph = 0, endGlyph = 0;
    uint8_t level = 0;
  };

  ShapedText() = default;
  ShapedText(TaggedText text, const Font& font);

  const TaggedText& Text() const { return _text; }
  const Font& MainFont() const { return *_font; }
  const std::vector<Character>& Characters() const { return _characters; }
  const std::vector<Glyph>& Glyphs() const { return _glyphs; }
  const std::vector<Run>& Runs() const { return _runs; }
  const TaggedText::Style& StyleOf(const Character& character) const { return _text.spans[character.span].style; }

  // The character that begins at or contains a byte; their count behind the last.
  uint32_t CharacterAt(size_t position) const;

 private:
  struct Traits;
  std::vector<Traits> ReadCharacters();
  void SplitIntoRuns(const std::vector<Traits>& traits);
  void Shape(Run& run, uint32_t script);
  void ShareAdvances(const Run& run);
  void PlaceStops();

  TaggedText _text;
  const Font* _font = nullptr;
  std::vector<Character> _characters;
  std::vector<Glyph> _glyphs;
  std::vector<Run> _runs;
};

}  // namespace Engine
