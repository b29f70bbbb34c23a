/*
 * Two components turn their object, one runs a routine and then an action, and one shows or hides
 * by which way the object faces the camera. The last works out each frame what should be shown and
 * touches its objects only when that differs from what it showed last.
 */
#include "ui/SmallMotions.h"

#include "engine/scene/Fields.h"
#include "engine/scene/World.h"
#include "ui/Easing.h"

namespace Tessivar {

void Utils::AutoRotate::Describe(Engine::Fields& fields) { fields("speed", Speed); }
void Utils::AutoRotate::OnFixedUpdate(float) { Transform().Rotate({0, 0, Speed}); }

void AutoRotate::Describe(Engine::Fields& fields) {
  fields("axis", _axis);
  fields("speed", _speed);
}

void AutoRotate::OnUpdate() { Transform().Rotate(_axis * (Engine::World::Current().DeltaTime() * _speed)); }

void RoutineHelp::Init(Engine::Routine routine, std::function<void()> actionAfterRoutine) {
  // PlayRoutine reads the action from the member when the routine ends, so a second Init replaces
  // the action that is called.
  _actionAfterRoutine = std::move(actionAfterRoutine);
  StartRoutine(PlayRoutine(std::move(routine)));
}

Engine::Routine RoutineHelp::PlayRoutine(Engine::Routine routine) {
  co_await std::move(routine);
  _actionAfterRoutine();
}

void BackSideCulling::Describe(Engine::Fields& fields) {
  fields("activeCamera", _activeCamera);
  fields("cullingMode", _cullingMode);
  fields("cullingType", _cullingType);
}

const Engine::Camera* BackSideCulling::FindCamera() const {
  return _activeCamera ? _activeCamera.Get() : Engine::Camera::Main();
}

bool BackSideCulling::ShouldBeShown(const Engine::Camera& camera) const {
  // Opposed directions mean facing: forwards of (0,0,-1) and (0,0,1) give -1, so BackSide mode
  // shows it and FrontSide mode hides it. Edge-on, at 0, counts as not facing.
  bool facesCamera = glm::dot(Transform().Forward(), camera.Transform().Forward()) < 0;
  return facesCamera == (_cullingMode == CullingMode::BackSide);
}

void BackSideCulling::Show(bool show) {
  _isShown = show;
  if (_cullingType == CullingType::HideTransform) return TransformExtension::Show(Owner(), show);
  for (size_t i = 0; i < Owner().ChildCount(); ++i) Owner().Child(i).SetActive(show);
}

// Applied without comparing, since _isShown starts as false whatever the objects look like.
void BackSideCulling::OnStarted() {
  if (auto* camera = FindCamera()) Show(ShouldBeShown(*camera));
}

void BackSideCulling::OnUpdate() {
  auto* camera = FindCamera();
  if (camera && ShouldBeShown(*camera) != _isShown) Show(!_isShown);
}

}  // namespace Tessivar
