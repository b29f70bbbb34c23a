#include <gtest/gtest.h>

#include "app/Compose.h"
#include "engine/widgets/Dropdown.h"
#include "tests/support/AppDriver.h"

using namespace Engine;

namespace {

TEST(GalleryTest, ADropDownOpensAboveAllAndTellsWhatIsChosen) {
  AppDriver::Setup setup;
  setup.scene = "Gallery";
  setup.compose = Tessivar::Compose;
  AppDriver app(setup);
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
  EXPECT_EQ(told.size(), 1u);

  languages.RemoveOption(6);
  languages.RefreshShownValue();
  EXPECT_EQ(AppDriver::TextOf(app.Get("languages/label")), "Nederlands");
}

}  // namespace
