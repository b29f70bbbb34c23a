/*
 * Runs a panel in which registered modules take turns in one table. Tabs and drop-down options
 * follow the order of the modules, and a single index says which one is shown and so gets the
 * filter's input. Friends and ignored players come from the game server, recent opponents from a
 * web service; each list that arrives refreshes the shown module. Changes of a link arrive as
 * notifications, go to the server, and end with a call back to their origin and a new request for
 * the list.
 */
#include "hub/players/PlayersListsContentController.h"

#include <algorithm>

#include "engine/core/Utf8.h"
#include "engine/scene/Fields.h"
#include "hub/CommunityHub.h"
#include "hub/SignedInServer.h"
#include "hub/players/PlayerOverlayManager.h"
#include "hub/players/PlayersListsHelper.h"
#include "webservices/GameHistoryEndpoints.h"

namespace Tessivar {

namespace {

constexpr auto kName = "PlayersListsContentController";
// The wait before each new attempt to get the recent opponents, and before the first one if nobody
// is signed in yet.
constexpr float kTimeBetweenRESTAPIRequest = 2;  // seconds

void SetActive(const Engine::Ref<Engine::Object>& object, bool isActive) {
  if (object) object->SetActive(isActive);
}

}  // namespace

// Data refers to these names, so they must change together with it. "message" fills
// _messageObject, while _message is filled by "messageText". The last three entries hand out
// methods for controls to call.
void PlayersListsContentController::Describe(Engine::Fields& fields) {
  fields("tableView", _tableView);
  fields("filterObject", _filterObject);
  fields("filterInputField", _filterInputField);
  fields("filterGameOwnerToggle", _filterGameOwnerToggle);
  fields("localizedFilterField", _localizedFilterField);
  fields("spinner", _spinner);
  fields("count", _count);
  fields("message", _messageObject);
  fields("messageIcon", _messageIcon);
  fields("messageText", _message);
  fields("dropdown", _dropdown);
  fields("verticalTabPanel", _verticalTabPanel);
  fields("horizontalTabPanel", _horizontalTabPanel);
  fields("horizontalTabTemplate", _horizontalTabTemplate);
  fields("horizontalTabToggleGroup", _horizontalTabToggleGroup);
  fields("ToggleValueHasChanged", &PlayersListsContentController::ToggleValueHasChanged);
  fields("FilterTextHasChanged", &PlayersListsContentController::FilterTextHasChanged);
  fields("ToggleOwnGameHasChanged", &PlayersListsContentController::ToggleOwnGameHasChanged);
}

void PlayersListsContentController::OnEnabled() {
  if (_tableView) _tableView->Init();
  auto& center = CoreApplication::Instance()->NotificationCenter();
  // WhileEnabled ties a subscription to the enabled state, which is why OnDisabled doesn't end any
  // of them itself.
  auto observe = [&](const char* name, auto method) { WhileEnabled(center.AddObserver(this, name, method)); };
  observe(PlayerOverlayShowPlayerNotification::kName, &PlayersListsContentController::OnShowPlayer);
  observe(ShowPlayerListModuleNotification::kName, &PlayersListsContentController::OnShowModule);
  observe(BuddyLinkModifiedNotification::kName, &PlayersListsContentController::OnBuddyLinkModified);
  observe(IgnoredLinkModifiedNotification::kName, &PlayersListsContentController::OnIgnoredLinkModified);
  if (auto* hub = CoreApplication::Instance()->CommunityHub()) {
    WhileEnabled(hub->ostrelayConnectionDidChange.Subscribe(this, &PlayersListsContentController::OnConnectionChanged));
  }
  if (auto* texts = CoreApplication::Instance()->LocalizationManager()) {
    // The drop-down holds finished texts rather than keys, so its options must be built again in a
    // new language.
    WhileEnabled(texts->OnLanguageChanged.Subscribe(this, &PlayersListsContentController::ListModules));
  }
  RequestBuddyList();
  RequestIgnoreList();
  ResetFilter();
}

void PlayersListsContentController::OnDisabled() {
  // The loop runs over a copy, because a module that answers Dispose with RemoveModule erases
  // itself from _modules, which would invalidate the iterators.
  for (auto& module : std::vector(_modules)) {
    if (module) module->Dispose();
  }
  HideModule();
}

// --- Friends, ignored players, recent opponents

void PlayersListsContentController::OnConnectionChanged() {
  // Runs for a gained connection as well as a lost one. On a loss, waiting changes are reported as
  // failed. They are moved out of the member first, so that a callback can't alter the vector in
  // the loop, and a late answer finds its entry gone.
  if (!SignedInServer::Get()) {
    // The server has forgotten what it was asked.
    for (auto& change : std::exchange(_linkChanges, {})) (*change)(false);
    if (_playerOverlayManager) _playerOverlayManager->Hide();
  }
  RequestBuddyList();
  RequestIgnoreList();
  RefreshShownModule();
}

// Without a signed-in server nothing is asked and the stored list stays. The error code is ignored
// because Store goes by the pointer alone.
void PlayersListsContentController::RequestBuddyList() {
  if (auto* server = SignedInServer::Get()) {
    server->GeneralWorkflow()->GetBuddyList(
        Guarded([this](OptionalErrorCode, auto* players) { Store(_buddiesList, players); }));
  }
}

void PlayersListsContentController::RequestIgnoreList() {
  if (auto* server = SignedInServer::Get()) {
    server->GeneralWorkflow()->GetIgnoreList(
        Guarded([this](OptionalErrorCode, auto* players) { Store(_ignoredList, players); }));
  }
}

// There is no list when something went wrong: the old one stays.
void PlayersListsContentController::Store(Players& list, const GeneralWorkflow::Players* received) {
  if (!received) return;
  // The answer replaces the list as a whole. An answer with no players is still an answer: it
  // empties the list and counts as received.
  list.Clear();
  list.Add(received->begin(), received->end());
  OnReceived(list);
}

void PlayersListsContentController::OnReceived(const Players& list) {
  _received.insert(&list);
  RefreshShownModule();
}

// Compares addresses, not contents, so a copy of a list doesn't count as one of the three. Nothing
// is taken out of _received, so a list that was answered once is not awaited again, even after the
// connection was lost.
bool PlayersListsContentController::IsAwaited(const Players& list) const {
  bool isOurs = &list == &_buddiesList || &list == &_ignoredList || &list == &_recentOpponentList;
  return isOurs && !_received.contains(&list);
}

// Gives up at once without a gate or a game type, or while a request is under way. If nobody is
// signed in, or the request fails, it leaves a routine behind that calls it again.
void PlayersListsContentController::GetRecentOpponentList() {
  auto& application = *CoreApplication::Instance();
  auto* gate = application.OAuthGate();
  if (!gate || _isAskingForRecentOpponents || application.NetworkParameters()->GameType.empty()) return;
  if (!gate->IsSignedIn()) {
    // Ending the earlier routine keeps a single attempt waiting, however many modules ask in the
    // meantime.
    _recentOpponentsRoutine.Stop();
    _recentOpponentsRoutine = StartRoutine(AskForRecentOpponentsLater());
    return;
  }
  // Set before Execute, so that an answer that came at once would still clear it last. The
  // callback clears it first, or the next attempt would be turned away above.
  _isAskingForRecentOpponents = true;
  UserOnlineGameGetRecentOpponentsEndpoint endpoint(application.NetworkParameters()->GameType, gate);
  endpoint.SetSilentFailure(true);
  endpoint.Execute(Guarded([this](auto opponents, const WebError* error) {
    _isAskingForRecentOpponents = false;
    if (error) {
      QlorLogger::Error(kName, "Error after request recent opponent list " + error->ToString());
      _recentOpponentsRoutine.Stop();
      _recentOpponentsRoutine = StartRoutine(AskForRecentOpponentsLater());
      return;
    }
    // Reached only without an error, so the opponents known before stay in place while attempts
    // fail.
    _recentOpponentList.Clear();
    for (auto& opponent : *opponents) {
      *_recentOpponentList.Add() = PlayersListsHelper::PlayerByName(opponent.Id, opponent.LoginName, opponent.Avatar);
    }
    OnReceived(_recentOpponentList);
  }));
}

// Waits two seconds, then for as long as nobody is signed in, then asks. A failure starts this
// routine anew, so at least two seconds lie between a failed answer and the next request.
Engine::Routine PlayersListsContentController::AskForRecentOpponentsLater() {
  co_await Engine::Seconds(kTimeBetweenRESTAPIRequest);
  auto isSignedIn = [] { return CoreApplication::Instance()->OAuthGate()->IsSignedIn(); };
  co_await Engine::Until(isSignedIn);
  GetRecentOpponentList();
}

// Friends are looked up first, so a player in both lists counts as a friend. Until the lists
// arrive, the result is None.
LinkWithPlayer PlayersListsContentController::GetLinkWithPlayer(const Player& player) const {
  if (OstrelayHelper::ContainsPlayer(_buddiesList, player)) return LinkWithPlayer::Buddy;
  if (OstrelayHelper::ContainsPlayer(_ignoredList, player)) return LinkWithPlayer::Ignored;
  return LinkWithPlayer::None;
}

// --- Modules

IPlayerListModule* PlayersListsContentController::ShownModule() const {
  // The index is -1 while nothing is shown. Callers must expect null.
  bool isShown = _indexFocusedModule >= 0 && _indexFocusedModule < static_cast<int32_t>(_modules.size());
  return isShown ? _modules[static_cast<size_t>(_indexFocusedModule)].Get() : nullptr;
}

IPlayerListModule* PlayersListsContentController::GetModuleWithName(std::string_view name) const {
  auto found = std::find_if(_modules.begin(), _modules.end(),
                            [&](auto& module) { return module && module->ModuleName() == name; });
  return found == _modules.end() ? nullptr : found->Get();
}

// The drop-down always ends with an empty option.
void PlayersListsContentController::ListModules() {
  if (!_dropdown) return;
  std::vector<Engine::DropdownOption> options;
  for (auto& module : _modules) options.push_back({Text(module->ModuleNameKey()), module->TabIcon().spriteOn});
  options.emplace_back();
  _dropdown->SetOptions(std::move(options));
}

// _modules and _tabs grow together, since one index serves both. OnModuleAdded comes last: its
// subscribers find the module registered and, if it is the first, already shown.
void PlayersListsContentController::AddModule(IPlayerListModule& module) {
  _modules.push_back(&module);
  ListModules();
  if (_horizontalTabPanel && _horizontalTabTemplate) {
    auto& tab = _horizontalTabTemplate.Instantiate(&_horizontalTabPanel->Owner());
    tab.Transform().SetLocalScale(Engine::Vec3(1));
    tab.Set(module.ModuleName(), module.TabIcon(), _horizontalTabToggleGroup.Get());
    _tabs.push_back(&tab);
    if (_tabs.size() == 1) _horizontalTabPanel->Owner().SetActive(true);  // else all below it would jump
  } else {
    // The empty entry keeps both vectors equally long where there are no tabs; users of _tabs
    // therefore test each entry.
    _tabs.emplace_back();
  }
  UpdateSelectionPanelSoon();
  // Must follow the new entry in _tabs, because ShowModule lights the tab at the same index.
  if (_modules.size() == 1) ShowModule(0);
  OnModuleAdded(&module);
}

void PlayersListsContentController::RemoveModule(IPlayerListModule& module) {
  auto found = std::find(_modules.begin(), _modules.end(), &module);
  if (found == _modules.end()) return;
  auto index = static_cast<int32_t>(found - _modules.begin());
  // Done before the erase, while the indices still fit and HideModule can still reach the module.
  // With 2 shown, removing 2 shows 1; with 3 shown, removing 1 makes the index 2, which is the
  // same module as before. Removing the shown module at 0 leaves nothing shown, even if others
  // remain.
  if (index == _indexFocusedModule) {
    index == 0 ? HideModule() : ShowModule(index - 1);
  } else if (index < _indexFocusedModule) {
    --_indexFocusedModule;
  }
  _modules.erase(_modules.begin() + index);
  ListModules();
  if (auto& tab = _tabs[static_cast<size_t>(index)]) tab->Owner().Remove();
  _tabs.erase(_tabs.begin() + index);
  UpdateSelectionPanelSoon();
}

void PlayersListsContentController::ShowModule(int32_t index) {
  // The drop-down's empty option has the number of modules as its index: with five modules, 5 is
  // turned away here. The module already shown is turned away too, so choosing it again doesn't
  // clear its filter.
  if (index == _indexFocusedModule || index < 0 || index >= static_cast<int32_t>(_modules.size())) return;
  // Has to come before the new index is set: it hides what the old one names and then sets the
  // index to -1.
  HideModule();
  _indexFocusedModule = index;
  auto* module = ShownModule();
  if (!module) return;
  SetActive(_filterObject, module->UseSearchField());
  if (_messageIcon) _messageIcon->SetSprite(module->TabIcon().spriteOff);
  LightTabOfShownModule();
  if (_tableView) module->Show(*_tableView);
}

// Whoever asks for a list that begins with a text can write it at once.
void PlayersListsContentController::ChooseModule(int32_t index) {
  // AddModule and RemoveModule call ShowModule directly, so they don't move the input focus; a
  // choice by control or notification does, even if the module was already shown.
  ShowModule(index);
  auto* module = ShownModule();
  if (module && module->BeginsWithText() && _filterInputField) _filterInputField->Select();
}

// From then on the filter's controls have nobody to tell of their changes.
void PlayersListsContentController::HideModule() {
  // Fetched before the index is cleared, as ShownModule returns null afterwards.
  auto* module = ShownModule();
  _indexFocusedModule = -1;
  if (module) module->Hide();
  if (_playerOverlayManager) _playerOverlayManager->Hide();
  ResetFilter();
  SetActive(_filterObject, false);
}

void PlayersListsContentController::ResetFilter() {
  if (_filterGameOwnerToggle) _filterGameOwnerToggle->SetOn(false);
  if (_filterInputField) _filterInputField->SetText("");
}

void PlayersListsContentController::RefreshShownModule() {
  if (auto* module = ShownModule()) module->RefreshData();
}

// Calls while a routine is waiting are covered by it: five modules added in one frame cause one
// measurement. A component that isn't active and enabled updates at once, without a routine.
void PlayersListsContentController::UpdateSelectionPanelSoon() {
  if (!IsActiveAndEnabled()) return UpdateSelectionPanel();
  if (!_selectionPanelUpdateRoutine.IsRunning()) {
    _selectionPanelUpdateRoutine = StartRoutine(UpdateSelectionPanelNextFrame());
  }
}

Engine::Routine PlayersListsContentController::UpdateSelectionPanelNextFrame() {
  co_await Engine::NextFrame();
  UpdateSelectionPanel();
}

// Tabs that don't fit give way to a list that opens.
void PlayersListsContentController::UpdateSelectionPanel() {
  if (!_horizontalTabPanel) return;
  auto& row = _horizontalTabPanel->Owner();
  auto* last = _tabs.empty() ? nullptr : _tabs.back().Get();
  // The row has to be active while it is arranged and measured below; only then is it decided
  // whether it stays.
  row.SetActive(last != nullptr);
  SetActive(_verticalTabPanel, false);
  if (!last) return;
  if (row.Parent()) Engine::Layout::Arrange(*row.Parent(), Engine::kHorizontal);  // it may have been hidden till now
  _horizontalTabPanel->ArrangeNow(Engine::kHorizontal);
  // The last tab ends furthest to the right, so it speaks for all. Half a unit is tolerated: if
  // the row ends at 300, a tab that ends at 300.4 fits and one at 300.6 doesn't.
  bool isTooWide = last->Transform().RectIn(row.Transform()).Right() > row.Transform().Rect().Right() + 0.5f;
  row.SetActive(!isTooWide);
  SetActive(_verticalTabPanel, isTooWide);
  LightTabOfShownModule();
}

void PlayersListsContentController::LightTabOfShownModule() {
  if (_indexFocusedModule < 0) return;
  auto* tab = _tabs[static_cast<size_t>(_indexFocusedModule)].Get();
  // Set silently, so that showing the state isn't taken for a new choice; ToggleValueHasChanged
  // itself calls this method.
  if (tab && tab->Toggle()) tab->Toggle()->SetOnSilently(true);
  if (_dropdown) _dropdown->SetValueSilently(_indexFocusedModule);
}

void PlayersListsContentController::OnShowModule(const ShowPlayerListModuleNotification& notification) {
  // A name that no module bears is ignored. A module that is found is turned back into its index,
  // which ChooseModule needs.
  auto* module = GetModuleWithName(notification.ModuleName());
  if (!module) return;
  ChooseModule(static_cast<int32_t>(std::find(_modules.begin(), _modules.end(), module) - _modules.begin()));
}

// --- Controls

void PlayersListsContentController::ToggleValueHasChanged(int32_t index) {
  ChooseModule(index);
  LightTabOfShownModule();  // after the empty option, too
}

void PlayersListsContentController::FilterTextHasChanged(const std::string& text) {
  // Blanks around the text don't reach the module: " ann " arrives as "ann".
  if (auto* module = ShownModule()) module->FilterTextHasChanged(std::string(Engine::Utf8::Trimmed(text)));
}

void PlayersListsContentController::ToggleOwnGameHasChanged(bool state) {
  if (auto* module = ShownModule()) module->OwnerFilterStatusHasChanged(state);
}

void PlayersListsContentController::ShowSpinner() { SetActive(_spinner, true); }
void PlayersListsContentController::HideSpinner() { SetActive(_spinner, false); }

void PlayersListsContentController::SetDefaultSentenceForInputField(const std::string& localizationKey) {
  if (_localizedFilterField) _localizedFilterField->SetKey(localizationKey);
}

// Count and message exclude each other. One row uses the singular key, more rows the general one;
// zero hides the count and shows emptyKey's text. With zero and no key, both are hidden.
void PlayersListsContentController::ShowCount(int32_t count, const std::string& emptyKey) {
  if (_count) _count->Show(count == 1 ? "PlayersLists.Count.One" : "PlayersLists.Count", count);
  if (_count) _count->Owner().SetActive(count > 0);
  SetActive(_messageObject, count == 0 && !emptyKey.empty());
  if (_message && count == 0) _message->SetKey(emptyKey);
}

void PlayersListsContentController::SetPlayerOverlayManager(Tessivar::PlayerOverlayManager* manager) {
  _playerOverlayManager = manager;
}

// --- The card

bool PlayersListsContentController::IsOnCard(const Player& player) const {
  // Compares ids, as the two players may be different copies of the same one.
  return _playerOverlayManager && _playerOverlayManager->IsShown() &&
         _playerOverlayManager->Player()->w_w_w_id() == player.w_w_w_id();
}

void PlayersListsContentController::OnShowPlayer(const PlayerOverlayShowPlayerNotification& notification) {
  if (!_playerOverlayManager) return;
  auto& player = notification.Player();
  auto* module = ShownModule();
  Engine::Ref<IPlayerListPicker> picker = module ? module->PlayerListPicker() : nullptr;
  PlayerOverlayManager::PickHandler pick;
  // The handler stays empty without a picker, or if the player can't be selected or already is. It
  // holds a Ref and tests it again, because the module may be gone by the time of the pick.
  if (picker && picker->CanSelectPlayer(player) && !picker->IsPlayerInSelection(player)) {
    pick = [picker](const Player& picked) {
      if (picker) picker->AddPlayerToSelection(picked);
    };
  }
  _playerOverlayManager->Show(player, GetLinkWithPlayer(player), pick);
  _chosenRowRoutine.Stop();
  _chosenRowRoutine = StartRoutine(KeepChosenRowInView());
}

// The card takes room from the list.
Engine::Routine PlayersListsContentController::KeepChosenRowInView() {
  auto isUp = [this] { return !_playerOverlayManager || !_playerOverlayManager->IsMoving(); };
  // The layout fits the list to the card's position on each late update, so the row can be judged
  // only once the card rests and a frame has passed. A missing manager ends the wait, too.
  co_await Engine::Until(isUp);
  co_await Engine::NextFrame();
  if (!_tableView || !_playerOverlayManager || !_playerOverlayManager->IsShown()) co_return;
  int32_t index = _tableView->SelectedCellIndex();
  auto* cell = _tableView->GetCellAtIndex(index);
  auto& table = _tableView->Transform();
  // Looks at the lower edge alone, since the card covers the list from below, and tolerates less
  // than one unit. A row without a cell counts as out of view.
  bool isInView = cell && cell->Transform().RectIn(table).y > table.Rect().y - 1;
  if (index >= 0 && index < _tableView->MaxIndex() && !isInView) {
    _tableView->FocusOnCellAtIndex(index, TableView::CellAnchor::Middle, true);
  }
}

void PlayersListsContentController::OnBuddyLinkModified(const BuddyLinkModifiedNotification& notification) {
  bool isAdded = notification.Add();
  // The answer may come long after the notification, so the player is copied and the origin is
  // held by a Ref that is tested before use.
  auto onDone = [this, isAdded, origin = Engine::Ref(notification.Origin()), player = notification.Player()](bool ok) {
    if (origin) isAdded ? origin->CallBackAddBuddy(player, ok) : origin->CallBackRemoveBuddy(player, ok);
    // Asked for after a failure as well. The stored list isn't edited here, so GetLinkWithPlayer
    // gives a new result only when the server's list arrives.
    RequestBuddyList();
  };
  ChangeLink(isAdded ? &GeneralWorkflow::AddBuddy : &GeneralWorkflow::RemoveBuddy, notification.Player(), onDone);
}

void PlayersListsContentController::OnIgnoredLinkModified(const IgnoredLinkModifiedNotification& notification) {
  bool isAdded = notification.Add();
  // Works like the handler for friends, but only the ignored players are requested again.
  auto onDone = [this, isAdded, origin = Engine::Ref(notification.Origin()), player = notification.Player()](bool ok) {
    if (origin) isAdded ? origin->CallBackAddToIgnored(player, ok) : origin->CallBackRemoveFromIgnored(player, ok);
    RequestIgnoreList();
  };
  ChangeLink(isAdded ? &GeneralWorkflow::AddIgnore : &GeneralWorkflow::RemoveIgnore, notification.Player(), onDone);
}

// The answer may never come, if the connection is lost.
void PlayersListsContentController::ChangeLink(LinkRequest request, const Player& player,
                                               std::function<void(bool)> onDone) {
  auto* server = SignedInServer::Get();
  // Without a server the failure is reported before this method returns, and nothing is kept in
  // _linkChanges.
  if (!server) return onDone(false);
  // std::function objects can't be compared with each other; the shared pointer gives each change
  // an identity by which it can be found and erased.
  auto change = std::make_shared<std::function<void(bool)>>(std::move(onDone));
  _linkChanges.push_back(change);
  auto onAnswer = Guarded([this, change](OptionalErrorCode error) {
    // Nothing erased means that OnConnectionChanged has already reported this change as failed.
    // Returning here keeps onDone from running twice.
    if (std::erase(_linkChanges, change) == 0) return;
    (*change)(!error);
    if (error && _playerOverlayManager) _playerOverlayManager->ShowFailure();
  });
  (server->GeneralWorkflow()->*request)(onAnswer, player.w_w_w_id());
}

}  // namespace Tessivar
