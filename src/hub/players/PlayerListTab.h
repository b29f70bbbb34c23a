#pragma once

#include <string>

#include "engine/widgets/Toggle.h"
#include "engine/widgets/ToggleGroup.h"
#include "hub/CommunityHubSkin.h"

namespace Tessivar {

// Asks for a list by its module's name.
class ShowPlayerListModuleNotificationSender : public Engine::Component {
 public:
  const std::string& ModuleName() const { return _moduleName; }
  void SetModuleName(std::string moduleName) { _moduleName = std::move(moduleName); }
  void Send();
  void Describe(Engine::Fields& fields) override;

 private:
  std::string _moduleName;
};

// The tab of one list: turned on, it shows the list.
class PlayerListTab : public Engine::Component {
 public:
  void Set(const std::string& moduleName, const CommunityHubSkin::TabIcons& icons, Engine::ToggleGroup* group);
  Engine::Toggle* Toggle() const { return _toggle.Get(); }
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnEnabled() override;

 private:
  Engine::Ref<Engine::Toggle> _toggle;
  Engine::Ref<Engine::Image> _imageTabActivation;
  Engine::Ref<ShowPlayerListModuleNotificationSender> _sender;
};

}  // namespace Tessivar
