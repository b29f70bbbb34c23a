#pragma once

#include "screens/popups/EndOfGamePopup.h"
#include "screens/popups/ScoringTablePopup.h"

namespace Tessivar {

// The end of a game. What is chosen there is logged.
class EndOfGamePopupTest : public Engine::Component {
 public:
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnStarted() override;

 private:
  Engine::Template<EndOfGamePopup> _endOfGamePopupTemplate;
};

// The points that players may look at during a game. That it was closed is logged.
class ScoringTablePopupTest : public Engine::Component {
 public:
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnStarted() override;

 private:
  Engine::Template<ScoringTablePopup> _scoringTablePopupTemplate;
};

// The board with the points by itself.
class ScoreDetailsTest : public Engine::Component {
 public:
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnStarted() override;

 private:
  Engine::Ref<ScoreDetails> _scoreDetails;
};

// The final ranking by itself.
class ScorePodiumTest : public Engine::Component {
 public:
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnStarted() override;

 private:
  Engine::Ref<ScorePodium> _scorePodium;
};

}  // namespace Tessivar
