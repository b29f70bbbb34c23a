#pragma once

#include <functional>

#include "engine/core/EnumNames.h"
#include "engine/drawing/Camera.h"
#include "engine/scene/Component.h"

namespace Tessivar {

namespace Utils {

// Turns its object about its own z axis by as many degrees in each fixed step. "FixedAutoRotate" in data files.
class AutoRotate : public Engine::Component {
 public:
  float Speed = 1;
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnFixedUpdate(float) override;
};

}  // namespace Utils

// Turns its object about an axis, by degrees a second.
class AutoRotate : public Engine::Component {
 public:
  void SetAxis(Engine::Vec3 axis) { _axis = axis; }
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnUpdate() override;

 private:
  Engine::Vec3 _axis{0, 0, 1};
  float _speed = 0;
};

// Runs a routine, then an action.
class RoutineHelp : public Engine::Component {
 public:
  void Init(Engine::Routine routine, std::function<void()> actionAfterRoutine);

 private:
  Engine::Routine PlayRoutine(Engine::Routine routine);
  std::function<void()> _actionAfterRoutine;
};

// Hides an object while its back, or its front, is turned to the camera.
class BackSideCulling : public Engine::Component {
 public:
  enum class CullingMode : int32_t { BackSide, FrontSide };
  enum class CullingType : int32_t { HideTransform, DeactivateChildren };
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnStarted() override;
  void OnUpdate() override;

 private:
  const Engine::Camera* FindCamera() const;
  bool ShouldBeShown(const Engine::Camera& camera) const;
  void Show(bool show);

  Engine::Ref<Engine::Camera> _activeCamera;
  CullingMode _cullingMode = CullingMode::BackSide;
  CullingType _cullingType = CullingType::HideTransform;
  bool _isShown = false;
};

}  // namespace Tessivar

template <>
struct Engine::EnumNames<Tessivar::BackSideCulling::CullingMode> {
  using Mode = Tessivar::BackSideCulling::CullingMode;
  static constexpr std::pair<std::string_view, Mode> kNames[] = {{"BackSide", Mode::BackSide},
                                                                 {"FrontSide", Mode::FrontSide}};
};
template <>
struct Engine::EnumNames<Tessivar::BackSideCulling::CullingType> {
  using Type = Tessivar::BackSideCulling::CullingType;
  static constexpr std::pair<std::string_view, Type> kNames[] = {{"HideTransform", Type::HideTransform},
                                                                 {"DeactivateChildren", Type::DeactivateChildren}};
};
