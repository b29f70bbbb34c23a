#pragma once

#include "screens/reading/RulesDisplayerManager.h"

namespace Tessivar {

// The table of contents: a line for each chapter. The open one is marked; up and down open its neighbours.
class SummaryDisplayerManager : public RulesDisplayerManager, public Engine::ArrowHandler {
 public:
  // Marks the first line that has the id in it.
  void UpdateSummary(const std::string& id);

  void SetPageContent(const std::string& content) override;
  bool OnArrow(Engine::Vec2 way) override;
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnCreated() override;
  void OnLanguageChanged(LocalizationManager& manager) override;

 private:
  Engine::Color _highlightedChapter;
  std::string _cursorSpriteTag, _cursorOpeningColorTag;
  std::string _cleanSummaryPageContent;  // without the mark
  std::string _lastId;
};

}  // namespace Tessivar
