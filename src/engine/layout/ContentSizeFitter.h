/*
 * Holds one choice per axis of whether an object takes its content's minimum or preferred size.
 * Layout calls FitSelf for widths first and heights later, so a height can follow from the width
 * just set.
 */
#pragma once

#include "engine/layout/Layout.h"
#include "engine/scene/Fields.h"

namespace Engine {

// Gives its object the size that its content wishes for.
class ContentSizeFitter : public Component, public LayoutController {
 public:
  enum class Fit { None, Minimum, Preferred };

  void SetFit(Fit horizontal, Fit vertical) {
    _horizontal = horizontal;
    _vertical = vertical;
  }
  void FitSelf(Axis axis) override;
  void Describe(Fields& fields) override;

 private:
  // None leaves the axis alone, so a new fitter changes nothing until it is set.
  Fit _horizontal = Fit::None, _vertical = Fit::None;
};

}  // namespace Engine

template <>
struct Engine::EnumNames<Engine::ContentSizeFitter::Fit> {
  static constexpr std::pair<std::string_view, Engine::ContentSizeFitter::Fit> kNames[] = {
      {"none", Engine::ContentSizeFitter::Fit::None},
      {"minimum", Engine::ContentSizeFitter::Fit::Minimum},
      {"preferred", Engine::ContentSizeFitter::Fit::Preferred},
  };
};
