#pragma once

#include <vector>

#include "engine/core/Event.h"
#include "engine/text/Label.h"

namespace Tessivar {

// Gives the label on its object a font size for each display mode.
class ResponsiveFont : public Engine::Component {
 public:
  Engine::Event<> OnFontIsResized;
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnEnabled() override;

 private:
  void ResizeFont();

  float _smallFontSize = 20, _regularFontSize = 20, _bigFontSize = 20;
};

// Gives several labels one size: the largest that fits all their boxes.
class FontSizeHomogenizer : public Engine::Component {
 public:
  void SetNeedsFontSizeUpdate();
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnEnabled() override;
  void OnResized() override { SetNeedsFontSizeUpdate(); }
  void OnLateUpdate() override;

 private:
  Engine::Routine UpdateFontSizes();
  void UpdateFontSize();

  std::vector<Engine::Ref<Engine::Label>> _labels;
  int32_t _updateCount = 0;
  float _stabilizedFontSize = 0;
  Engine::RoutineHandle _updateRoutine;
};

}  // namespace Tessivar
