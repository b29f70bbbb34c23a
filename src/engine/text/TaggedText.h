#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Geometry.h"

namespace Engine {

class Font;
struct Sprite;

// A text whose inline tags have been read: the characters to show, and how some of them look.
//
//   <size=150%> <size=24>            relative to the label's size, or fixed
//   <color=#RRGGBB> <u> <font="Vollkorn Black">
//   <link=id> <link="id">            see RichLabel::LinkAt
//   <sprite name=G5>                 the picture text/G5 or smileys/G5, as high as the line
//   <sprite="ornament" index=0>      the picture text/ornament_0
//   <pos=9>                          goes on at 9 times the label's size from the start of the paragraph, for columns
//
// A tag holds until it is closed, or to the end. Everything else in angle brackets is shown as it stands.
struct TaggedText {
  struct Style {
    float relativeSize = 1;
    float fixedSize = 0;  // instead of the relative one, when above 0
    std::optional<Color> color;
    const Font* font = nullptr;  // the label's, when there is none
    bool isUnderlined = false;
    int link = -1;  // an index into `links`

    float SizeFor(float labelSize) const { return fixedSize > 0 ? fixedSize : labelSize * relativeSize; }
    bool operator==(const Style&) const = default;
  };
  struct Span {
    uint32_t start;
    Style style;
  };
  struct Picture {
    uint32_t position;
    const Sprite* sprite;
  };
  // A tab whose width depends on what stands before it.
  struct Stop {
    uint32_t position;
    float place;
  };
  // Where a stretch of characters stood in the text with its tags.
  struct Origin {
    uint32_t position, source;
  };

  // Gives none where there is no picture of that name; the ones it gives must stay.
  using PictureFinder = const Sprite* (*)(std::string_view name);

  static TaggedText Read(std::string_view text, PictureFinder findPicture);
  static TaggedText Plain(std::string_view text);

  // Stands for a picture among the characters.
  static constexpr char32_t kPicture = 0xFFFC;

  size_t ToSource(size_t position) const;
  size_t FromSource(size_t source) const;

  std::string characters;   // valid UTF-8
  std::vector<Span> spans;  // in order; the first starts at 0
  std::vector<Picture> pictures;
  std::vector<Stop> stops;
  std::vector<std::string> links;
  std::vector<Origin> origins;
};

}  // namespace Engine
