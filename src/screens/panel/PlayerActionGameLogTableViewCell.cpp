/*
 * Fills a log line from one item, where an empty action means a pass and turns the line quiet.
 */
#include "screens/panel/PlayerActionGameLogTableViewCell.h"

#include "engine/scene/Fields.h"
#include "screens/application/TessivarApplicationDelegate.h"

namespace Tessivar {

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
  // Changes a copy, so only this bubble fades, by default to an alpha of 0.16.
  if (isPass) bubble.a = _quietBubble;
  _bubble->SetColor(bubble);
  _pearl->SetSprite(binder.ScoringBall(item.PlayerColor));
  _playerNameLabel->Show("GameLog.PlayerName.Format", item.PlayerName);
  _playerNameLabel->Owner().Find<Engine::Label>()->SetColor(isPass ? _quietName : binder.Tint(item.PlayerColor));
  _playerActionLabel->SetText(item.PlayerAction);
  // Set either way, so that a cell that is set up again for a played hand loses the mark of an
  // earlier pass.
  _pass->SetActive(isPass);
}

}  // namespace Tessivar
