/*
 * Checks that a pop-up taken from a slot closes just once, and that input stays off while it does.
 * The fixture reads the slot's template from data; handlers append to a shared story, whose text
 * proves both what was told and in which order.
 */
#include <gtest/gtest.h>

#include "tests/support/Screen.h"
#include "ui/PopUp.h"
#include "ui/PopUpSlot.h"
#include "ui/ResponsivePopUp.h"

using namespace Tessivar;
using Engine::EventSystem;

namespace {

struct PopUpTest : testing::Test {
  Screen screen{0.02f};
  PopUpSlot<PopUp> slot;
  std::string story;

  PopUpTest() { ParseField("widgets/popup", slot); }
};

TEST_F(PopUpTest, ClosesOnceAndNothingReactsUntilEverybodyKnows) {
  auto& popup = *slot.Open();
  EXPECT_EQ(slot.Open(), nullptr);
  popup.fadedOut.Subscribe(&screen.application, [&] { story += slot.IsOpen() ? "faded " : "gone already "; });
  popup.closed.Subscribe(&screen.application, [&] {
    story += EventSystem::Current() ? "closed too late " : "closed ";
    EXPECT_TRUE(slot.Open());  // the next one may follow at once
  });
  screen.driver.Step(20);
  popup.Close("Player");
  popup.Close("Player");
  screen.driver.Step(5);
  // Five frames after Close the fade is still running: nobody has been told yet, but the event
  // system is already gone.
  EXPECT_EQ(story, "");
  EXPECT_EQ(EventSystem::Current(), nullptr);
  screen.driver.Step(15);
  EXPECT_EQ(story, "faded closed ");
  EXPECT_TRUE(EventSystem::Current());
  EXPECT_TRUE(slot.IsOpen());
}

TEST_F(PopUpTest, AnotherSceneEndsIt) {
  auto& popup = *slot.Open();
  popup.closed.Subscribe(&screen.application, [&] { story += "closed "; });
  popup.Close();
  screen.driver.Step(2);
  // The scene goes while the pop-up is still closing, so its handlers never hear of it.
  screen.driver.World().UnloadScene(screen.driver.World().ActiveScene());
  Screen::MakeCanvas();
  screen.driver.Step(20);
  EXPECT_FALSE(slot.IsOpen());
  EXPECT_TRUE(EventSystem::Current());
  EXPECT_EQ(story, "");
}

}  // namespace
