/*
 * Reads keyed curves from text and poses an object and its descendants at a given time. Sample
 * takes each curve through Apply, which finds the target object, component and field by name, and
 * on to Write, which finds the keys around the time and stores the value. Keys for number fields
 * are parsed once and cached in the curve; other values are parsed at each write. A curve that
 * can't be applied is reported and skipped, and the others go on.
 */
#include "engine/motion/AnimationClip.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/scene/ComponentRegistry.h"
#include "engine/scene/Object.h"

namespace Engine {
namespace {

// Maps 0..1 to the part of the way to the next key. At 0.25, Smooth gives about 0.16, In about
// 0.06 and Out about 0.44. Step stays at the earlier key until the time reaches the next one.
float Eased(AnimationClip::Ease ease, float share) {
  using Ease = AnimationClip::Ease;
  switch (ease) {
    case Ease::Smooth:
      return share * share * (3 - 2 * share);
    case Ease::Linear:
      return share;
    case Ease::In:
      return share * share;
    case Ease::Out:
      return share * (2 - share);
    case Ease::Step:
      return 0;
  }
  return share;
}

Component* FindNamed(const Object& object, std::string_view name) {
  for (auto& component : object.Components()) {
    if (ComponentRegistry::IsNamed(*component, name)) return component.get();
  }
  return nullptr;
}

}  // namespace

bool ParseField(std::string_view text, AnimationKeys& keys) {
  keys.clear();
  while (!text.empty()) {
    auto end = std::min(text.find(';'), text.size());
    auto key = text.substr(0, end);
    auto colon = key.find(':');
    float time = 0;
    if (colon == key.npos || !ParseField(key.substr(0, colon), time)) return false;
    // Write searches the keys by halves, so they must be in order of time. Equal times are allowed
    // and make the value jump.
    if (!keys.empty() && time < keys.back().time) return false;
    auto value = key.substr(colon + 1);
    // Spaces around the value are dropped, so " 10 20 " is kept as "10 20". A value of spaces
    // alone becomes empty.
    value.remove_prefix(std::min(value.find_first_not_of(' '), value.size()));
    keys.push_back({time, std::string(value.substr(0, value.find_last_not_of(' ') + 1))});
    text.remove_prefix(std::min(end + 1, text.size()));
  }
  return !keys.empty();
}

void AnimationClip::Curve::Describe(Fields& fields) {
  fields("object", object);
  fields("field", field);
  fields("ease", ease);
  fields("keys", keys);
}

void AnimationClip::Describe(Fields& fields) { fields("curves", _curves); }

void AnimationClip::OnLoaded() {
  // Write takes the last key without asking whether there is one, so curves without keys must go.
  std::erase_if(_curves, [](auto& curve) { return curve.keys.empty(); });
  // Keys are in order, so the last one is a curve's latest; the clip is as long as its longest
  // curve.
  for (auto& curve : _curves) _length = std::max(_length, curve.keys.back().time);
}

void AnimationClip::Sample(Object& object, float time) const {
  for (auto& curve : _curves) Apply(curve, object, time);
}

void AnimationClip::Apply(const Curve& curve, Object& root, float time) {
  Object* object = curve.object.empty() ? &root : root.FindChild(curve.object);
  if (!object) return Report(curve, "there is no such object in \"" + root.Name() + "\"");
  // "Image.color" means the field "color" of the component "Image". Without a dot, the field
  // belongs to the object itself or its transform.
  std::string_view field = curve.field;
  auto dot = field.find('.');
  Component* component = dot == field.npos ? nullptr : FindNamed(*object, field.substr(0, dot));
  if (dot != field.npos) {
    if (!component) return Report(curve, "it has no such component");
    field.remove_prefix(dot + 1);
  }

  // Switching runs calls, so these two are no plain fields.
  if (component ? field == "enabled" : field == "active") {
    bool isOn = component ? component->IsEnabled() : object->IsActive();
    Write(curve, &isOn, FieldTypeOf<bool>(), time);
    return component ? component->SetEnabled(isOn) : object->SetActive(isOn);
  }
  // Describe serves as the lookup: it offers its fields to the finder, which ends up with the
  // address and type of the one asked for.
  FieldFinder finder(field);
  component ? component->Describe(finder) : object->Transform().Describe(finder);
  if (!finder.value || !finder.type->parse) return Report(curve, "there is no such field");
  Write(curve, finder.value, *finder.type, time);
}

void AnimationClip::Write(const Curve& curve, void* value, const FieldType& type, float time) {
  // The cached numbers hold for one field type only, and are made again if the curve meets
  // another.
  if (curve.type != &type) PrepareNumbers(curve, type);
  auto& keys = curve.keys;
  auto next =
      std::upper_bound(keys.begin(), keys.end(), time, [](float t, const AnimationKey& key) { return t < key.time; });
  // With keys at 0 and 0.35, time 0.2 lies between keys 0 and 1, with a share of 0.57. Before the
  // first key or after the last, both indices name the same key, so the length is 0 and that key's
  // value holds.
  auto to = static_cast<size_t>(std::min(next, keys.end() - 1) - keys.begin());
  auto from = next == keys.begin() ? 0 : static_cast<size_t>(next - keys.begin()) - 1;
  if (type.floats == 0) {
    if (!type.parse(keys[from].value, value)) Report(curve, "it can't be \"" + keys[from].value + "\"");
    return;
  }
  float length = keys[to].time - keys[from].time;
  float share = length > 0 ? Eased(curve.ease, std::clamp((time - keys[from].time) / length, 0.0f, 1.0f)) : 0;
  // At share 0 the next key must stay out of it: mixing in a NaN gives NaN even with weight 0.
  Vec4 number = share > 0 ? glm::mix(curve.numbers[from], curve.numbers[to], share) : curve.numbers[from];
  auto* floats = static_cast<float*>(value);
  for (int i = 0; i < type.floats; ++i) {
    if (!std::isnan(number[i])) floats[i] = number[i];
  }
}

void AnimationClip::PrepareNumbers(const Curve& curve, const FieldType& type) {
  curve.type = &type;
  curve.numbers.clear();
  if (type.floats == 0) return;
  for (auto& key : curve.keys) {
    Vec4 numbers(std::numeric_limits<float>::quiet_NaN());
    if (!type.parse(key.value, &numbers)) Report(curve, "it can't be \"" + key.value + "\"");
    // A key that fails to parse is added too, so that numbers and keys share their indices.
    curve.numbers.push_back(numbers);
  }
}

void AnimationClip::Report(const Curve& curve, const std::string& problem) {
  // Sampling may repeat in every frame, so a curve reports only its first problem.
  if (std::exchange(curve.isReported, true)) return;
  Log::Error("A clip can't move " + curve.field + " of \"" + curve.object + "\": " + problem);
}

}  // namespace Engine
