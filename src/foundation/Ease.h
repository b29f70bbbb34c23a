#pragma once

#include <cstdint>
#include <functional>

#include "engine/core/EnumNames.h"

namespace Tessivar {

using Easer = std::function<float(float)>;
using Predicate = std::function<bool()>;

enum class EaseType : int32_t {
  Linear,
  QuadIn,
  QuadOut,
  QuadInOut,
  CubeIn,
  CubeOut,
  CubeInOut,
  BackIn,
  BackOut,
  BackInOut,
  ExpoIn,
  ExpoOut,
  ExpoInOut,
  SineIn,
  SineOut,
  SineInOut,
  ElasticIn,
  ElasticOut,
  ElasticInOut
};

// Progress from 0 to 1 that starts or ends slowly, overshoots or swings.
class Ease {
 public:
  // `Linear` for an unknown type.
  static Easer FromType(EaseType type);
};

}  // namespace Tessivar

template <>
struct Engine::EnumNames<Tessivar::EaseType> {
  using Type = Tessivar::EaseType;
  static constexpr std::pair<std::string_view, Type> kNames[] = {{"Linear", Type::Linear},
                                                                 {"QuadIn", Type::QuadIn},
                                                                 {"QuadOut", Type::QuadOut},
                                                                 {"QuadInOut", Type::QuadInOut},
                                                                 {"CubeIn", Type::CubeIn},
                                                                 {"CubeOut", Type::CubeOut},
                                                                 {"CubeInOut", Type::CubeInOut},
                                                                 {"BackIn", Type::BackIn},
                                                                 {"BackOut", Type::BackOut},
                                                                 {"BackInOut", Type::BackInOut},
                                                                 {"ExpoIn", Type::ExpoIn},
                                                                 {"ExpoOut", Type::ExpoOut},
                                                                 {"ExpoInOut", Type::ExpoInOut},
                                                                 {"SineIn", Type::SineIn},
                                                                 {"SineOut", Type::SineOut},
                                                                 {"SineInOut", Type::SineInOut},
                                                                 {"ElasticIn", Type::ElasticIn},
                                                                 {"ElasticOut", Type::ElasticOut},
                                                                 {"ElasticInOut", Type::ElasticInOut}};
};
