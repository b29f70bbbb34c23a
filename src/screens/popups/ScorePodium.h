#pragma once

#include "screens/popups/ScoreDetails.h"

namespace Tessivar {

// One place of the final ranking.
class PodiumPlayer : public Engine::Component {
 public:
  const RulesEngine::PlayerGameData& PlayerGameData() const { return _playerGameData; }
  void SetPlayerGameData(const RulesEngine::PlayerGameData& playerGameData);
  void Describe(Engine::Fields& fields) override;

 private:
  void InitPlayer();

  Engine::Ref<Engine::Label> _playerNameLabel, _scoreLabel;
  Engine::Ref<Engine::Image> _background, _portrait, _overlay, _avatar;
  RulesEngine::PlayerGameData _playerGameData;
};

// The final ranking, and what to do next.
class ScorePodium : public Engine::Component {
 public:
  Engine::Event<> OnScoreDetailsButtonClicked, OnQuitButtonClicked, OnRematchButtonClicked;

  void DisplayPodium(const ScoreDetails::PlayerGameDatas& playerGameDatas);
  void OnScoreDetailsClicked() { OnScoreDetailsButtonClicked(); }
  void OnQuitClicked() { OnQuitButtonClicked(); }
  void OnRematchClicked() { OnRematchButtonClicked(); }
  void Describe(Engine::Fields& fields) override;

 private:
  std::vector<Engine::Ref<PodiumPlayer>> _podiumPlayers;  // the best place first
};

}  // namespace Tessivar
