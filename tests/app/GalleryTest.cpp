/*
 * Opens the Gallery scene as the app composes it, then taps through its tabs and its dropdown.
 * Each test has a driver of its own and steps it after a tap, before looking at what the tap has
 * changed.
 */
#include <gtest/gtest.h>

#include "app/Compose.h"
#include "engine/widgets/Dropdown.h"
#include "tests/support/AppDriver.h"
#include "tests/support/LogCapture.h"

using namespace Engine;

namespace {

AppDriver::Setup Gallery() {
  AppDriver::Setup setup;
  setup.scene = "Gallery";
  setup.compose = Tessivar::Compose;
  return setup;
}

TEST(GalleryTest, EveryPageOpensWithoutAComplaint) {
  // Made before the driver, so that errors logged while the scene is being built count too.
  LogCapture log;
  AppDriver app(Gallery());
  for (auto [tab, page] : {std::pair("Words", "Gallery/words"), {"Order", "Gallery/order"}, {"Table", "table"}}) {
    EXPECT_FALSE(app.IsThere(page)) << page;
    app.Tap(tab);
    app.Step(5);
    EXPECT_TRUE(app.IsThere(page)) << page;
  }
  EXPECT_EQ(log.Errors(), "");
}

TEST(GalleryTest, ADropDownOpensAboveAllAndTellsWhatIsChosen) {
  AppDriver app(Gallery());
  auto& languages = app.Get<Dropdown>("languages");
  std::vector<int> told;
  languages.valueChanged.Subscribe(&languages, [&told](int index) { told.push_back(index); });
  EXPECT_EQ(AppDriver::TextOf(app.Get("languages/label")), "English");

  app.Tap("languages");
  app.Step();
  app.Tap("Polski");
  EXPECT_EQ(told, std::vector<int>{6});
  EXPECT_EQ(AppDriver::TextOf(app.Get("languages/label")), "Polski");
  EXPECT_FALSE(languages.IsOpen());

  app.Tap("languages");
  app.Step();
  EXPECT_TRUE(languages.IsOpen());
  app.Tap(Vec2(20, 20));
  app.Step();
  EXPECT_FALSE(languages.IsOpen());
  // Closing the list by a tap elsewhere is not told as a choice.
  EXPECT_EQ(told.size(), 1u);

  app.Tap("languages");
  // The chosen index 6 is beyond the two new options, and the label falls to the last of them.
  languages.SetOptions({{"German", {}}, {"Polish", {}}});
  app.Step();
  EXPECT_EQ(AppDriver::TextOf(app.Get("languages/label")), "Polish");
  EXPECT_TRUE(app.IsThere("German") && !app.IsThere("Deutsch"));
}

}  // namespace
