#pragma once

#include <vector>

#include "engine/drawing/CanvasGroup.h"
#include "engine/input/Handlers.h"

namespace Tessivar {

class PointerOverItem;

// A small panel that goes away by itself once the pointer was over one of its items and has left them all.
class PointerOverSystem : public Engine::Component {
 public:
  void Show();
  void Hide();
  void Switch();
  void AddItem(PointerOverItem& item) { _pointerItems.push_back(&item); }
  void RemoveItem(PointerOverItem& item) { std::erase(_pointerItems, &item); }
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnEnabled() override { Show(); }
  void OnLateUpdate() override;
  void OnDestroyed() override;

 private:
  // They run on the application: the panel may be switched off meanwhile.
  static Engine::Routine Fade(Engine::Ref<PointerOverSystem> panel, float target);
  static Engine::RoutineHandle StartFade(PointerOverSystem& panel, float target);

  Engine::Ref<Engine::CanvasGroup> _target;
  float _fadeTime = 0.4f;
  std::vector<Engine::Ref<PointerOverItem>> _pointerItems;
  std::vector<Engine::Ref<PointerOverSystem>> _pointerSystemsForExclusiveUse;
  Engine::RoutineHandle _fadeInRoutine, _fadeOutRoutine;
  bool _enterDetected = false;
};

// Keeps its panel open while the pointer is over it.
class PointerOverItem : public Engine::Component, public Engine::HoverHandler {
 public:
  bool IsPointerOver() const { return _isPointerOver; }
  void SetSystem(PointerOverSystem* system);
  void Close();
  void OnPointerEntered(const Engine::Pointer&) override { _isPointerOver = true; }
  void OnPointerLeft(const Engine::Pointer&) override { _isPointerOver = false; }
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  Engine::Ref<PointerOverSystem> _pointerOverSystem;
  bool _isPointerOver = false;
};

}  // namespace Tessivar
