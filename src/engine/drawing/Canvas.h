#pragma once

#include "engine/core/EnumNames.h"
#include "engine/drawing/DrawnComponent.h"

namespace Engine {

class Camera;
class CanvasScaler;

// Where an interface is shown. Its rectangle covers the screen, or lies freely in space. Disabling it hides all below.
// A canvas inside another is laid out and drawn as any object there.
class Canvas : public DrawnComponent, public RectangleSource {
 public:
  // Over the screen itself; at some distance before a camera; or wherever its object is.
  enum class Mode { Overlay, Camera, World };

  ~Canvas() override;

  // The outermost canvas around an object; none if it stands free in space.
  static const Canvas* Around(const Object& object);

  Mode DrawingMode() const { return _mode; }
  void SetDrawingMode(Mode mode) { _mode = mode; }

  // Without one, Camera is drawn as Overlay and World is seen by the main camera.
  Engine::Camera* Camera() const { return _camera.Get(); }
  void SetCamera(Engine::Camera* camera);

  // Higher is drawn later. What stands free in space counts as 0.
  int Order() const { return _order; }
  void SetOrder(int order) { _order = order; }

  float ScaleFactor() const;  // pixels a unit
  Mat4 WorldToClip() const;

  bool IsInForce() const override { return _mode != Mode::World && !_isInsideAnother; }
  Vec2 SourceSize() const override;
  Pose SourcePose() const override;

  void Surround(Surroundings& around) override;
  void Describe(Fields& fields) override;  // "mode", "camera", "order", "distance"

 protected:
  void OnAttached() override;
  void OnCreated() override { LookAround(); }
  void OnParentChanged() override { LookAround(); }

 private:
  friend class CanvasScaler;
  void LookAround();
  const Engine::Camera* SeenBy() const;

  Mode _mode = Mode::Overlay;
  Ref<Engine::Camera> _camera;
  Ref<CanvasScaler> _scaler;
  int _order = 0;
  float _distance = 100;
  bool _isInsideAnother = false;
  Engine::Transform* _placed = nullptr;
};

}  // namespace Engine

template <>
struct Engine::EnumNames<Engine::Canvas::Mode> {
  static constexpr std::pair<std::string_view, Canvas::Mode> kNames[] = {
      {"overlay", Canvas::Mode::Overlay}, {"camera", Canvas::Mode::Camera}, {"world", Canvas::Mode::World}};
};
