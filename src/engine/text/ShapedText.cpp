/*
 * Turns a text with its spans, pictures and stops into glyphs and advances in ems, once, in the
 * constructor. A first pass decodes the characters and gives each its font, script and line
 * breaks. Then directions are found, neighbours that agree are joined into runs, and HarfBuzz
 * shapes each run that has a font. The glyph advances are summed back into the characters, which
 * are what stops and carets work with. Stops come last, as their width depends on all that stands
 * before them in the line.
 */
#include "engine/text/ShapedText.h"

#include <hb.h>

#include <algorithm>

#include "engine/core/Utf8.h"
#include "engine/drawing/Sprite.h"

namespace Engine {

namespace {

// In ems. It holds for a tab in the text; one that stands for a stop gets its advance from
// PlaceStops.
constexpr float kTabWidth = 2;
constexpr std::u32string_view kNeverFirst =
    U"!?:;»,.%)]}、。，．：；！？）」』】〉》…ー々ぁぃぅぇぉっゃゅょァィゥェォッャュョ";
constexpr std::u32string_view kNeverLast = U"([{«（「『【〈《";
// Separated from its word by a blank in French, and still never at the start of a line.
constexpr std::u32string_view kNeverAlone = U"!?:;»%";

bool Contains(std::u32string_view set, char32_t character) { return set.find(character) != set.npos; }

// The no-break space U+00A0 is left out, and so is U+2007, the blank as wide as a digit: a line
// must not end at either.
bool IsSpace(char32_t character) {
  return character == ' ' || character == '\t' || character == 0x200B || character == 0x3000 ||
         (character >= 0x2000 && character <= 0x200A && character != 0x2007);
}

// Written without blanks: a line may end after any character.
bool IsIdeographic(char32_t character) {
  return (character >= 0x2E80 && character < 0xD7A4) || (character >= 0xF900 && character < 0xFB00) ||
         (character >= 0xFF00 && character < 0xFFEF) || (character >= 0x20000 && character < 0x40000);
}

bool IsHyphen(char32_t character) { return character == '-' || character == 0x2013 || character == 0x2014; }

// Looks two characters back, because a blank or a hyphen alone does not tell. beforeLast is 0 at
// the start of the text.
bool MayBreakBetween(char32_t beforeLast, char32_t last, char32_t next) {
  // Blanks stay at the end of the line before, so a new line begins with the word after them.
  if (IsSpace(next)) return false;
  // No break after the blank in "Oui !" or in "« Oui", where the sign would be parted from its
  // word.
  if (IsSpace(last)) return !Contains(kNeverAlone, next) && beforeLast != U'«';
  // "12-15" may break before the 15. "-5" may not, as nothing or a blank stands before the hyphen,
  // and "--" is not split in the middle.
  bool mayBreak = IsIdeographic(last) || IsIdeographic(next) ||
                  (last == TaggedText::kPicture && next == TaggedText::kPicture) ||
                  (IsHyphen(last) && beforeLast != 0 && !IsSpace(beforeLast) && !IsHyphen(next));
  return mayBreak && !Contains(kNeverFirst, next) && !Contains(kNeverLast, last);
}

hb_script_t ScriptOf(char32_t character) {
  // ASCII is answered here without asking HarfBuzz. Setting bit 0x20 turns capitals into small
  // letters, so one comparison does for both.
  if (character < 0x80) {
    bool isLetter = (character | 0x20) >= 'a' && (character | 0x20) <= 'z';
    return isLetter ? HB_SCRIPT_LATIN : HB_SCRIPT_COMMON;
  }
  return hb_unicode_script(hb_unicode_funcs_get_default(), character);
}

// The colour of an emoji's skin: our emoji have none, and would show it as a sign of its own.
bool IsSkinColor(char32_t character) { return character >= 0x1F3FB && character <= 0x1F3FF; }

// Accents, joiners and variation selectors: they belong to the character before them.
bool IsJoined(char32_t character) {
  if (character < 0x300) return false;
  // These are not marks by their Unicode category, so the test below would miss them.
  if (character == 0x200D || character == 0x2060 || IsSkinColor(character)) return true;
  auto category = hb_unicode_general_category(hb_unicode_funcs_get_default(), character);
  return category == HB_UNICODE_GENERAL_CATEGORY_NON_SPACING_MARK ||
         category == HB_UNICODE_GENERAL_CATEGORY_ENCLOSING_MARK || category == HB_UNICODE_GENERAL_CATEGORY_SPACING_MARK;
}

}  // namespace

// What only the construction needs to know of a character. Entry i belongs to _characters[i].
struct ShapedText::Traits {
  char32_t character;
  hb_script_t script;
  const Font* font;  // none for pictures and controls
  bool hasOwnScript;
};

ShapedText::ShapedText(TaggedText text, const Font& font) : _text(std::move(text)), _font(&font) {
  SplitIntoRuns(ReadCharacters());
  PlaceStops();
}

uint32_t ShapedText::CharacterAt(size_t position) const {
  if (position >= _text.characters.size()) return static_cast<uint32_t>(_characters.size());
  // Finds the first character that starts behind the position and steps back one. In "aéb" the
  // starts are 0, 1 and 3, so byte 2, inside the é, gives character 1.
  auto after = std::upper_bound(_characters.begin(), _characters.end(), position,
                                [](size_t wanted, const Character& character) { return wanted < character.start; });
  return static_cast<uint32_t>(after - _characters.begin()) - 1;
}

// Spans and pictures lie in the order of the text, so one walk with a cursor in each finds them
// all.
std::vector<ShapedText::Traits> ShapedText::ReadCharacters() {
  std::vector<Traits> traits;
  auto& bytes = _text.characters;
  traits.reserve(bytes.size());
  _characters.reserve(bytes.size());
  uint32_t span = 0;
  auto picture = _text.pictures.begin();

  for (size_t at = 0; at < bytes.size();) {
    Character character;
    character.start = static_cast<uint32_t>(at);
    while (span + 1 < _text.spans.size() && _text.spans[span + 1].start <= at) ++span;
    character.span = span;

    char32_t code = Utf8::Next(bytes, at);
    Traits trait{code, ScriptOf(code), nullptr, true};
    // An accent needs a letter to sit on. At the start of the text, or after a picture, tab or
    // newline, it counts as a character of its own.
    bool follows = !traits.empty() && (traits.back().font || _characters.back().isJoined);
    trait.hasOwnScript = trait.script != HB_SCRIPT_COMMON && trait.script != HB_SCRIPT_INHERITED;
    character.isNewline = code == '\n';
    character.isSpace = IsSpace(code);
    character.isJoined = IsJoined(code) && follows;
    if (picture != _text.pictures.end() && picture->position == character.start) {
      character.isPicture = true;
      Vec2 size = picture->sprite->size;
      // As high as the main font, with the sprite's proportions: 64 by 32 becomes twice the font's
      // height in width. A sprite without height takes no room.
      character.advance = size.y > 0 ? size.x / size.y * _font->Height() : 0;
      ++picture;
    } else if (code == '\t') {
      character.advance = kTabWidth;
    } else if (code >= 0x20 && !(character.isJoined && IsSkinColor(code))) {
      auto* own = StyleOf(character).font;
      // An accent takes the font of its letter even if another would be found for it alone, since
      // only characters of one font are shaped together.
      trait.font = character.isJoined ? traits.back().font : &(own ? own : _font)->For(code);
    }
    if (!traits.empty() && !character.isJoined) {
      char32_t beforeLast = traits.size() > 1 ? traits[traits.size() - 2].character : 0;
      character.mayBreakBefore = MayBreakBetween(beforeLast, traits.back().character, code);
    }
    // Blanks and signs take on the script before them and so do not split a run. hasOwnScript
    // stays false, which tells them from real letters later.
    if (!trait.hasOwnScript && !traits.empty()) trait.script = traits.back().script;
    _characters.push_back(character);
    traits.push_back(trait);
  }
  return traits;
}

namespace {

bool IsDigit(char32_t character) {
  return (character >= '0' && character <= '9') || (character >= 0x660 && character <= 0x669) ||
         (character >= 0x6F0 && character <= 0x6F9);
}

// Digits, and the signs between them: 12.5, 20:15.
template <class AllTraits>
bool IsInNumber(const AllTraits& traits, size_t i) {
  if (IsDigit(traits[i].character)) return true;
  // A sign counts only with a digit on both sides: the dot in "12.5" does, the one that ends "It
  // is 12." does not.
  return i > 0 && i + 1 < traits.size() && Contains(U".,:/٫٬", traits[i].character) &&
         IsDigit(traits[i - 1].character) && IsDigit(traits[i + 1].character);
}

// The direction of each character inside a line that runs from left to right: numbers within a right-to-left part keep
// their own order, blanks and signs follow their neighbours, accents their letter.
template <class Characters, class AllTraits>
void FindDirections(Characters& characters, const AllTraits& traits) {
  bool isRightToLeft = false;
  // The first character still waiting for its direction. Blanks and signs wait until the next
  // letter or number decides.
  size_t undecided = 0;
  for (size_t i = 0; i < characters.size(); ++i) {
    char32_t code = traits[i].character;
    bool isInNumber = IsInNumber(traits, i), wasRightToLeft = isRightToLeft;
    bool isHebrewOrArabic = code >= 0x590 && code < 0x900;  // their signs, too, though other scripts share them
    if (characters[i].isJoined) {
      // If its letter is decided, the accent copies the level. Otherwise both go on waiting
      // together.
      if (undecided == i) characters[undecided++].level = characters[i - 1].level;
      continue;
    }
    if (code == '\n') {
      // Each line of the text begins from left to right again, and signs still waiting before the
      // newline keep level 0.
      isRightToLeft = false;
    } else if (!isInNumber && (traits[i].hasOwnScript || isHebrewOrArabic)) {
      isRightToLeft = isHebrewOrArabic || hb_script_get_horizontal_direction(traits[i].script) == HB_DIRECTION_RTL;
    } else if (!isInNumber) {
      continue;
    }
    if (isRightToLeft) {
      while (wasRightToLeft && undecided < i) characters[undecided++].level = 1;
      characters[i].level = isInNumber ? 2 : 1;
    }
    undecided = i + 1;
  }
}

hb_buffer_t* Buffer() {
  // One buffer serves all runs. Each call empties it, so the glyphs of a run must be copied out
  // before the next is shaped.
  static hb_buffer_t* buffer = hb_buffer_create();
  hb_buffer_clear_contents(buffer);
  return buffer;
}

}  // namespace

void ShapedText::SplitIntoRuns(const std::vector<Traits>& traits) {
  FindDirections(_characters, traits);
  for (uint32_t i = 0; i < _characters.size();) {
    Run run{.begin = i, .end = i + 1, .font = traits[i].font, .level = _characters[i].level};
    auto script = traits[i].script;
    auto& style = StyleOf(_characters[i]);
    auto belongs = [&](uint32_t next) {
      auto& other = StyleOf(_characters[next]);
      // A run that opens with signs has no script yet and accepts the first that comes: in
      // "«Привет" the « is shaped as Cyrillic with the rest.
      bool isSameScript = traits[next].script == script || script == HB_SCRIPT_COMMON || script == HB_SCRIPT_INHERITED;
      // Without a font a run never grows, so each picture or control is a run of its own. A new
      // colour, link or underline does not end a run, so kerning goes on across it.
      return run.font && traits[next].font == run.font && _characters[next].level == run.level && isSameScript &&
             other.relativeSize == style.relativeSize && other.fixedSize == style.fixedSize;
    };
    while (run.end < _characters.size() && belongs(run.end)) {
      if (traits[run.end].hasOwnScript) script = traits[run.end].script;
      ++run.end;
    }
    if (run.font) Shape(run, script);
    _runs.push_back(run);
    i = run.end;
  }
}

void ShapedText::Shape(Run& run, uint32_t script) {
  auto& bytes = _text.characters;
  uint32_t start = _characters[run.begin].start;
  uint32_t end = run.end < _characters.size() ? _characters[run.end].start : static_cast<uint32_t>(bytes.size());
  hb_buffer_t* buffer = Buffer();
  // HarfBuzz gets the whole text and the part to shape, so Arabic letters at the edge of a run
  // still join to their neighbours. It also makes clusters count bytes from the start of the text,
  // as CharacterAt expects.
  hb_buffer_add_utf8(buffer, bytes.data(), static_cast<int>(bytes.size()), start, static_cast<int>(end - start));
  hb_buffer_set_script(buffer, static_cast<hb_script_t>(script));
  hb_buffer_set_direction(buffer, run.level % 2 ? HB_DIRECTION_RTL : HB_DIRECTION_LTR);
  // Fills in what is not set yet, here the language; script and direction stay.
  hb_buffer_guess_segment_properties(buffer);
  // Figures as high as capitals, where a font has both kinds.
  static const hb_feature_t kLiningFigures{HB_TAG('l', 'n', 'u', 'm'), 1, HB_FEATURE_GLOBAL_START,
                                           HB_FEATURE_GLOBAL_END};
  hb_shape(run.font->Shaper(), buffer, &kLiningFigures, 1);

  unsigned count = 0;
  auto* infos = hb_buffer_get_glyph_infos(buffer, &count);
  auto* positions = hb_buffer_get_glyph_positions(buffer, &count);
  float em = 1 / run.font->UnitsPerEm();
  run.firstGlyph = static_cast<uint32_t>(_glyphs.size());
  for (unsigned i = 0; i < count; ++i) {
    uint32_t character = CharacterAt(infos[i].cluster);
    auto& position = positions[i];
    _glyphs.push_back(
        {infos[i].codepoint, character, position.x_advance * em, position.x_offset * em, position.y_offset * em});
    // Several glyphs may belong to one character, so their advances add up.
    _characters[character].advance += position.x_advance * em;
  }
  run.endGlyph = static_cast<uint32_t>(_glyphs.size());
  ShareAdvances(run);
}

// Letters drawn as one glyph each get their part of it, so that a caret can stand between them.
void ShapedText::ShareAdvances(const Run& run) {
  std::vector<bool> hasGlyph(run.end - run.begin);
  for (uint32_t i = run.firstGlyph; i < run.endGlyph; ++i) hasGlyph[_glyphs[i].character - run.begin] = true;
  for (uint32_t first = run.begin; first < run.end;) {
    uint32_t end = first + 1, letters = 1;
    // Goes on to the next character with a glyph, counting letters but not accents.
    for (; end < run.end && !hasGlyph[end - run.begin]; ++end) letters += !_characters[end].isJoined;
    float share = _characters[first].advance / letters;
    // An "ffi" drawn as one glyph of 0.9 gives each letter 0.3. A letter with an accent counts as
    // one and keeps its whole advance.
    for (uint32_t i = first; i < end && letters > 1; ++i) _characters[i].advance = _characters[i].isJoined ? 0 : share;
    first = end;
  }
}

// What lies before a stop grows with the label, and so does the room up to it. Only a picture may be covered.
void ShapedText::PlaceStops() {
  auto stop = _text.stops.begin();
  float x = 0, picture = 0;
  for (auto& character : _characters) {
    float size = StyleOf(character).relativeSize;
    if (stop != _text.stops.end() && stop->position == character.start) {
      // x counts in ems of the plain size, the advance in those of the character, hence the
      // division. With x at 1.2 a stop at 5 adds 3.8, or 7.6 in a span of half size. With x at 6
      // it adds nothing, but right after a picture 2 wide it steps back by 1.
      character.advance = std::max(-picture, stop->place - x) / size;
      ++stop;
    }
    // Forgotten after one character, so only a picture directly before the stop can be covered.
    picture = character.isPicture ? character.advance * size : 0;
    x = character.isNewline ? 0 : x + character.advance * size;
  }
}

}  // namespace Engine
