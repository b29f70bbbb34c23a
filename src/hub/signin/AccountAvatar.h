#pragma once

#include "foundation/CoreApplication.h"
#include "foundation/screen/AvatarManager.h"

namespace Tessivar {

// The picture of an account, on its way into an image.
class AccountAvatar {
 public:
  void Load(int32_t userId, Engine::Ref<Engine::Image> image) {
    Abort();
    auto* avatars = CoreApplication::Instance()->AvatarManager();
    if (!avatars || userId <= 0) return;
    _isDone = std::make_shared<bool>(false);
    _handle = avatars->LoadPlayerAvatar(userId, image, [isDone = _isDone](bool) { *isDone = true; });
  }
  bool IsLoading() const { return _handle && !*_isDone; }
  void Abort() {
    if (IsLoading()) _handle->Abort();
    _handle = nullptr;
  }

 private:
  AvatarManager::Handle _handle;
  std::shared_ptr<bool> _isDone;
};

}  // namespace Tessivar
