/*
 * Plays the end of a set as one queue of steps: the popup appears, the cards are counted player by
 * player, winner and loser are marked, the game scores show, and the popup closes. Display stores
 * its input, fills the slots and then builds every step at once, before the first one runs; so a
 * step that needs a size reads it when it starts. One player index serves the slots, the game data
 * and the card counts alike. A request to skip is remembered and raised again at the start of each
 * later wait.
 */
#include "screens/popups/EndOfSetPopup.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/scene/Fields.h"
#include "foundation/CoreApplication.h"
#include "rules/Score.h"
#include "screens/application/TessivarApplicationDelegate.h"
#include "ui/PopUp.h"

namespace Tessivar {

using Engine::Ref;
using Engine::Vec3;
using RulesEngine::Score;
using Timing = LambdaAnimation::TimingFunction;

namespace {

// Up and down again over the course of a step.
float Pulse(float progress) { return std::min(progress, 1 - progress); }

}  // namespace

void EndOfSetPopup::EndOfSetPlayerSlot::Describe(Engine::Fields& fields) {
  fields("root", root);
  fields("group", mainCanvasGroup);
  fields("icon", playerTypeIcon);
  fields("name", playerNameLabel);
  fields("cardsCount", cardsCountLabel);
  fields("setScoreBall", setScoreSupport);
  fields("setScore", setScoreLabel);
  fields("gameScore", gameScoreLabel);
  fields("gameScorePlate", gameScorePlate);
  fields("scrollingArea", scrollingArea);
  fields("winner", winnerIcon);
  fields("loser", loserIcon);
}

void EndOfSetPopup::Describe(Engine::Fields& fields) {
  fields("popupClips", _popupAnimations);
  fields("slotClips", _playerSlotAnimations);
  fields("slots", _playerSlots);
  fields("scroll", _scroll);
  fields("scrollHeights", _scrollHeights);
  fields("slotScrollHeights", _playerSlotScrollHeights);
  fields("title", _title);
  fields("factors", _cardsCountFactorIndicators);
  fields("OnSkip", &EndOfSetPopup::OnSkipAnimationClicked);
}

// Winner first, loser last, the others between them by rising card count, with ties in index
// order. For counts 5, 0, 3, 9 with winner 1 and loser 3 the others are 0 and 2, sorted to 2 and
// 0, so the result is 1, 2, 0, 3. Winner and loser must differ and be valid indices, so that two
// others remain.
std::array<size_t, EndOfSetPopup::kPlayers> EndOfSetPopup::CountingOrder(const std::vector<int32_t>& cardsCount,
                                                                         int32_t winnerIdx, int32_t loserIdx) {
  auto winner = static_cast<size_t>(winnerIdx), loser = static_cast<size_t>(loserIdx);
  std::vector<size_t> others;
  for (size_t i = 0; i < kPlayers; ++i) {
    if (i != winner && i != loser) others.push_back(i);
  }
  std::stable_sort(others.begin(), others.end(), [&](size_t a, size_t b) { return cardsCount[a] < cardsCount[b]; });
  return {winner, others.at(0), others.at(1), loser};
}

// Copies the data, but keeps only a pointer to the animation manager, which must live as long as
// SkipIfAsked may use it. The indices must be settled before Animate, whose steps read them while
// they are built.
void EndOfSetPopup::Display(AnimationManager& animationManager, const PlayerGameDatas& playersGameDatas,
                            const std::vector<int32_t>& playersCardsCount, int32_t winnerIdx, int32_t loserIdx) {
  _animationManager = &animationManager;
  _playersGameDatas = playersGameDatas;
  _playersCardsCount = playersCardsCount;
  _winnerIdx = static_cast<size_t>(winnerIdx);
  _loserIdx = static_cast<size_t>(loserIdx);
  _playersIdxOrdered = CountingOrder(playersCardsCount, winnerIdx, loserIdx);
  SetupDefaultState();
  Animate();
}

void EndOfSetPopup::SetupDefaultState() {
  auto& binder = *TessivarApplicationDelegate::Instance()->assetBinder;
  for (size_t i = 0; i < kPlayers; ++i) {
    auto& slot = _playerSlots.at(i);
    auto& [player, descriptor, playerColor] = _playersGameDatas[i];
    auto& tint = binder.Tint(playerColor->Type());
    slot.playerNameLabel->SetText(player->Name());
    slot.playerNameLabel->SetColor(tint);
    slot.playerTypeIcon->SetSprite(binder.PlayerAvatarWhiteSprite(descriptor->DisclosedType()));
    slot.playerTypeIcon->SetColor(tint);
    slot.cardsCountLabel->SetText(std::to_string(_playersCardsCount[i]));
    slot.setScoreLabel->SetText("");
    slot.setScoreSupport->SetSprite(binder.ScoringBall(playerColor->Type()));
    slot.gameScoreLabel->SetText(std::to_string(player->Score()));
    slot.gameScorePlate->SetColor(tint);
  }
}

void EndOfSetPopup::Animate() {
  // Set before the steps are made, because they take their durations from it as they are built.
  _baseDuration = TessivarApplicationDelegate::FastAnimation() ? 0.5f : 1;
  _title->Show("EndOfSetPopup.Title");
  auto queue = std::make_shared<AnimationQueue>("EndOfSetPopup");
  for (auto& step : {MakeDisplay(), MakeWait(), MakeShowGrid(), MakeCountCards(), MakeWait(), MakeWinnerAndLoser(),
                     MakeWait(), MakeGameScore(), MakeWait(), MakeDismiss()}) {
    queue->AddAnimation(step);
  }
  _animationManager->QueueAnimation(std::move(queue));
}

// The clips are told apart by their place in the list: 0 for appearing, 1 for hiding the cards, 2
// for the game score; at() throws if one is lacking.
EndOfSetPopup::Animation EndOfSetPopup::MakeSlotClip(const std::string& name, size_t clip, size_t player) {
  return std::make_shared<AnimatorAnimation>(name, *_playerSlots[player].root, _playerSlotAnimations.at(clip));
}

// From the height at its start.
EndOfSetPopup::Animation EndOfSetPopup::MakeScroll(const std::string& name, float duration, Ref<Engine::Object> area,
                                                   float height, std::function<void(float)> alongside) {
  // Shared by both callbacks, since the start height is known only when the step starts: an
  // earlier step may have changed it. From 300 to 100, half way gives 300 + (100 - 300) * 0.5 =
  // 200.
  auto from = std::make_shared<float>(0.0f);
  return std::make_shared<LambdaAnimation>(
      name, duration,
      [from, area](AnimationBase&) {
        if (area) *from = area->Transform().Size().y;
      },
      [from, area, height, alongside](LambdaAnimation&, float progress) {
        if (!area) return;
        area->Transform().SetHeight(*from + (height - *from) * progress);
        if (alongside) alongside(progress);
      },
      nullptr, Timing::EaseInOut);
}

EndOfSetPopup::Animation EndOfSetPopup::MakeDisplay() {
  auto group = std::make_shared<AnimationGroup>("EndOfSetPopup - Display");
  group->AddAnimation(
      std::make_shared<AnimatorAnimation>("EndOfSetPopup - Display (Popup)", Owner(), _popupAnimations.at(0)));
  for (size_t i = 0; i < kPlayers; ++i) group->AddAnimation(MakeSlotClip("EndOfSetPopup - Display (Slot)", 0, i));
  return group;
}

EndOfSetPopup::Animation EndOfSetPopup::MakeShowGrid() {
  auto group = std::make_shared<AnimationGroup>("EndOfSetPopup - Show Grid + Expand Scroll");
  group->AddAnimation(
      std::make_shared<AnimatorAnimation>("EndOfSetPopup - Show Grid", Owner(), _popupAnimations.at(1)));
  // The scroll opens as far as the highest card count needs, so _scrollHeights must have an entry
  // for that count as well as for 0, which MakeWinnerAndLoser uses. The counts must not be empty.
  auto most = static_cast<size_t>(*std::max_element(_playersCardsCount.begin(), _playersCardsCount.end()));
  float duration = TessivarApplicationDelegate::FastAnimation() ? 0.5f : 0.75f;
  auto expand = MakeScroll("EndOfSetPopup - Expand Scroll", duration, _scroll, _scrollHeights.at(most), nullptr);
  expand->AnimationDidStop.Subscribe(this, [this] { _title->Show("EndOfSetPopup.CountingCards.Title"); });
  group->AddAnimation(std::move(expand));
  return group;
}

EndOfSetPopup::Animation EndOfSetPopup::MakeCountCards() {
  auto queue = std::make_shared<AnimationQueue>("EndOfSetPopup - Count Cards");
  for (size_t player : _playersIdxOrdered) queue->AddAnimation(MakeCount(player));
  return queue;
}

// Makes one step per card and one for pearl 0, which scrolls to the first height, then one for the
// factor and one for the points. A count of 5 makes 6 scroll steps of _baseDuration / 5 each, so
// 1.2 in all when _baseDuration is 1.
EndOfSetPopup::Animation EndOfSetPopup::MakeCount(size_t player) {
  auto queue = std::make_shared<AnimationQueue>(fmt::format("EndOfSetPopup - Player {} Counting Cards", player));
  int32_t count = _playersCardsCount[player];
  // A copy, which the callbacks capture by value in place of this.
  auto slot = _playerSlots[player];
  for (int32_t pearl = 0; pearl <= count; ++pearl) {
    auto from = std::make_shared<float>(0.0f);
    float height = _playerSlotScrollHeights.at(static_cast<size_t>(pearl));
    // For the winner, who has none, this takes no time.
    queue->AddAnimation(std::make_shared<LambdaAnimation>(
        fmt::format("EndOfSetPopup - Player {} Scroll pearl {}", player, pearl),
        _baseDuration / static_cast<float>(count),
        [slot, from, pearl, count](AnimationBase&) {
          if (!slot.scrollingArea) return;
          *from = slot.scrollingArea->Transform().Size().y;
          // For 5 cards, pearl 2 shows 2 counted and 3 left.
          slot.setScoreLabel->SetText(std::to_string(pearl));
          slot.cardsCountLabel->SetText(std::to_string(count - pearl));
        },
        [slot, from, height](LambdaAnimation&, float progress) {
          if (slot.scrollingArea) slot.scrollingArea->Transform().SetHeight(*from + (height - *from) * progress);
        },
        nullptr, Timing::Linear));
  }

  auto factor = static_cast<size_t>(Score::GetCardsCountFactor(count));
  // A factor beyond the list, or an empty place in it, simply has nothing to pulse.
  auto indicator = factor < _cardsCountFactorIndicators.size() ? _cardsCountFactorIndicators[factor] : nullptr;
  queue->AddAnimation(std::make_shared<LambdaAnimation>(
      fmt::format("EndOfSetPopup - Player {} Compute factor", player), _baseDuration * 0.5f,
      [indicator](LambdaAnimation&, float progress) {
        // Pulse peaks at 0.5 half way, so the indicator grows to 3 times its size and returns to
        // 1.
        if (indicator) indicator->Transform().SetLocalScale(Vec3(1 + 4 * Pulse(progress)));
      },
      Timing::Linear));
  auto points = std::to_string(Score::ComputeGameSetScore(count));
  queue->AddAnimation(std::make_shared<LambdaAnimation>(
      fmt::format("EndOfSetPopup - Player {} Compute point", player), _baseDuration * 0.25f,
      [slot, points](AnimationBase&) {
        if (slot.setScoreLabel) slot.setScoreLabel->SetText(points);
      },
      [slot](LambdaAnimation&, float progress) {
        if (slot.setScoreLabel) slot.setScoreLabel->Transform().SetLocalScale(Vec3(1 + 2 * Pulse(progress)));
      },
      nullptr, Timing::Linear));
  return queue;
}

EndOfSetPopup::Animation EndOfSetPopup::MakeWinnerAndLoser() {
  auto group = std::make_shared<AnimationGroup>("EndOfSetPopup - Winner Loser + Collaspe Scroll");
  auto collapse = MakeScroll("EndOfSetPopup - Collapse Scroll", _baseDuration, _scroll, _scrollHeights.at(0), nullptr);
  // Tied to the start of the collapse and not done here: this code runs while the queue is built,
  // when the first title is still to be read.
  collapse->AnimationWillStart.Subscribe(this, [this] { _title->Show("EndOfSetPopup.SetWinnerLoser.Title"); });
  group->AddAnimation(std::move(collapse));
  group->AddAnimation(
      std::make_shared<AnimatorAnimation>("EndOfSetPopup - Hide Grid", Owner(), _popupAnimations.at(2)));
  for (size_t i = 0; i < kPlayers; ++i) {
    auto slot = _playerSlots[i];
    // Null for whoever is neither winner nor loser, which selects the dimming branch in mark.
    auto medal = i == _winnerIdx ? slot.winnerIcon : i == _loserIdx ? slot.loserIcon : nullptr;
    auto mark = [slot, medal](float progress) {
      if (medal) {
        medal->SetAlpha(progress);
        // Shrinks from 1.5 to 1 while it fades in.
        medal->Transform().SetLocalScale(Vec3(1 + 0.5f * (1 - progress)));
      } else if (slot.mainCanvasGroup) {
        // Down to 0.2; MakeGameScore brings it back to 1.
        slot.mainCanvasGroup->SetAlpha(1 - 0.8f * progress);
      }
    };
    // mark runs alongside this scroll, so it shares its easing, and a slot without a scrolling
    // area is neither marked nor dimmed.
    group->AddAnimation(MakeScroll(fmt::format("EndOfSetPopup - Player {} Scroll back pearl ", i), _baseDuration,
                                   slot.scrollingArea, _playerSlotScrollHeights.at(0), mark));
    group->AddAnimation(MakeSlotClip("EndOfSetPopup - Hide Cards (Slot)", 1, i));
  }
  return group;
}

EndOfSetPopup::Animation EndOfSetPopup::MakeGameScore() {
  auto showTitle = Guarded([this] { _title->Show("EndOfSetPopup.GameScore.Title"); });
  auto group = std::make_shared<AnimationGroup>("EndOfSetPopup - Game Score", showTitle);
  for (size_t i = 0; i < kPlayers; ++i) {
    group->AddAnimation(MakeSlotClip("EndOfSetPopup - Game Score (Slot)", 2, i));
    // These two got a medal in place of the dimming, so a fade from 0.2 would first make them
    // drop.
    if (i == _winnerIdx || i == _loserIdx) continue;
    auto faded = _playerSlots[i].mainCanvasGroup;
    group->AddAnimation(std::make_shared<LambdaAnimation>(
        "EndOfSetPopup - Alpha (Slot) ", _baseDuration,
        [faded](LambdaAnimation&, float progress) {
          // The reverse of the dimming: 1 - 0.8 * (1 - 0) = 0.2 at the start and 1 at the end.
          if (faded) faded->SetAlpha(1 - 0.8f * (1 - progress));
        },
        Timing::EaseInOut));
  }
  return group;
}

EndOfSetPopup::Animation EndOfSetPopup::MakeDismiss() {
  auto close = Guarded([this] {
    // Comes before the close, and also when there is no PopUp to close.
    WillDismiss();
    if (auto* popup = Owner().Find<PopUp>()) popup->Close("EndOfSetPopup");
  });
  return LambdaAnimation::Step("EndOfSetPopup Animation - Dismiss", close, 0.3f);
}

EndOfSetPopup::Animation EndOfSetPopup::MakeWait() {
  auto wait = std::make_shared<LambdaAnimation>(
      "EndOfSetPopup - Wait", TessivarApplicationDelegate::FastAnimation() ? 1.0f : 3.0f,
      Guarded(&EndOfSetPopup::SkipIfAsked), nullptr,
      [](AnimationBase&, bool) {
        if (!CoreApplication::HasInstance()) return;
        CoreApplication::Instance()->NotificationCenter().PostNotification(EndOfSetPopupHiddenNotification());
      },
      Timing::Linear);
  // Of the steps built here, only the waits get this call.
  wait->SetCanSkip(true);
  return wait;
}

void EndOfSetPopup::SkipIfAsked() {
  if (_skip && _animationManager) _animationManager->SkipCurrentQueuedAnimation();
}

void EndOfSetPopup::OnSkipAnimationClicked() {
  // Stays set, so that each later wait asks for its own skip as it starts.
  _skip = true;
  SkipIfAsked();
}

}  // namespace Tessivar
