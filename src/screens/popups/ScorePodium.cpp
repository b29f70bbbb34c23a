/*
 * Fills the places of the final ranking and passes the clicks on its buttons on as events.
 * DisplayPodium uses the same order as ScoreDetails, so both screens agree on who is first. Each
 * place keeps its player's data and draws name, score and pictures from it, with the colour of the
 * player choosing the set of sprites.
 */
#include "screens/popups/ScorePodium.h"

#include "engine/scene/Fields.h"
#include "foundation/CoreApplication.h"
#include "foundation/screen/AvatarManager.h"
#include "screens/application/TessivarApplicationDelegate.h"

namespace Tessivar {

using PlayerType = AssetBinder::PlayerType;

void PodiumPlayer::Describe(Engine::Fields& fields) {
  fields("name", _playerNameLabel);
  fields("score", _scoreLabel);
  fields("background", _background);
  fields("portrait", _portrait);
  fields("overlay", _overlay);
  fields("avatar", _avatar);
}

void PodiumPlayer::SetPlayerGameData(const RulesEngine::PlayerGameData& playerGameData) {
  // Kept before InitPlayer runs, because that reads the member and takes no argument.
  _playerGameData = playerGameData;
  InitPlayer();
}

void PodiumPlayer::InitPlayer() {
  auto& [player, descriptor, playerColor] = _playerGameData;
  auto& binder = *TessivarApplicationDelegate::Instance()->assetBinder;
  auto color = playerColor->Type();
  _playerNameLabel->SetText(player->Name());
  _scoreLabel->SetText(std::to_string(player->Score()));

  auto& slot = binder.PlayerSlotAssetsForColor(color);
  // Background and overlay go by the resolved type, but the portrait and the avatar below by the
  // disclosed one. The two must not be mixed up.
  bool isHuman = descriptor->ResolvedType() == PlayerType::Human;
  auto& side = isHuman ? slot.humanSpecificAssets : slot.botSpecificAssets;
  _background->SetSprite(side.background);
  _overlay->SetSprite(side.overlay);

  auto type = descriptor->DisclosedType();
  _portrait->SetSprite(binder.PlayerPortraitSprite(type, color));  // an account's own picture may take a while
  // An account needs both a disclosed human and a positive id; everybody else keeps the portrait
  // just set.
  if (type == PlayerType::Human && descriptor->QuenlorId() > 0) {
    CoreApplication::Instance()->AvatarManager()->LoadPlayerAvatar(descriptor->QuenlorId(), _portrait);
  }
  // A place may do without this image; the other ones are required.
  if (_avatar) _avatar->SetSprite(binder.PlayerAvatarOnSprite(type, color));
}

void ScorePodium::HideRematch() {
  _rematch->SetActive(false);
  _choices->SetEnabled(true);
}

void ScorePodium::Describe(Engine::Fields& fields) {
  fields("choices", _choices);
  fields("rematch", _rematch);
  fields("players", _podiumPlayers);
  fields("OnScoreDetailsClicked", &ScorePodium::OnScoreDetailsClicked);
  fields("OnQuitClicked", &ScorePodium::OnQuitClicked);
  fields("OnRematchClicked", &ScorePodium::OnRematchClicked);
}

void ScorePodium::DisplayPodium(const ScoreDetails::PlayerGameDatas& playerGameDatas) {
  auto ordered = ScoreDetails::OrderedByScore(playerGameDatas);
  // _podiumPlayers has to list the best place first, as the players are dealt out by index. Places
  // beyond the number of players are not touched.
  for (size_t i = 0; i < ordered.size() && i < _podiumPlayers.size(); ++i) {
    _podiumPlayers[i]->SetPlayerGameData(ordered[i]);
  }
}

}  // namespace Tessivar
