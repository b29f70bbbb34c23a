/*
 * Fills the log line of a finished set by putting the winner's and the loser's name into two
 * localized format texts.
 */
#include "screens/popups/GameLogTableViewCells.h"

#include "engine/scene/Fields.h"

namespace Tessivar {

void EndOfSetGameLogTableViewCell::Describe(Engine::Fields& fields) {
  fields("winner", _winnerLabel);
  fields("loser", _loserLabel);
}

void EndOfSetGameLogTableViewCell::Setup(const RulesEngine::GameLog::Item& item) {
  _winnerLabel->Show("GameLog.Winner.Format", item.WinnerName);
  _loserLabel->Show("GameLog.Loser.Format", item.LoserName);
}

}  // namespace Tessivar
