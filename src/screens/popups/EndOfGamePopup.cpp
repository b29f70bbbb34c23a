/*
 * Builds the two boards of the popup from templates, fills them with the same scores and turns
 * between them with one animator trigger. Scores and boards may come in either order: DisplayScore
 * stores the scores, and Fill runs from there or at the end of OnStarted. Leaving closes the popup
 * first and raises the chosen event once it is closed.
 */
#include "screens/popups/EndOfGamePopup.h"

#include "engine/drawing/Camera.h"
#include "engine/drawing/Canvas.h"
#include "engine/scene/Fields.h"
#include "screens/application/TessivarApplicationDelegate.h"
#include "ui/PopUp.h"

namespace Tessivar {

void EndOfGamePopup::Describe(Engine::Fields& fields) {
  fields("podium", _scorePodiumTemplate);
  fields("podiumContainer", _scorePodiumContainer);
  fields("details", _scoreDetailsTemplate);
  fields("detailsContainer", _scoreDetailsContainer);
  fields("animator", _animator);
  fields("OnBack", &EndOfGamePopup::OnBack);
}

void EndOfGamePopup::OnStarted() {
  _scoreDetails = &_scoreDetailsTemplate.Instantiate(_scoreDetailsContainer.Get());
  _scoreDetails->OnCloseButtonClicked.Subscribe(this, &EndOfGamePopup::Flip);
  _scorePodium = &_scorePodiumTemplate.Instantiate(_scorePodiumContainer.Get());
  _scorePodium->OnScoreDetailsButtonClicked.Subscribe(this, &EndOfGamePopup::ShowPoints);
  _scorePodium->OnQuitButtonClicked.Subscribe(this, [this] { CloseFor(OnQuitButtonClicked); });
  _scorePodium->OnRematchButtonClicked.Subscribe(this, [this] { CloseFor(OnRematchButtonClicked); });
  // It turns in space.
  if (auto* canvas = Owner().Find<Engine::Canvas>()) canvas->SetCamera(Engine::Camera::Main());
  Fill();
  TessivarApplicationDelegate::PlaySound("endofgame-transition");
}

void EndOfGamePopup::DisplayScore(ScoreDetails::PlayerGameDatas playerGameDatas, bool canRematch) {
  _canRematch = canRematch;
  _playerGameDatas = std::move(playerGameDatas);
  if (_scoreDetails) Fill();
}

void EndOfGamePopup::Fill() {
  // Without scores the boards stay as instantiated, as when OnStarted comes before DisplayScore.
  if (_playerGameDatas.empty()) return;
  _scoreDetails->DisplayScore(_playerGameDatas);
  _scorePodium->DisplayPodium(_playerGameDatas);
  if (!_canRematch) _scorePodium->HideRematch();
}

void EndOfGamePopup::ShowPoints() {
  Flip();
  _scoreDetails->SlideIn(0.2f);  // when the board has turned half round
  TessivarApplicationDelegate::PlaySound("pearls-colliding");
}

// Flip has no direction, so the state tells which side is up; its name must match the animator's.
void EndOfGamePopup::OnBack() { _animator->State() == "Points" ? Flip() : CloseFor(OnQuitButtonClicked); }

void EndOfGamePopup::CloseFor(const Engine::Event<>& choice) {
  auto& popup = *Owner().Find<PopUp>();
  // Holds the event by reference, so pass a member of this popup and no temporary. It subscribes
  // before Close, lest a close that ends at once go unheard.
  popup.closed.Subscribe(this, [&choice] { choice(); });
  popup.Close("EndOfGamePopup");
}

}  // namespace Tessivar
