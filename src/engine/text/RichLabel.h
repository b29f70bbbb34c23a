#pragma once

#include "engine/text/Label.h"

namespace Engine {

// A label whose text may have tags: see TaggedText. What other people wrote goes through WithoutTags first.
class RichLabel : public Label {
 public:
  RichLabel() : Label(TextLayout::Tags::Read) {}

  // The id of the link at a point of the label's own space, for Pointer::PositionIn; empty when there is none.
  std::string_view LinkAt(Vec2 point) { return Layout().LinkAt(point); }
  // The ids of all links, in the order of the text.
  const std::vector<std::string>& Links() { return Layout().Text().links; }
};

}  // namespace Engine
