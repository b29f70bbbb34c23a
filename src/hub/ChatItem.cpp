/*
 * Fills a row of the chat and fits its bubble to the words. SetText and a resize of the row both
 * end in FitBubble, while ComputePreferredHeight measures a text in the same room without showing
 * it.
 */
#include "hub/ChatItem.h"

#include <algorithm>
#include <cmath>

#include "engine/layout/LayoutElement.h"
#include "engine/scene/Fields.h"

namespace Tessivar {

void ChatItem::Describe(Engine::Fields& fields) {
  fields("playerName", _playerName);
  fields("dateTime", _dateTime);
  fields("text", _text);
  fields("header", _header);
  fields("footer", _footer);
  fields("bubble", _bubble);
}

void ChatItem::SetText(const std::string& message, const std::string& time, const std::string& senderName) {
  _playerName->SetText(senderName);
  _dateTime->SetText(time);
  _dateTime->Owner().Find<Engine::LayoutElement>()->SetMinWidth(_dateTime->PreferredSize().x);  // a long name gives way
  _text->SetText(message);
  FitBubble();
}

// Both size deltas are added, so negative ones act as insets: a row of 400 with the bubble at -80
// and the text at -20 leaves 300.
float ChatItem::RoomForText(float width) const {
  return width + _widest.value_or(_bubble->Transform().SizeDelta().x) + _text->Transform().SizeDelta().x;
}

float ChatItem::ComputePreferredHeight(const std::string& text, float width) {
  return _text->PreferredSizeOf(text, RoomForText(width)).y + _header->Transform().Size().y +
         _footer->Transform().Size().y;
}

void ChatItem::FitBubble() {
  auto& bubble = _bubble->Transform();
  // SetWidth below changes the size delta, so the template's value is kept the first time;
  // otherwise each fit would start from the result of the last.
  if (!_widest) _widest = bubble.SizeDelta().x;
  float room = RoomForText(Transform().Size().x), margins = -_text->Transform().SizeDelta().x;
  auto* names = _header->Find<Engine::LayoutSource>();
  float needed = std::max(std::ceil(_text->PreferredSize(room).x) + margins,
                          names ? std::ceil(names->WishedSize(Engine::kHorizontal).preferred) : 0);
  bubble.SetWidth(std::min(needed, room + margins));
}

}  // namespace Tessivar
