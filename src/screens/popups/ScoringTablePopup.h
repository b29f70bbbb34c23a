#pragma once

#include "screens/popups/ScoreDetails.h"

namespace Tessivar {

// The points so far, while the game goes on.
class ScoringTablePopup : public Engine::Component {
 public:
  Engine::Event<> OnCloseButtonClicked;  // when the popup is gone
  void DisplayScore(ScoreDetails::PlayerGameDatas playerGameDatas);
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnStarted() override;

 private:
  Engine::Template<ScoreDetails> _scoreDetailsTemplate;
  Engine::Ref<Engine::Object> _scoreDetailsContainer;
  Engine::Ref<ScoreDetails> _scoreDetails;
  ScoreDetails::PlayerGameDatas _playerGameDatas;
};

}  // namespace Tessivar
