#pragma once

#include "engine/scene/Object.h"
#include "foundation/QlorLogger.h"
#include "hub/CommunityHubSkin.h"

namespace Tessivar {

// One thing that the panel beside the screens can show: a tab, or a header over the tabs. Whoever adds it to the hub
// owns it; its objects exist while the panel shows it.
class CommunityHubContent : public Engine::Entity {
 public:
  ~CommunityHubContent() override { Dispose(); }

  enum class Layout : int32_t { Header, Tab };
  enum class ActivityType : int32_t { Active, Inactive };

  virtual Layout DisplayedLayout() const = 0;
  // What becomes of its objects while another tab is in front.
  virtual ActivityType BackgroundActivity() const { return ActivityType::Inactive; }
  virtual void Start() {}  // it was added to the hub
  virtual void Stop() {}   // it was removed
  // Called at every layout of the panel: does nothing when it is loaded.
  virtual void LoadDisplayedContent(Preferences::DisplayMode /*displayMode*/) {}
  virtual void DisposeDisplayedContent() { Dispose(); }

  // Its root and that one's rectangle; none while nothing is loaded.
  Engine::Object* Root() const { return _root.Get(); }
  Engine::Transform* DisplayedContent() const { return _root ? &_root->Transform() : nullptr; }
  const CommunityHubSkin::TabIcons& TabIcons() const { return _tabIcons; }

 protected:
  // Makes the content's object from the skin and gives its controller; none, with a line in the log, when the template
  // has no such part.
  template <class Controller>
  Controller* Load(const CommunityHubSkin::PerDisplayModeObject& templates, Preferences::DisplayMode displayMode,
                   const char* moduleName) {
    auto& path = templates.Item(displayMode);
    if (path) _root = &path.Instantiate(Container());
    auto* controller = _root ? _root->template Find<Controller>() : nullptr;
    if (!controller) {
      QlorLogger::Debug(moduleName, "The content's template is incomplete");
      Dispose();
    }
    return controller;
  }
  void Dispose() {
    if (_root) _root->Destroy();
    _root = nullptr;
  }
  void SetTabIcons(const CommunityHubSkin::TabIcons& icons) { _tabIcons = icons; }

  Engine::Ref<Engine::Object> _root;

 private:
  // Of the panel; none while there is none.
  static Engine::Object* Container();

  CommunityHubSkin::TabIcons _tabIcons;
};

}  // namespace Tessivar
