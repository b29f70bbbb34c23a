/*
 * Plays a small scene through AppDriver, from layout and input to the picture, without a visible
 * screen. The compose step writes the scene file and points the asset folder at it; the old folder
 * is restored after the inner block has ended the app.
 */
#include "tests/support/AppDriver.h"

#include <gtest/gtest.h>

#include <fstream>

#include "engine/scene/DataFile.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Slider.h"

using namespace Engine;

namespace {

constexpr const char* kScene = R"(<scene>
  <object name="Events"><EventSystem/></object>
  <object name="Screen"><Canvas/>
    <object name="Menu" rect="stretch"><Image color="#204060"/>
      <object name="Play" size="200 80" position="0 100"><Image color="#ff0000"/><Button/></object>
      <object name="Volume" size="400 40" position="0 -100"><Image/><Slider/></object>
    </object>
    <object name="Popup" id="popup" size="300 120" position="0 100" active="false"><Image/></object>
  </object>
</scene>)";

TEST(AppDriverTest, PlaysASceneWithoutAScreen) {
  AppDriver::Setup setup;
  setup.screen = {640, 480};
  setup.compose = [] {
    auto folder = Files::PersistentFolder() / "scenes";
    std::filesystem::create_directories(folder);
    std::ofstream(folder / "Try.xml") << kScene;
    SetAssetFolder(Files::PersistentFolder());
  };
  setup.scene = "Try";
  auto assets = AssetFolder();
  {
    AppDriver app(setup);
    // Pixels count from the top here: the middle of 480 less 100 gives 140.
    EXPECT_LT(glm::distance(app.PixelsOf(app.Get("Menu/Play")).Center(), Vec2(320, 140)), 0.01f);
    int clicks = 0;
    auto& button = app.Get<Button>("Play");
    button.clicked.Subscribe(&button, [&] { ++clicks; });
    app.Tap("Screen/Play");
    EXPECT_EQ(clicks, 1);
    app.Drag({320, 340}, {420, 340});
    // The slider spans 120 to 520, so 420 lies at 300 of 400.
    EXPECT_NEAR(app.Get<Slider>("Volume").Value(), 0.75f, 0.01f);

    auto picture = app.TakePicture();
    EXPECT_EQ(picture.width, 640);
    EXPECT_EQ(picture.At(320, 140), PackPixel({1, 0, 0, 1}));

    app.Get("Screen").FindChild("Popup")->SetActive(true);
    // Popup comes later in the tree and covers Play, so the tap is refused instead of reaching the
    // wrong object.
    EXPECT_THROW(app.Tap("Play"), std::runtime_error);
    EXPECT_FALSE(app.WaitUntil([&] { return !app.IsThere("Popup"); }, 1));
    EXPECT_THROW(app.Get("Nowhere"), std::runtime_error);
  }
  SetAssetFolder(assets);
}

}  // namespace
