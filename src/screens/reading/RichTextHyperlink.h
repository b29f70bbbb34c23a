#pragma once

#include <string>

#include "engine/input/Handlers.h"
#include "engine/scene/Component.h"
#include "engine/text/RichLabel.h"

namespace Tessivar {

// Makes the links of the rich label beside it work: web addresses open in the browser, all others are told.
class RichTextHyperlink : public Engine::Component, public Engine::PressHandler {
 public:
  Engine::Event<std::string> OnHyperlinkClicked;  // with the link's id

  void SetContent(std::string content) { _text->SetText(std::move(content)); }
  const std::vector<std::string>& Links() const { return _text->Links(); }
  void SetFontSize(float fontSize) { _text->SetFontSize(fontSize); }

  void OnClicked(const Engine::Pointer& pointer) override;

 protected:
  void OnCreated() override;

 private:
  Engine::Ref<Engine::RichLabel> _text;
};

}  // namespace Tessivar
