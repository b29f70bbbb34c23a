#pragma once

#include <string>

namespace Tessivar {

// What shows a line of the chat. Texts may have tags.
class IChatMessage {
 public:
  virtual ~IChatMessage() = default;
  virtual void SetText(const std::string& message, const std::string& time, const std::string& senderName) = 0;
  // Of the whole row, in a list of this width.
  virtual float ComputePreferredHeight(const std::string& text, float width) = 0;
};

}  // namespace Tessivar
