#pragma once

#include <functional>

#include "engine/text/Label.h"
#include "screens/setup/AvatarController.h"

namespace Tessivar {

// While a friend is chosen from the panel beside the screen: all of the form is dim but the seat he gets, which this
// lays over it together with a title.
class BuddyPickerPopup : public Engine::Component {
 public:
  int32_t PlayerIndex = 0;  // the seat

  void Init(int32_t playerIdx, AvatarController& avatarController, Engine::Object& title,
            std::function<void()> completion);
  void UpdateAvatarController(std::shared_ptr<RulesEngine::PlayerDescriptor> playerDescriptor);
  void Dismiss();
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnLateUpdate() override;

 private:
  static void FollowTarget(Engine::Object& subject, const Engine::Object& target);

  Engine::Ref<AvatarController> _avatarController, _targetAvatarController;
  Engine::Ref<Engine::Object> _title, _targetTitle;
  std::function<void()> _completion;
};

}  // namespace Tessivar
