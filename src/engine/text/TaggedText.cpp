/*
 * Takes the tags out of a text and keeps what they mean beside the bare characters: spans of
 * style, links, pictures, stops, and origins that lead back to the source. TagScanner judges only
 * the form of a tag, TagReader whether it makes sense here. A tag that either refuses stays in the
 * text as it was written. Styles are changed on a copy and taken over only once the whole tag is
 * accepted. ToSource and FromSource then translate positions through the origins.
 */
#include "engine/text/TaggedText.h"

#include <algorithm>

#include "engine/core/Utf8.h"
#include "engine/scene/Fields.h"
#include "engine/text/Font.h"

namespace Engine {

namespace {

// Searched in this order; the first folder that has the picture wins.
constexpr std::string_view kPictureFolders[] = {"text/", "smileys/"};
// Limits for the size tag: 10% to 1000% when relative, 500 when fixed.
constexpr float kSmallestSize = 0.1f, kLargestSize = 10, kLargestFixedSize = 500;

bool IsLetter(char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); }

// `name=value other="value"`, as it stands between the angle brackets.
struct Tag {
  struct Attribute {
    // Views into the text that is read, so a tag must not outlive it.
    std::string_view name, value;
  };
  std::vector<Attribute> attributes;  // the tag's own name and value come first
  bool isClosing = false;
  size_t length = 0;  // with its brackets

  std::string_view Name() const { return attributes.front().name; }
  std::string_view Value() const { return attributes.front().value; }
  std::optional<std::string_view> Find(std::string_view name) const {
    // Starts behind the tag's own name. If a name comes twice, the first counts.
    for (size_t i = 1; i < attributes.size(); ++i) {
      if (attributes[i].name == name) return attributes[i].value;
    }
    return std::nullopt;
  }
};

class TagScanner {
 public:
  explicit TagScanner(std::string_view text) : _text(text) {}

  // The tag at the text's start, if it has the form of one.
  std::optional<Tag> Scan() {
    Tag tag;
    // Steps over the opening bracket without looking at it; the caller has seen it.
    _at = 1;
    tag.isClosing = Take('/');
    do {
      Tag::Attribute attribute{TakeName(), {}};
      // After an attribute only blanks, another name or the closing bracket may follow, so "<u/>"
      // is no tag.
      if (attribute.name.empty()) return std::nullopt;
      if (Take('=') && !TakeValue(attribute.value)) return std::nullopt;
      tag.attributes.push_back(attribute);
      while (Take(' ')) {
      }
      if (_at >= _text.size()) return std::nullopt;
    } while (!Take('>'));
    tag.length = _at;
    return tag;
  }

 private:
  bool Take(char expected) {
    if (_at >= _text.size() || _text[_at] != expected) return false;
    ++_at;
    return true;
  }
  std::string_view TakeName() {
    size_t start = _at;
    while (_at < _text.size() && IsLetter(_text[_at])) ++_at;
    return _text.substr(start, _at - start);
  }
  // Without quotes a value ends before a blank or a closing bracket, which is left for Scan. With
  // quotes it may contain both, and the closing quote is taken too. An empty value, as in
  // "<size=>", makes the whole tag invalid.
  bool TakeValue(std::string_view& value) {
    bool isQuoted = Take('"');
    size_t end = _text.find_first_of(isQuoted ? "\"" : " >", _at);
    if (end == std::string_view::npos || end == _at) return false;
    value = _text.substr(_at, end - _at);
    _at = end + isQuoted;
    return true;
  }

  std::string_view _text;
  size_t _at = 0;
};

class TagReader {
 public:
  TagReader(std::string_view text, TaggedText::PictureFinder findPicture) : _text(text), _findPicture(findPicture) {}

  TaggedText Read() {
    // There is a span from the start on, so the current style can be read from the last one at any
    // time.
    _result.spans.push_back({0, {}});
    _result.characters.reserve(_text.size());
    while (_at < _text.size()) {
      if (_text[_at] == '<' && TakeTag()) continue;
      TakeCharacter();
    }
    // Marks the end behind any closing tags. For "<u>a</u>" it is {1, 8}, so position 1 leads to
    // byte 8 and not to 4, in front of the closing tag.
    _result.origins.push_back({static_cast<uint32_t>(_result.characters.size()), static_cast<uint32_t>(_text.size())});
    return std::move(_result);
  }

 private:
  void TakeCharacter() {
    size_t source = _at;
    char32_t character = Utf8::Next(_text, _at);
    Add(character, source);
  }

  void Add(char32_t character, size_t source) {
    uint32_t position = _result.characters.size();
    auto& origins = _result.origins;
    // A new origin is needed only where the distance between text and source changes. "ab<u>c"
    // gets {0, 0} for a and b together and {2, 5} for c.
    if (origins.empty() || position - origins.back().position != source - origins.back().source) {
      origins.push_back({position, static_cast<uint32_t>(source)});
    }
    Utf8::Append(_result.characters, character);
  }

  bool TakeTag() {
    // Sorts out "<3" and "a < b" before anything is scanned.
    if (_at + 1 >= _text.size() || !(IsLetter(_text[_at + 1]) || _text[_at + 1] == '/')) return false;
    auto tag = TagScanner(_text.substr(_at)).Scan();
    if (!tag || !(tag->isClosing ? Close(*tag) : Open(*tag))) return false;
    // Moves on only after the tag is accepted. Until then _at is the tag's start, which AddStop
    // and AddPicture use as the source of their character.
    _at += tag->length;
    return true;
  }

  bool Open(const Tag& tag) {
    if (tag.Name() == "sprite") return AddPicture(tag);
    if (tag.Name() == "pos") return AddStop(tag);
    // Only a sprite has further attributes.
    if (tag.attributes.size() > 1) return false;
    auto style = _result.spans.back().style;
    bool isRead = tag.Name() == "size"    ? ReadSize(tag.Value(), style)
                  : tag.Name() == "color" ? ReadColor(tag.Value(), style)
                  : tag.Name() == "link"  ? ReadLink(tag.Value(), style)
                  : tag.Name() == "font"  ? ReadFont(tag.Value(), style)
                  : tag.Name() == "u"     ? tag.Value().empty() && (style.isUnderlined = true)
                                          : false;
    if (!isRead) return false;
    // Remembers the style from before this tag, so it has to come before SetStyle.
    _open.push_back({tag.Name(), _result.spans.back().style});
    SetStyle(style);
    return true;
  }

  // What the tag changed is again as it was before the tag was opened; other tags may have been opened since.
  bool Close(const Tag& tag) {
    if (tag.attributes.size() > 1 || !tag.Value().empty()) return false;
    // From the back, so the innermost open tag of that name is closed. Without one the closing tag
    // stays in the text.
    auto open = std::find_if(_open.rbegin(), _open.rend(), [&](const Opened& o) { return o.name == tag.Name(); });
    if (open == _open.rend()) return false;
    auto style = _result.spans.back().style;
    // Points into _open and is no longer valid after the erase below. Only the tag's own fields
    // are taken from it: if a size was opened inside a colour and the colour closed first, closing
    // the size must not bring the colour back.
    const auto& before = open->before;
    if (tag.Name() == "size") {
      style.relativeSize = before.relativeSize;
      style.fixedSize = before.fixedSize;
    } else if (tag.Name() == "color") {
      style.color = before.color;
    } else if (tag.Name() == "link") {
      style.link = before.link;
    } else if (tag.Name() == "font") {
      style.font = before.font;
    } else {
      style.isUnderlined = before.isUnderlined;
    }
    // The base of a reverse iterator lies one element further on, so it is advanced first to hit
    // the same entry.
    _open.erase(std::next(open).base());
    SetStyle(style);
    return true;
  }

  void SetStyle(const TaggedText::Style& style) {
    uint32_t position = _result.characters.size();
    // No character has used the last span yet, so it is overwritten. Thus each span starts behind
    // the one before it, however many tags stand side by side.
    if (_result.spans.back().start == position) {
      _result.spans.back().style = style;
    } else if (!(_result.spans.back().style == style)) {
      _result.spans.push_back({position, style});
    }
  }

  static bool ReadSize(std::string_view value, TaggedText::Style& style) {
    bool isRelative = value.ends_with('%');
    if (isRelative) value.remove_suffix(1);
    float number = 0;
    if (!ParseField(value, number) || number <= 0) return false;
    // The two kinds replace each other: "150%" gives 1.5 and no fixed size, "20" gives 1 and 20.
    // Percentages do not multiply, so 50% inside 50% is still 50%.
    style.relativeSize = isRelative ? std::clamp(number / 100, kSmallestSize, kLargestSize) : 1;
    style.fixedSize = isRelative ? 0 : std::min(number, kLargestFixedSize);
    return true;
  }

  static bool ReadColor(std::string_view value, TaggedText::Style& style) {
    Color color;
    if (!ParseField(value, color)) return false;
    style.color = color;
    return true;
  }

  bool ReadLink(std::string_view value, TaggedText::Style& style) {
    if (value.empty()) return false;
    // The index of the entry added next. An id that is used twice gets two entries.
    style.link = static_cast<int>(_result.links.size());
    _result.links.emplace_back(value);
    return true;
  }

  static bool ReadFont(std::string_view value, TaggedText::Style& style) {
    if (value.empty()) return false;
    style.font = &Font::Named(value);
    return true;
  }

  bool AddStop(const Tag& tag) {
    float place = 0;
    if (tag.attributes.size() > 1 || !ParseField(tag.Value(), place)) return false;
    // Noted before the tab is added, so the position is that of the tab itself, where ShapedText
    // looks for it.
    _result.stops.push_back({static_cast<uint32_t>(_result.characters.size()), place});
    Add('\t', _at);
    return true;
  }

  bool AddPicture(const Tag& tag) {
    auto picture = tag.Find("name");
    if (!picture) picture = tag.Find("index");
    // The tag itself and one of the two attributes, nothing else.
    if (!picture || tag.attributes.size() != 2) return false;
    std::string name(*picture);
    // `<sprite="a" name="b">` looks for "text/a_b", then "smileys/a_b"; without the first value
    // the name is just "b".
    if (!tag.Value().empty()) name = std::string(tag.Value()) + "_" + name;
    for (auto folder : kPictureFolders) {
      const Sprite* sprite = _findPicture ? _findPicture(std::string(folder) + name) : nullptr;
      if (!sprite) continue;
      _result.pictures.push_back({static_cast<uint32_t>(_result.characters.size()), sprite});
      Add(TaggedText::kPicture, _at);
      return true;
    }
    return false;
  }

  struct Opened {
    std::string_view name;
    TaggedText::Style before;
  };

  std::string_view _text;
  TaggedText::PictureFinder _findPicture;
  TaggedText _result;
  std::vector<Opened> _open;
  size_t _at = 0;
};

}  // namespace

TaggedText TaggedText::Read(std::string_view text, PictureFinder findPicture) {
  return TagReader(text, findPicture).Read();
}

TaggedText TaggedText::Plain(std::string_view text) {
  TaggedText plain;
  // No origins are noted, so both translations below take positions in text and source as equal.
  plain.characters = Utf8::Clean(text);
  plain.spans.push_back({0, {}});
  return plain;
}

// Counts on from the last origin at or before the position. In "ab<u>c" position 2 leads to byte
// 5, behind the tag.
size_t TaggedText::ToSource(size_t position) const {
  if (origins.empty()) return position;
  auto after = std::upper_bound(origins.begin(), origins.end(), position,
                                [](size_t wanted, const Origin& origin) { return wanted < origin.position; });
  auto& origin = after == origins.begin() ? *after : *std::prev(after);
  return origin.source + (position - origin.position);
}

size_t TaggedText::FromSource(size_t source) const {
  if (origins.empty()) return std::min(source, characters.size());
  auto after = std::upper_bound(origins.begin(), origins.end(), source,
                                [](size_t wanted, const Origin& origin) { return wanted < origin.source; });
  if (after == origins.begin()) return 0;
  size_t end = after == origins.end() ? characters.size() : after->position;
  auto& origin = *std::prev(after);
  // A byte inside a tag would count past the characters before it, so it stops at the next origin:
  // in "ab<u>c" byte 3 gives 2, not 3.
  return std::min(origin.position + (source - origin.source), end);
}

}  // namespace Engine
