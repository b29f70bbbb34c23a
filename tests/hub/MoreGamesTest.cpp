/*
 * Drives the wall of games, a game's own page, the interstitial and the banner through a running
 * application whose web service is played by the test. A test first says what the service answers,
 * with Serve or web.On, then taps objects by name and presses keys. It uses Await for what comes
 * over the network and steps frames for what is a matter of time. What the service was asked is
 * read back from its list of targets, which is how the cache is judged. The placing of tiles is
 * checked apart, without an application.
 */
#include <gtest/gtest.h>

#include "engine/core/Jobs.h"
#include "engine/platform/Links.h"
#include "foundation/CoreApplication.h"
#include "hub/moregames/BannerManager.h"
#include "hub/moregames/CrossPromoCacheManager.h"
#include "hub/moregames/GameDetailsPopup.h"
#include "hub/moregames/InterstitialPopup.h"
#include "hub/moregames/MoreGamesPopup.h"
#include "hub/moregames/TileGrid.h"
#include "tests/support/MoreGamesApp.h"

using namespace Tessivar;

// The cases share one grid, so their order matters: a place follows from the tiles laid before.
// With three columns, 2x1 takes columns 0 and 1 of row 0, and 1x2 takes column 2 of rows 0 and 1,
// so the next 1x1 starts row 1. A refused size takes no room; otherwise the later 1x1 would not
// land at 1 1 and the 3x1 in row 2.
TEST(TileGridTest, ATileGoesWhereTheFirstRowHasRoomForIt) {
  TileGrid grid(3);
  struct Case {
    int32_t width, height;
    const char* place;
  };
  for (auto [width, height, place] : {Case{2, 1, "0 0"},
                                      {1, 2, "2 0"},
                                      {1, 1, "0 1"},
                                      {4, 1, "none"},
                                      {0, 1, "none"},
                                      {1, 1'000'000, "none"},
                                      {1, 1, "1 1"},
                                      {3, 1, "0 2"},
                                      {INT32_MAX, INT32_MAX, "none"}}) {
    auto cell = grid.Take(width, height);
    EXPECT_EQ(cell ? std::to_string(cell->column) + " " + std::to_string(cell->row) : "none", place);
  }
}

struct MoreGamesTest : testing::Test, MoreGamesApp {
  std::string opened;

  // The opener is shared by the whole engine and captures this fixture, so the destructor has to
  // put an empty one in its place.
  MoreGamesTest() {
    Engine::Links::SetOpener([this](auto& address) {
      opened = address;
      return true;
    });
  }
  ~MoreGamesTest() override { Engine::Links::SetOpener({}); }
};

TEST_F(MoreGamesTest, AGameIsFoundLookedAtAndBought) {
  Serve("featured",
        {Game(1, 2, 2, "/picture/1.png"), Game(2, 1'000'000, 1, "/picture/2.png"), Game(3, 1, 1, "/broken/3.png")});
  app.Step(200);
  app.Tap("moreGames");
  ASSERT_TRUE(Await([&] { return app.IsThere("MoreGames/tile/picture"); }));
  // Three games are served, but the one a million cells wide fits no row and is left out. The one
  // with the broken picture keeps its tile.
  EXPECT_EQ(Engine::World::Current().FindAll<TileContainer>().size(), 2u);
  EXPECT_TRUE(Await([&] { return app.IsThere("MoreGames/tile/default"); }));  // in place of what is no picture

  app.Tap("MoreGames/tile/button");
  EXPECT_EQ(opened, web.Address() + "/shop/1");
  app.Tap("MoreGames/tile");
  ASSERT_TRUE(Await([&] { return app.IsThere("GameDetails/content/picture/image"); }));
  // The wall is hidden while a game's page is open and returns when the page is left by Escape.
  EXPECT_FALSE(app.IsThere("MoreGames"));
  app.Step(30);
  app.Tap("GameDetails/content/picture");
  EXPECT_TRUE(Await([&] { return HasAsked("/picture/large.png"); }));
  app.Step(30);
  EXPECT_TRUE(app.IsThere("GameDetails/large/picture"));
  app.Press("Escape");  // first the picture, then the page
  app.Step(40);
  EXPECT_TRUE(app.IsThere("GameDetails/content/picture"));
  app.Press("Escape");
  app.Step(40);
  EXPECT_FALSE(app.IsThere("GameDetails"));
  EXPECT_TRUE(app.IsThere("MoreGames/tile"));

  app.Tap("MoreGames/tile");
  app.Step(40);
  app.Tap("GameDetails/close");  // leaves the wall, too
  app.Step(40);
  EXPECT_FALSE(app.IsThere("GameDetails") || app.IsThere("MoreGames"));
  app.Tap("moreGames");
  EXPECT_TRUE(Await([&] { return app.IsThere("MoreGames/tile"); }));
}

TEST_F(MoreGamesTest, WhatComesForATabThatWasLeftIsNotShown) {
  Serve("featured", Json::array({Game(1, 1, 1, "/picture/1.png")}));
  web.On(kGames + "family", [](auto&) { return std::optional<WebServer::Response>(); });  // never answers
  auto& page = MoreGamesPopup::InstantiateMoreGames();
  ASSERT_TRUE(Await([&] { return app.IsThere("MoreGames/tile"); }));
  page.ShowFamily(true);
  ASSERT_TRUE(Await([&] { return HasAsked(kGames + "family"); }));
  EXPECT_TRUE(app.IsThere("MoreGames/spinner"));
  // Featured games need no second request, so the spinner of the unanswered family request has to
  // go at once.
  page.ShowFeatured(true);  // has been loaded
  app.Step(60);
  EXPECT_FALSE(app.IsThere("MoreGames/spinner"));
  EXPECT_FALSE(app.IsThere("Alert"));

  page.ShowGamer(true);  // not found
  ASSERT_TRUE(Await([&] { return app.IsThere("Alert"); }));
  app.Step(30);
  // One Escape closes the alert, and the wall goes with it.
  app.Press("Escape");
  app.Step(60);
  EXPECT_FALSE(app.IsThere("MoreGames"));
}

TEST_F(MoreGamesTest, PicturesAreTakenFromTheDeviceForADay) {
  auto product = JsonFields::ReadText<ShowcaseProduct>(Game(1, 1, 1, "/picture/1.png").dump());
  auto& image = Engine::Object::Create("Picture").Add<Engine::RawImage>();
  auto load = [&] {
    // Stays -1 until the routine reports, then becomes 0 or 1, so a timeout and a failure both
    // make load return false.
    int result = -1;
    image.StartRoutine(CrossPromoCacheManager::LoadProductTileImage(product, &image, [&](bool ok) { result = ok; }));
    Await([&] { return result >= 0; });
    // Lets background jobs end before the caller looks at the file or alters it.
    Engine::Jobs::WaitUntilIdle(10);
    return result == 1;
  };
  auto file = CrossPromoCacheManager::BasePath() / "Product/1/tile_url_1x1.png";
  auto asked = [&] { return web.Targets().size(); };
  EXPECT_TRUE(load());
  // The count after the first load is the base: a second load adds nothing, a damaged file costs
  // one request, and a file 25 hours old costs one more.
  auto downloads = asked();
  EXPECT_TRUE(load());
  EXPECT_EQ(asked(), downloads);
  // Replace returns an error, so a false result means that the file was written.
  EXPECT_FALSE(Engine::Files::Replace(file, "damaged"));
  EXPECT_TRUE(load());
  EXPECT_EQ(asked(), downloads + 1);
  last_write_time(file, std::filesystem::file_time_type::clock::now() - std::chrono::hours(25));
  EXPECT_TRUE(load());
  EXPECT_EQ(asked(), downloads + 2);

  // Names that would lead elsewhere are not kept.
  for (const char* address : {"/picture/a\\b.png", "/picture/"}) {
    int result = -1;
    image.StartRoutine(CrossPromoCacheManager::LoadProductImage(product, web.Address() + address, &image,
                                                                [&](bool ok) { result = ok; }));
    EXPECT_TRUE(Await([&] { return result == 1; })) << address;
  }
  Engine::Jobs::WaitUntilIdle(10);
  // Both pictures were shown all the same. That neither was kept is seen from the folder, which
  // was not even made.
  EXPECT_FALSE(exists(CrossPromoCacheManager::BasePath() / "Product/1/Images"));
}

// As on a device that is full or can only be read.
TEST_F(MoreGamesTest, ThePageDoesWithoutItsCache) {
  Serve("featured", Json::array({Game(1, 1, 1, "/picture/1.png")}));
  auto folder = Engine::Files::PersistentFolder() / "QuenlorDigital";
  auto file = CrossPromoCacheManager::BasePath() / "Product/1/tile_url_1x1.png";
  // The second obstacle builds on the first. At first a plain file stands where the cache's folder
  // belongs, so no folder can be made there. Then that file is removed and a folder is put at the
  // path of the tile's picture; the folder inside keeps it from being empty, so a renamed file
  // can't take its place.
  const std::function<void()> obstacles[] = {
      [&] { EXPECT_FALSE(Engine::Files::Replace(folder, "no folder")); },
      [&] { EXPECT_TRUE(remove(folder) && create_directories(file / "no file")); },
  };
  for (auto& obstruct : obstacles) {
    obstruct();
    auto& page = MoreGamesPopup::InstantiateMoreGames();
    EXPECT_TRUE(Await([&] { return app.IsThere("MoreGames/tile/picture"); }));
    Engine::Jobs::WaitUntilIdle(10);
    page.Dismiss();
    app.Step(60);
    EXPECT_FALSE(app.IsThere("MoreGames"));
  }
}

TEST_F(MoreGamesTest, AGamesPageTakesAnyTextAndShape) {
  auto game = Game(1, 1, 1, "/picture/1.png");
  game["name"] = nullptr;
  // Nine characters a hundred thousand times add 900,000. get_ref changes the string in place and
  // throws if the description is not text.
  for (int i = 0; i < 100'000; ++i) game["description"].get_ref<std::string&>() += " Endless.";
  GameDetailsPopup::InstantiateGameDetails(JsonFields::ReadText<ShowcaseProduct>(game.dump()), {}, {});
  for (Engine::Vec2 screen : {Engine::Vec2(1280, 720), {720, 1280}}) {
    app.SetScreen(screen);
    app.Step(60);
    float height = app.Get("GameDetails/pictures").Transform().Size().y;
    // On the wide and on the tall screen alike, the picture takes its size from the height of the
    // strip alone.
    EXPECT_EQ(app.Get("GameDetails/content/picture").Transform().Size(), Engine::Vec2(height));
  }
}

TEST_F(MoreGamesTest, TheInterstitialCanBeClosedAfterTwentySeconds) {
  web.On("/main/v3/showcase/interstitial/",
         {200, Json{{"data", {{"products", Json::array({Game(2, 1, 1, "/picture/1.png")})}}}}.dump()});
  auto& page = InterstitialPopup::InstantiateInterstitial();
  ASSERT_TRUE(Await([&] { return app.IsThere("Interstitial/tile"); }));
  // Asked for at once, Dismiss has no effect. At 60 frames a second, 1,200 more have to pass
  // before the skip button reads Close and does it.
  page.Dismiss();
  app.Step(60);
  EXPECT_TRUE(app.IsThere("Interstitial"));
  app.Step(60 * 20);
  EXPECT_EQ(app.TextOf(app.Get("Interstitial/skip/label")), "Close");
  app.Tap("Interstitial/skip");
  app.Step(60);
  EXPECT_FALSE(app.IsThere("Interstitial"));
}

TEST_F(MoreGamesTest, TheBannerLeadsToItsGameOrGoesWithoutAWord) {
  BannerManager::InstantiateBanner();
  EXPECT_TRUE(Await([&] { return !Engine::World::Current().Find<BannerManager>(true); }));  // there is none
  EXPECT_FALSE(app.IsThere("Alert"));

  // The banner's answer holds a single product, where the interstitial's holds a list.
  web.On("/main/v3/showcase/banner/", {200, Json{{"data", {{"product", Game(2, 1, 1, "/picture/1.png")}}}}.dump()});
  auto& banner = BannerManager::InstantiateBanner();
  ASSERT_TRUE(Await([&] { return app.IsThere("GameBanner/picture"); }));
  app.Step(2);
  auto size = app.Get("GameBanner/picture").Transform().Size();
  EXPECT_EQ(size, Engine::Vec2(800, 160));
  banner.OnBannerClicked();
  app.Step(30);
  EXPECT_TRUE(app.IsThere("GameDetails"));
  // No wall lies behind a page opened from the banner, so it has no button that leads back.
  EXPECT_FALSE(app.IsThere("GameDetails/back"));
  banner.Dismiss();
  app.Step(2);
  EXPECT_FALSE(app.IsThere("GameBanner"));
}
