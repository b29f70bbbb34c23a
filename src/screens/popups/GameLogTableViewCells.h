#pragma once

#include "controller/GameLog.h"
#include "foundation/screen/LocalizedText.h"
#include "ui/TableView.h"

namespace Tessivar {

// The line of the game log about a finished set.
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
