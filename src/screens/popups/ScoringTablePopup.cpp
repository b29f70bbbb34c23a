#include "screens/popups/ScoringTablePopup.h"

#include "engine/scene/Fields.h"
#include "screens/application/TessivarApplicationDelegate.h"
#include "screens/popups/ClosingPopUp.h"

namespace Tessivar {

void ScoringTablePopup::Describe(Engine::Fields& fields) {
  fields("details", _scoreDetailsTemplate);
  fields("container", _scoreDetailsContainer);
}

void ScoringTablePopup::DisplayScore(ScoreDetails::PlayerGameDatas playerGameDatas) {
  _playerGameDatas = std::move(playerGameDatas);
  if (_scoreDetails) _scoreDetails->DisplayScore(_playerGameDatas);
}

void ScoringTablePopup::OnStarted() {
  _scoreDetails = &_scoreDetailsTemplate.Instantiate(_scoreDetailsContainer.Get());
  _scoreDetails->OnCloseButtonClicked.Subscribe(this, &ScoringTablePopup::OnCloseClicked);
  if (!_playerGameDatas.empty()) _scoreDetails->DisplayScore(_playerGameDatas);
  TessivarApplicationDelegate::PlaySound("pearls-colliding");
}

void ScoringTablePopup::OnCloseClicked() {
  ClosingPopUp::Close(Owner(), "ScoringTablePopup", OnCloseButtonClicked.Capture());
}

}  // namespace Tessivar
