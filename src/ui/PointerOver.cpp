/*
 * Fades a panel in when it is enabled and out once the pointer has left its items, then switches
 * its object off. Items join and leave the panel's list as they are enabled and disabled, and
 * OnLateUpdate asks them all. Show and Hide each stop the other's fade, so that two never pull at
 * the alpha together.
 */
#include "ui/PointerOver.h"

#include <algorithm>

#include "engine/scene/Fields.h"
#include "engine/scene/World.h"
#include "foundation/CoreApplication.h"

namespace Tessivar {

void PointerOverSystem::Describe(Engine::Fields& fields) {
  fields("target", _target);
  fields("fadeTime", _fadeTime);
  fields("exclusive", _pointerSystemsForExclusiveUse);
  fields("Show", &PointerOverSystem::Show);
  fields("Hide", &PointerOverSystem::Hide);
  fields("Switch", &PointerOverSystem::Switch);
}

Engine::Routine PointerOverSystem::Fade(Engine::Ref<PointerOverSystem> panel, float target) {
  auto isShown = [&] { return panel && panel->_target; };
  // Checked again after each wait, as the panel can be gone by then. The comparison is exact, so
  // it counts on SetAlpha to hold the alpha within 0 and 1.
  while (isShown() && panel->_target->Alpha() != target) {
    // A fade time of 0.4 and a frame of 0.1 seconds give a step of 0.25; a time of 0 goes the
    // whole way at once.
    float step = panel->_fadeTime > 0 ? Engine::World::Current().DeltaTime() / panel->_fadeTime : 1;
    panel->_target->SetAlpha(panel->_target->Alpha() + (target > 0 ? step : -step));
    co_await Engine::NextFrame();
  }
  if (panel && target == 0) panel->Owner().SetActive(false);
}

Engine::RoutineHandle PointerOverSystem::StartFade(PointerOverSystem& panel, float target) {
  return CoreApplication::Instance()->StartRoutine(Fade(&panel, target));
}

void PointerOverSystem::Show() {
  if (_fadeInRoutine.IsRunning()) return;
  for (auto& other : _pointerSystemsForExclusiveUse) {
    if (other && other->IsActiveAndEnabled()) other->Hide();
  }
  _fadeOutRoutine.Stop();
  // A panel just opened stays until the pointer has come over an item.
  _enterDetected = false;
  _fadeInRoutine = StartFade(*this, 1);
}

void PointerOverSystem::Hide() {
  // OnLateUpdate may call this again while the fade is under way; it must not start afresh.
  if (_fadeOutRoutine.IsRunning()) return;
  _fadeInRoutine.Stop();
  _fadeOutRoutine = StartFade(*this, 0);
}

void PointerOverSystem::Switch() {
  if (IsActiveAndEnabled()) {
    Hide();
  } else {
    // Enabling it leads to Show through OnEnabled.
    Owner().SetActive(true);
  }
}

void PointerOverSystem::OnLateUpdate() {
  bool isOver =
      std::any_of(_pointerItems.begin(), _pointerItems.end(), [](auto& item) { return item && item->IsPointerOver(); });
  if (isOver) {
    _enterDetected = true;
  } else if (_enterDetected) {
    Hide();
  }
}

void PointerOverSystem::OnDestroyed() {
  _fadeInRoutine.Stop();
  _fadeOutRoutine.Stop();
}

void PointerOverItem::Describe(Engine::Fields& fields) {
  fields("system", _pointerOverSystem);
  fields("Close", &PointerOverItem::Close);
}

void PointerOverItem::SetSystem(PointerOverSystem* system) {
  // Leaves the old list first, or the old panel would still ask this item.
  if (_pointerOverSystem) _pointerOverSystem->RemoveItem(*this);
  _pointerOverSystem = system;
  if (system) system->AddItem(*this);
}

void PointerOverItem::Close() {
  if (_pointerOverSystem) _pointerOverSystem->Hide();
}

void PointerOverItem::OnEnabled() {
  if (_pointerOverSystem) _pointerOverSystem->AddItem(*this);
}

void PointerOverItem::OnDisabled() {
  _isPointerOver = false;  // nobody tells a hidden one that the pointer has left
  if (_pointerOverSystem) _pointerOverSystem->RemoveItem(*this);
}

}  // namespace Tessivar
