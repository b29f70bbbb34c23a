/*
 * Seats one human player in the first colour of the palette and steps that player through the
 * kinds of player. The descriptor is made once and then changed in place, with no new Init after a
 * step. OnStarted() has to run before the handlers, because it creates the descriptor they work
 * on.
 */
#include "sandbox/AvatarControllerTest.h"

#include "engine/scene/Fields.h"
#include "screens/application/TessivarApplicationDelegate.h"

namespace Tessivar {

using RulesEngine::PlayerDescriptor;
using PlayerType = PlayerDescriptor::PlayerType;

void AvatarControllerTest::Describe(Engine::Fields& fields) {
  fields("avatarController", _avatarController);
  fields("editNicknameToggle", _editNicknameToggle);
  fields("selectableToggle", _selectableToggle);
  fields("OnPlayerButon", &AvatarControllerTest::OnPlayerButon);
  fields("OnEmptyButon", &AvatarControllerTest::OnEmptyButon);
  fields("OnNextPlayerType", &AvatarControllerTest::OnNextPlayerType);
  fields("OnPreviousPlayerType", &AvatarControllerTest::OnPreviousPlayerType);
  fields("OnNextColor", &AvatarControllerTest::OnNextColor);
  fields("OnPreviousColor", &AvatarControllerTest::OnPreviousColor);
  fields("OnEditNameToggle", &AvatarControllerTest::OnEditNameToggle);
  fields("OnSelectableToggle", &AvatarControllerTest::OnSelectableToggle);
}

void AvatarControllerTest::OnStarted() {
  _editNicknameToggle->SetOnSilently(true);
  _selectableToggle->SetOnSilently(true);
  _playerDescriptor = std::make_shared<PlayerDescriptor>(PlayerType::Human, "Player", 0);
  _playerColor = TessivarApplicationDelegate::Instance()->PlayerColorPalette().ColorAtIndex(0);
  // Passes the descriptor and the colour to Init, so both must be set by now.
  OnPlayerButon();
  _avatarController->SetEditable(true);
  _avatarController->SetSelectable(true);
}

// The seat follows its player.
void AvatarControllerTest::StepPlayerType(int step) {
  // The cycle relies on Unknown having the lowest value and Tutorial the highest, without gaps
  // between them.
  constexpr int kFirst = static_cast<int>(PlayerType::Unknown);
  constexpr int kCount = static_cast<int>(PlayerType::Tutorial) - kFirst + 1;
  int place = static_cast<int>(_playerDescriptor->PublicType()) - kFirst + step;
  // Adding kCount first keeps a step back from going negative: from place 0, -1 becomes kCount -
  // 1, the last kind. A step past the end gives kCount, which wraps to 0.
  _playerDescriptor->SetPublicType(static_cast<PlayerType>((place + kCount) % kCount + kFirst));
}

}  // namespace Tessivar
