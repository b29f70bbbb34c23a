/*
 * Carries the values of a specification over to a rectangle, a layout group, a label or a set of
 * objects. The Describe methods name what the data may set, and the Apply overrides write it; only
 * the rectangle is mixed between two specifications. ImageModifier stands apart: it listens to the
 * preferences itself and looks up a sprite by display mode.
 */
#include "ui/Modifiers.h"

#include "engine/core/Alignment.h"

namespace Tessivar {

void RectSpecification::Describe(Engine::Fields& fields) {
  // One bit for each value, so that attributes which set the same things under different names can
  // be compared.
  enum : unsigned { Anchors = 1, Pivot = 2, Size = 4, Position = 8, Rotation = 16, Scale = 32 };
  for (auto attribute : {Attribute{"rect", Anchors | Pivot},
                         {"anchors", Anchors},
                         {"pivot", Pivot},
                         {"size", Size},
                         {"position", Position},
                         {"margins", Size | Position},
                         {"rotation", Rotation},
                         {"scale", Scale}}) {
    fields(attribute.name, attribute);
    // Kept in the order of the table, not of the data, so Of sets rect first, and anchors or a
    // pivot named as well come after it.
    if (!attribute.text.empty()) _attributes.push_back(attribute);
  }
}

Engine::Placement RectSpecification::Of(Engine::Placement place) const {
  for (auto& attribute : _attributes) place.Set(attribute.name, attribute.text);
  return place;
}

std::string_view RectSpecification::MissingIn(const RectSpecification& other) const {
  unsigned there = 0;
  for (auto& attribute : other._attributes) there |= attribute.values;
  // If margins (4 | 8 = 12) is named here and only size (4) there, 12 & ~4 leaves 8 and margins is
  // returned; size and position together would cover it.
  for (auto& attribute : _attributes) {
    if (attribute.values & ~there) return attribute.name;
  }
  return {};
}

void RectModifier::Describe(Engine::Fields& fields) {
  ResponsiveModifier::Describe(fields);
  fields("parameters", _parameters);
}

void RectModifier::Apply(const RectSpecification& lower, const RectSpecification& upper, float share) {
  auto place = Transform().Placement();
  // Both sides start from the current place, so a value that neither names mixes with itself and
  // stays. One named on a single side mixes with the current value; MissingIn finds those.
  auto from = lower.Of(place), to = upper.Of(place);
  // A share of 0.25 between widths of 60 and 100 gives 60 + 40 * 0.25 = 70; a share of 0 gives the
  // lower value.
  auto mix = [share](auto a, auto b) { return a + (b - a) * share; };
  if (HasFrameAndAnchors()) {
    place.anchorMin = mix(from.anchorMin, to.anchorMin);
    place.anchorMax = mix(from.anchorMax, to.anchorMax);
    place.size = mix(from.size, to.size);
    place.position = mix(from.position, to.position);
  }
  if (HasPivot()) place.pivot = mix(from.pivot, to.pivot);
  if (HasRotation()) place.rotation = mix(from.rotation, to.rotation);
  if (HasScale()) place.scale = mix(from.scale, to.scale);
  Transform().SetPlacement(place);
}

void LayoutGroupSpecification::Describe(Engine::Fields& fields) {
  fields("padding", padding);
  fields("spacing", spacing);
  fields("alignment", childAlignment);
}

void LayoutGroupModifier::Describe(Engine::Fields& fields) {
  ResponsiveModifier::Describe(fields);
  fields("group", _referenceLayoutGroup);
}

void LayoutGroupModifier::Apply(const LayoutGroupSpecification& specification) {
  if (!_referenceLayoutGroup) return;
  _referenceLayoutGroup->SetPadding(specification.padding);
  _referenceLayoutGroup->SetChildAlignment(specification.childAlignment);
  _referenceLayoutGroup->SetSpacing(specification.spacing);
}

void LabelSpecification::Describe(Engine::Fields& fields) {
  fields("size", size);
  fields("lineSpacing", lineSpacing);
}

void LabelModifier::Apply(const LabelSpecification& specification) {
  auto* label = Owner().Find<Engine::Label>();
  if (!label) return;
  label->SetFontSize(specification.size);
  label->SetLineSpacing(specification.lineSpacing);
}

void ObjectsSpecification::Describe(Engine::Fields& fields) { fields("active", active); }

void ObjectModifier::Describe(Engine::Fields& fields) {
  ResponsiveModifier::Describe(fields);
  fields("objects", _objects);
}

void ObjectModifier::Apply(const ObjectsSpecification& specification) {
  // Paired by index; objects beyond the shorter list keep their state.
  for (size_t i = 0; i < std::min(_objects.size(), specification.active.size()); ++i) {
    if (_objects[i]) _objects[i]->SetActive(specification.active[i]);
  }
}

void ImageModifier::DisplayModeToSprite::Describe(Engine::Fields& fields) {
  fields("mode", displayMode);
  fields("sprite", sprite);
}

void ImageModifier::Describe(Engine::Fields& fields) { fields("sprites", _displayModeToSprite); }

void ImageModifier::OnEnabled() {
  if (Preferences())
    WhileEnabled(Preferences()->InterfaceDisplayModeDidChange.Subscribe(this, &ImageModifier::ShowSprite));
  // The event tells only of changes, so the present mode is shown here.
  ShowSprite();
}

void ImageModifier::ShowSprite() {
  auto mode = Preferences() ? Preferences()->InterfaceDisplayMode() : DisplayMode::Regular;
  auto find = [this](DisplayMode wanted) {
    return std::find_if(_displayModeToSprite.begin(), _displayModeToSprite.end(),
                        [wanted](auto& one) { return one.displayMode == wanted; });
  };
  auto found = find(mode);
  // An entry for Unknown serves the modes that have none of their own; without one the image keeps
  // its sprite.
  if (found == _displayModeToSprite.end()) found = find(DisplayMode::Unknown);
  auto* image = Owner().Find<Engine::Image>();
  if (image && found != _displayModeToSprite.end()) image->SetSprite(found->sprite);
}

}  // namespace Tessivar
