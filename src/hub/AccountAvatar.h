#pragma once

#include "foundation/CoreApplication.h"
#include "foundation/screen/AvatarManager.h"
#include "server/Protocol.h"

namespace Tessivar {

// The picture of an account, on its way into an image.
class AccountAvatar {
 public:
  // `whenDone` also if the picture could not be had.
  void Load(int32_t userId, Engine::Ref<Engine::Image> image, std::function<void()> whenDone = {}) {
    userId > 0 ? Start(userId, image, whenDone) : Abort();
  }
  // The game server's lists come without pictures: those are found by the account.
  void Load(const com::velmarch::Player& player, Engine::Ref<Engine::Image> image) {
    player.has_avatar() ? Start(&player, image) : Load(player.w_w_w_id(), image);
  }
  bool IsLoading() const { return _handle && !*_isDone; }
  void Abort() {
    if (IsLoading()) _handle->Abort();
    _handle = nullptr;
  }

 private:
  template <class Who>
  void Start(Who who, Engine::Ref<Engine::Image> image, std::function<void()> whenDone = {}) {
    Abort();
    auto* avatars = CoreApplication::Instance()->AvatarManager();
    if (!avatars) return;
    _isDone = std::make_shared<bool>(false);
    _handle = avatars->LoadPlayerAvatar(who, image, [isDone = _isDone, whenDone](bool) {
      *isDone = true;
      if (whenDone) whenDone();
    });
  }

  AvatarManager::Handle _handle;
  std::shared_ptr<bool> _isDone;
};

}  // namespace Tessivar
