#pragma once

#include <functional>
#include <list>
#include <map>
#include <memory>
#include <string>
#include <variant>
#include <vector>

#include "engine/drawing/Image.h"
#include "engine/platform/Http.h"
#include "engine/scene/Component.h"
#include "foundation/UserSearch.h"

namespace com::velmarch {
class Player;
}

namespace Tessivar {

// Shows users' pictures in images: finds a picture's address when it is not known yet, downloads the picture, and keeps
// the ones shown last. An image shows what was asked for last, however late the answers come.
class AvatarManager : public Engine::Component {
 public:
  // Whether a picture was shown.
  using Completion = std::function<void(bool)>;

  // A request under way. Aborted, it leaves the image as it is and completes with false.
  class RetrievalHandle {
   public:
    void Abort();
    bool IsAborted() const { return _isAborted; }

    std::shared_ptr<UserSearch> endpoint;
    std::shared_ptr<Engine::HttpTransfer> httpRequest;

   private:
    bool _isAborted = false;
  };
  using Handle = std::shared_ptr<RetrievalHandle>;

  // These give none when the picture was there already. The image may be none, or vanish meanwhile. Ids are those of
  // web accounts; one of 0 or less is refused with std::invalid_argument, as is a missing player.
  Handle LoadPlayerAvatar(int32_t userId, Engine::Ref<Engine::Image> image, Completion onCompletion = {});
  Handle LoadPlayerAvatar(const com::velmarch::Player* player, Engine::Ref<Engine::Image> image,
                          Completion onCompletion = {});
  Handle LoadPlayerAvatar(int32_t userId, const std::string& url, Engine::Ref<Engine::Image> image,
                          Completion onCompletion = {}, Handle handle = {});

  Handle CacheURLForUserIds(const std::vector<int32_t>& userIds, Completion onCompletion = {}, Handle handle = {});
  void UpdateCacheURLForUserId(int32_t userId, const std::string& url);
  void ClearCache();

  void Describe(Engine::Fields& fields) override;

 protected:
  void OnPaused(bool paused) override;

 private:
  // Whose picture it is: a web account's, or nobody known's, told by its address.
  using Key = std::variant<int32_t, std::string>;
  struct Avatar {
    Key key;
    Engine::Sprite sprite;
  };
  struct Request {
    Key key;
    Engine::Ref<Engine::Image> image;
    uint64_t number = 0;
    Completion onCompletion;
    Handle handle;
  };

  static std::string AddressOf(const com::velmarch::Player& player);
  Request Claim(Engine::Ref<Engine::Image> image, Completion onCompletion, Handle handle);
  Handle Load(Request request, const std::string& url);
  Engine::Routine Download(Request request);
  void ReadPage(const UserSearch::Page* page, Completion onCompletion, Handle handle);
  void Finish(const Request& request, const Engine::Sprite* sprite);

  Engine::Sprite _defaultAvatar;
  unsigned _cacheCapacity = 100;
  std::map<int32_t, std::string> _userIdToAvatarURL;
  std::list<Avatar> _cachedAvatars;  // the one shown last comes first
  std::vector<std::pair<Engine::Ref<Engine::Image>, uint64_t>> _latestRequests;
  uint64_t _requestCount = 0;
};

}  // namespace Tessivar
