#pragma once

#include "engine/core/EnumNames.h"
#include "engine/core/Geometry.h"
#include "engine/scene/Component.h"

namespace Engine {

// Scales a canvas on the same object with the screen, from the size it was made for.
class CanvasScaler : public Component {
 public:
  // What happens when the screen has another shape: something between fitting the width (0) and the height (1), showing
  // all of the reference area, or covering the screen with it. Or nothing is scaled at all.
  enum class Match { WidthOrHeight, Expand, Shrink, None };

  Vec2 ReferenceResolution() const { return _referenceResolution; }
  void SetReferenceResolution(Vec2 resolution) { _referenceResolution = resolution; }
  Match ScreenMatch() const { return _match; }
  void SetScreenMatch(Match match) { _match = match; }
  float WidthOrHeight() const { return _widthOrHeight; }
  void SetWidthOrHeight(float share) { _widthOrHeight = share; }

  float FactorFor(Vec2 screen) const;

  void Describe(Fields& fields) override;  // "referenceResolution", "uprightResolution", "match", "widthOrHeight"

 protected:
  void OnAttached() override;

 private:
  Vec2 _referenceResolution{1280, 720};
  Vec2 _uprightResolution{0};  // in its place on screens higher than wide, if set
  Match _match = Match::Expand;
  float _widthOrHeight = 0;
};

}  // namespace Engine

template <>
struct Engine::EnumNames<Engine::CanvasScaler::Match> {
  static constexpr std::pair<std::string_view, CanvasScaler::Match> kNames[] = {
      {"width-or-height", CanvasScaler::Match::WidthOrHeight},
      {"expand", CanvasScaler::Match::Expand},
      {"shrink", CanvasScaler::Match::Shrink},
      {"none", CanvasScaler::Match::None}};
};
