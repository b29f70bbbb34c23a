/*
 * Breaks shaped text into lines, stands them in a rectangle and tells where characters, links and
 * carets are. SetText comes first, then Place, which finds the lines and fills the lists to draw.
 * Measuring walks through the same NextLine as placing does, so both break a text alike. LinkAt,
 * CaretAt and PositionAt read the lines of the last Place. Characters are counted in the order of
 * reading, and PartsOf brings them into the order of seeing. The y axis points up, so later lines
 * have smaller y.
 */
#include "engine/text/TextLayout.h"

#include <algorithm>
#include <cmath>

namespace Engine {

namespace {

constexpr float kTolerance = 0.01f;  // a width that was measured must hold the text again
constexpr float kSizeStep = 0.25f;
constexpr char32_t kEllipsis = 0x2026;

}  // namespace

void TextLayout::SetText(std::string_view text, Tags tags, const Font& font, TaggedText::PictureFinder findPicture) {
  if (text == _source && tags == _tags && &font == &_shaped.MainFont()) return;
  _source = text;
  _tags = tags;
  _shaped = ShapedText(tags == Tags::Read ? TaggedText::Read(text, findPicture) : TaggedText::Plain(text), font);
  // The old lines and glyphs stay until the next Place, which this makes run even for an unchanged
  // style and rectangle.
  _isPlaced = false;
  _fit = {};
}

float TextLayout::AdvanceOf(const ShapedText::Character& character, float size) const {
  return character.advance * _shaped.StyleOf(character).SizeFor(size);
}

// Pictures stand level with the capitals around them, whatever their own size.
void TextLayout::Grow(Line& line, const ShapedText::Character& character, float size) const {
  auto& font = _shaped.MainFont();
  float own = _shaped.StyleOf(character).SizeFor(size);
  float ascent = font.Ascent() * own, descent = font.Descent() * own;
  if (character.isPicture) {
    // The middle comes from the label's size, the height from the picture's own. With a capital
    // height of 0.7, a height of 1.2 and both sizes 20, the middle is 7, the ascent 7 + 12 = 19
    // and the descent 12 - 7 = 5.
    float middle = font.CapitalHeight() / 2 * size;
    ascent = middle + font.Height() / 2 * own;
    descent = font.Height() / 2 * own - middle;
  }
  line.ascent = std::max(line.ascent, ascent);
  line.descent = std::max(line.descent, descent);
}

// Walks from `begin` to a newline, to a character that has no room, or to the end of the text.
// `atBreak` keeps the line as it was at the last place where it may break, so going back needs no
// second walk. Callers go on from `end` until `isLast`.
TextLayout::Line TextLayout::NextLine(uint32_t begin, const TextStyle& style, float width) const {
  auto& characters = _shaped.Characters();
  auto count = static_cast<uint32_t>(characters.size());
  Line line{.begin = begin, .visibleEnd = begin, .end = begin};
  Line atBreak;
  float x = 0;
  for (uint32_t i = begin; i < count; ++i) {
    auto& character = characters[i];
    if (character.isNewline) {
      line.end = i + 1;
      // A line with nothing but its newline gets its height from the newline's style.
      if (line.ascent == 0) Grow(line, character, style.size);
      return line;
    }
    // Set before the character is added, so that a line kept in `atBreak` ends just before it.
    line.end = i;
    if (character.mayBreakBefore && i > begin) atBreak = line;
    x += AdvanceOf(character, style.size);
    if (!character.isSpace) {
      // Blanks do not overflow; they count only once something visible follows. The first
      // character is taken however wide it is, or the line would be empty and the callers would
      // not get on. A joined character stays with the one before it.
      if (style.isWrapped && x > width + kTolerance && i > begin && !character.isJoined) {
        if (atBreak.end > begin) return atBreak;
        line.breaksWord = true;
        return line;
      }
      line.width = x;
      line.visibleEnd = i + 1;
    }
    Grow(line, character, style.size);
  }
  line.end = count;
  line.isLast = true;
  if (line.ascent == 0) {
    // Nothing stands on the last line, as after a closing newline or in an empty text, so the last
    // span's style gives the height.
    float size = Text().spans.back().style.SizeFor(style.size);
    line.ascent = _shaped.MainFont().Ascent() * size;
    line.descent = _shaped.MainFont().Descent() * size;
  }
  return line;
}

TextLayout::Extent TextLayout::Measure(const TextStyle& style, float width) const {
  Extent extent;
  // An empty text needs no room, though NextLine would give it one line. FindLines does keep that
  // line, which gives the caret a place and a height.
  if (_shaped.Characters().empty()) return extent;
  for (uint32_t begin = 0;;) {
    auto line = NextLine(begin, style, width);
    extent.size.x = std::max(extent.size.x, line.width);
    // Spacing counts between lines but not below the last: three lines of 30 at a spacing of 1.5
    // need 45 + 45 + 30 = 120.
    extent.size.y += (line.ascent + line.descent) * (line.isLast ? 1 : style.lineSpacing);
    extent.breaksWord |= line.breaksWord;
    if (line.isLast) return extent;
    begin = line.end;
  }
}

Vec2 TextLayout::PreferredSize(const TextStyle& style, float width) const { return Measure(style, width).size; }

float TextLayout::FittingSize(const TextStyle& style, Vec2 room, float smallest, float largest) {
  if (_fit.style == style && _fit.room == room && _fit.smallest == smallest && _fit.largest == largest) {
    return _fit.size;
  }
  auto fits = [&](float size) {
    auto tried = style;
    tried.size = size;
    auto extent = Measure(tried, room.x);
    return !extent.breaksWord && extent.size.x <= room.x + kTolerance && extent.size.y <= room.y + kTolerance;
  };
  float size = largest;
  if (!fits(largest)) {
    // Searches by halves among steps of 0.25 above `smallest`, taking it that a text that fits at
    // one size fits at the smaller ones. From 12 to 16 there are 16 steps, and the first try is
    // step 8, size 14. Step 0 is not tried: `smallest` is the answer even when the text does not
    // fit there.
    int fitting = 0, tooLarge = std::max(1, static_cast<int>(std::ceil((largest - smallest) / kSizeStep)));
    while (tooLarge - fitting > 1) {
      int middle = (fitting + tooLarge) / 2;
      (fits(smallest + middle * kSizeStep) ? fitting : tooLarge) = middle;
    }
    size = smallest + fitting * kSizeStep;
  }
  _fit = {style, room, smallest, largest, size};
  return size;
}

void TextLayout::Place(const TextStyle& style, const Rect& rect) {
  if (_isPlaced && style == _style && rect == _rect) return;
  // Set before any line is found, since Shorten, PartsOf and PlaceRun take the size from `_style`.
  _style = style;
  _rect = rect;
  _isPlaced = true;
  ++_version;
  _glyphs.clear();
  _pictures.clear();
  _stretches.clear();
  FindLines(style, rect);
  for (auto& line : _lines) PlaceLine(line);
}

// Stacks the lines downwards from 0 first, because their whole height is known only at the end,
// and then moves them into the rectangle.
void TextLayout::FindLines(const TextStyle& style, const Rect& rect) {
  _lines.clear();
  bool mayShorten = style.overflow == TextOverflow::Ellipsis;
  float height = 0;
  for (uint32_t begin = 0;;) {
    auto line = NextLine(begin, style, rect.width);
    float lineHeight = line.ascent + line.descent;
    // A line that would reach below the rectangle is left out, and the one before it gets the
    // ellipsis. The first line stays, however low the rectangle is.
    if (mayShorten && !_lines.empty() && height + lineHeight > rect.height + kTolerance) {
      Shorten(_lines.back(), rect.width);
      break;
    }
    if (mayShorten && line.width > rect.width + kTolerance) Shorten(line, rect.width);
    line.origin.y = -height - line.ascent;
    height += lineHeight * (line.isLast ? 1 : style.lineSpacing);
    _lines.push_back(line);
    if (line.isLast) break;
    begin = line.end;
  }
  // The upper edge of the first line. In a rectangle from 0 to 100, lines of 60 in all with a
  // share of 0.5 start at 20 + 60 = 80.
  float top = rect.y + (rect.height - height) * VerticalShare(style.alignment) + height;
  for (auto& line : _lines) {
    line.origin.x = rect.x + (rect.width - line.width) * HorizontalShare(style.alignment);
    line.origin.y += top;
  }
}

// Takes characters from the line's end until an ellipsis has room behind it.
void TextLayout::Shorten(Line& line, float width) {
  auto& characters = _shaped.Characters();
  float ellipsis = _shaped.MainFont().GlyphFor(kEllipsis).advance * _style.size;
  // Summed anew, because a line that was shortened for its width and is now shortened again has
  // the ellipsis in its `width` already.
  float x = 0;
  for (uint32_t i = line.begin; i < line.visibleEnd; ++i) x += AdvanceOf(characters[i], _style.size);
  while (line.visibleEnd > line.begin) {
    auto& last = characters[line.visibleEnd - 1];
    if (x + ellipsis <= width + kTolerance && !last.isSpace) break;
    // Joined characters go together with the one they belong to. With characters of 10, an
    // ellipsis of 12 and a width of 45, five characters shrink to three: 30 + 12 = 42. If none is
    // left, the ellipsis stands alone.
    do {
      x -= AdvanceOf(characters[--line.visibleEnd], _style.size);
    } while (line.visibleEnd > line.begin && characters[line.visibleEnd].isJoined);
  }
  line.width = x + ellipsis;
  line.hasEllipsis = true;
}

// Cuts the runs to the characters from the line's begin to `end` and places them from left to
// right. The result lives in `_parts` and holds only until the next call, so nothing that loops
// over it may call this again.
const std::vector<TextLayout::Part>& TextLayout::PartsOf(const Line& line, uint32_t end) const {
  auto& runs = _shaped.Runs();
  _parts.clear();
  uint8_t highest = 0;
  auto first = std::upper_bound(runs.begin(), runs.end(), line.begin,
                                [](uint32_t wanted, const ShapedText::Run& run) { return wanted < run.end; });
  for (auto run = first; run != runs.end() && run->begin < end; ++run) {
    Part part{&*run, std::max(run->begin, line.begin), std::min(run->end, end), 0, 0};
    for (uint32_t i = part.begin; i < part.end; ++i) part.width += AdvanceOf(_shaped.Characters()[i], _style.size);
    highest = std::max(highest, run->level);
    _parts.push_back(part);
  }
  // From the order of reading to that of seeing: each level turns round everything at or above it.
  for (uint8_t level = highest; level > 0; --level) {
    // Parts A B C D E at levels 0 1 2 1 0: level 2 turns C alone, level 1 turns B C D into D C B,
    // and A D C B E is seen.
    auto isBelow = [level](const Part& part) { return part.run->level < level; };
    for (auto from = _parts.begin(); from != _parts.end();) {
      from = std::find_if_not(from, _parts.end(), isBelow);
      auto to = std::find_if(from, _parts.end(), isBelow);
      std::reverse(from, to);
      from = to;
    }
  }
  float x = line.origin.x;
  for (auto& part : _parts) {
    part.x = x;
    x += part.width;
  }
  return _parts;
}

void TextLayout::PlaceLine(const Line& line) {
  float end = line.origin.x;
  for (auto& part : PartsOf(line, line.visibleEnd)) {
    PlaceRun(part, line);
    end = part.x + part.width;
  }
  VisitCharacters(line, line.visibleEnd, [&](const ShapedText::Character& character, float x, float width, bool) {
    float size = _shaped.StyleOf(character).SizeFor(_style.size);
    // Neighbours of one span grow into one stretch, so that an underline is a single piece. The
    // baseline is compared too, since a span can go on over several lines.
    if (!_stretches.empty()) {
      auto& last = _stretches.back();
      bool continues = last.span == character.span && last.origin.y == line.origin.y && last.origin.x <= x;
      if (continues) {
        last.width = x + width - last.origin.x;
        return;
      }
    }
    _stretches.push_back({character.span, size, {x, line.origin.y}, width});
  });
  if (line.hasEllipsis) {
    auto& font = _shaped.MainFont();
    // Behind the rightmost part, in the main font and the label's size, whatever style the cut
    // text had.
    _glyphs.push_back({&font, font.GlyphFor(kEllipsis).id, 0, _style.size, {end, line.origin.y}});
  }
}

void TextLayout::PlaceRun(const Part& part, const Line& line) {
  auto& first = _shaped.Characters()[part.begin];
  float size = _shaped.StyleOf(first).SizeFor(_style.size);
  if (first.isPicture) {
    auto& font = _shaped.MainFont();
    float height = font.Height() * size, middle = line.origin.y + font.CapitalHeight() / 2 * _style.size;
    // The byte where the character starts ties it to its picture, so there must be an entry for
    // it.
    auto picture = std::find_if(Text().pictures.begin(), Text().pictures.end(),
                                [&](const TaggedText::Picture& p) { return p.position == first.start; });
    _pictures.push_back({picture->sprite, first.span, {part.x, middle - height / 2, part.width, height}});
    return;
  }
  auto& glyphs = _shaped.Glyphs();
  uint32_t i = part.run->firstGlyph;
  bool isRightToLeft = part.run->level % 2;
  // From left to right the glyphs' characters ascend, so the part's first glyph is found by
  // halving and the loop can stop at the part's end. From right to left they do not, so the whole
  // run is walked and glyphs of other lines are skipped.
  if (!isRightToLeft) {
    auto isBefore = [](const ShapedText::Glyph& glyph, uint32_t character) { return glyph.character < character; };
    auto end = glyphs.begin() + part.run->endGlyph;
    i = static_cast<uint32_t>(std::lower_bound(glyphs.begin() + i, end, part.begin, isBefore) - glyphs.begin());
  }
  float x = part.x;
  for (; i < part.run->endGlyph && (isRightToLeft || glyphs[i].character < part.end); ++i) {
    auto& glyph = glyphs[i];
    if (glyph.character < part.begin || glyph.character >= part.end) continue;
    uint32_t span = _shaped.Characters()[glyph.character].span;
    _glyphs.push_back({part.run->font, glyph.id, span, size, {x + glyph.x * size, line.origin.y + glyph.y * size}});
    x += glyph.advance * size;
  }
}

// Calls `visit(character, x, width, isRightToLeft)` from left to right.
template <class Visit>
void TextLayout::VisitCharacters(const Line& line, uint32_t end, Visit visit) const {
  for (auto& part : PartsOf(line, end)) {
    float x = part.x;
    bool isRightToLeft = part.run->level % 2;
    for (uint32_t i = 0; i < part.end - part.begin; ++i) {
      // A part read from right to left shows its last character leftmost: for characters 4 to 7,
      // `i` = 0 gives 7.
      auto& character = _shaped.Characters()[isRightToLeft ? part.end - 1 - i : part.begin + i];
      float width = AdvanceOf(character, _style.size);
      visit(character, x, width, isRightToLeft);
      x += width;
    }
  }
}

std::string_view TextLayout::LinkAt(Vec2 point) const {
  std::string_view found;
  for (auto& line : _lines) {
    // Lines of 30 at a spacing of 1.5 lie 45 apart; 7.5 more above and below lets their areas
    // meet.
    float gap = (line.ascent + line.descent) * std::max(_style.lineSpacing - 1, 0.0f) / 2;  // belongs to its neighbours
    if (point.y < line.origin.y - line.descent - gap || point.y >= line.origin.y + line.ascent + gap) continue;
    VisitCharacters(line, line.visibleEnd, [&](const ShapedText::Character& character, float x, float width, bool) {
      int link = _shaped.StyleOf(character).link;
      // The view points into the text's own links, so it holds only until SetText replaces them.
      if (link >= 0 && point.x >= x && point.x < x + width) found = Text().links[link];
    });
  }
  return found;
}

Rect TextLayout::CaretAt(size_t position) const {
  if (_lines.empty()) return {_rect.x, _rect.y, 0, _rect.height};
  uint32_t wanted = _shaped.CharacterAt(position);
  auto line =
      std::find_if(_lines.begin(), _lines.end(), [&](const Line& l) { return wanted < l.end || &l == &_lines.back(); });
  float caret = line->origin.x;
  bool isFound = false;
  // Goes to `end` rather than `visibleEnd`, so that a caret can stand among the blanks there.
  // Until its character comes, the caret moves along behind those visited, and so ends up behind
  // the rightmost if none matches. A character read from right to left begins at its right edge.
  VisitCharacters(*line, line->end, [&](const ShapedText::Character& character, float x, float width, bool turned) {
    if (isFound) return;
    isFound = character.start == position;
    caret = isFound && !turned ? x : x + width;
  });
  return {caret, line->origin.y - line->descent, 0, line->ascent + line->descent};
}

size_t TextLayout::PositionAt(Vec2 point) const {
  if (_lines.empty()) return 0;
  // The first line whose lower edge is not above the point: above the text that is the first line,
  // below it the last.
  auto line = std::find_if(_lines.begin(), _lines.end(),
                           [&](const Line& l) { return point.y >= l.origin.y - l.descent || &l == &_lines.back(); });
  auto& characters = _shaped.Characters();
  auto startOf = [&](uint32_t i) { return i < characters.size() ? characters[i].start : Text().characters.size(); };
  // Begins with the line's far end. On other lines than the last, `end` is already the next line's
  // first character, so the one before it is taken.
  uint32_t nearest = line->isLast ? line->end : line->end - 1;
  float distance = std::abs(point.x - CaretAt(startOf(nearest)).x);
  VisitCharacters(*line, line->end, [&](const ShapedText::Character& character, float x, float width, bool turned) {
    float away = std::abs(point.x - (turned ? x + width : x));
    if (character.isJoined || away >= distance) return;
    distance = away;
    nearest = static_cast<uint32_t>(&character - characters.data());
  });
  return startOf(nearest);
}

size_t TextLayout::NextCaret(size_t position, int direction) const {
  auto& characters = _shaped.Characters();
  auto count = static_cast<uint32_t>(characters.size());
  uint32_t next = _shaped.CharacterAt(position);
  do {
    // Checked before the step, as `next` is unsigned and must not go below 0. Joined characters
    // are stepped over, so a letter and the accent joined to it are passed at once.
    if (next == (direction < 0 ? 0 : count)) break;
    next += direction;
  } while (next < count && characters[next].isJoined);
  return next < count ? characters[next].start : Text().characters.size();
}

}  // namespace Engine
