#pragma once

#include <string>
#include <vector>

#include "engine/scene/Component.h"
#include "engine/text/Label.h"
#include "foundation/Text.h"

namespace Tessivar {

// Keeps the label beside it showing one text in the user's language. Data give the key; code shows what has arguments:
//
//   _winner->Show("EndOfTurnPopup.Winner.Format", player.Name());
//
// Without a key it leaves the label alone.
class LocalizedText : public Engine::Component {
 public:
  // The arguments take the places {0}, {1}, ... of the text. Tags in them are shown as they stand, except in Markup.
  template <class... Arguments>
  void Show(std::string key, const Arguments&... arguments) {
    _key = std::move(key);
    _arguments = {TextArgument(arguments)...};
    Refresh();
  }

  const std::string& Key() const { return _key; }
  void SetKey(std::string key) { Show(std::move(key)); }

  void Describe(Engine::Fields& fields) override;

 protected:
  void OnCreated() override { FindLabel(); }
  void OnEnabled() override;

 private:
  void FindLabel();
  void Refresh();
  void OnLanguageChanged(const LocalizationManager& manager);
  void UpdateDisplayedText(std::string text);

  std::string _key;
  std::vector<std::string> _arguments;
  Engine::Ref<Engine::Label> _label;
  bool _isInit = false;
};

}  // namespace Tessivar
