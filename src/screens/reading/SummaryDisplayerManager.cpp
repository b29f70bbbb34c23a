/*
 * Marks the open chapter's line with a sprite and a colour, and steps to the neighbouring chapters
 * through the label's links. Marks are always built from the clean text, so they don't pile up.
 * Stepping only raises the link event; the mark moves once UpdateSummary is called with the new
 * id.
 */
#include "screens/reading/SummaryDisplayerManager.h"

#include <algorithm>

#include "engine/scene/Fields.h"
#include "foundation/ColorExtension.h"

namespace Tessivar {

namespace {

constexpr auto kCursorClosingColorTag = "</color>";

std::string LineWith(const std::string& id, const std::string& text) {
  constexpr auto kEnds = "\r\n";
  auto at = text.find(id);
  if (at == text.npos) return "";
  // For the text "a\nbc\nd" and the id "b", at is 2 and before is 1, so the line runs from 2 up to
  // the break at 4: "bc". The last line has no break after it, so its end is the text's size.
  auto before = text.find_last_of(kEnds, at);
  auto start = before == text.npos ? 0 : before + 1;
  return text.substr(start, std::min(text.find_first_of(kEnds, at), text.size()) - start);
}

std::string ReplaceAll(std::string text, const std::string& old, const std::string& with) {
  // The search goes on behind the inserted text, which holds the old one itself and would
  // otherwise be found again without end.
  for (size_t at = text.find(old); at != text.npos; at = text.find(old, at + with.size())) {
    text.replace(at, old.size(), with);
  }
  return text;
}

}  // namespace

void SummaryDisplayerManager::Describe(Engine::Fields& fields) {
  RulesDisplayerManager::Describe(fields);
  fields("highlightedChapter", _highlightedChapter);
  fields("cursorSpriteTag", _cursorSpriteTag);
}

void SummaryDisplayerManager::OnCreated() {
  _cursorOpeningColorTag = "<color=#" + ColorExtension::ToHex(_highlightedChapter, false) + ">";
}

void SummaryDisplayerManager::SetPageContent(const std::string& content) {
  // UpdateSummary sends marked text through here too, so only the first content after a clear is
  // kept as the clean one.
  if (_cleanSummaryPageContent.empty()) _cleanSummaryPageContent = content;
  RulesDisplayerManager::SetPageContent(content);
}

void SummaryDisplayerManager::UpdateSummary(const std::string& id) {
  _lastId = id;
  auto line = LineWith(id, _cleanSummaryPageContent);
  auto marked = _cursorSpriteTag + _cursorOpeningColorTag + line + kCursorClosingColorTag;
  SetPageContent(line.empty() ? _cleanSummaryPageContent : ReplaceAll(_cleanSummaryPageContent, line, marked));
}

bool SummaryDisplayerManager::OnArrow(Engine::Vec2 way) {
  auto& chapters = Text().Links();
  auto open = std::find(chapters.begin(), chapters.end(), _lastId);
  bool isLast = open == (way.y > 0 ? chapters.begin() : chapters.end() - 1);
  if (way.y == 0 || open == chapters.end() || isLast) return false;
  // A positive y goes to the chapter before. The event takes the same way as a click on the link.
  Text().OnHyperlinkClicked(std::string(way.y > 0 ? *(open - 1) : *(open + 1)));
  return true;
}

void SummaryDisplayerManager::OnLanguageChanged(LocalizationManager& manager) {
  // Cleared before the reload, so that SetPageContent takes the text in the new language as the
  // clean one. The mark is then put back on the last chapter.
  _cleanSummaryPageContent.clear();
  RulesDisplayerManager::OnLanguageChanged(manager);
  UpdateSummary(_lastId);
}

}  // namespace Tessivar
