#include "screens/popups/GameLogTableViewCells.h"

#include "engine/core/WithoutTags.h"
#include "engine/scene/Fields.h"
#include "foundation/CoreApplication.h"
#include "foundation/FormatText.h"

namespace Tessivar {

void EndOfSetGameLogTableViewCell::Describe(Engine::Fields& fields) {
  fields("winner", _winnerLabel);
  fields("loser", _loserLabel);
}

void EndOfSetGameLogTableViewCell::OnEnabled() {
  WhileEnabled(CoreApplication::Instance()->LocalizationManager()->OnLanguageChanged.Subscribe(
      this, &EndOfSetGameLogTableViewCell::OnLanguageChanged));
}

void EndOfSetGameLogTableViewCell::Setup(const RulesEngine::GameLog::Item& item) {
  _winnerName = item.WinnerName;
  _loserName = item.LoserName;
  UpdateLabels();
}

void EndOfSetGameLogTableViewCell::UpdateLabels() {
  auto& texts = *CoreApplication::Instance()->LocalizationManager();
  auto format = [&texts](const char* key, const std::string& name) {
    return FormatText(texts.GetLocalizedText(key), Engine::WithoutTags(name));
  };
  _winnerLabel->SetText(format("GameLog.Winner.Format", _winnerName));
  _loserLabel->SetText(format("GameLog.Loser.Format", _loserName));
}

}  // namespace Tessivar
