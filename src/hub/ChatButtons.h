#pragma once

#include <optional>

#include "engine/scene/Template.h"
#include "foundation/screen/LocalizedText.h"
#include "hub/ChatInterpreters.h"
#include "ui/PointerOver.h"

namespace Tessivar {

// Sends a little face.
class ChatSmileyButton : public Engine::Component {
 public:
  std::string SmileyText;
  void Send();
  void Describe(Engine::Fields& fields) override;
};

// Sends a ready sentence, and shows its short form.
class ChatCodeButton : public Engine::Component {
 public:
  void SetData(const PremadeSentenceData::CodeLinkData& data);
  void Send();
  void Describe(Engine::Fields& fields) override;

 private:
  Engine::Ref<LocalizedText> _textField;
  std::optional<PremadeSentenceData::CodeLinkData> _codeLinkData;
};

// Makes a button for each ready sentence, as its own children.
class ChatCodeSystem : public Engine::Component {
 public:
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnCreated() override;

 private:
  Engine::Asset<PremadeSentenceData> _data;
  Engine::Template<ChatCodeButton> _childModel;
  Engine::Ref<PointerOverSystem> _pointerSystem;  // which they keep open, if they lie in one
};

}  // namespace Tessivar
