/*
 * Shows one seat: its player's name, portrait, score, number of cards, clock and presence, and the
 * highlight of whoever's turn it is. SetPlayerGameData redraws the whole seat through Init when
 * the player changes, and only refreshes the figures and the clock when it is the same one. Init
 * also ends the turn, so callers set the current player after the data. The setters for turn,
 * index and online state all lead to UpdatePlayerClockAndPresence, which decides from the whole
 * state each time and so doesn't depend on their order.
 */
#include "screens/seats/PlayerController.h"

#include <algorithm>

#include "engine/scene/Fields.h"
#include "engine/scene/World.h"
#include "foundation/CoreApplication.h"
#include "screens/application/ScreenServices.h"
#include "screens/application/TessivarApplicationDelegate.h"

namespace Tessivar {

void PlayerController::CardsCountBackground::Describe(Engine::Fields& fields) {
  fields("minimum", minimumValue);
  fields("maximum", maximumValue);
  fields("background", background);
}

void PlayerController::Describe(Engine::Fields& fields) {
  fields("isLocalPlayer", _isLocalPlayer);
  fields("name", _playerNameLabel);
  fields("score", _scoreLabel);
  fields("cardsCountContainer", _cardsCountContainer);
  fields("cardsCountImage", _cardsCountBackgroundImage);
  fields("cardsCount", _cardsCountLabel);
  fields("cardOrigin", _cardControllerOrigin);
  fields("passPlace", _passPlace);
  fields("cardsCountBackgrounds", _cardsCountBackgrounds);
  fields("glowingEffects", _glowingEffects);
  fields("sparks", _sparks);
  fields("background", _background);
  fields("portrait", _portrait);
  fields("overlay", _overlay);
  fields("knot", _knot);
  fields("infos", _infosContainer);
  fields("avatarOverlay", _avatarOverlay);
  fields("presence", _presenceStatusIndicator);
  fields("clock", _playerClockController);
  fields("regularYPos", _regularYPos);
  fields("highlightedYPos", _highlightedYPos);
  fields("highlightedScale", _highlightedScale);
  fields("highlightSpeed", _highlighAnimationSpeed);
}

void PlayerController::OnEnabled() {
  Transform().SetLocalScale(Engine::Vec3(_isCurrentPlayer ? _highlightedScale : 1));  // it may have been on its way
  // OnDisabled ended the subscription, so it is taken up again here.
  UpdatePresenceSubscription();
}

void PlayerController::OnStarted() {
  // Called with its own value for the effect: the flag comes from the fields, and the knot has to
  // follow it.
  SetIsLocalPlayer(_isLocalPlayer);
  if (_playerClockController) _playerClockController->Owner().SetActive(false);
  bool isCurrent = _isCurrentPlayer;  // said before the first frame
  Init();
  // Init ends the turn, so the value kept above is set again, which also starts the highlight.
  SetIsCurrentPlayer(isCurrent);
}

void PlayerController::OnDisabled() { _presenceSubscription.End(); }

void PlayerController::SetIsLocalPlayer(bool isLocalPlayer) {
  _isLocalPlayer = isLocalPlayer;
  if (_knot) _knot->SetActive(!isLocalPlayer);
}

void PlayerController::SetDisplayCardsCount(bool displayCardsCount) {
  _displayCardsCount = displayCardsCount;
  UpdatePlayerInfo();
}

void PlayerController::SetPlayerGameData(const GameData& playerGameData) {
  // An empty seat that stays empty has nothing to redraw.
  if (!_playerGameData.player && !playerGameData.player) return;
  // For the same player the stored data stays, and the score, the cards and the clock are read
  // from it anew.
  if (_playerGameData.player == playerGameData.player) {
    UpdatePlayerInfo();
    UpdatePlayerClockAndPresence();
    return;
  }
  _playerGameData = playerGameData;
  Init();
}

void PlayerController::SetIsCurrentPlayer(bool isCurrentPlayer) {
  // An unchanged value must not restart the routines and the particles.
  if (std::exchange(_isCurrentPlayer, isCurrentPlayer) == isCurrentPlayer) return;
  UpdatePlayerHighlight();
  UpdatePlayerClockAndPresence();
}

void PlayerController::SetPlayerIndex(int32_t playerIndex) {
  _playerIndex = playerIndex;
  UpdatePlayerClockAndPresence();
}

void PlayerController::SetIsOnline(bool isOnline) {
  _isOnline = isOnline;
  UpdatePlayerClockAndPresence();
  UpdatePresenceSubscription();
}

void PlayerController::UpdatePresenceSubscription() {
  auto& table = ScreenServices::Current().onlineTable;
  // Ended before anything is decided, so there is one subscription at most, and none while the
  // seat is offline or disabled.
  _presenceSubscription.End();
  if (!table || !_isOnline || !IsActiveAndEnabled()) return;
  _presenceSubscription = table->PresenceDidChange.Subscribe(this, &PlayerController::UpdatePlayerClockAndPresence);
}

void PlayerController::Init() {
  _playerGameData.player ? ShowPlayer() : ShowEmptySeat();
  UpdatePlayerInfo();
  UpdatePlayerClockAndPresence();
  // Does nothing when the turn flag is already false, which is why the clock is updated separately
  // above.
  SetIsCurrentPlayer(false);
}

void PlayerController::ShowPlayer() {
  _playerNameLabel->SetText(_playerGameData.player->Name());
  _infosContainer->SetActive(true);
  auto& slot = TessivarApplicationDelegate::Instance()->assetBinder->PlayerSlotAssetsForColor(
      _playerGameData.playerColor->Type());
  for (auto& effect : _glowingEffects) effect->SetStartColor(slot.GlowingEffectParticlesColor);
  if (_sparks) _sparks->SetStartColor(slot.SparkEffectParticlesColor);
  // Bots and people have backgrounds and overlays of their own within each colour.
  auto& side = _playerGameData.playerDescriptor->IsBot() ? slot.botSpecificAssets : slot.humanSpecificAssets;
  _background->SetSprite(side.background);
  // ShowEmptySeat switched it off, along with the infos and the portrait.
  _overlay->Owner().SetActive(true);
  _overlay->SetSprite(side.overlay);
  ShowPortrait();
}

// An online game comes anew with each move: the picture of who stays is not asked for again.
void PlayerController::ShowPortrait() {
  auto& binder = *TessivarApplicationDelegate::Instance()->assetBinder;
  auto& descriptor = *_playerGameData.playerDescriptor;
  auto type = descriptor.DisclosedType();
  auto color = _playerGameData.playerColor->Type();
  _portrait->Owner().SetActive(true);
  // Type, colour and account id together tell whether the picture is still right. A change in one
  // of them loads it anew.
  Face face{type, color, descriptor.QuenlorId()};
  if (_face == face) return;
  // The load for the previous face is aborted before the new sprite is set, since both write to
  // the same portrait.
  ForgetFace();
  _face = face;
  _portrait->SetSprite(binder.PlayerPortraitSprite(type, color));  // an account's own picture may take a while
  if (!descriptor.IsBot()) _accountAvatar.Load(descriptor.QuenlorId(), _portrait);
  if (_avatarOverlay) _avatarOverlay->SetSprite(binder.PlayerAvatarOnSprite(type, color));
}

void PlayerController::ForgetFace() {
  _accountAvatar.Abort();
  // With no face remembered, whoever sits down next gets a full load, even if it is the same
  // player again.
  _face.reset();
}

void PlayerController::ShowEmptySeat() {
  ForgetFace();
  _playerNameLabel->SetText("");
  _portrait->Owner().SetActive(false);
  _overlay->Owner().SetActive(false);
  auto* application = TessivarApplicationDelegate::Instance();
  // Without a delegate or an asset binder the seat keeps the background it has.
  if (application && application->assetBinder) _background->SetSprite(application->assetBinder->emptySlotBackground);
  _infosContainer->SetActive(false);
}

void PlayerController::UpdatePlayerInfo() {
  auto& player = _playerGameData.player;
  // The count shows only for a seat that is taken and when it is asked for.
  _cardsCountContainer->SetActive(player && _displayCardsCount);
  if (!player) {
    _scoreLabel->SetText("-");
    return;
  }
  _scoreLabel->SetText(std::to_string(player->Score()));
  // The label is kept up to date even while its container is hidden, so it is right as soon as it
  // shows.
  UpdateCardsCount();
}

void PlayerController::UpdateCardsCount() {
  auto& player = _playerGameData.player;
  if (!player) return;
  auto count = static_cast<int32_t>(player->Hand().Count());
  _cardsCountLabel->SetText(std::to_string(count));
  // The first range that holds the count wins, with both ends included: given 1 to 3 and 4 to 7, a
  // count of 4 takes the second. A count outside all ranges keeps the last background.
  auto background = std::find_if(_cardsCountBackgrounds.begin(), _cardsCountBackgrounds.end(),
                                 [count](auto& one) { return one.minimumValue <= count && count <= one.maximumValue; });
  if (background != _cardsCountBackgrounds.end()) _cardsCountBackgroundImage->SetSprite(background->background);
}

void PlayerController::UpdatePlayerClockAndPresence() {
  if (!_playerClockController) return;
  auto& table = ScreenServices::Current().onlineTable;
  bool isTimed = _playerGameData.player && _isOnline;
  // Presence can only be asked for with a table and an index from 0 up, so both are part of the
  // test.
  bool isPerson = isTimed && table && !_playerGameData.playerDescriptor->IsBot() && _playerIndex >= 0;
  _playerClockController->Owner().SetActive(isTimed);
  if (_presenceStatusIndicator) _presenceStatusIndicator->Owner().SetActive(isPerson);
  if (!isTimed) return;
  // The time runs only for the player whose turn it is.
  _playerClockController->SetIsCountingDown(_isCurrentPlayer);
  using Style = PlayerClockController::ClockStyle;
  // This also takes in people whose table or index isn't known yet.
  if (!isPerson) return _playerClockController->SetStyle(Style::Bot);
  using Presence = IOnlineTable::Presence;
  auto presence = table->PlayerInGamePresence(_playerIndex + 1);  // the server counts from 1
  // Whoever is present but not in the game counts as away; every other value shows as absent.
  _playerClockController->SetStyle(presence == Presence::inGame    ? Style::HumanPresent
                                   : presence == Presence::present ? Style::HumanAway
                                                                   : Style::HumanAbsent);
  if (_presenceStatusIndicator) _presenceStatusIndicator->SetStatus(Engine::NameOf(presence));
}

void PlayerController::UpdatePlayerHighlight() {
  // Both are stopped first, or an old and a new routine would write to the same transform in turn.
  _scaleRoutine.Stop();
  _positionRoutine.Stop();
  // While the seat is inactive no routine starts; OnEnabled then sets the scale directly.
  if (IsActiveAndEnabled()) {
    _scaleRoutine = StartRoutine(ScaleTo(_isCurrentPlayer ? _highlightedScale : 1));
    // The local player's seat only grows. The others move as well, if both places are set.
    if (!_isLocalPlayer && _highlightedYPos && _regularYPos) {
      auto& target = _isCurrentPlayer ? _highlightedYPos : _regularYPos;
      _positionRoutine = StartRoutine(MoveTo(target->Transform().Position().y));
    }
  }
  auto highlight = [this](Engine::ParticleEffect& effect) { _isCurrentPlayer ? effect.Play() : effect.StopAndClear(); };
  for (auto& effect : _glowingEffects) highlight(*effect);
  if (_sparks) highlight(*_sparks);
}

Engine::Routine PlayerController::ScaleTo(float scale) {
  // Starts from the scale of the moment, so a highlight that is reversed halfway goes back without
  // a jump.
  auto from = Transform().LocalScale();
  // Progress grows by speed times frame time. With a speed of 4 and frames of 0.1 seconds it takes
  // 0, 0.4 and 0.8, and ends the loop at 1.2.
  for (float progress = 0; progress <= 1; progress += _highlighAnimationSpeed * Engine::World::Current().DeltaTime()) {
    Transform().SetLocalScale(glm::mix(from, Engine::Vec3(scale), progress));
    co_await Engine::EndOfFrame();
  }
  // The loop may stop short of 1, so the exact scale is set at the end.
  Transform().SetLocalScale(Engine::Vec3(scale));
}

Engine::Routine PlayerController::MoveTo(float worldY) {
  auto moveTo = [this](float y) {
    // Read anew at each step, so that only y is changed and a move in x or z by other code is
    // kept.
    auto position = Transform().Position();
    position.y = y;
    Transform().SetPosition(position);
  };
  float from = Transform().Position().y;
  // The same steps as in ScaleTo, so growth and movement that start together also end together.
  for (float progress = 0; progress <= 1; progress += _highlighAnimationSpeed * Engine::World::Current().DeltaTime()) {
    moveTo(from + (worldY - from) * progress);
    co_await Engine::EndOfFrame();
  }
  moveTo(worldY);
}

}  // namespace Tessivar
