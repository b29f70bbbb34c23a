#pragma once

#include "engine/core/Geometry.h"
#include "engine/scene/Component.h"

namespace Engine {

// Scales a canvas on the same object with the screen, from the size it was made for.
class CanvasScaler : public Component {
 public:
  // When the screen has another shape: shows all of the reference area, or covers the screen with it.
  enum class Match { Expand, Shrink };

  Vec2 ReferenceResolution() const { return _referenceResolution; }
  void SetReferenceResolution(Vec2 resolution) { _referenceResolution = resolution; }
  void SetScreenMatch(Match match) { _match = match; }

  float FactorFor(Vec2 screen) const;

  void Describe(Fields& fields) override;  // "referenceResolution", "uprightResolution"

 protected:
  void OnAttached() override;

 private:
  Vec2 _referenceResolution{1280, 720};
  Vec2 _uprightResolution{0};  // in its place on screens higher than wide, if set
  Match _match = Match::Expand;
};

}  // namespace Engine
