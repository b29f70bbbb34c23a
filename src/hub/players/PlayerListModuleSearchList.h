#pragma once

#include <set>

#include "hub/players/PlayerListModules.h"
#include "webservices/PlayerSearchEndpoints.h"

namespace Tessivar {

// Finds players by how their names begin, a moment after the last key.
class PlayerListModuleSearchList : public OwnersListModule {
 public:
  static constexpr auto kModuleName = "Search";
  std::string ModuleName() const override { return kModuleName; }
  void Hide() override;
  void FilterTextHasChanged(const std::string& filter) override;
  void OwnerFilterStatusHasChanged(bool /*state*/) override {}
  // For its own switch in place of the one that all lists share.
  void SwitchOwnerFilterToggle(bool state);
  bool BeginsWithText() const override { return true; }
  bool PlayerIsOwner(const Player& player) const override { return _owners.contains(player.w_w_w_id()); }
  void Describe(Engine::Fields& fields) override;

 protected:
  void PopulateAndRefresh() override;
  void FilterPlayer(const Players& playerList) override;
  bool IsAvailable() const override { return true; }
  std::string WhyEmpty(const Players& playerList) const override;

 private:
  using Page = PaginatedResult<UserSearchResult>;
  Engine::Routine WaitForRefresh();
  void SearchPlayer();
  void EndPointResultProcess(const Page* result, const WebError* webError);

  Players _playerListFromRESTAPI;
  std::set<int32_t> _owners;  // among them
  Engine::RoutineHandle _refreshRoutine;
  double _refreshRequestTime = 0;
  int _latestSearch = 0;
  enum class Outcome { None, Awaited, Found, Failed } _outcome = Outcome::None;
};

}  // namespace Tessivar
