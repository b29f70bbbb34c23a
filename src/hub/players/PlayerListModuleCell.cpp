/*
 * Fills a table row with a player and handles presses on it. SetData keeps a copy of the player,
 * from which the Show methods draw picture, karma and numbers. Rows are reused, so the picture
 * starts afresh only when the player changes, and OnUpdate loads it once a short delay is over.
 * The derived cell adds the link to a card: its buttons post a notification to open it, and its
 * update marks the row while the controller has that player on the card.
 */
#include "hub/players/PlayerListModuleCell.h"

#include <cmath>

#include "engine/scene/Fields.h"
#include "engine/scene/World.h"
#include "foundation/CoreApplication.h"
#include "hub/CommunityHubLauncher.h"
#include "hub/players/PlayerListNotifications.h"
#include "hub/players/PlayerOverlayManager.h"
#include "hub/players/PlayersListsContentController.h"
#include "hub/players/PlayersListsHelper.h"

namespace Tessivar {

namespace {

// Seconds. A row that only rushes past asks for no picture.
constexpr double kAvatarDelay = 0.15;

// Peers send any number; below zero there is no score.
std::string TextOfScore(double score) {
  constexpr double kHighest = 999'999'999;
  // NaN needs its own test because it fails each comparison and would slip past the second one.
  if (std::isnan(score) || score <= -1) return "–";
  // The cap comes before the cast, as converting a double too large for int64_t is undefined. The
  // cast drops the fraction: 12.9 gives "12" and -0.5 gives "0".
  return std::to_string(static_cast<int64_t>(std::min(score, kHighest)));
}

}  // namespace

void PlayerListModuleCell::Describe(Engine::Fields& fields) {
  fields("playerName", _playerName);
  fields("avatarImage", _avatarImage);
  fields("karmaImage", _karmaImage);
  fields("linkWithCurrentPlayerImage", _linkWithCurrentPlayerImage);
  fields("rankText", _rankText);
  fields("scoreText", _scoreText);
  fields("gameCountText", _gameCountText);
  fields("gameCountKey", _gameCountKey);
  fields("numbers", _numbersObject);
  fields("ownerOfThisGameImage", _ownerOfThisGameImage);
  fields("pickPlayerButton", _pickPlayerButton);
  fields("presenceSystem", _presenceSystem);
  fields("linkDefaultSprite", _linkDefaultSprite);
  fields("linkBuddySprite", _linkBuddySprite);
  fields("linkIgnoredSprite", _linkIgnoredSprite);
  fields("OnPickPlayerButtonClicked", &PlayerListModuleCell::OnPickPlayerButtonClicked);
}

void PlayerListModuleCell::SetData(const com::velmarch::Player& player, LinkWithPlayer linkWithPlayer,
                                   PickHandler pickPlayerHandler) {
  // An id of 0 or less identifies nobody, so two such players in a row count as different and the
  // picture starts again.
  bool isSamePlayer = _hasPlayer && _player.w_w_w_id() == player.w_w_w_id() && player.w_w_w_id() > 0;
  _player = player;
  _hasPlayer = true;
  if (_playerName) _playerName->SetText(player.name());
  if (!isSamePlayer) ShowAvatar();
  if (_presenceSystem) _presenceSystem->InitWithPlayerGlobalId(player.w_w_w_id());
  ShowKarma();
  ShowLink(linkWithPlayer);
  ShowNumbers();
  // Applies the remembered state again and does not reset it, so whoever reuses the row for
  // another player must set it for him.
  SetOwnerOfThisGame(_isOwnerOfThisGame);
  _pickPlayerAction = std::move(pickPlayerHandler);
  // Without a handler there is nothing to pick, so the button disappears.
  if (_pickPlayerButton) _pickPlayerButton->Owner().SetActive(_pickPlayerAction != nullptr);
}

// Until his picture is there, the template's own stands for him.
void PlayerListModuleCell::ShowAvatar() {
  if (!_avatarImage) return;
  // Without this a late picture of the former player could land on the new one.
  _avatar.Abort();
  // Taken once, before any loaded picture replaces the template's sprite; later it could be
  // another player's face.
  if (!_avatarStandIn) _avatarStandIn = _avatarImage->Sprite();
  _avatarImage->SetSprite(_avatarStandIn);
  // Each change of player starts the wait anew, so a row that gets a new player after 0.1 seconds
  // never asks for the picture of the one before.
  _avatarTime = Engine::World::Current().Time() + kAvatarDelay;
}

void PlayerListModuleCell::OnUpdate() {
  if (!_avatarTime || Engine::World::Current().Time() < *_avatarTime) return;
  _avatarTime.reset();
  _avatar.Load(_player, _avatarImage);
}

// It may come back for the same player.
void PlayerListModuleCell::OnDisabled() {
  if (_avatar.IsLoading()) _avatarTime = 0;
  _avatar.Abort();
}

void PlayerListModuleCell::ShowKarma() {
  auto* launcher = CoreApplication::Instance()->CommunityHubLauncher();
  if (!_karmaImage || !launcher) return;
  auto& sprites = launcher->Skin().karmaSprites;
  // The helper's index is used as counting from 1. An index of 0 becomes -1 and then the largest
  // size_t, which fails the range test below, so no sprite is read and the image is switched off.
  auto index = static_cast<size_t>(PlayersListsHelper::DotIndexFromKarma(_player.karma()) - 1);
  bool isThere = index < sprites.size() && PlayersListsHelper::HasNumbers(_player);
  _karmaImage->SetSprite(isThere ? sprites[index] : Engine::Sprite());
  _karmaImage->SetEnabled(isThere);
}

void PlayerListModuleCell::ShowLink(LinkWithPlayer linkWithPlayer) {
  if (!_linkWithCurrentPlayerImage) return;
  auto& sprite = linkWithPlayer == LinkWithPlayer::Buddy     ? _linkBuddySprite
                 : linkWithPlayer == LinkWithPlayer::Ignored ? _linkIgnoredSprite
                                                             : _linkDefaultSprite;
  _linkWithCurrentPlayerImage->SetSprite(sprite);
  // An image without a sprite is made transparent; the other branch restores the colour, as the
  // reused row may have been transparent before.
  _linkWithCurrentPlayerImage->SetColor(sprite ? Engine::Image::kOwnColor : Engine::Color(0, 0, 0, 0));
}

void PlayerListModuleCell::ShowNumbers() {
  if (_numbersObject) _numbersObject->SetActive(PlayersListsHelper::HasNumbers(_player));
  if (_rankText) _rankText->SetText(std::to_string(_player.rank()));
  if (_scoreText) _scoreText->SetText(TextOfScore(_player.rank_score()));
  if (!_gameCountText) return;
  int32_t count = _player.nb_games();
  // A count of 1 looks up the key with ".One" added, while 0 or 5 use the key as it is. Without a
  // key the bare number goes into the label.
  if (!_gameCountKey.empty()) return _gameCountText->Show(_gameCountKey + (count == 1 ? ".One" : ""), count);
  if (auto* label = _gameCountText->Owner().Find<Engine::Label>()) label->SetText(std::to_string(count));
}

void PlayerListModuleCell::SetOwnerOfThisGame(bool state) {
  _isOwnerOfThisGame = state;
  // Hides the mark through its alpha alone, so its colour is kept for the next time.
  if (_ownerOfThisGameImage) _ownerOfThisGameImage->SetColor(_ownerOfThisGameImage->Color().WithAlpha(state ? 1 : 0));
}

void PlayerListModuleCell::OnPickPlayerButtonClicked() {
  if (_pickPlayerAction) _pickPlayerAction(_player);
}

void PlayerListModulePlayerListCell::Describe(Engine::Fields& fields) {
  PlayerListModuleCell::Describe(fields);
  fields("cellButton", _cellButton);
  fields("linkButton", _linkButton);
  fields("chosen", _chosenObject);
  fields("inks", _inks);
}

void PlayerListModulePlayerListCell::Ink::Describe(Engine::Fields& fields) {
  fields("graphic", graphic);
  fields("chosen", chosen);
}

void PlayerListModulePlayerListCell::OnEnabled() {
  _controller = Owner().FindInParents<PlayersListsContentController>();
  auto* card = _controller ? _controller->PlayerOverlayManager() : nullptr;
  auto* focusable = Owner().Find<Focusable>();
  // Lets the focus pass from the row to the card; a row without a controller, card or Focusable is
  // left as it is.
  if (card && focusable) focusable->SetNext(card->Entrance());
}

void PlayerListModulePlayerListCell::OnUpdate() {
  PlayerListModuleCell::OnUpdate();
  bool isChosen = _controller && Player() && _controller->IsOnCard(*Player());
  // Goes on only when the state changes. Running each frame, the loop would otherwise save the
  // chosen colour as the normal one and the row could not return to it.
  if (!_chosenObject || isChosen == _chosenObject->IsActive()) return;
  _chosenObject->SetActive(isChosen);
  for (auto& ink : _inks) {
    if (!ink.graphic) continue;
    // Saved anew at each choosing, so a colour changed since the last time is the one restored.
    if (isChosen) ink.normal = ink.graphic->Color();
    float alpha = ink.graphic->Color().a;  // says whether there is anything to show
    ink.graphic->SetColor((isChosen ? ink.chosen : ink.normal).WithAlpha(alpha));
  }
}

void PlayerListModulePlayerListCell::SetData(const com::velmarch::Player& player, LinkWithPlayer linkWithPlayer,
                                             PickHandler pickPlayerHandler) {
  for (auto* button : {_cellButton.Get(), _linkButton.Get()}) {
    if (!button) continue;
    // SetData runs again for each reuse of the row; without clearing, one press would post the
    // notification several times. It also removes handlers that others have added to these
    // buttons.
    button->clicked.Clear();
    button->clicked.Subscribe(this, &PlayerListModulePlayerListCell::OpenCard);
  }
  PlayerListModuleCell::SetData(player, linkWithPlayer, std::move(pickPlayerHandler));
}

void PlayerListModulePlayerListCell::OpenCard() {
  // Only SetData subscribes this handler, and it stores the player right after, so a press finds
  // one.
  CoreApplication::Instance()->NotificationCenter().PostNotification(PlayerOverlayShowPlayerNotification(*Player()));
}

}  // namespace Tessivar
