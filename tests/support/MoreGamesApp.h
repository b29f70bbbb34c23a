/*
 * Runs the application against a web service of its own, which hands out a token, pictures and
 * lists of games. A test makes entries with Game, offers them under a tag with Serve, lets the
 * application run with Await and asks HasAsked what was fetched.
 */
#pragma once

#include <nlohmann/json.hpp>

#include "tests/support/AppDriver.h"
#include "tests/support/ComposeWithServices.h"

// The whole application, and a web service that offers whatever games it is told to, with pictures in one colour each.
struct MoreGamesApp {
  using Json = nlohmann::json;
  const std::string kGames = "/main/v3/showcase/games/googleplay/en?tag=";

  // Has to stand before app: the application asks for its address when it is composed, and members
  // go in reverse order, so the service outlives the application.
  WebServer web;
  AppDriver app;

  explicit MoreGamesApp(Engine::Vec2 screen = {1280, 720})
      : app({.scene = "MainScreen", .screen = screen, .compose = [this] { ComposeWithServices(web.Address()); }}) {
    web.On("/main/v2/oauth/token", {200, R"({"access_token": "t", "expires_in": 3600, "scope": "public"})"});
    web.On("/picture/", [](auto& request) { return WebServer::Response{200, PictureFor(request.target)}; });
    web.On("/broken/", {200, "no picture"});
  }

  // The picture is a path on this service, such as "/picture/a.png". The id decides the variants:
  // 4 is "soon", odd ones have a digital shop and even ones null, so 3 gets "/shop/3" and 2 gets
  // none.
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
    web.On(kGames + tag, {200, Json{{"data", {{"products", games}}}}.dump()});
  }
  // Compares the whole target, with its query, so a part of it is not found.
  bool HasAsked(const std::string& target) const {
    auto targets = web.Targets();
    return std::find(targets.begin(), targets.end(), target) != targets.end();
  }
  bool Await(const std::function<bool()>& isDone) { return app.Await(isDone); }

 private:
  static std::string PictureFor(const std::string& name) {
    Engine::Picture picture{320, 384, {}};
    // The color comes from the path, so the same path gives the same picture. The remainder fills
    // only the lower 24 bits, and the top byte stays 0xff.
    picture.pixels.assign(320 * 384, 0xff000000u | std::hash<std::string>()(name) % 0xffffff);
    auto png = Engine::EncodePng(picture);
    return {png.begin(), png.end()};
  }
};
