/*
 * Puts users' pictures into images, by way of two caches: one from user id to address, one from
 * key to finished sprite. A request claims its image, gets an address by search or from the
 * player, and is served from the cache or by a download; Finish then sets the image and calls the
 * completion. Requests for the same image may overlap, and their numbers decide which of them may
 * still set it. A handle carries the search and the transfer of its request, so that Abort can
 * stop either.
 */
#include "foundation/screen/AvatarManager.h"

#include <algorithm>
#include <stdexcept>

#include "engine/core/Jobs.h"
#include "engine/platform/PercentEncoded.h"
#include "engine/scene/Fields.h"
#include "foundation/CoreApplication.h"
#include "foundation/OutsideServices.h"
#include "foundation/QlorLogger.h"
#include "foundation/screen/TextureLoader.h"
#include "game.pb.h"

namespace Tessivar {

namespace {

constexpr auto kModuleName = "AvatarManager";
constexpr int32_t kPageSize = 100;

std::string DefaultAvatarLocation() {
  return OutsideServices::Current().content.address + "/images/avatars/avatar-neutral.jpg";
}

void Complete(const AvatarManager::Completion& onCompletion, bool isShown) {
  if (onCompletion) onCompletion(isShown);
}

}  // namespace

// The flag is set first, so a completion called from within these aborts already finds the request
// aborted. Each member is emptied before its Abort for the same reason: code that runs inside
// finds nothing left to abort.
void AvatarManager::RetrievalHandle::Abort() {
  _isAborted = true;
  if (auto search = std::exchange(endpoint, nullptr)) search->Abort();
  if (auto transfer = std::exchange(httpRequest, nullptr)) transfer->Abort();
}

void AvatarManager::Describe(Engine::Fields& fields) {
  fields("defaultAvatar", _defaultAvatar);
  fields("cacheCapacity", _cacheCapacity);
}

// Pictures may have changed while the application was away.
void AvatarManager::OnPaused(bool paused) {
  if (!paused) ClearCache();
}

// Downloads under way are not stopped and still add their sprites afterwards.
void AvatarManager::ClearCache() {
  _userIdToAvatarURL.clear();
  _cachedAvatars.clear();
}

AvatarManager::Request AvatarManager::Claim(Engine::Ref<Engine::Image> image, Completion onCompletion, Handle handle) {
  // Drops entries whose image is gone, as well as the image's previous claim. If request 7 is
  // followed by 8 for the same image, 7 finds no entry with its number when it ends and leaves the
  // image alone.
  std::erase_if(_latestRequests, [&](auto& latest) { return !latest.first || latest.first == image; });
  if (image) _latestRequests.emplace_back(image, ++_requestCount);
  return {{}, image, _requestCount, std::move(onCompletion), std::move(handle)};
}

AvatarManager::Handle AvatarManager::LoadPlayerAvatar(int32_t userId, Engine::Ref<Engine::Image> image,
                                                      Completion onCompletion) {
  if (userId <= 0) throw std::invalid_argument("LoadPlayerAvatar called with invalid userId");
  auto known = _userIdToAvatarURL.find(userId);
  if (known != _userIdToAvatarURL.end()) return LoadPlayerAvatar(userId, known->second, image, onCompletion);

  auto handle = std::make_shared<RetrievalHandle>();
  // Claimed before the search, not after it, so that an older download can't set the image while
  // the address is still being looked up.
  auto request = Claim(image, onCompletion, handle);
  request.key = userId;
  return CacheURLForUserIds(
      {userId},
      [this, request, userId](bool isFound) {
        // A search that succeeded need not have returned this user, or may have had no address for
        // them, so the map is asked again.
        auto found = _userIdToAvatarURL.find(userId);
        if (isFound && !request.handle->IsAborted() && found != _userIdToAvatarURL.end()) {
          Load(request, found->second);
        } else {
          Finish(request, nullptr);
        }
      },
      handle);
}

AvatarManager::Handle AvatarManager::LoadPlayerAvatar(const com::velmarch::Player* player,
                                                      Engine::Ref<Engine::Image> image, Completion onCompletion) {
  if (!player) throw std::invalid_argument("LoadPlayerAvatar called with null player");
  std::string url = AddressOf(*player);
  auto request = Claim(image, onCompletion, nullptr);
  // Ids within a game say nothing outside it.
  if (player->w_w_w_id() > 0) {
    request.key = player->w_w_w_id();
  } else {
    // Players without a positive id share a sprite when they share an address, as those with the
    // default avatar do.
    request.key = url;
  }
  return Load(std::move(request), url);
}

// The first source that is filled in wins: image name, location, id, then the default. A location
// that is no web address leads to the default even where there is an id.
std::string AvatarManager::AddressOf(const com::velmarch::Player& player) {
  auto& avatar = player.avatar();
  auto& services = OutsideServices::Current();
  if (!avatar.image().empty())
    return services.content.address + "/images/avatars/" + Engine::PathSegment(avatar.image());
  if (!avatar.location().empty()) {
    return TextureLoader::IsWebAddress(avatar.location()) ? avatar.location() : DefaultAvatarLocation();
  }
  if (avatar.id() > 0) return services.upload.address + "/avatars/" + std::to_string(avatar.id());
  return DefaultAvatarLocation();
}

AvatarManager::Handle AvatarManager::LoadPlayerAvatar(int32_t userId, const std::string& url,
                                                      Engine::Ref<Engine::Image> image, Completion onCompletion,
                                                      Handle handle) {
  auto request = Claim(image, std::move(onCompletion), std::move(handle));
  request.key = userId;
  return Load(std::move(request), url);
}

// Expects a request that has been claimed and given its key. On a cache hit the completion is
// called before this returns, and there is no handle, as nothing is left to abort.
AvatarManager::Handle AvatarManager::Load(Request request, const std::string& url) {
  auto cached = std::find_if(_cachedAvatars.begin(), _cachedAvatars.end(),
                             [&](auto& avatar) { return avatar.key == request.key; });
  if (cached != _cachedAvatars.end()) {
    // Moves the hit to the front, which keeps the list in order of last use. Splicing leaves the
    // iterator valid for the next line.
    _cachedAvatars.splice(_cachedAvatars.begin(), _cachedAvatars, cached);
    Finish(request, &cached->sprite);
    return nullptr;
  }
  if (!request.handle) request.handle = std::make_shared<RetrievalHandle>();
  auto* userId = std::get_if<int32_t>(&request.key);
  QlorLogger::Debug(kModuleName, "Downloading avatar", {{"userId", userId ? *userId : 0}});
  Engine::HttpRequest get;
  get.url = url.empty() ? DefaultAvatarLocation() : url;
  request.handle->httpRequest = Engine::Http::Send(std::move(get));
  // Copied before the request is moved into the routine, which leaves request.handle empty.
  auto handle = request.handle;
  StartRoutine(Download(std::move(request)));
  return handle;
}

Engine::Routine AvatarManager::Download(Request request) {
  // Held here because Abort empties the handle's member while this routine waits, and the response
  // is read afterwards.
  auto transfer = request.handle->httpRequest;
  Engine::HttpDone done(transfer);
  co_await done;
  std::shared_ptr<Engine::Texture> texture;
  // Decoding is left to a job, as a large picture takes time. The lambda's references point into
  // this routine's frame, which stays alive during the co_await.
  auto decode = [&] {
    if (transfer->Response().Succeeded()) texture = TextureLoader::Decode(transfer->Response().body);
  };
  co_await Engine::OnPool(decode);
  if (!texture) {
    Finish(request, nullptr);
    co_return;
  }
  Engine::Sprite sprite(texture, Engine::Vec2(0));
  auto* userId = std::get_if<int32_t>(&request.key);
  // An id of 0 or less stands for no particular user: cached under it, one picture would be shown
  // for all of them.
  if (!userId || *userId > 0) _cachedAvatars.push_front({request.key, sprite});
  // Cuts off the least recently used at the end: with room for two and A, B in the list, adding C
  // leaves C, A.
  if (_cachedAvatars.size() > _cacheCapacity) _cachedAvatars.resize(_cacheCapacity);
  // Passes the local sprite and not the list's, which is gone already if the capacity is 0.
  Finish(request, &sprite);
}

// Without a sprite, the picture could not be had.
void AvatarManager::Finish(const Request& request, const Engine::Sprite* sprite) {
  bool isAborted = request.handle && request.handle->IsAborted();
  bool isLatest = std::any_of(_latestRequests.begin(), _latestRequests.end(), [&](auto& latest) {
    return latest.first == request.image && latest.second == request.number;
  });
  // A failed load shows the default avatar, but an aborted or overtaken one leaves the image as it
  // is.
  if (request.image && isLatest && !isAborted) request.image->SetSprite(sprite ? *sprite : _defaultAvatar);
  // An overtaken request whose picture arrived still reports success, though its image was not
  // touched.
  Complete(request.onCompletion, sprite && !isAborted);
}

AvatarManager::Handle AvatarManager::CacheURLForUserIds(const std::vector<int32_t>& userIds, Completion onCompletion,
                                                        Handle handle) {
  if (userIds.empty()) throw std::invalid_argument("CacheURLForUserIds called without userIds");
  if (!handle) handle = std::make_shared<RetrievalHandle>();
  QlorLogger::Debug(kModuleName, "Searching for avatar URLs", {{"userIds", userIds}});
  auto& makeSearch = CoreApplication::Factories().userSearch;
  // Without a search service the completion is called with false before this returns.
  if (!makeSearch) {
    Complete(onCompletion, false);
    return handle;
  }
  auto search = makeSearch(userIds, kPageSize);
  // Must come before Execute: if the search completes at once, ReadPage empties the endpoint, and
  // setting it afterwards would keep a finished search.
  handle->endpoint = search;
  search->Execute(
      Guarded([this, onCompletion, handle](const UserSearch::Page* page) { ReadPage(page, onCompletion, handle); }));
  return handle;
}

// Takes copies: the search, and with it what it was given, may end in here.
void AvatarManager::ReadPage(const UserSearch::Page* page, Completion onCompletion, Handle handle) {
  bool isFound = page != nullptr;
  if (isFound) {
    for (auto& user : page->elements) {
      // Incomplete entries are skipped because UpdateCacheURLForUserId throws on them.
      if (user.userId > 0 && !user.avatar.empty()) UpdateCacheURLForUserId(user.userId, user.avatar);
    }
    // The completion waits for the last page. If a later page fails it gets false, yet the
    // addresses from earlier pages stay cached.
    if (page->next) {
      page->next(Guarded(
          [this, onCompletion, handle](const UserSearch::Page* next) { ReadPage(next, onCompletion, handle); }));
      return;
    }
  }
  // Comes after the last use of page, which may go away with the search.
  handle->endpoint = nullptr;
  Complete(onCompletion, isFound);
}

void AvatarManager::UpdateCacheURLForUserId(int32_t userId, const std::string& url) {
  if (userId <= 0) throw std::invalid_argument("UpdateCacheURLForUserId called with invalid userId");
  if (url.empty()) throw std::invalid_argument("UpdateCacheURLForUserId called with empty url");
  _userIdToAvatarURL[userId] = url;
}

}  // namespace Tessivar
