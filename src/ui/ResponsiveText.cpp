/*
 * Adapts font sizes to the device. ResponsiveFont sets a listed size on enabling and at each
 * change of display mode. FontSizeHomogenizer counts down passes instead: a change resets the
 * count, the late update starts a routine if none is running, and that makes one pass a frame
 * until the sizes settle.
 */
#include "ui/ResponsiveText.h"

#include <algorithm>
#include <cmath>

#include "engine/scene/Fields.h"
#include "engine/scene/Object.h"
#include "ui/ResponsiveModifier.h"

namespace Tessivar {

void ResponsiveFont::Describe(Engine::Fields& fields) {
  fields("smallFontSize", _smallFontSize);
  fields("regularFontSize", _regularFontSize);
  fields("bigFontSize", _bigFontSize);
  fields("OnFontIsResized", OnFontIsResized);
}

void ResponsiveFont::OnEnabled() {
  if (!Preferences()) return;
  WhileEnabled(Preferences()->InterfaceDisplayModeDidChange.Subscribe(this, &ResponsiveFont::ResizeFont));
  ResizeFont();
}

void ResponsiveFont::ResizeFont() {
  auto* label = Owner().Find<Engine::Label>();
  if (!label) return;
  auto mode = Preferences()->InterfaceDisplayMode();
  label->SetFontSize(mode == DisplayMode::Big     ? _bigFontSize
                     : mode == DisplayMode::Small ? _smallFontSize
                                                  : _regularFontSize);
  OnFontIsResized();
}

void FontSizeHomogenizer::Describe(Engine::Fields& fields) { fields("labels", _labels); }

void FontSizeHomogenizer::SetNeedsFontSizeUpdate() {
  constexpr int32_t kMinimalUpdateCount = 2;
  _updateCount = kMinimalUpdateCount;
}

void FontSizeHomogenizer::OnEnabled() {
  SetNeedsFontSizeUpdate();
  if (!Preferences()) return;
  auto update = &FontSizeHomogenizer::SetNeedsFontSizeUpdate;
  WhileEnabled(Preferences()->InterfaceDisplayModeDidChange.Subscribe(this, update));
  WhileEnabled(Preferences()->AspectDidChange.Subscribe(this, update));
  WhileEnabled(CoreApplication::Instance()->LocalizationManager()->OnLanguageChanged.Subscribe(this, update));
}

void FontSizeHomogenizer::OnLateUpdate() {
  if (_updateCount <= 0 || _updateRoutine.IsRunning()) return;
  _updateRoutine = StartRoutine(UpdateFontSizes());
}

Engine::Routine FontSizeHomogenizer::UpdateFontSizes() {
  while (_updateCount > 0) {
    UpdateFontSize();
    co_await Engine::NextFrame();
  }
}

void FontSizeHomogenizer::UpdateFontSize() {
  std::vector<Engine::Label*> shown;
  for (auto& label : _labels) {
    if (label && label->IsActiveAndEnabled()) shown.push_back(label.Get());
  }
  // The count stays as it is, so the routine goes on trying until a label is shown.
  if (shown.empty()) return;
  float common = 0;
  for (auto* label : shown) {
    // Auto-sizing is on just for measuring. Labels that would show 18 and 24 both get a fixed 18.
    label->SetAutoSized(true);
    common = common == 0 ? label->ShownSize() : std::min(common, label->ShownSize());
  }
  for (auto* label : shown) {
    label->SetFontSize(common);
    label->SetAutoSized(false);
  }
  // A last pass that still moved by more than 1 earns another: 20, then 17 sets the count back to
  // 1, and a second 17 ends it.
  if (--_updateCount == 0 && std::abs(common - _stabilizedFontSize) > 1) _updateCount = 1;
  _stabilizedFontSize = common;
}

}  // namespace Tessivar
