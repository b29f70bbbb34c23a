/*
 * Shows the score popups and their parts with made-up players as soon as the scene starts. The two
 * popups are instantiated from templates, while the board and the podium are referenced and just
 * receive data. Each component asks ScoringTableTests for its own players, so two of them in one
 * scene show different points.
 */
#include "sandbox/ScorePopupTests.h"

#include "engine/core/Log.h"
#include "engine/scene/Fields.h"
#include "sandbox/ScoringTableTests.h"

namespace Tessivar {

void EndOfGamePopupTest::Describe(Engine::Fields& fields) { fields("endOfGamePopupTemplate", _endOfGamePopupTemplate); }

void EndOfGamePopupTest::OnStarted() {
  auto& popup = _endOfGamePopupTemplate.Instantiate();
  popup.DisplayScore(ScoringTableTests::CreatePlayersInfo());
  // Passing this ties the subscription to the component; the handler itself captures nothing and
  // just logs.
  popup.OnQuitButtonClicked.Subscribe(this, [] { Engine::Log::Info("Quit"); });
  popup.OnRematchButtonClicked.Subscribe(this, [] { Engine::Log::Info("Rematch"); });
}

void ScoringTablePopupTest::Describe(Engine::Fields& fields) {
  fields("scoringTablePopupTemplate", _scoringTablePopupTemplate);
}

void ScoringTablePopupTest::OnStarted() {
  auto& popup = _scoringTablePopupTemplate.Instantiate();
  popup.DisplayScore(ScoringTableTests::CreatePlayersInfo());
  popup.OnCloseButtonClicked.Subscribe(this, [] { Engine::Log::Info("Close"); });
}

void ScoreDetailsTest::Describe(Engine::Fields& fields) { fields("scoreDetails", _scoreDetails); }

void ScoreDetailsTest::OnStarted() { _scoreDetails->DisplayScore(ScoringTableTests::CreatePlayersInfo()); }

void ScorePodiumTest::Describe(Engine::Fields& fields) { fields("scorePodium", _scorePodium); }

void ScorePodiumTest::OnStarted() { _scorePodium->DisplayPodium(ScoringTableTests::CreatePlayersInfo()); }

}  // namespace Tessivar
