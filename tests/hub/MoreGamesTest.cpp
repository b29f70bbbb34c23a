#include <gtest/gtest.h>

#include "app/Compose.h"
#include "engine/platform/Files.h"
#include "engine/platform/Links.h"
#include "foundation/CoreApplication.h"
#include "hub/moregames/CrossPromoCacheManager.h"
#include "hub/moregames/GameDetailsPopup.h"
#include "hub/moregames/MoreGamesPopup.h"
#include "hub/moregames/TileGrid.h"
#include "tests/support/AccountService.h"
#include "tests/support/AppDriver.h"
#include "tests/support/LogCapture.h"

using namespace Tessivar;
using Json = nlohmann::json;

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

struct MoreGamesTest : testing::Test {
  WebServer web;
  AppDriver app{{.scene = "MainScreen", .compose = [this] {
                   Engine::DataAsset::ForgetAll();
                   auto file = Engine::Files::PersistentFolder() / "services.xml";
                   auto settings = R"(<OutsideServices><web address=")" + web.Address() +
                                   R"(" clientId="game" clientSecret="secret"/></OutsideServices>)";
                   if (Engine::Files::Replace(file, settings)) throw std::runtime_error("no settings");
                   Compose();
                 }}};
  std::string opened;

  MoreGamesTest() {
    Engine::Links::SetOpener([this](auto& address) {
      opened = address;
      return true;
    });
    web.On("/main/v2/oauth/token", {200, R"({"access_token": "t", "expires_in": 3600, "scope": "public"})"});
    web.On("/picture/", [](auto& request) {
      auto& name = request.target;
      Engine::Picture picture{320, 384, {}};
      picture.pixels.assign(320 * 384, 0xff000000u | std::hash<std::string>()(name) % 0xffffff);
      auto png = Engine::EncodePng(picture);
      return WebServer::Response{200, std::string(png.begin(), png.end())};
    });
    web.On("/broken/", {200, "no picture"});
  }
  ~MoreGamesTest() override { Engine::Links::SetOpener({}); }

  Json Game(int id, int width, int height, const std::string& picture) const {
    auto address = web.Address();
    return {
        {"id", id},
        {"name", "Game " + std::to_string(id)},
        {"description", "A game about lighthouses."},
        {"status", id == 4 ? "soon" : "published"},
        {"icon_url", address + picture},
        {"banner_url", address + picture},
        {"shop_digital_url", id % 2 ? Json(address + "/shop/" + std::to_string(id)) : Json()},
        {"shop_physical_url", nullptr},
        {"tile", {{"width", width}, {"height", height}, {"image_url", address + picture}}},
        {"images",
         Json::array({{{"image_url", address + "/picture/large.png"}, {"thumb_url", address + "/picture/small.png"}}})},
        {"videos", Json::array()},
        {"awards", Json::array({{{"name", "Best game"}, {"image_url", address + "/picture/award.png"}}})}};
  }
  void Serve(const std::string& tag, const Json& games) {
    web.On("/main/v3/showcase/games/googleplay/en?tag=" + tag, {200, Json{{"data", {{"products", games}}}}.dump()});
  }
  bool Await(const std::function<bool()>& isDone) {
    auto end = std::chrono::steady_clock::now() + std::chrono::seconds(10);
    while (!isDone() && std::chrono::steady_clock::now() < end) {
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
      app.Step();
    }
    return isDone();
  }
};

TEST_F(MoreGamesTest, ThePageShowsItsGames) {
  Serve("featured", {Game(1, 2, 2, "/picture/1.png"), Game(2, 2, 1, "/picture/2.png"), Game(3, 1, 1, "/picture/3.png"),
                     Game(4, 1, 1, "/broken/4.png"), Game(5, 1, 1, "/picture/5.png"), Game(6, 1, 1, "/picture/6.png")});
  app.Step(200);
  app.Tap("moreGames");
  app.Step(40);
  for (auto& target : web.Targets()) printf("%s\n", target.c_str());
  Await([&] { return web.Targets().size() > 7; });
  for (auto& target : web.Targets()) printf("%s\n", target.c_str());
  app.Step(60);
  app.SavePicture("/tmp/moregames.png");
  app.Tap("MoreGames/tile");
  app.Step(60);
  Await([&] { return web.Targets().size() > 11; });
  app.Step(30);
  app.SavePicture("/tmp/details.png");
}
