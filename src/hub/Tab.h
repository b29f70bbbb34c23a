#pragma once

#include "engine/drawing/Image.h"
#include "engine/scene/Component.h"
#include "engine/widgets/Toggle.h"
#include "engine/widgets/ToggleGroup.h"
#include "hub/CommunityHubSkin.h"

namespace Tessivar {

// One tab of the panel's tab bar. It has a look for a bar that lies and one for a bar that stands.
class Tab : public Engine::Component {
 public:
  // Raised when the user turns it on, or presses it while it is on.
  Engine::Event<Tab&> OnTabSelected;

  void Setup(const CommunityHubSkin::TabIcons& icons, Engine::ToggleGroup* toggleGroup, bool isHorizontal);
  bool IsOn() const { return _isOn; }
  void SetIsOn(bool isOn);  // tells nobody

  void OnToggleValueChanged(bool value);
  void Describe(Engine::Fields& fields) override;

 private:
  struct TabOutlet {
    Engine::Ref<Engine::Object> root;
    Engine::Ref<Engine::Image> icon;
    Engine::Ref<Engine::Toggle> toggle;
    void Describe(Engine::Fields& fields);
  };
  void Update();

  TabOutlet _horizontal, _vertical;
  CommunityHubSkin::TabIcons _icons;
  bool _isOn = false;
};

}  // namespace Tessivar
