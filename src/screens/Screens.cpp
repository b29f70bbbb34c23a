/*
 * Registers the components of the application's screens, and two kinds of data assets, with the
 * engine. The blank lines part them into groups, roughly along the folders of the headers. Nothing
 * is created here and no call uses the result of another. Several types arrive through a header
 * with another name, so an include that looks needless may still be the one that declares a
 * registered type.
 */
#include "screens/Screens.h"

#include "engine/scene/ComponentRegistry.h"
#include "screens/application/TessivarApplicationDelegate.h"
#include "screens/cards/CardSelector.h"
#include "screens/cards/HandLayout.h"
#include "screens/menu/MainScreenCanvas.h"
#include "screens/menu/RollBar.h"
#include "screens/menu/SplashScreen.h"
#include "screens/panel/GameLogContentController.h"
#include "screens/panel/QuickRulesContentController.h"
#include "screens/panel/UserColored.h"
#include "screens/reading/CreditDisplayerManager.h"
#include "screens/reading/RulesBookManager.h"
#include "screens/reading/ScrollKeys.h"
#include "screens/settings/SettingSlider.h"
#include "screens/settings/SettingsColorButton.h"
#include "screens/settings/SettingsManager.h"
#include "screens/settings/SettingsToggle.h"
#include "screens/setup/LocalGameSetupCanvas.h"
#include "screens/table/BackMenu.h"
#include "screens/table/GameScreen.h"
#include "screens/tutorial/SlideMoments.h"
#include "screens/tutorial/TutorialCards.h"

namespace Tessivar {

using Engine::ComponentRegistry;
using Engine::DataAsset;

void RegisterScreens() {
  ComponentRegistry::Add<TessivarApplicationDelegate>();
  // No header here is named after CardController; like HandDisplay and PlayerController below, it
  // is declared by way of the included ones.
  ComponentRegistry::Add<CardController>();
  ComponentRegistry::Add<CardCornerMeshManager>();
  ComponentRegistry::Add<CardFrameMeshManager>();
  ComponentRegistry::Add<CardSelectable>();
  ComponentRegistry::Add<CardFocusable>();
  ComponentRegistry::Add<CardSelector>();
  ComponentRegistry::Add<CardAnimationLayer>();
  ComponentRegistry::Add<CardAnimationsController>();
  // HandDisplayTest in the sandbox refers to this component, and CardSelectorTest to CardSelector
  // as well. Their scenes therefore need this function besides RegisterSandbox.
  ComponentRegistry::Add<HandDisplay>();
  ComponentRegistry::Add<HandLayout>();
  ComponentRegistry::Add<PlayerController>();
  ComponentRegistry::Add<PlayerClockController>();
  ComponentRegistry::Add<GameTurnIndicatorController>();
  ComponentRegistry::Add<GameScreen>();
  ComponentRegistry::Add<BackMenu>();
  ComponentRegistry::Add<LocalGameActionsController>();
  ComponentRegistry::Add<LocalPlayerMessageController>();
  ComponentRegistry::Add<PassAndPlayTurnController>();
  ComponentRegistry::Add<EndOfSetPopup>();
  ComponentRegistry::Add<EndOfTurnPopup>();
  ComponentRegistry::Add<EndOfGamePopup>();
  ComponentRegistry::Add<PassPopup>();
  ComponentRegistry::Add<ScoringTablePopup>();
  // The score board and the podium are components of their own, which lets the sandbox show them
  // without the popups.
  ComponentRegistry::Add<ScoreDetails>();
  ComponentRegistry::Add<ScoreLine>();
  ComponentRegistry::Add<ScoreBall>();
  ComponentRegistry::Add<ScorePodium>();
  ComponentRegistry::Add<PodiumPlayer>();
  ComponentRegistry::Add<GameLogContentController>();
  ComponentRegistry::Add<PlayerActionGameLogTableViewCell>();
  ComponentRegistry::Add<QuickRulesContentController>();
  ComponentRegistry::Add<UserColored>();
  ComponentRegistry::Add<EndOfSetGameLogTableViewCell>();
  ComponentRegistry::Add<EndOfTurnGameLogTableViewCell>();
  ComponentRegistry::Add<EndOfGameGameLogTableViewCell>();

  // The main menu and the splash screen start here.
  ComponentRegistry::Add<MainScreen>();
  ComponentRegistry::Add<MainScreenCanvas>();
  ComponentRegistry::Add<RollBar>();
  ComponentRegistry::Add<SplashScreen>();

  // Pages that are read: credits, rules book and the links in their texts.
  ComponentRegistry::Add<CreditDisplayerManager>();
  ComponentRegistry::Add<RichTextHyperlink>();
  ComponentRegistry::Add<RulesBookManager>();
  ComponentRegistry::Add<RulesDisplayerManager>();
  ComponentRegistry::Add<ScrollKeys>();
  ComponentRegistry::Add<SummaryDisplayerManager>();

  // One component for each kind of control in the settings, next to the manager.
  ComponentRegistry::Add<AnimationSpeedToggle>();
  ComponentRegistry::Add<FullScreenToggle>();
  ComponentRegistry::Add<LanguageToggle>();
  ComponentRegistry::Add<MusicSlider>();
  ComponentRegistry::Add<SettingsAvatar>();
  ComponentRegistry::Add<SettingsColorButton>();
  ComponentRegistry::Add<SettingsCustomSlider>();
  ComponentRegistry::Add<SettingsManager>();
  ComponentRegistry::Add<SfxSlider>();

  ComponentRegistry::Add<SlideTutorial>();
  ComponentRegistry::Add<SlideTutorialChained>();
  // Here the name is passed along as text, as for six others in this group. It repeats the C++
  // name letter for letter, and the compiler doesn't compare the two, so a renaming has to change
  // both.
  ComponentRegistry::Add<SlideTutorialChainedGameSet>("SlideTutorialChainedGameSet");
  ComponentRegistry::Add<SlideTutorialChainedGameSetAndTurn>("SlideTutorialChainedGameSetAndTurn");
  ComponentRegistry::Add<SlideTutorialChainedGameSetAndTurnAndHand>("SlideTutorialChainedGameSetAndTurnAndHand");
  ComponentRegistry::Add<SlideTutorialChainedGameSetAndTurnAndPlayer>("SlideTutorialChainedGameSetAndTurnAndPlayer");
  ComponentRegistry::Add<SlideTutorialChainedTsvr>();
  ComponentRegistry::Add<SlideTutorialEndSetAnimation>();
  ComponentRegistry::Add<SlideTutorialGameSet>("SlideTutorialGameSet");
  ComponentRegistry::Add<SlideTutorialGameTime>("SlideTutorialGameTime");
  ComponentRegistry::Add<SlideTutorialGameTimeAndPlayer>("SlideTutorialGameTimeAndPlayer");
  ComponentRegistry::Add<SlideTutorialOpen>();
  ComponentRegistry::Add<SlideTutorialTsvr>();
  ComponentRegistry::Add<TutorialCards>();

  // Avatars and the setup of a local game. AvatarController and AvatarSelector are registered
  // under these names; the sandbox's own test components have separate lines in RegisterSandbox.
  ComponentRegistry::Add<AvatarController>();
  ComponentRegistry::Add<AvatarSelector>();
  ComponentRegistry::Add<GameSetupPlayerSlotsLayout>();
  ComponentRegistry::Add<LocalGameSetupCanvas>();
  ComponentRegistry::Add<LocalGameSetupController>();
  // Data assets go to a registry of their own instead of the ComponentRegistry. CardSkin is such
  // an asset: HandDisplayTest holds it as an Engine::Asset, not as a reference to something in the
  // scene.
  DataAsset::Register<AssetBinder>();
  DataAsset::Register<CardSkin>();
}

}  // namespace Tessivar
