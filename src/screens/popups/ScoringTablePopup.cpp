/*
 * Puts the score details into a popup and lets them slide in with a sound. The scores may arrive
 * before the details exist, so they are kept until OnStarted. A click on close goes from the
 * details to the popup, and its closed event then tells the listeners.
 */
#include "screens/popups/ScoringTablePopup.h"

#include "engine/scene/Fields.h"
#include "screens/application/TessivarApplicationDelegate.h"
#include "ui/PopUp.h"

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
  auto* popup = Owner().Find<PopUp>();
  _scoreDetails->OnCloseButtonClicked.Subscribe(popup, [popup] { popup->Close("ScoringTablePopup"); });
  popup->closed.Subscribe(this, [this] { OnCloseButtonClicked(); });
  // Empty when DisplayScore has not been called yet; it then fills the details itself.
  if (!_playerGameDatas.empty()) _scoreDetails->DisplayScore(_playerGameDatas);
  _scoreDetails->SlideIn(0.1f);
  TessivarApplicationDelegate::PlaySound("pearls-colliding");
}

}  // namespace Tessivar
