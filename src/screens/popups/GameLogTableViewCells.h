#pragma once

#include "controller/GameLog.h"
#include "engine/text/Label.h"
#include "foundation/LocalizationManager.h"
#include "ui/TableView.h"

namespace Tessivar {

// The line of the game log about a finished set.
class EndOfSetGameLogTableViewCell : public TableViewCell {
 public:
  void Setup(const RulesEngine::GameLog::Item& item);
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnEnabled() override;

 private:
  void UpdateLabels();
  void OnLanguageChanged(LocalizationManager&) { UpdateLabels(); }

  Engine::Ref<Engine::Label> _winnerLabel, _loserLabel;
  std::string _winnerName, _loserName;
};

// Those about the end of a trick and of the game say the same each time.
class EndOfTurnGameLogTableViewCell : public TableViewCell {};
class EndOfGameGameLogTableViewCell : public TableViewCell {};

}  // namespace Tessivar
