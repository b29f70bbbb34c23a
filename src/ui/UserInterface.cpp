/*
 * Tells the engine and the foundation what the user interface has to offer. One function adds the
 * component types to ComponentRegistry and two data asset types to DataAsset, then fills factory
 * slots that CoreApplication keeps, and last gives QlorTester a way to show an alert. The lambdas
 * run later, on demand. They capture nothing, so they depend on no object that lives only during
 * this call.
 */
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
  ComponentRegistry::Add<UINavigationManager>();
  ComponentRegistry::Add<FocusableLayer>();
  ComponentRegistry::Add<Focusable>();
  ComponentRegistry::Add<TableView>();
  ComponentRegistry::Add<TableViewCell>();
  ComponentRegistry::Add<AlertController>();
  ComponentRegistry::Add<AlertControllerButton>();
  ComponentRegistry::Add<ResponsivePopUp>();
  ComponentRegistry::Add<PopUp>();
  ComponentRegistry::Add<RoomAboveKeyboard>();
  ComponentRegistry::Add<RectModifier>();
  ComponentRegistry::Add<LayoutGroupModifier>();
  ComponentRegistry::Add<LabelModifier>();
  ComponentRegistry::Add<ObjectModifier>();
  ComponentRegistry::Add<ImageModifier>();
  ComponentRegistry::Add<ResponsiveFont>();
  ComponentRegistry::Add<FontSizeHomogenizer>();
  ComponentRegistry::Add<SafeAreaRect>();
  ComponentRegistry::Add<ScreenPart>();
  ComponentRegistry::Add<AboveKeyboard>();
  ComponentRegistry::Add<ScalerHelper>();
  ComponentRegistry::Add<FitInParentScaler>();
  ComponentRegistry::Add<AspectRatioImageWatcher>();
  ComponentRegistry::Add<InterfaceSwitcher>();
  ComponentRegistry::Add<AnimationManager>();
  ComponentRegistry::Add<AudioManager>();
  // Two types here are called AutoRotate, and this one comes from Utils. Its explicit name keeps
  // it apart from the other, which is added on the next line without one.
  ComponentRegistry::Add<Utils::AutoRotate>("FixedAutoRotate");
  ComponentRegistry::Add<AutoRotate>();
  ComponentRegistry::Add<RoutineHelp>();
  ComponentRegistry::Add<BackSideCulling>();
  ComponentRegistry::Add<StatusButton>();
  ComponentRegistry::Add<StatusButtonCycle>();
  ComponentRegistry::Add<StatusObject>();
  ComponentRegistry::Add<ToggleButton>();
  ComponentRegistry::Add<PointerOverSystem>();
  ComponentRegistry::Add<PointerOverItem>();
  DataAsset::Register<AudioAssets>();
  DataAsset::Register<InterfaceSkin>();

  auto& factories = CoreApplication::Factories();
  factories.uiNavigationManager = ComponentFactory<UINavigationManager>::Make();
  factories.focusableLayer = ComponentFactory<FocusableLayer>::Make();
  // The pointer cast gives null for an asset of another type, so the caller has to test the
  // result.
  factories.interfaceSkin = [](DataAsset& asset) { return dynamic_cast<InterfaceSkin*>(&asset); };
  factories.copyInterfaceSkin = [](DataAsset& asset) -> std::shared_ptr<DataAsset> {
    // The reference cast throws std::bad_cast for an asset of another type, where the pointer cast
    // above gives null. The result is a new skin made by the copy constructor, and the caller
    // shares its ownership.
    return std::make_shared<InterfaceSkin>(dynamic_cast<InterfaceSkin&>(asset));
  };
  QlorTester::SetAlertPresenter([](const std::string& title, const std::string& message) {
    // A message that comes while there is no application is dropped.
    if (!CoreApplication::HasInstance()) return;
    AlertController::InstantiateAlertController(title, message).AddAction("Ok", AlertController::ButtonStyle::Default);
  });
}

}  // namespace Tessivar
