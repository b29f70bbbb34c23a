#pragma once

#include "controller/GameLog.h"
#include "engine/drawing/Image.h"
#include "foundation/screen/LocalizedText.h"
#include "ui/TableView.h"

namespace Tessivar {

// The line of the game log about what a player played, gave, or passed.
class PlayerActionGameLogTableViewCell : public TableViewCell {
 public:
  void Setup(const RulesEngine::GameLog::Item& item);
  void Describe(Engine::Fields& fields) override;

 private:
  Engine::Ref<Engine::Image> _bubble, _pearl;
  Engine::Ref<LocalizedText> _playerNameLabel;
  Engine::Ref<Engine::Label> _playerActionLabel;
  Engine::Ref<Engine::Object> _pass;  // in place of an action
  Engine::Color _quietName;           // of who passes
  float _quietBubble = 0.16f;
};

// About a finished set.
class EndOfSetGameLogTableViewCell : public TableViewCell {
 public:
  void Setup(const RulesEngine::GameLog::Item& item);
  void Describe(Engine::Fields& fields) override;

 private:
  Engine::Ref<LocalizedText> _winnerLabel, _loserLabel;
};

// Those about the end of a trick and of the game say the same each time.
class EndOfTurnGameLogTableViewCell : public TableViewCell {};
class EndOfGameGameLogTableViewCell : public TableViewCell {};

}  // namespace Tessivar
