#include "ui/UserInterface.h"

#include "engine/scene/ComponentRegistry.h"
#include "foundation/CoreApplication.h"
#include "foundation/QlorTester.h"
#include "ui/AlertController.h"
#include "ui/AnimationManager.h"
#include "ui/AudioManager.h"
#include "ui/InterfaceSkin.h"
#include "ui/InterfaceSwitcher.h"
#include "ui/Modifiers.h"
#include "ui/PointerOver.h"
#include "ui/PopUp.h"
#include "ui/ResponsivePopUp.h"
#include "ui/ResponsiveText.h"
#include "ui/RoomAboveKeyboard.h"
#include "ui/Scaling.h"
#include "ui/ScreenKeyboard.h"
#include "ui/SmallMotions.h"
#include "ui/StatusWidgets.h"
#include "ui/TableView.h"
#include "ui/UINavigationManager.h"

namespace Tessivar {

using Engine::ComponentRegistry;
using Engine::DataAsset;

void RegisterUserInterface() {
  ComponentRegistry::Add<UINavigationManager>("UINavigationManager");
  ComponentRegistry::Add<FocusableLayer>("FocusableLayer");
  ComponentRegistry::Add<Focusable>("Focusable");
  ComponentRegistry::Add<TableView>("TableView");
  ComponentRegistry::Add<TableViewCell>("TableViewCell");
  ComponentRegistry::Add<AlertController>("AlertController");
  ComponentRegistry::Add<AlertControllerButton>("AlertControllerButton");
  ComponentRegistry::Add<ResponsivePopUp>("ResponsivePopUp");
  ComponentRegistry::Add<PopUp>("PopUp");
  ComponentRegistry::Add<RoomAboveKeyboard>("RoomAboveKeyboard");
  ComponentRegistry::Add<RectModifier>("RectModifier");
  ComponentRegistry::Add<LayoutGroupModifier>("LayoutGroupModifier");
  ComponentRegistry::Add<LabelModifier>("LabelModifier");
  ComponentRegistry::Add<ObjectModifier>("ObjectModifier");
  ComponentRegistry::Add<ImageModifier>("ImageModifier");
  ComponentRegistry::Add<ResponsiveFont>("ResponsiveFont");
  ComponentRegistry::Add<FontSizeHomogenizer>("FontSizeHomogenizer");
  ComponentRegistry::Add<SafeAreaRect>("SafeAreaRect");
  ComponentRegistry::Add<ScreenPart>("ScreenPart");
  ComponentRegistry::Add<AboveKeyboard>("AboveKeyboard");
  ComponentRegistry::Add<ScalerHelper>("ScalerHelper");
  ComponentRegistry::Add<FitInParentScaler>("FitInParentScaler");
  ComponentRegistry::Add<AspectRatioImageWatcher>("AspectRatioImageWatcher");
  ComponentRegistry::Add<InterfaceSwitcher>("InterfaceSwitcher");
  ComponentRegistry::Add<AnimationManager>("AnimationManager");
  ComponentRegistry::Add<AudioManager>("AudioManager");
  ComponentRegistry::Add<Utils::AutoRotate>("FixedAutoRotate");
  ComponentRegistry::Add<AutoRotate>("AutoRotate");
  ComponentRegistry::Add<RoutineHelp>("RoutineHelp");
  ComponentRegistry::Add<BackSideCulling>("BackSideCulling");
  ComponentRegistry::Add<StatusButton>("StatusButton");
  ComponentRegistry::Add<StatusButtonCycle>("StatusButtonCycle");
  ComponentRegistry::Add<StatusObject>("StatusObject");
  ComponentRegistry::Add<ToggleButton>("ToggleButton");
  ComponentRegistry::Add<PointerOverSystem>("PointerOverSystem");
  ComponentRegistry::Add<PointerOverItem>("PointerOverItem");
  DataAsset::Register<AudioAssets>("AudioAssets");
  DataAsset::Register<InterfaceSkin>("InterfaceSkin");

  auto& factories = CoreApplication::Factories();
  factories.uiNavigationManager = ComponentFactory<UINavigationManager>::Make();
  factories.focusableLayer = ComponentFactory<FocusableLayer>::Make();
  factories.interfaceSkin = [](DataAsset& asset) { return dynamic_cast<InterfaceSkin*>(&asset); };
  factories.copyInterfaceSkin = [](DataAsset& asset) -> std::shared_ptr<DataAsset> {
    return std::make_shared<InterfaceSkin>(dynamic_cast<InterfaceSkin&>(asset));
  };
  QlorTester::SetAlertPresenter([](const std::string& title, const std::string& message) {
    if (!CoreApplication::HasInstance()) return;
    AlertController::InstantiateAlertController(title, message).AddAction("Ok", AlertController::ButtonStyle::Default);
  });
}

}  // namespace Tessivar
