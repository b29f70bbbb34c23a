#pragma once

#include "screens/popups/ScoreDetails.h"
#include "ui/Modifiers.h"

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
  // The other choices take its room.
  void HideRematch();
  void OnScoreDetailsClicked() { OnScoreDetailsButtonClicked(); }
  void OnQuitClicked() { OnQuitButtonClicked(); }
  void OnRematchClicked() { OnRematchButtonClicked(); }
  void Describe(Engine::Fields& fields) override;

 private:
  std::vector<Engine::Ref<PodiumPlayer>> _podiumPlayers;  // the best place first
  Engine::Ref<RectModifier> _choices;
  Engine::Ref<Engine::Object> _rematch;
};

}  // namespace Tessivar
