/*
 * Fills one row of a games list from a game's configuration and its players. Setup first decides
 * whether the game can be played here; if so, SetupPlayable sets the marks and ShowPlayers the
 * seats, otherwise a notice takes the place of the description. Account pictures come in two
 * steps: PlayerAvatar::Show marks a seat whose picture is missing, and OnUpdate asks for it once
 * the row has kept its content for a short while.
 */
#include "online/setup/OnlineGameSetupTableViewCells.h"

#include "engine/scene/Fields.h"
#include "engine/scene/World.h"
#include "foundation/Text.h"
#include "hub/players/PlayersListsHelper.h"
#include "online/OnlineGameBridge.h"
#include "screens/application/TessivarApplicationDelegate.h"
#include "ui/DurationFormater.h"

namespace Tessivar {

using PlayerType = RulesEngine::PlayerDescriptor::PlayerType;

namespace {

// Seconds. A row that only rushes past asks for no pictures.
constexpr double kPictureDelay = 0.15;

// An unset reference is passed over, so a row can do without this mark.
void SetStatus(const Engine::Ref<StatusButton>& button, const std::string& status) {
  if (button) button->SetStatus(status);
}
void SetActive(const Engine::Ref<Engine::Object>& object, bool active) {
  if (object) object->SetActive(active);
}

}  // namespace

void OnlineGameSetupJoinTableViewCell::PlayerAvatar::Describe(Engine::Fields& fields) {
  fields("image", image);
  fields("taken", taken);
  fields("free", free);
}

void OnlineGameSetupJoinTableViewCell::Describe(Engine::Fields& fields) {
  fields("background", _background);
  fields("defaultColor", _defaultColor);
  fields("selectedColor", _selectedColor);
  fields("playable", _deactivationTransform);
  fields("name", _gameNameLabel);
  fields("description", _descriptionLabel);
  fields("players", _playerAvatarImages);
  fields("protectedByPassword", _protectedByPasswordObject);
  fields("rank", _rankButton);
  fields("karma", _karmaButton);
  fields("hotSwap", _hotSwapButton);
  fields("observation", _observationButton);
  fields("yourTurn", _yourTurnObject);
  fields("pendingInvitation", _pendingInvitationObject);
}

void OnlineGameSetupJoinTableViewCell::Setup(const async::GameConfiguration& configuration,
                                             const OnlinePlayers& players, bool myTurn, bool invitationPending) {
  bool isPlayable = OnlineGameSettings::CanBePlayedHere(configuration);
  _gameNameLabel->SetText(OnlineGameSettings::ShownName(configuration.name()));
  // Comes before the marks are set: one that is among these children would otherwise be switched
  // on again after it was hidden.
  for (size_t i = 0; i < _deactivationTransform->ChildCount(); ++i) {
    _deactivationTransform->Child(i).SetActive(isPlayable);
  }
  SetActive(_yourTurnObject, isPlayable && myTurn);
  SetActive(_pendingInvitationObject, isPlayable && invitationPending);
  if (isPlayable) {
    SetupPlayable(configuration, players, myTurn);
  } else {
    _descriptionLabel->SetText(Text("GameSetup.Online.Join.GameVersionNotValid"));
  }
  // A row filled anew starts unselected, so Select has to come after Setup.
  Deselect();
}

void OnlineGameSetupJoinTableViewCell::SetupPlayable(const async::GameConfiguration& configuration,
                                                     const OnlinePlayers& players, bool myTurn) {
  if (_descriptionLabel) {
    _descriptionLabel->SetText(myTurn ? Text("GameSetup.Online.Join.MyTurn")
                                      : DurationFormater::Format(configuration.timeout(), false, 2) +
                                            Text("GameSetup.Online.Join.TimeClockPerPlayer"));
  }
  SetStatus(_rankButton, configuration.rated() ? "ranked" : "not_ranked");
  SetStatus(_karmaButton, std::to_string(PlayersListsHelper::DotIndexFromKarma(configuration.min_karma())));
  bool isInstant = configuration.game_mode() == async::GameConfiguration::SYNCHRONOUS;
  SetStatus(_hotSwapButton, isInstant ? "instant" : "timeout");
  if (_observationButton) _observationButton->Owner().SetActive(false);
  SetActive(_protectedByPasswordObject, configuration.private_());
  ShowPlayers(configuration, players);
}

void OnlineGameSetupJoinTableViewCell::ShowPlayers(const async::GameConfiguration& configuration,
                                                   const OnlinePlayers& players) {
  auto settings = OnlineGameSettings::Read(configuration.data());
  auto seats = settings ? OnlineGameBridge::GeneratePlayerDescriptors(*settings, players)
                        : OnlineGameBridge::PlayerDescriptors();
  // Settings that can't be read give no descriptors. Unless there is exactly one descriptor per
  // avatar, both objects of each seat are hidden: with four avatars and two descriptors nothing is
  // shown, and seats isn't read past its end.
  bool isKnown = seats.size() == _playerAvatarImages.size();
  for (size_t seat = 0; seat < _playerAvatarImages.size(); ++seat) {
    auto& avatar = _playerAvatarImages[seat];
    if (isKnown) {
      avatar.Show(*seats[seat]);
    } else {
      avatar.taken->SetActive(false);
      avatar.free->SetActive(false);
    }
  }
  // Filling the row again moves the deadline: filled at 10.00 and again at 10.10, it asks for
  // pictures from 10.25 on, and only for the later players.
  _pictureTime = Engine::World::Current().Time() + kPictureDelay;
}

// A place for a person without an account is one for whoever comes.
void OnlineGameSetupJoinTableViewCell::PlayerAvatar::Show(const RulesEngine::PlayerDescriptor& player) {
  bool isFree = !player.IsBot() && !player.IsOnline();
  taken->SetActive(!isFree);
  free->SetActive(isFree);
  // Bots and negative ids both become 0, which means that there is no account picture to load.
  int32_t account = player.IsBot() ? 0 : std::max(player.QuenlorId(), 0);
  // The new account is stored in any case. The same positive account keeps its picture or its
  // pending request; 0 goes on, because the sprite depends on the player's type, which may have
  // changed.
  if (std::exchange(accountId, account) == account && account > 0) return;  // that picture is there already
  // Ends the former account's request first, lest its picture arrive over the new sprite.
  picture.Abort();
  image->SetSprite(TessivarApplicationDelegate::Instance()->assetBinder->PlayerAvatarOnSprite(player.PublicType()));
  isPictureMissing = account > 0;
}

void OnlineGameSetupJoinTableViewCell::OnUpdate() {
  if (!_pictureTime || Engine::World::Current().Time() < *_pictureTime) return;
  // Cleared so that the pass below runs once per filling; taking back each flag keeps a seat from
  // asking twice.
  _pictureTime.reset();
  for (auto& avatar : _playerAvatarImages) {
    if (std::exchange(avatar.isPictureMissing, false)) avatar.picture.Load(avatar.accountId, avatar.image);
  }
}

}  // namespace Tessivar
