/*
 * Fills the seats of an invitation with friends picked in the panel beside the form, or with bots.
 * While the form is in use it is the picker of the buddy list module, which asks it who can be
 * selected and tells it who was. Choosing a person for a seat opens a popup over that seat; the
 * next friend picked goes there, and without a popup the form looks for a seat itself. Changes to
 * a seat go to the data model first, then to its avatar, then to SelectedPlayersUpdated.
 */
#include "online/setup/InviteGameSetupController.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/scene/Fields.h"
#include "foundation/CoreApplication.h"
#include "foundation/Text.h"
#include "hub/CommunityHubLayout.h"
#include "hub/SignedInServer.h"
#include "hub/players/PlayerListModules.h"
#include "hub/players/PlayersListsContent.h"
#include "screens/application/TessivarApplicationDelegate.h"
#include "ui/Easing.h"

namespace Tessivar {

namespace {

// Seat 0 is not handed out, which leaves 0 free to mean "none found" in SeatForNextPlayer.
constexpr int32_t kFriendSeats[] = {1, 2, 3};

// Null as long as the application, its delegate or the content is missing; callers have to check.
PlayersListsContent* FriendsContent() {
  auto* application = CoreApplication::HasInstance() ? TessivarApplicationDelegate::Instance() : nullptr;
  return application ? application->PlayersListsContent() : nullptr;
}

CommunityHubLayout* Panel() {
  auto* hub = CoreApplication::Instance()->CommunityHub();
  return hub ? hub->CommunityHubLayout() : nullptr;
}

}  // namespace

void InviteGameSetupController::Describe(Engine::Fields& fields) {
  OnlineGameForm::Describe(fields);
  fields("buddyPicker", _buddyPickerTemplate);
  fields("title", _titleLabel);
}

void InviteGameSetupController::OnCreated() {
  OnlineGameForm::OnCreated();
  for (auto seat : kFriendSeats) {
    auto& slot = *AvatarControllers()[static_cast<size_t>(seat)];
    slot.SetSelectable(true);
    slot.SetCloseAction([this, seat] { Empty(seat); });
    slot.onAvatarControllerClicked.Subscribe(this, &InviteGameSetupController::OnAvatarControllerClicked);
  }
}

void InviteGameSetupController::OnDisabled() {
  if (CoreApplication::IsQuitting()) return;
  OnlineGameForm::OnDisabled();
  // Ended before the picker is taken away, or else a module added later would get this form as its
  // picker again.
  _newModules.End();
  SetPickerOfBuddyList(nullptr);
  if (_buddyPickerPopup) _buddyPickerPopup->Dismiss();  // the link may be lost while it is open
}

bool InviteGameSetupController::IsDataModelValid() const {
  // More than 1, because the user counts as a person himself.
  return DataModel().PlayersCount() == RulesEngine::Player::kPlayerCount && DataModel().HumanPlayersCount() > 1;
}

void InviteGameSetupController::ResetController() {
  OnlineGameForm::ResetController();
  auto* content = FriendsContent();
  if (!content || !content->Controller()) return;
  _newModules.End();
  // The event catches a buddy list that is added later, the call below one that is there already.
  _newModules = content->Controller()->OnModuleAdded.Subscribe(this, &InviteGameSetupController::OnModuleAdded);
  SetPickerOfBuddyList(this);
}

// --- The list of friends

void InviteGameSetupController::OnModuleAdded(IPlayerListModule* module) {
  if (module->ModuleName() == PlayerListModuleBuddyList::kModuleName) module->SetPlayerListPicker(this);
}

void InviteGameSetupController::SetPickerOfBuddyList(IPlayerListPicker* picker) {
  auto* content = FriendsContent();
  auto* controller = content ? content->Controller() : nullptr;
  auto* module = controller ? controller->GetModuleWithName(PlayerListModuleBuddyList::kModuleName) : nullptr;
  if (module) module->SetPlayerListPicker(picker);
}

bool InviteGameSetupController::CanSelectPlayer(const Player& player) const {
  // Counts people alone, so a table filled up with bots still takes friends.
  if (DataModel().HumanPlayersCount() == RulesEngine::Player::kPlayerCount) return false;
  return SignedInServer::PlayerId() != player.w_w_w_id();
}

int32_t InviteGameSetupController::IndexOfPlayer(const Player& player) const {
  auto& seats = DataModel().Players();
  // Empty seats may be null and are passed over. The position in the list is the seat; -1 means
  // that the player has none.
  auto seat =
      std::find_if(seats.begin(), seats.end(), [&](auto& one) { return one && one->QuenlorId() == player.w_w_w_id(); });
  return seat == seats.end() ? -1 : static_cast<int32_t>(seat - seats.begin());
}

// An empty one, or else that of a bot.
int32_t InviteGameSetupController::SeatForNextPlayer() const {
  auto find = [this](auto isMeant) {
    auto* seat = std::find_if(std::begin(kFriendSeats), std::end(kFriendSeats), [&](int32_t one) {
      auto player = DataModel().GetPlayer(one);
      return isMeant(player ? player->PublicType() : PlayerType::Unknown);
    });
    return seat == std::end(kFriendSeats) ? 0 : *seat;
  };
  // The second search may take whoever isn't human for a bot, since no seat is unknown any more by
  // then. With a friend on 1, a bot on 2 and nobody on 3 the result is 3; once a friend sits
  // there, it is 2. With friends on all three it falls back to 1.
  if (auto empty = find([](PlayerType type) { return type == PlayerType::Unknown; })) return empty;
  auto bot = find([](PlayerType type) { return type != PlayerType::Human; });
  return bot ? bot : 1;
}

void InviteGameSetupController::AddPlayerToSelection(const Player& player) {
  // A friend who has a seat already just bounces there, and an open popup stays open for another
  // choice.
  if (IsPlayerInSelection(player)) return HighlightPlayerInSelection(player);
  auto seat = _buddyPickerPopup ? _buddyPickerPopup->PlayerIndex : SeatForNextPlayer();
  auto descriptor = DataModel().SetHumanPlayer(seat, player.w_w_w_id(), player.name());
  if (_buddyPickerPopup) {
    // Before Dismiss, so that the popup shows the friend while it closes.
    _buddyPickerPopup->UpdateAvatarController(descriptor);
    _buddyPickerPopup->Dismiss();
  }
  UpdateAvatarControllerAtIndex(static_cast<size_t>(seat));
  SelectedPlayersUpdated();
}

void InviteGameSetupController::Empty(int32_t seat) {
  DataModel().SetUnknown(seat);
  UpdateAvatarControllerAtIndex(static_cast<size_t>(seat));
  SelectedPlayersUpdated();
}

void InviteGameSetupController::RemovePlayerFromSelection(const Player& player) {
  // Above 0 rules out both -1 for "not seated" and seat 0, which is not to be emptied.
  if (auto seat = IndexOfPlayer(player); seat > 0) Empty(seat);
}

void InviteGameSetupController::RemoveAllPlayersFromSelection() {
  // Bots go as well as friends.
  for (auto seat : kFriendSeats) Empty(seat);
}

void InviteGameSetupController::HighlightPlayerInSelection(const Player& player) {
  auto seat = IndexOfPlayer(player);
  if (seat >= 0)
    StartRoutine(TransformExtension::Bounce(&AvatarControllers()[static_cast<size_t>(seat)]->Owner(), 1.25f, 0.5f));
}

// --- Seats

void InviteGameSetupController::OnAvatarSelected(size_t seat, PlayerType type) {
  bool isHuman = type == PlayerType::Human;
  // For a person the seat is emptied first. If the popup is closed without a choice, it stays
  // empty and the form isn't valid.
  DataModel().SetBot(static_cast<int32_t>(seat), isHuman ? PlayerType::Unknown : type);
  if (isHuman) EnterBuddyPickingMode(seat);
  UpdateAvatarControllerAtIndex(seat);
  SelectedPlayersUpdated();
}

// A panel that was folded up is so again afterwards: it may lie over the form.
void InviteGameSetupController::EnterBuddyPickingMode(size_t seat) {
  _buddyPickerPopup = _buddyPickerTemplate.Open();
  if (!_buddyPickerPopup) return;
  auto index = static_cast<int32_t>(seat);
  // Read before SelectTabContent below can change it.
  bool wasFolded = Panel() && Panel()->IsCollapsed();
  // Runs when the popup has closed, whether by a choice or by going back. Until then the pointer
  // stays set, and picks go to this seat.
  _buddyPickerPopup->Init(index, *AvatarControllers()[seat], *_titleLabel, Guarded([this, wasFolded] {
                            _buddyPickerPopup = nullptr;
                            UpdatePlayButton();
                            if (wasFolded && Panel()) Panel()->SetIsCollapsed(true, true);
                          }));
  // For the popup alone: the model keeps the seat unknown until a friend is picked.
  auto placeholder = std::make_shared<RulesEngine::PlayerDescriptor>(
      PlayerType::Human, Text(fmt::format("Nickname.{}.{}", Engine::NameOf(PlayerType::Human), seat)), -1);
  _buddyPickerPopup->UpdateAvatarController(placeholder);
  auto* content = FriendsContent();
  if (content && Panel()) Panel()->SelectTabContent(*content);
  CoreApplication::Instance()->NotificationCenter().PostNotification(
      ShowPlayerListModuleNotification(PlayerListModuleBuddyList::kModuleName));
}

}  // namespace Tessivar
