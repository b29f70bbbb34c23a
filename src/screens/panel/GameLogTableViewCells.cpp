/*
 * Fills the rows of the game log from its entries. A player's row takes its colors and ball from
 * the asset binder and its cards from PutTogether, which spaces the sprites. An entry with an
 * empty action counts as a pass and gets the quiet look.
 */
#include "screens/panel/GameLogTableViewCells.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/scene/Fields.h"
#include "screens/application/TessivarApplicationDelegate.h"

namespace Tessivar {

namespace {

// The cards stand close together, and many overlap: they take no more room than five.
std::string PutTogether(const std::string& cards) {
  constexpr std::string_view kNext = "> <sprite";
  constexpr float kStep = 1.4f, kWidth = 4 * kStep;  // as multiples of the label's size
  // Counts the gaps between cards. With none, the loop below is skipped, so nothing is divided by
  // zero and the text comes back unchanged.
  int steps = 0;
  for (size_t i = cards.find(kNext); i != cards.npos; i = cards.find(kNext, i + 1)) ++steps;
  std::string text;
  size_t start = 0;
  for (int step = 1; step <= steps; ++step) {
    size_t end = cards.find(kNext, start);
    // Five cards make 4 steps of 1.4, the last at 5.6. Nine make 8 steps of 5.6 / 8 = 0.7, and the
    // last is at 5.6 again.
    text += cards.substr(start, end - start) + fmt::format("><pos={:.3f}>", std::min(kStep, kWidth / steps) * step);
    // Skips the bracket, already written above, and the space, which the position tag replaces.
    start = end + 2;
  }
  return text + cards.substr(start);
}

}  // namespace

void PlayerActionGameLogTableViewCell::Describe(Engine::Fields& fields) {
  fields("bubble", _bubble);
  fields("pearl", _pearl);
  fields("name", _playerNameLabel);
  fields("action", _playerActionLabel);
  fields("pass", _pass);
  fields("quietName", _quietName);
  fields("quietBubble", _quietBubble);
}

void PlayerActionGameLogTableViewCell::Setup(const RulesEngine::GameLog::Item& item) {
  auto& binder = *TessivarApplicationDelegate::Instance()->assetBinder;
  bool isPass = item.PlayerAction.empty();
  auto bubble = binder.ChatBubbleColor(item.PlayerColor);
  if (isPass) bubble.a = _quietBubble;
  _bubble->SetColor(bubble);
  _pearl->SetSprite(binder.ScoringBall(item.PlayerColor));
  _playerNameLabel->Show("GameLog.PlayerName.Format", item.PlayerName);
  _playerNameLabel->Owner().Find<Engine::Label>()->SetColor(isPass ? _quietName : binder.Tint(item.PlayerColor));
  _playerActionLabel->SetText(PutTogether(item.PlayerAction));
  // Set for both outcomes, because a reused cell may have shown a pass before.
  _pass->SetActive(isPass);
}

void EndOfSetGameLogTableViewCell::Describe(Engine::Fields& fields) {
  fields("winner", _winnerLabel);
  fields("loser", _loserLabel);
}

void EndOfSetGameLogTableViewCell::Setup(const RulesEngine::GameLog::Item& item) {
  _winnerLabel->Show("GameLog.Winner.Format", item.WinnerName);
  _loserLabel->Show("GameLog.Loser.Format", item.LoserName);
}

}  // namespace Tessivar
