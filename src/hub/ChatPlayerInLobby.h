#pragma once

#include "foundation/screen/LocalizedText.h"

namespace Tessivar {

// Says how many players are in the lobby.
class ChatPlayerInLobby : public Engine::Component {
 public:
  void UpdateText(int32_t playerCount);
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnEnabled() override;

 private:
  std::string _localizationKeySingle, _localizationKeyPlural;
  Engine::Ref<LocalizedText> _text;
};

}  // namespace Tessivar
