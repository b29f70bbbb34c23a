#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Alignment.h"
#include "engine/text/ShapedText.h"

namespace Engine {

// What happens to text that is too long for its rectangle.
enum class TextOverflow { Overflow, Ellipsis };

struct TextStyle {
  float size = 24;
  float lineSpacing = 1;
  Alignment alignment = Alignment::TopLeft;
  TextOverflow overflow = TextOverflow::Overflow;
  bool isWrapped = true;

  bool operator==(const TextStyle&) const = default;
};

// Places a text in a rectangle. Every result remembers what it was made from, so asking again costs next to nothing.
class TextLayout {
 public:
  struct Glyph {
    const Font* font;
    uint32_t id;
    uint32_t span;
    float size;
    Vec2 origin;  // on the baseline
  };
  struct Picture {
    const Sprite* sprite;
    uint32_t span;
    Rect rect;
  };
  // A stretch of one line in one style.
  struct Stretch {
    uint32_t span;
    float size;
    Vec2 origin;
    float width;
  };

  enum class Tags { Ignored, Read };
  void SetText(std::string_view text, Tags tags, const Font& font, TaggedText::PictureFinder findPicture = nullptr);
  const TaggedText& Text() const { return _shaped.Text(); }
  const Font& MainFont() const { return _shaped.MainFont(); }

  static constexpr float kAnyWidth = 1e9f;
  // The room the text needs, in no more than this width if it is wrapped.
  Vec2 PreferredSize(const TextStyle& style, float width = kAnyWidth) const;

  // The largest size, down to `smallest`, at which the text fits without breaking a word.
  float FittingSize(const TextStyle& style, Vec2 room, float smallest, float largest);

  void Place(const TextStyle& style, const Rect& rect);
  // Changes whenever the text is placed anew.
  uint32_t Version() const { return _version; }

  // What to draw, in the rectangle's space.
  const std::vector<Glyph>& Glyphs() const { return _glyphs; }
  const std::vector<Picture>& Pictures() const { return _pictures; }
  const std::vector<Stretch>& Stretches() const { return _stretches; }
  const TaggedText::Style& StyleOf(uint32_t span) const { return Text().spans[span].style; }

  // The id of the link that is shown at a point; empty when there is none.
  std::string_view LinkAt(Vec2 point) const;

  // Where a caret stands before the character at a byte of `Text().characters`, and the byte nearest to a point.
  Rect CaretAt(size_t position) const;
  size_t PositionAt(Vec2 point) const;
  // The next byte before (-1) or after (1) one where a caret may stand.
  size_t NextCaret(size_t position, int direction) const;

 private:
  struct Line {
    uint32_t begin = 0, visibleEnd = 0, end = 0;  // characters; blanks at its end take no room
    float width = 0;
    float ascent = 0, descent = 0;
    bool isLast = false, breaksWord = false, hasEllipsis = false;
    Vec2 origin{0, 0};
  };
  // The part of a run that stands on one line, placed.
  struct Part {
    const ShapedText::Run* run;
    uint32_t begin, end;
    float x, width;
  };
  struct Extent {
    Vec2 size{0, 0};
    bool breaksWord = false;
  };

  float AdvanceOf(const ShapedText::Character& character, float size) const;
  void Grow(Line& line, const ShapedText::Character& character, float size) const;
  Line NextLine(uint32_t begin, const TextStyle& style, float width) const;
  Extent Measure(const TextStyle& style, float width) const;
  void FindLines(const TextStyle& style, const Rect& rect);
  void Shorten(Line& line, float width);
  void PlaceLine(const Line& line);
  void PlaceRun(const Part& part, const Line& line);
  const std::vector<Part>& PartsOf(const Line& line, uint32_t end) const;
  template <class Visit>
  void VisitCharacters(const Line& line, uint32_t end, Visit visit) const;

  std::string _source;
  Tags _tags = Tags::Ignored;
  ShapedText _shaped{TaggedText::Plain(""), Font::Nothing()};

  TextStyle _style;
  Rect _rect;
  bool _isPlaced = false;
  uint32_t _version = 0;
  std::vector<Line> _lines;
  std::vector<Glyph> _glyphs;
  std::vector<Picture> _pictures;
  std::vector<Stretch> _stretches;
  mutable std::vector<Part> _parts;

  struct Fit {
    TextStyle style;
    Vec2 room{-1, -1};
    float smallest = 0, largest = 0, size = 0;
  } _fit;
};

}  // namespace Engine

template <>
struct Engine::EnumNames<Engine::TextOverflow> {
  static constexpr std::pair<std::string_view, TextOverflow> kNames[] = {
      {"overflow", TextOverflow::Overflow},
      {"ellipsis", TextOverflow::Ellipsis},
  };
};
