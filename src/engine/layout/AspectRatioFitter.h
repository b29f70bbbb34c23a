#pragma once

#include "engine/layout/Layout.h"
#include "engine/scene/Fields.h"

namespace Engine {

// Keeps its rectangle at a ratio of width to height.
class AspectRatioFitter : public Component, public LayoutController {
 public:
  // Inside is the largest that fits into the parent's rectangle, Around the smallest that covers it.
  enum class Mode { None, WidthRules, HeightRules, Inside, Around };

  float Ratio() const { return _ratio; }
  void SetRatio(float ratio) { _ratio = ratio; }
  void SetMode(Mode mode) { _mode = mode; }

  void FitSelf(Axis axis) override;
  void Describe(Fields& fields) override;

 private:
  Mode _mode = Mode::None;
  float _ratio = 1;
};

}  // namespace Engine

template <>
struct Engine::EnumNames<Engine::AspectRatioFitter::Mode> {
  static constexpr std::pair<std::string_view, Engine::AspectRatioFitter::Mode> kNames[] = {
      {"none", Engine::AspectRatioFitter::Mode::None},
      {"width-rules", Engine::AspectRatioFitter::Mode::WidthRules},
      {"height-rules", Engine::AspectRatioFitter::Mode::HeightRules},
      {"inside", Engine::AspectRatioFitter::Mode::Inside},
      {"around", Engine::AspectRatioFitter::Mode::Around},
  };
};
