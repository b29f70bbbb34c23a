/*
 * Plugs the web services into the application's factories, so that other code gets its parameters,
 * sign-in gate and user search without naming these classes. The user search is an adapter around
 * an endpoint that hands on only id and avatar of each user.
 */
#include "webservices/WebServices.h"

#include "foundation/CoreApplication.h"
#include "webservices/NetworkParameters.h"
#include "webservices/OAuthGate.h"
#include "webservices/PlayerSearchEndpoints.h"

namespace Tessivar {

namespace {

// For lower rooms, which know of no endpoints.
class OnlineUserSearch : public UserSearch {
 public:
  OnlineUserSearch(const std::vector<int32_t>& userIds, int32_t pageSize)
      : _endpoint(userIds, Extras::None, 0, pageSize) {}

  void Execute(Completion onCompletion) override { _endpoint.Execute(Translating(std::move(onCompletion))); }
  void Abort() override { _endpoint.Abort(); }

 private:
  // Wraps a completion for the endpoint. A failure arrives as a null page, without the error that
  // caused it.
  static UserSearchByIdEndpoint::Completion Translating(Completion onCompletion) {
    return [onCompletion](auto found, const WebError*) {
      if (!found) return onCompletion(nullptr);
      Page page;
      for (auto& user : found->Elements) page.elements.push_back({user.UserId, user.Avatar});
      // The next page's completion is wrapped in the same way, so paging goes on for as long as
      // the endpoint offers a Next.
      if (found->Next) page.next = [next = found->Next](Completion then) { next(Translating(std::move(then))); };
      onCompletion(&page);
    };
  }

  UserSearchByIdEndpoint _endpoint;
};

}  // namespace

void RegisterWebServices() {
  Engine::DataAsset::Register<NetworkParameters>();
  auto& factories = CoreApplication::Factories();
  // Gives null for an asset of another type.
  factories.networkParameters = [](Engine::DataAsset& asset) { return dynamic_cast<NetworkParameters*>(&asset); };
  factories.oauthGate = [](NetworkParameters& parameters) { return std::make_shared<OAuthGate>(parameters); };
  factories.userSearch = [](const std::vector<int32_t>& userIds, int32_t pageSize) {
    return std::make_shared<OnlineUserSearch>(userIds, pageSize);
  };
}

}  // namespace Tessivar
