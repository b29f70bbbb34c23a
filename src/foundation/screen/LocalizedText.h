#pragma once

#include <string>

#include "engine/scene/Component.h"
#include "engine/text/Label.h"
#include "foundation/LocalizationManager.h"

namespace Tessivar {

// Keeps the label beside it showing one text in the user's language.
class LocalizedText : public Engine::Component {
 public:
  const std::string& Key() const { return _key; }
  void SetKey(std::string key);

  void Describe(Engine::Fields& fields) override;

 protected:
  void OnCreated() override { FindLabel(); }
  void OnEnabled() override;

 private:
  void FindLabel();
  void OnLanguageChanged(LocalizationManager& manager);
  void UpdateDisplayedText(std::string text);

  std::string _key;
  Engine::Ref<Engine::Label> _label;
  bool _isInit = false;
};

}  // namespace Tessivar
