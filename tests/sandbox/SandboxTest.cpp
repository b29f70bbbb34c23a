/*
 * Opens sandbox scenes through an AppDriver and works their controls. A parameterised suite uses
 * whatever it finds in a scene until nothing new is left, and expects an empty error log. The
 * other tests follow one scene each: cards that fly between hands, two selections that are
 * compared, and settings with their fields. Each test builds its own driver, and results that take
 * time are read after enough steps.
 */
#include <gtest/gtest.h>

#include "app/Compose.h"
#include "engine/text/InputField.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Dropdown.h"
#include "screens/application/TessivarApplicationDelegate.h"
#include "screens/cards/HandDisplay.h"
#include "screens/seats/PlayerController.h"
#include "tests/support/AppDriver.h"
#include "tests/support/LogCapture.h"
#include "ui/PopUp.h"

using namespace Engine;
using namespace Tessivar;

namespace {

AppDriver::Setup Sandbox(const std::string& scene) { return {.scene = scene, .step = 0.05f, .compose = Compose}; }

// What belongs to the scene, or to a popup above it.
std::vector<Selectable*> Controls(AppDriver& app, const std::string& scene) {
  // While a popup exists its controls are returned and those of the scene are not.
  auto& root = app.World().Find<PopUp>() ? app.World().Find<PopUp>()->Owner() : app.Get(scene);
  return root.FindAllInChildren<Selectable>();
}

// Gives each kind of control the input that changes it: text and Enter for a field, the next entry
// for a menu, and a direct call of the submit handler for others. A control without a handler is
// left alone. The 30 frames of 0.05 give its effects time to play out.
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
  // References, not plain pointers: one whose control is destroyed becomes null, so a later
  // control at the same address is not taken for a used one.
  std::vector<Ref<Selectable>> used;
  auto isNew = [&](auto* control) {
    return control->IsInteractable() && std::ranges::find(used, control) == used.end();
  };
  auto isWithoutPopUp = [&] { return !app.World().Find<PopUp>(); };
  // The controls are collected anew on each round, because using one may open or close a popup. An
  // exhausted popup is waited for, and then the scene below it has its turn again.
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

// The scene's name becomes the suffix of the test's name, so it must be unique and made of
// letters, digits and underscores.
INSTANTIATE_TEST_SUITE_P(Sandbox, EverySandboxScene,
                         testing::Values("AnimationManagerTest", "AvatarControllerTest", "AvatarSelectorTest",
                                         "CanBePlayedOnTopOfTest", "CardSelectorTest", "CardViewerTest",
                                         "EndOfGamePopupTest", "HandAnimationTest", "HandDisplayTest",
                                         "PassAndPlayTurnPopupTest", "PlayerControllerTest", "ScoreDetailsTest",
                                         "ScorePodiumTest", "ScoringTablePopupTest", "SettingTest",
                                         "SpecificPanelsTest"),
                         [](auto& info) { return info.param; });

TEST(SandboxTest, CardsFlyBetweenThreeHandsAndTheTable) {
  LogCapture log;
  AppDriver app(Sandbox("HandAnimationTest"));
  app.Step(2);
  auto& own = app.Get<HandDisplay>("HandAnimationTest/hand");
  auto countOf = [&](const char* seat) {
    return app.Get<PlayerController>(seat).PlayerGameData().player->Hand().Count();
  };
  auto counts = [&] { return std::vector{own.Hand()->Count(), countOf("seatA"), countOf("seatB")}; };
  EXPECT_EQ(counts(), (std::vector{16u, 10u, 10u}));

  own.Selection()->SetCards(own.Hand()->AllCombinations().front());
  app.Step();
  app.Tap("Give one to A");
  for (int i = 0; i < 3; ++i) app.Tap("Take one from A");  // there is no room for the third
  app.Tap("A gives one to B");
  // Cards leave the giver at once and arrive after their flight. Own hand: 16 - 1 = 15, later 17
  // with the two taken. A: 10 - 2 - 1 = 7, and the card given to A is not added to that. B: 10,
  // later 11.
  EXPECT_EQ(counts(), (std::vector{15u, 7u, 10u}));
  app.Step(250);
  EXPECT_EQ(counts(), (std::vector{17u, 7u, 11u}));

  // A copy, as the trick is compared with it after the hand has changed.
  auto best = own.Hand()->AllCombinations().back();
  own.Selection()->SetCards(best);
  app.Step();
  auto offered = app.Get("combinations").FindAllInChildren<Button>();
  auto fitting = std::ranges::find_if(offered, &Button::IsInteractable);
  ASSERT_NE(fitting, offered.end());
  app.Tap((*fitting)->Owner().Name());
  app.Step(100);
  EXPECT_EQ(*app.Get<HandDisplay>("trick").Hand(), best);

  app.Tap("Take one from A");
  app.Tap("A plays");
  // Tapped without waiting for the two moves before it: their cards must neither change the new
  // hands nor stay in the air.
  app.Tap("Start again");
  app.Step(100);
  EXPECT_EQ(counts(), (std::vector{16u, 10u, 10u}));
  EXPECT_EQ(app.Get("flights").ChildCount(), 0u);

  for (int i = 0; i < 8; ++i) app.Tap("A gives one to B");  // who has no room for the last one
  app.Step(500);
  // Seven of the eight are passed on: 10 - 7 = 3 and 10 + 7 = 17, a full hand.
  EXPECT_EQ(counts(), (std::vector{16u, 3u, 17u}));
  EXPECT_EQ(log.Errors(), "");
}

TEST(SandboxTest, TellsWhetherAHandCanBePlayedOnAnother) {
  AppDriver app(Sandbox("CanBePlayedOnTopOfTest"));
  app.Step(2);
  auto take = [&](const std::string& side, int card) {
    app.Tap(side + "/box/card#" + std::to_string(card));
    app.Step();
  };
  take("table", 25);  // a 5, and the box closes up
  take("table", 25);
  take("player", 39);
  take("player", 39);
  auto& player = app.Get<HandDisplay>("player/hand");
  EXPECT_FALSE(app.IsThere("Can be played"));
  player.Selection()->SetCards(*player.Hand());
  app.Step(2);
  EXPECT_TRUE(app.IsThere("Can be played"));
  EXPECT_TRUE(app.IsThere("Player: Pair"));

  auto& table = app.Get<HandDisplay>("table/hand");
  // With one of its two cards selected the table shows a single, and the pair does not go on top
  // of that.
  table.Selection()->AddCard(table.Hand()->Cards().front());
  app.Step(2);
  EXPECT_TRUE(app.IsThere("Table: Single"));
  EXPECT_FALSE(app.IsThere("Can be played"));
}

TEST(SandboxTest, SettingsTakeNumbersAndFollowOthers) {
  AppDriver app(Sandbox("SettingTest"));
  app.Step(2);
  auto& settings = *TessivarApplicationDelegate::Settings();
  auto& field = app.Get<InputField>("music/field");
  // The first pair fixes the type of the list. After 0.5 is set, "loud" and "nan" leave it in
  // force, and Enter writes the valid value back over the typed text.
  for (auto [typed, value] : {std::pair("0.5", 0.5f), {"loud", 0.5f}, {"nan", 0.5f}, {"30.", 30.0f}}) {
    app.Tap("music/field");
    app.Press("Control+A");
    app.Type(typed);
    EXPECT_EQ(field.Text(), typed);
    app.Press("Enter");
    EXPECT_EQ(settings.Music().Value(), value) << typed;
    EXPECT_EQ(field.Text(), fmt::format("{}", value));
  }
  settings.AnimationLevel().SetValue(2);
  settings.PlayerColor().SetValue(PlayerColor::ColorType::Purple);
  // Read without a step in between: the controls follow the settings at once.
  EXPECT_EQ(app.Get<InputField>("speed/field").Text(), "2");
  EXPECT_TRUE(app.IsThere("Purple"));
}

}  // namespace
