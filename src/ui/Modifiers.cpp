#include "ui/Modifiers.h"

#include "engine/core/Alignment.h"

namespace Tessivar {

void RectSpecification::Describe(Engine::Fields& fields) {
  fields("position", anchoredPosition);
  fields("size", sizeDelta);
  fields("anchorMin", anchorMin);
  fields("anchorMax", anchorMax);
  fields("pivot", pivot);
  fields("z", zPosition);
  fields("rotation", rotation);
  fields("scale", scale);
}

void RectModifier::Describe(Engine::Fields& fields) {
  ResponsiveModifier::Describe(fields);
  fields("parameters", _parameters);
}

void RectModifier::Apply(const RectSpecification& to) {
  auto& rect = Transform();
  if (_parameters & FrameAndAnchors) {
    rect.SetAnchors(to.anchorMin, to.anchorMax);
    rect.SetSizeDelta(to.sizeDelta);
    rect.SetLocalPosition({0, 0, to.zPosition});
    rect.SetAnchoredPosition(to.anchoredPosition);
  }
  if (_parameters & Pivot) rect.SetPivot(to.pivot);
  if (_parameters & Rotation) rect.SetLocalEulerAngles(to.rotation);
  if (_parameters & Scale) rect.SetLocalScale(to.scale);
}

void RectModifier::Apply(const RectSpecification& lower, const RectSpecification& upper, float share) {
  auto mix = [share](auto from, auto to) { return from + (to - from) * share; };
  RectSpecification between;
  between.anchoredPosition = mix(lower.anchoredPosition, upper.anchoredPosition);
  between.sizeDelta = mix(lower.sizeDelta, upper.sizeDelta);
  between.anchorMin = mix(lower.anchorMin, upper.anchorMin);
  between.anchorMax = mix(lower.anchorMax, upper.anchorMax);
  between.pivot = mix(lower.pivot, upper.pivot);
  between.zPosition = mix(lower.zPosition, upper.zPosition);
  between.rotation = mix(lower.rotation, upper.rotation);
  between.scale = mix(lower.scale, upper.scale);
  Apply(between);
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

void ObjectsSpecification::Describe(Engine::Fields& fields) { fields("active", active); }

void ObjectModifier::Describe(Engine::Fields& fields) {
  ResponsiveModifier::Describe(fields);
  fields("objects", _objects);
}

void ObjectModifier::Apply(const ObjectsSpecification& specification) {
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
  ShowSprite();
}

void ImageModifier::ShowSprite() {
  auto mode = Preferences() ? Preferences()->InterfaceDisplayMode() : DisplayMode::Regular;
  auto find = [this](DisplayMode wanted) {
    return std::find_if(_displayModeToSprite.begin(), _displayModeToSprite.end(),
                        [wanted](auto& one) { return one.displayMode == wanted; });
  };
  auto found = find(mode);
  if (found == _displayModeToSprite.end()) found = find(DisplayMode::Unknown);
  auto* image = Owner().Find<Engine::Image>();
  if (image && found != _displayModeToSprite.end()) image->SetSprite(found->sprite);
}

}  // namespace Tessivar
