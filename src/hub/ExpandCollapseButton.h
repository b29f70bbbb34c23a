#pragma once

#include "engine/scene/Component.h"

namespace Tessivar {

// Opens the panel beside the screens and folds it up. Its arrow points where the panel will go.
class ExpandCollapseButton : public Engine::Component {
 public:
  Engine::Event<> onExpandCollapseButtonClicked;

  bool IsCollapsed() const { return _collapsed; }
  void SetIsCollapsed(bool isCollapsed);

  void OnButtonClicked() { onExpandCollapseButtonClicked(); }
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnEnabled() override;
  void OnLateUpdate() override;

 private:
  Engine::Ref<Engine::Object> _expandHorizontal, _collapseHorizontal, _expandVertical, _collpaseVertical;
  bool _collapsed = false, _needsUpdate = true;
};

}  // namespace Tessivar
