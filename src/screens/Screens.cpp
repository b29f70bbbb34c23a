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
  ComponentRegistry::Add<TessivarApplicationDelegate>("TessivarApplicationDelegate");
  ComponentRegistry::Add<CardController>("CardController");
  ComponentRegistry::Add<CardCornerMeshManager>("CardCornerMeshManager");
  ComponentRegistry::Add<CardFrameMeshManager>("CardFrameMeshManager");
  ComponentRegistry::Add<CardSelectable>("CardSelectable");
  ComponentRegistry::Add<CardFocusable>("CardFocusable");
  ComponentRegistry::Add<CardSelector>("CardSelector");
  ComponentRegistry::Add<CardAnimationLayer>("CardAnimationLayer");
  ComponentRegistry::Add<CardAnimationsController>("CardAnimationsController");
  ComponentRegistry::Add<HandDisplay>("HandDisplay");
  ComponentRegistry::Add<HandLayout>("HandLayout");
  ComponentRegistry::Add<PlayerController>("PlayerController");
  ComponentRegistry::Add<PlayerClockController>("PlayerClockController");
  ComponentRegistry::Add<GameTurnIndicatorController>("GameTurnIndicatorController");
  ComponentRegistry::Add<GameScreen>("GameScreen");
  ComponentRegistry::Add<BackMenu>("BackMenu");
  ComponentRegistry::Add<LocalGameActionsController>("LocalGameActionsController");
  ComponentRegistry::Add<LocalPlayerMessageController>("LocalPlayerMessageController");
  ComponentRegistry::Add<PassAndPlayTurnController>("PassAndPlayTurnController");
  ComponentRegistry::Add<EndOfSetPopup>("EndOfSetPopup");
  ComponentRegistry::Add<EndOfTurnPopup>("EndOfTurnPopup");
  ComponentRegistry::Add<EndOfGamePopup>("EndOfGamePopup");
  ComponentRegistry::Add<PassPopup>("PassPopup");
  ComponentRegistry::Add<ScoringTablePopup>("ScoringTablePopup");
  ComponentRegistry::Add<ScoreDetails>("ScoreDetails");
  ComponentRegistry::Add<ScoreLine>("ScoreLine");
  ComponentRegistry::Add<ScoreBall>("ScoreBall");
  ComponentRegistry::Add<ScorePodium>("ScorePodium");
  ComponentRegistry::Add<PodiumPlayer>("PodiumPlayer");
  ComponentRegistry::Add<GameLogContentController>("GameLogContentController");
  ComponentRegistry::Add<PlayerActionGameLogTableViewCell>("PlayerActionGameLogTableViewCell");
  ComponentRegistry::Add<QuickRulesContentController>("QuickRulesContentController");
  ComponentRegistry::Add<UserColored>("UserColored");
  ComponentRegistry::Add<EndOfSetGameLogTableViewCell>("EndOfSetGameLogTableViewCell");
  ComponentRegistry::Add<EndOfTurnGameLogTableViewCell>("EndOfTurnGameLogTableViewCell");
  ComponentRegistry::Add<EndOfGameGameLogTableViewCell>("EndOfGameGameLogTableViewCell");

  ComponentRegistry::Add<MainScreen>("MainScreen");
  ComponentRegistry::Add<MainScreenCanvas>("MainScreenCanvas");
  ComponentRegistry::Add<RollBar>("RollBar");
  ComponentRegistry::Add<SplashScreen>("SplashScreen");

  ComponentRegistry::Add<CreditDisplayerManager>("CreditDisplayerManager");
  ComponentRegistry::Add<RichTextHyperlink>("RichTextHyperlink");
  ComponentRegistry::Add<RulesBookManager>("RulesBookManager");
  ComponentRegistry::Add<RulesDisplayerManager>("RulesDisplayerManager");
  ComponentRegistry::Add<ScrollKeys>("ScrollKeys");
  ComponentRegistry::Add<SummaryDisplayerManager>("SummaryDisplayerManager");

  ComponentRegistry::Add<AnimationSpeedToggle>("AnimationSpeedToggle");
  ComponentRegistry::Add<FullScreenToggle>("FullScreenToggle");
  ComponentRegistry::Add<LanguageToggle>("LanguageToggle");
  ComponentRegistry::Add<MusicSlider>("MusicSlider");
  ComponentRegistry::Add<SettingsAvatar>("SettingsAvatar");
  ComponentRegistry::Add<SettingsColorButton>("SettingsColorButton");
  ComponentRegistry::Add<SettingsCustomSlider>("SettingsCustomSlider");
  ComponentRegistry::Add<SettingsManager>("SettingsManager");
  ComponentRegistry::Add<SfxSlider>("SfxSlider");

  ComponentRegistry::Add<SlideTutorial>("SlideTutorial");
  ComponentRegistry::Add<SlideTutorialChained>("SlideTutorialChained");
  ComponentRegistry::Add<SlideTutorialChainedGameSet>("SlideTutorialChainedGameSet");
  ComponentRegistry::Add<SlideTutorialChainedGameSetAndTurn>("SlideTutorialChainedGameSetAndTurn");
  ComponentRegistry::Add<SlideTutorialChainedGameSetAndTurnAndHand>("SlideTutorialChainedGameSetAndTurnAndHand");
  ComponentRegistry::Add<SlideTutorialChainedGameSetAndTurnAndPlayer>("SlideTutorialChainedGameSetAndTurnAndPlayer");
  ComponentRegistry::Add<SlideTutorialChainedTsvr>("SlideTutorialChainedTsvr");
  ComponentRegistry::Add<SlideTutorialEndSetAnimation>("SlideTutorialEndSetAnimation");
  ComponentRegistry::Add<SlideTutorialGameSet>("SlideTutorialGameSet");
  ComponentRegistry::Add<SlideTutorialGameTime>("SlideTutorialGameTime");
  ComponentRegistry::Add<SlideTutorialGameTimeAndPlayer>("SlideTutorialGameTimeAndPlayer");
  ComponentRegistry::Add<SlideTutorialOpen>("SlideTutorialOpen");
  ComponentRegistry::Add<SlideTutorialTsvr>("SlideTutorialTsvr");
  ComponentRegistry::Add<TutorialCards>("TutorialCards");

  ComponentRegistry::Add<AvatarController>("AvatarController");
  ComponentRegistry::Add<AvatarSelector>("AvatarSelector");
  ComponentRegistry::Add<GameSetupPlayerSlotsLayout>("GameSetupPlayerSlotsLayout");
  ComponentRegistry::Add<LocalGameSetupCanvas>("LocalGameSetupCanvas");
  ComponentRegistry::Add<LocalGameSetupController>("LocalGameSetupController");
  DataAsset::Register<AssetBinder>("AssetBinder");
  DataAsset::Register<CardSkin>("CardSkin");
}

}  // namespace Tessivar
