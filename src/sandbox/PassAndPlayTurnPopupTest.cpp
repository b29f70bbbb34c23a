/*
 * Opens the turn popup for a player made up from three input fields, at the start and again
 * whenever DisplayPassAndPlayTurnPopup is called. A name is required, and an alert takes the
 * popup's place without one. Points and card count fall back to 0 when their text can't be read.
 */
#include "sandbox/PassAndPlayTurnPopupTest.h"

#include <algorithm>

#include "engine/scene/Fields.h"
#include "foundation/Text.h"
#include "screens/application/TessivarApplicationDelegate.h"
#include "ui/AlertController.h"

namespace Tessivar {

using RulesEngine::PlayerDescriptor;

namespace {

// None for what is no number.
uint32_t NumberIn(const Engine::InputField& input) {
  // Starts at 0 because the result of ParseField is ignored here.
  uint32_t number = 0;
  Engine::ParseField(input.Text(), number);
  return number;
}

}  // namespace

void PassAndPlayTurnPopupTest::Describe(Engine::Fields& fields) {
  fields("passAndPlayTurnPopupTemplate", _passAndPlayTurnPopupTemplate);
  fields("playerNameInput", _playerNameInput);
  fields("playerScoreInput", _playerScoreInput);
  fields("playerCardCountInput", _playerCardCountInput);
  fields("DisplayPassAndPlayTurnPopup", &PassAndPlayTurnPopupTest::DisplayPassAndPlayTurnPopup);
}

void PassAndPlayTurnPopupTest::DisplayPassAndPlayTurnPopup() {
  // A name field that isn't set counts as an empty name. The other two fields are used unchecked
  // and have to be set.
  auto name = _playerNameInput ? _playerNameInput->Text() : "";
  if (name.empty()) {
    auto& alert =
        AlertController::InstantiateAlertController("Missing player name", "You must provide a player name first.");
    return alert.AddAction(Text("Standard.Alert.Ok"), AlertController::ButtonStyle::Default);
  }
  auto player = std::make_shared<RulesEngine::Player>(nullptr, name);
  player->UpdateWithAddedPoints(NumberIn(*_playerScoreInput));
  auto& cards = _gamebox.Cards();
  // The hand gets the first cards of the box, not random ones. The cap keeps the end iterator
  // inside the box, so a count larger than the box gives the whole box.
  size_t count = std::min<size_t>(NumberIn(*_playerCardCountInput), cards.size());
  player->Hand().AddCards(RulesEngine::CardList(cards.begin(), cards.begin() + static_cast<ptrdiff_t>(count)), true);

  auto* popup = _passAndPlayTurnPopupTemplate.Open();
  // Open may give no popup; the player made above is then dropped.
  if (!popup) return;
  auto& palette = TessivarApplicationDelegate::Instance()->PlayerColorPalette();
  auto descriptor = std::make_shared<PlayerDescriptor>(PlayerDescriptor::PlayerType::Human, name, 5);
  popup->Init({player, descriptor, palette.ColorByType(PlayerColor::ColorType::Blue)}, nullptr);
}

}  // namespace Tessivar
