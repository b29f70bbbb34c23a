#pragma once

#include "engine/motion/Animator.h"
#include "screens/popups/ScorePodium.h"

namespace Tessivar {

// The end of a game: the final ranking on one side, all points on the other.
class EndOfGamePopup : public Engine::Component {
 public:
  Engine::Event<> OnQuitButtonClicked, OnRematchButtonClicked;  // when the popup is gone
  // The same people may not want to play again at once.
  void DisplayScore(ScoreDetails::PlayerGameDatas playerGameDatas, bool canRematch = true);
  // From the points to the ranking, and from there to the main screen.
  void OnBack();
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnStarted() override;

 private:
  void Fill();
  void Flip() { _animator->SetTrigger("Flip"); }
  void ShowPoints();
  void CloseFor(const Engine::Event<>& choice);

  Engine::Template<ScorePodium> _scorePodiumTemplate;
  Engine::Template<ScoreDetails> _scoreDetailsTemplate;
  Engine::Ref<Engine::Object> _scorePodiumContainer, _scoreDetailsContainer;
  Engine::Ref<Engine::Animator> _animator;
  Engine::Ref<ScorePodium> _scorePodium;
  Engine::Ref<ScoreDetails> _scoreDetails;
  ScoreDetails::PlayerGameDatas _playerGameDatas;
  bool _canRematch = true;
};

}  // namespace Tessivar
