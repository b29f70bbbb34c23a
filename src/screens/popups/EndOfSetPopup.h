#pragma once

#include <array>

#include "engine/drawing/CanvasGroup.h"
#include "engine/drawing/Image.h"
#include "engine/motion/AnimationClip.h"
#include "engine/text/Label.h"
#include "foundation/Notification.h"
#include "foundation/screen/LocalizedText.h"
#include "rules/PlayerGameData.h"
#include "ui/AnimationManager.h"

namespace Tessivar {

// After each of its pauses.
class EndOfSetPopupHiddenNotification : public Notification {
 public:
  static constexpr auto Identifier = "EndOfSetPopupHiddenNotification";
  EndOfSetPopupHiddenNotification() : Notification(Identifier) {}
};

// Counts what everybody has left at the end of a set: a pearl for each card, the deeper the dearer. Then it shows the
// winner, the loser and the totals, and goes. The game waits for it.
class EndOfSetPopup : public Engine::Component {
 public:
  static constexpr size_t kPlayers = RulesEngine::Player::kPlayerCount;
  using PlayerGameDatas = std::array<RulesEngine::PlayerGameData, kPlayers>;

  Engine::Event<> WillDismiss;  // all has been counted: behind it the next set may be prepared

  void Display(AnimationManager& animationManager, const PlayerGameDatas& playersGameDatas,
               const std::vector<int32_t>& playersCardsCount, int32_t winnerIdx, int32_t loserIdx);
  void OnSkipAnimationClicked();
  void Describe(Engine::Fields& fields) override;

  // The winner, the others by what they have left, the loser.
  static std::array<size_t, kPlayers> CountingOrder(const std::vector<int32_t>& playersCardsCount, int32_t winnerIdx,
                                                    int32_t loserIdx);

 private:
  using Animation = std::shared_ptr<AnimationBase>;
  using Queue = std::shared_ptr<AnimationQueue>;
  struct EndOfSetPlayerSlot {
    Engine::Ref<Engine::Object> root, scrollingArea;
    Engine::Ref<Engine::CanvasGroup> mainCanvasGroup, winnerIcon, loserIcon;
    Engine::Ref<Engine::Image> playerTypeIcon, setScoreSupport, gameScorePlate;
    Engine::Ref<Engine::Label> playerNameLabel, cardsCountLabel, setScoreLabel, gameScoreLabel;
    void Describe(Engine::Fields& fields);
  };

  void SetupDefaultState();
  void Animate();
  Animation MakeDisplay();
  Animation MakeShowGrid();
  Animation MakeCountCards();
  Animation MakeCount(size_t player);
  Animation MakeWinnerAndLoser();
  Animation MakeGameScore();
  Animation MakeDismiss();
  Animation MakeWait();
  Animation MakeScroll(const std::string& name, float duration, Engine::Ref<Engine::Object> area, float height,
                       std::function<void(float)> alongside);
  Animation MakeSlotClip(const std::string& name, size_t clip, size_t player);
  void SkipIfAsked();

  std::vector<Engine::Asset<Engine::AnimationClip>> _popupAnimations, _playerSlotAnimations;
  std::vector<EndOfSetPlayerSlot> _playerSlots;
  Engine::Ref<Engine::Object> _scroll;
  std::vector<float> _scrollHeights, _playerSlotScrollHeights;  // by a number of cards
  Engine::Ref<LocalizedText> _title;
  std::vector<Engine::Ref<Engine::Object>> _cardsCountFactorIndicators;  // by the factor

  PlayerGameDatas _playersGameDatas;
  std::vector<int32_t> _playersCardsCount;
  size_t _winnerIdx = 0, _loserIdx = 0;
  std::array<size_t, kPlayers> _playersIdxOrdered{};
  Engine::Ref<AnimationManager> _animationManager;
  float _baseDuration = 1;
  bool _skip = false;
};

}  // namespace Tessivar
