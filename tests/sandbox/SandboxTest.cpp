#include <gtest/gtest.h>

#include "app/Compose.h"
#include "engine/input/EventSystem.h"
#include "engine/text/InputField.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Dropdown.h"
#include "engine/widgets/Toggle.h"
#include "sandbox/HandDisplayTest.h"
#include "screens/application/TessivarApplicationDelegate.h"
#include "screens/seats/PlayerController.h"
#include "screens/setup/AvatarController.h"
#include "tests/support/AppDriver.h"
#include "tests/support/LogCapture.h"
#include "ui/PopUp.h"

using namespace Engine;
using namespace Tessivar;

namespace {

AppDriver::Setup Sandbox(const std::string& scene) { return {.scene = scene, .step = 0.05f, .compose = Compose}; }

// What belongs to the scene, or to a popup above it.
std::vector<Selectable*> Controls(AppDriver& app, const std::string& scene) {
  auto& root = app.World().Find<PopUp>() ? app.World().Find<PopUp>()->Owner() : app.Get(scene);
  return root.FindAllInChildren<Selectable>();
}

void Use(AppDriver& app, Selectable& control) {
  if (auto* field = dynamic_cast<InputField*>(&control)) {
    field->Select();
    field->SelectAll();
    app.Type("7");
    app.Press("Enter");
  } else if (auto* menu = dynamic_cast<Dropdown*>(&control)) {
    menu->SetValue(menu->Value() + 1);
  } else if (auto* pressed = control.Owner().Find<SubmitHandler>()) {
    pressed->OnSubmitted();
  }
  app.Step(30);
}

class EverySandboxScene : public testing::TestWithParam<const char*> {};

TEST_P(EverySandboxScene, WorksWithoutAComplaint) {
  LogCapture log;
  AppDriver app(Sandbox(GetParam()));
  app.Step(30);
  std::vector<Ref<Selectable>> used;
  auto isNew = [&](auto* control) {
    return control->IsInteractable() && std::ranges::find(used, control) == used.end();
  };
  auto isWithoutPopUp = [&] { return !app.World().Find<PopUp>(); };
  for (;;) {
    auto controls = Controls(app, GetParam());
    auto next = std::ranges::find_if(controls, isNew);
    if (next != controls.end()) {
      used.emplace_back(*next);
      Use(app, **next);
    } else if (isWithoutPopUp()) {
      break;
    } else {
      ASSERT_TRUE(app.WaitUntil(isWithoutPopUp, 60));  // it goes by itself
    }
  }
  EXPECT_EQ(log.Errors(), "");
}

INSTANTIATE_TEST_SUITE_P(Sandbox, EverySandboxScene,
                         testing::Values("AnimationManagerTest", "AvatarControllerTest", "AvatarSelectorTest",
                                         "CanBePlayedOnTopOfTest", "CardSelectorTest", "CardViewerTest",
                                         "EndOfGamePopupTest", "HandAnimationTest", "HandDisplayTest",
                                         "PassAndPlayTurnPopupTest", "PlayerControllerTest", "ScoreDetailsTest",
                                         "ScorePodiumTest", "ScoringTablePopupTest", "SettingTest",
                                         "SpecificPanelsTest"),
                         [](auto& info) { return info.param; });

}  // namespace
