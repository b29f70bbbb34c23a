/*
 * Keeps each control listed with the nearest enabled layer above it, or with the manager's root
 * layer if there is none. Controls register when enabled and leave when disabled. A layer that
 * goes on or off first tells the navigation manager, then has the controls below it choose again
 * through AssignLayer.
 */
#include "ui/Focusable.h"

#include <algorithm>

#include "engine/drawing/Camera.h"
#include "engine/drawing/Canvas.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Object.h"
#include "foundation/CoreApplication.h"
#include "foundation/QlorLogger.h"
#include "ui/UINavigationManager.h"

namespace Tessivar {

void FocusableLayer::Describe(Engine::Fields& fields) {
  fields("modal", _modal);
  fields("ring", _isRing);
  fields("waitsForFirst", _waitsForFirst);
  fields("OnBackAction", OnBackAction);
}

void FocusableLayer::OnEnabled() {
  if (auto* manager = UINavigationManager::Current()) manager->RegisterFocusableLayer(*this);
  AssignControls();
}

void FocusableLayer::OnDisabled() {
  if (CoreApplication::IsQuitting()) return;
  if (auto* manager = UINavigationManager::Current()) manager->UnRegisterFocusableLayer(*this);
  AssignControls();
}

// While a layer is switched off, the one around it has them.
void FocusableLayer::AssignControls() const {
  for (auto* focusable : Owner().FindAllInChildren<Focusable>()) focusable->AssignLayer();
}

std::vector<Focusable*> FocusableLayer::Ring() const {
  if (!_isRing) return {};
  auto ring = Owner().FindAllInChildren<Focusable>();
  // The search also finds controls of layers nested further down; those name another layer as
  // theirs and drop out, as do disabled ones.
  std::erase_if(ring, [this](auto* one) { return !one->IsEnabled() || one->FocusableLayer() != this; });
  return ring;
}

void Focusable::Describe(Engine::Fields& fields) {
  fields("firstFocusable", _firstFocusable);
  fields("next", _next);
  fields("previous", _previous);
  fields("ring", _ring);
}

Tessivar::FocusableLayer* Focusable::FocusableLayer() const {
  for (auto* object = Owner().Parent(); object; object = object->Parent()) {
    auto* layer = object->Find<Tessivar::FocusableLayer>();
    if (layer && layer->IsEnabled()) return layer;
  }
  auto* manager = UINavigationManager::Current();
  return manager ? manager->RootFocusableLayer() : nullptr;
}

Engine::Vec2 Focusable::ViewportPosition() const {
  auto* canvas = Engine::Canvas::Around(Owner());
  if (canvas && canvas->DrawingMode() == Engine::Canvas::Mode::Overlay) {
    auto& root = canvas->Owner().Transform();
    auto screen = root.Rect();
    // With a root rectangle that starts at x = -400 and is 800 wide, a center at 200 gives (200 +
    // 400) / 800 = 0.75.
    auto center = Owner().Transform().RectIn(root).Center();
    return {(center.x - screen.x) / screen.width, (center.y - screen.y) / screen.height};
  }
  auto* camera = canvas && canvas->Camera() ? canvas->Camera() : Engine::Camera::Main();
  return camera ? Engine::Vec2(camera->ToViewport(WorldPosition())) : Engine::Vec2(0);
}

void Focusable::OnEnabled() { Register(FocusableLayer()); }

void Focusable::OnStarted() {
  _selectable = Owner().Find<Engine::Selectable>();
  _inputField = Owner().Find<Engine::InputField>();
  if (!_selectable) QlorLogger::Error("Focusable", "Missing Selectable component");
  // Linking forward is enough: the other control gets its way back here, in place of any it had.
  if (_next) _next->SetPrevious(this);
}

void Focusable::OnDisabled() {
  if (!CoreApplication::IsQuitting()) Register(nullptr);
}

void Focusable::AssignLayer() {
  // A control without a layer is left alone here; its own OnEnabled registers it.
  if (_registeredWith && IsActiveAndEnabled()) Register(FocusableLayer());
}

void Focusable::Register(Tessivar::FocusableLayer* layer) {
  // Registering again with the same layer would put the control into its list twice.
  if (_registeredWith == layer) return;
  if (_registeredWith) _registeredWith->UnRegisterFocusable(*this);
  _registeredWith = layer;
  if (layer) layer->RegisterFocusable(*this);
}

}  // namespace Tessivar
