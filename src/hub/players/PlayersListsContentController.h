#pragma once

#include <memory>
#include <set>
#include <vector>

#include "engine/layout/LinearGroup.h"
#include "engine/text/InputField.h"
#include "engine/widgets/Dropdown.h"
#include "foundation/screen/LocalizedText.h"
#include "hub/players/IPlayerListModule.h"
#include "hub/players/PlayerListNotifications.h"
#include "hub/players/PlayerListTab.h"
#include "server/GeneralWorkflow.h"
#include "server/OstrelayHelper.h"

namespace Tessivar {

class PlayerOverlayManager;

// Shows one list of players at a time, in a table that they share. The lists are modules on the same object, behind
// this component in its data; they register themselves. What several of them need is kept here: friends, ignored
// players, recent opponents, and the player's card with all that changes a link.
class PlayersListsContentController : public Engine::Component {
 public:
  using Player = com::velmarch::Player;
  using Players = OstrelayHelper::Players;

  Tessivar::TableView* TableView() const { return _tableView.Get(); }
  const Players& BuddiesList() const { return _buddiesList; }
  const Players& IgnoredList() const { return _ignoredList; }
  const Players& RecentOpponentList() const { return _recentOpponentList; }
  // One of these three, of which nothing has been heard yet.
  bool IsAwaited(const Players& list) const;
  LinkWithPlayer GetLinkWithPlayer(const Player& player) const;
  // Asks the web service, again and again until it answers.
  void GetRecentOpponentList();

  void AddModule(IPlayerListModule& module);
  void RemoveModule(IPlayerListModule& module);
  IPlayerListModule* GetModuleWithName(std::string_view name) const;
  IPlayerListModule* ShownModule() const;
  Engine::Event<IPlayerListModule*> OnModuleAdded;

  // What the controls are bound to. An index that names no list is ignored.
  void ToggleValueHasChanged(int32_t index);
  void FilterTextHasChanged(const std::string& text);
  void ToggleOwnGameHasChanged(bool state);

  // For the shown module:
  void ShowSpinner();
  void HideSpinner();
  void SetDefaultSentenceForInputField(const std::string& localizationKey);
  // How many rows there are, and why there are none.
  void ShowCount(int32_t count, const std::string& emptyKey);
  Tessivar::PlayerOverlayManager* PlayerOverlayManager() const { return _playerOverlayManager.Get(); }
  void SetPlayerOverlayManager(Tessivar::PlayerOverlayManager* manager);
  bool IsOnCard(const Player& player) const;

  void Describe(Engine::Fields& fields) override;

 protected:
  void OnEnabled() override;
  void OnDisabled() override;
  void OnResized() override { UpdateSelectionPanelSoon(); }

 private:
  void OnConnectionChanged();
  void RequestBuddyList();
  void RequestIgnoreList();
  void Store(Players& list, const GeneralWorkflow::Players* received);
  void OnReceived(const Players& list);
  Engine::Routine AskForRecentOpponentsLater();
  void RefreshShownModule();

  void ListModules();
  void ShowModule(int32_t index);
  void ChooseModule(int32_t index);
  void HideModule();
  void ResetFilter();
  void UpdateSelectionPanelSoon();
  Engine::Routine UpdateSelectionPanelNextFrame();
  void UpdateSelectionPanel();
  void LightTabOfShownModule();

  void OnShowModule(const ShowPlayerListModuleNotification& notification);
  void OnShowPlayer(const PlayerOverlayShowPlayerNotification& notification);
  Engine::Routine KeepChosenRowInView();
  void OnBuddyLinkModified(const BuddyLinkModifiedNotification& notification);
  void OnIgnoredLinkModified(const IgnoredLinkModifiedNotification& notification);
  using LinkRequest = void (GeneralWorkflow::*)(GeneralWorkflow::OnDone, int32_t);
  void ChangeLink(LinkRequest request, const Player& player, std::function<void(bool)> onDone);

  Engine::Ref<Tessivar::TableView> _tableView;
  Engine::Ref<Engine::Object> _filterObject;
  Engine::Ref<Engine::InputField> _filterInputField;
  Engine::Ref<Engine::Toggle> _filterGameOwnerToggle;
  Engine::Ref<LocalizedText> _localizedFilterField;
  Engine::Ref<Engine::Object> _spinner;
  Engine::Ref<LocalizedText> _count, _message;
  Engine::Ref<Engine::Object> _messageObject;
  Engine::Ref<Engine::Image> _messageIcon;

  Engine::Ref<Engine::Dropdown> _dropdown;
  Engine::Ref<Engine::Object> _verticalTabPanel;
  Engine::Ref<Engine::HorizontalGroup> _horizontalTabPanel;
  Engine::Template<PlayerListTab> _horizontalTabTemplate;
  Engine::Ref<Engine::ToggleGroup> _horizontalTabToggleGroup;

  std::vector<Engine::Ref<IPlayerListModule>> _modules;
  std::vector<Engine::Ref<PlayerListTab>> _tabs;  // of the modules, in their order
  int32_t _indexFocusedModule = -1;
  Engine::RoutineHandle _selectionPanelUpdateRoutine;

  Players _buddiesList, _ignoredList, _recentOpponentList;
  std::set<const Players*> _received;  // of them
  Engine::RoutineHandle _recentOpponentsRoutine, _chosenRowRoutine;
  bool _isAskingForRecentOpponents = false;
  Engine::Ref<Tessivar::PlayerOverlayManager> _playerOverlayManager;
  std::vector<std::shared_ptr<std::function<void(bool)>>> _linkChanges;  // without an answer yet
};

}  // namespace Tessivar
