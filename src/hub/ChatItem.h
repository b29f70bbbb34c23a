#pragma once

#include <optional>

#include "engine/text/Label.h"
#include "hub/IChatMessage.h"
#include "ui/TableView.h"

namespace Tessivar {

// A line of the chat in its bubble, which is as wide as its words need and at most as wide as the template says. The
// pivot of the bubble tells at which side it stays. Cells serve for others of the same name.
class ChatItem : public TableViewCell, public IChatMessage {
 public:
  std::string ReuseIdentifier() const override { return Owner().Name(); }
  void SetText(const std::string& message, const std::string& time, const std::string& senderName) override;
  float ComputePreferredHeight(const std::string& text, float width) override;
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnResized() override { FitBubble(); }

 private:
  // The width of a text in a row of that width.
  float RoomForText(float width) const;
  void FitBubble();

  Engine::Ref<Engine::Label> _playerName, _dateTime, _text;
  Engine::Ref<Engine::Object> _header, _footer, _bubble;
  std::optional<float> _widest;  // the bubble's size in the template, once it was changed
};

}  // namespace Tessivar
