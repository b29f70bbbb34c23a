#pragma once

#include <vector>

#include "engine/drawing/Image.h"
#include "engine/layout/AspectRatioFitter.h"

namespace Tessivar {

// Keeps its rectangle free of notches and home bars.
class SafeAreaRect : public Engine::Component {
 protected:
  void OnUpdate() override;

 private:
  Engine::Rect _safeArea;
  Engine::Vec2 _screen{0};
};

// Scales others with its own size.
class ScalerHelper : public Engine::Component {
 public:
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnEnabled() override { OnResized(); }
  void OnResized() override;

 private:
  Engine::Vec2 _referenceSize{100};
  std::vector<Engine::Ref<Engine::Object>> _targets;
};

// Scales its rectangle as it is, so that all of it fits into its parent.
class FitInParentScaler : public Engine::Component {
 public:
  void SetNeedsUpdate() { _needUpdate = true; }
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnEnabled() override;
  void OnResized() override { SetNeedsUpdate(); }
  void OnParentChanged() override { SetNeedsUpdate(); }
  void OnUpdate() override;

 private:
  Engine::Vec2 _size{0};  // its natural one
  Engine::Vec2 _parentSize{0};
  bool _needUpdate = true;
};

// Keeps a rectangle in the shape of the picture that an image shows.
class AspectRatioImageWatcher : public Engine::Component {
 public:
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnUpdate() override;

 private:
  Engine::Ref<Engine::Image> _image;
  Engine::Ref<Engine::AspectRatioFitter> _aspectRatioFitter;
};

}  // namespace Tessivar
