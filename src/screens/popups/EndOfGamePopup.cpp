#include "screens/popups/EndOfGamePopup.h"

#include "engine/drawing/Camera.h"
#include "engine/drawing/Canvas.h"
#include "engine/scene/Fields.h"
#include "screens/application/TessivarApplicationDelegate.h"
#include "screens/popups/ClosingPopUp.h"

namespace Tessivar {

void EndOfGamePopup::Describe(Engine::Fields& fields) {
  fields("podium", _scorePodiumTemplate);
  fields("podiumContainer", _scorePodiumContainer);
  fields("details", _scoreDetailsTemplate);
  fields("detailsContainer", _scoreDetailsContainer);
  fields("animator", _animator);
}

void EndOfGamePopup::OnStarted() {
  _scoreDetails = &_scoreDetailsTemplate.Instantiate(_scoreDetailsContainer.Get());
  _scoreDetails->OnCloseButtonClicked.Subscribe(this, &EndOfGamePopup::Flip);
  _scorePodium = &_scorePodiumTemplate.Instantiate(_scorePodiumContainer.Get());
  _scorePodium->OnScoreDetailsButtonClicked.Subscribe(this, &EndOfGamePopup::Flip);
  _scorePodium->OnQuitButtonClicked.Subscribe(this, &EndOfGamePopup::OnQuitClicked);
  _scorePodium->OnRematchButtonClicked.Subscribe(this, &EndOfGamePopup::OnRematchClicked);
  // It turns in space.
  if (auto* canvas = Owner().Find<Engine::Canvas>()) canvas->SetCamera(Engine::Camera::Main());
  Fill();
  TessivarApplicationDelegate::PlaySound("endofgame-transition");
}

void EndOfGamePopup::DisplayScore(ScoreDetails::PlayerGameDatas playerGameDatas) {
  _playerGameDatas = std::move(playerGameDatas);
  if (_scoreDetails) Fill();
}

void EndOfGamePopup::Fill() {
  if (_playerGameDatas.empty()) return;
  _scoreDetails->DisplayScore(_playerGameDatas);
  _scorePodium->DisplayPodium(_playerGameDatas);
}

void EndOfGamePopup::OnQuitClicked() { ClosingPopUp::Close(Owner(), "EndOfGamePopup", OnQuitButtonClicked.Capture()); }
void EndOfGamePopup::OnRematchClicked() {
  ClosingPopUp::Close(Owner(), "EndOfGamePopup", OnRematchButtonClicked.Capture());
}

}  // namespace Tessivar
