/*
 * Shows one seat and rebuilds its player from stored values whenever an input changes one of them.
 * The callbacks write _playerName, _score, _bot, _colorType or _quenlorId and then call
 * ShowPlayer, which makes a new player and descriptor from these. Online state and turn go
 * straight to the PlayerController and aren't stored here.
 */
#include "sandbox/PlayerControllerTest.h"

#include "engine/scene/Fields.h"
#include "screens/application/TessivarApplicationDelegate.h"

namespace Tessivar {

using RulesEngine::PlayerDescriptor;
using PlayerType = PlayerDescriptor::PlayerType;

void PlayerControllerTest::Describe(Engine::Fields& fields) {
  fields("playerController", _playerController);
  fields("nameInputField", _nameInputField);
  fields("addScoreInputField", _addScoreInputField);
  fields("QuenlorId", _quenlorIdObject);
  fields("QuenlorIdInputField", _quenlorIdInputField);
  fields("OnIsBotClicked", &PlayerControllerTest::OnIsBotClicked);
  fields("OnIsOnlineClicked", &PlayerControllerTest::OnIsOnlineClicked);
  fields("OnIsCurrentPlayerClicked", &PlayerControllerTest::OnIsCurrentPlayerClicked);
  fields("OnBlueClicked", &PlayerControllerTest::OnBlueClicked);
  fields("OnGreenClicked", &PlayerControllerTest::OnGreenClicked);
  // The orange button chooses ColorType::Yellow.
  fields("OnOrangeClicked", &PlayerControllerTest::OnOrangeClicked);
  fields("OnPurpleClicked", &PlayerControllerTest::OnPurpleClicked);
  fields("OnNameChanged", &PlayerControllerTest::OnNameChanged);
  fields("OnAddScoreChanged", &PlayerControllerTest::OnAddScoreChanged);
  fields("OnQuenlorIdChanged", &PlayerControllerTest::OnQuenlorIdChanged);
}

// The id input is hidden for a bot and the id is forgotten, so switching back to a human starts
// with id 0.
void PlayerControllerTest::OnIsBotClicked(bool value) {
  _quenlorIdObject->SetActive(!value);
  _bot = value;
  if (value) _quenlorId = 0;
  ShowPlayer();
}

void PlayerControllerTest::ChooseColor(ColorType color, bool isChosen) {
  // A colour that is switched off reports false. Ignoring that leaves the redraw to the colour
  // that is switched on.
  if (!isChosen) return;
  _colorType = color;
  ShowPlayer();
}

// Writing also ends when the field, empty by then, is left.
void PlayerControllerTest::OnNameChanged(const std::string& name) {
  if (name.empty()) return;
  _playerName = name;
  _nameInputField->SetTextSilently("");
  ShowPlayer();
}

void PlayerControllerTest::OnAddScoreChanged(const std::string& addScore) {
  // The number replaces _score rather than adding to it. As ShowPlayer gives it once to a new
  // player, entering 10 and then 5 shows 5 added points, not 15.
  bool isNumber = Engine::ParseField(addScore, _score);
  _addScoreInputField->SetTextSilently("");
  if (isNumber) ShowPlayer();
}

void PlayerControllerTest::OnQuenlorIdChanged(const std::string& newId) {
  bool isNumber = Engine::ParseField(newId, _quenlorId);
  _quenlorIdInputField->SetTextSilently("");
  if (isNumber) ShowPlayer();
}

// The seat takes a new player for somebody whose turn it isn't.
void PlayerControllerTest::ShowPlayer() {
  auto player = std::make_shared<RulesEngine::Player>(nullptr, _playerName);
  player->UpdateWithAddedPoints(_score);
  // A bot's descriptor has a fixed name and id; _playerName still goes to the player itself.
  auto descriptor = _bot ? std::make_shared<PlayerDescriptor>(PlayerType::Buffalo, "Buffalo", -1)
                         : std::make_shared<PlayerDescriptor>(PlayerType::Human, Owner().Name(), _quenlorId);
  auto& palette = TessivarApplicationDelegate::Instance()->PlayerColorPalette();
  // Has to be read before the new data is set, so that the turn can be put back afterwards.
  bool isCurrentPlayer = _playerController->IsCurrentPlayer();
  _playerController->SetPlayerGameData({player, descriptor, palette.ColorByType(_colorType)});
  _playerController->SetIsCurrentPlayer(isCurrentPlayer);
}

}  // namespace Tessivar
