/*
 * Turns the attribute texts of a data file into the numbers of a Placement. Set picks a handler by
 * the attribute's name: plain values are parsed straight into their field, while the other
 * handlers derive one or more fields from a single text. Attributes write over each other's
 * fields, so the order of calls counts: "rect" replaces both anchors and the pivot. A false result
 * covers both an unknown name and a text that does not parse.
 */
#include "engine/scene/Placement.h"

#include "engine/scene/Fields.h"

namespace Engine {

namespace {

struct Anchoring {
  std::string_view name;
  Vec2 min, max, pivot;
};

constexpr float kMiddle = 0.5f;
// Fractions count from the lower left with y up, so the top is y = 1. Where min and max are equal
// on an axis, the size there is absolute; where they differ, it is added to the stretch of the
// parent.
const Anchoring kAnchorings[] = {
    {"center", {kMiddle, kMiddle}, {kMiddle, kMiddle}, {kMiddle, kMiddle}},
    {"top", {kMiddle, 1}, {kMiddle, 1}, {kMiddle, 1}},
    {"bottom", {kMiddle, 0}, {kMiddle, 0}, {kMiddle, 0}},
    {"left", {0, kMiddle}, {0, kMiddle}, {0, kMiddle}},
    {"right", {1, kMiddle}, {1, kMiddle}, {1, kMiddle}},
    {"top-left", {0, 1}, {0, 1}, {0, 1}},
    {"top-right", {1, 1}, {1, 1}, {1, 1}},
    {"bottom-left", {0, 0}, {0, 0}, {0, 0}},
    {"bottom-right", {1, 0}, {1, 0}, {1, 0}},
    {"stretch", {0, 0}, {1, 1}, {kMiddle, kMiddle}},
    {"stretch-top", {0, 1}, {1, 1}, {kMiddle, 1}},
    {"stretch-middle", {0, kMiddle}, {1, kMiddle}, {kMiddle, kMiddle}},
    {"stretch-bottom", {0, 0}, {1, 0}, {kMiddle, 0}},
    {"stretch-left", {0, 0}, {0, 1}, {0, kMiddle}},
    {"stretch-center", {kMiddle, 0}, {kMiddle, 1}, {kMiddle, kMiddle}},
    {"stretch-right", {1, 0}, {1, 1}, {1, kMiddle}},
};

bool SetAnchoring(Placement& place, std::string_view name) {
  for (auto& anchoring : kAnchorings) {
    if (anchoring.name != name) continue;
    place.anchorMin = anchoring.min;
    place.anchorMax = anchoring.max;
    place.pivot = anchoring.pivot;
    return true;
  }
  return false;
}

bool SetAnchors(Placement& place, std::string_view text) {
  // The order is min x, min y, max x, max y. Parsing into a local keeps the old anchors when the
  // text is bad.
  Vec4 anchors(0);
  if (!ParseField(text, anchors)) return false;
  place.anchorMin = {anchors.x, anchors.y};
  place.anchorMax = {anchors.z, anchors.w};
  return true;
}

// Distances from the anchors inward: left, top, right, bottom.
bool SetMargins(Placement& place, std::string_view text) {
  Vec4 margins(0);
  if (!ParseField(text, margins)) return false;
  // "10 20 30 40" gives min (10, 40) and max (-30, -20), hence the size (-40, -60): 40 narrower
  // and 60 lower than stretched anchors. With a centered pivot the position becomes (-10, 10); its
  // z stays.
  Vec2 min(margins.x, margins.w), max(-margins.z, -margins.y);
  place.size = max - min;
  place.position = Vec3(min + place.size * place.pivot, place.position.z);
  return true;
}

bool SetRotation(Placement& place, std::string_view text) {
  // A space means angles for the axes; a lone number turns about z and clears x and y.
  if (text.find(' ') != text.npos) return ParseField(text, place.rotation);
  place.rotation = Vec3(0);
  return ParseField(text, place.rotation.z);
}

bool SetScale(Placement& place, std::string_view text) {
  if (text.find(' ') != text.npos) return ParseField(text, place.scale);
  float scale = 1;
  if (!ParseField(text, scale)) return false;
  // A lone number scales the rectangle in its plane, so depth stays at 1.
  place.scale = Vec3(scale, scale, 1);
  return true;
}

}  // namespace

bool Placement::Set(std::string_view attribute, std::string_view text) {
  if (attribute == "rect") return SetAnchoring(*this, text);
  if (attribute == "anchors") return SetAnchors(*this, text);
  if (attribute == "pivot") return ParseField(text, pivot);
  if (attribute == "size") return ParseField(text, size);
  if (attribute == "position") return ParseField(text, position);
  if (attribute == "margins") return SetMargins(*this, text);
  if (attribute == "rotation") return SetRotation(*this, text);
  if (attribute == "scale") return SetScale(*this, text);
  return false;
}

}  // namespace Engine
