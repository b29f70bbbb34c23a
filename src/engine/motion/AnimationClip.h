#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/core/EnumNames.h"
#include "engine/scene/DataAsset.h"
#include "engine/scene/Fields.h"

namespace Engine {

class Object;

// Values by time, in a data file: "0: 10 20; 0.35: 0 0".
struct AnimationKey {
  float time = 0;
  std::string value;
};
struct AnimationKeys : std::vector<AnimationKey> {};
bool ParseField(std::string_view text, AnimationKeys& keys);

// How fields of an object and its descendants change over time:
//
//   <AnimationClip>
//     <curves>
//       <curve object="Door/Lamp" field="Image.color" keys="0: #ffffff00; 0.2: #ffffff"/>
//       <curve object="Door" field="position" ease="out" keys="0: 0 0; 0.35: 0 540"/>
//       <curve field="active" keys="0: true; 0.35: false"/>
//
// `object` is a path of names below the animated one. `field` is one of its rectangle and pose, "active", or any plain
// field of a component. Numbers and colours move from key to key, all else jumps.
class AnimationClip : public DataAsset {
 public:
  // How it gets from one key to the next.
  enum class Ease { Smooth, Linear, In, Out, Step };

  float Length() const { return _length; }  // in seconds: the time of the last key

  // Poses the object, active or not, as at that time.
  void Sample(Object& object, float time) const;

  void Describe(Fields& fields) override;  // "curves"
  void OnLoaded() override;

 private:
  struct Curve {
    std::string object, field;
    Ease ease = Ease::Smooth;
    AnimationKeys keys;

    // The keys as numbers, once it is known what they are for; NaN where a key leaves a number as it is.
    mutable const FieldType* type = nullptr;
    mutable std::vector<Vec4> numbers;
    mutable bool isReported = false;

    void Describe(Fields& fields);
  };

  static void Apply(const Curve& curve, Object& root, float time);
  static void Write(const Curve& curve, void* value, const FieldType& type, float time);
  static void PrepareNumbers(const Curve& curve, const FieldType& type);
  static void Report(const Curve& curve, const std::string& problem);

  float _length = 0;
  std::vector<Curve> _curves;
};

template <>
struct EnumNames<AnimationClip::Ease> {
  using Ease = AnimationClip::Ease;
  static constexpr std::pair<std::string_view, Ease> kNames[] = {
      {"smooth", Ease::Smooth}, {"linear", Ease::Linear}, {"in", Ease::In}, {"out", Ease::Out}, {"step", Ease::Step}};
};

}  // namespace Engine
