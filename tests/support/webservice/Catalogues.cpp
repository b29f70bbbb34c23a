/*
 * Serves constant catalogue data: avatars, products, the game itself and one filter. Each reply is
 * built anew, and only the server's address in its links can vary. The handlers ignore the path's
 * arguments, so "/avatars" and "/avatars/3" both give the whole list.
 */
#include "tests/support/webservice/Call.h"

// Pictures to choose from, and the publisher's other games.
namespace {

Json Avatars(Call& call) {
  Json avatars = Json::array();
  for (int32_t id = 1; id <= 8; ++id) {
    avatars.push_back({{"id", id},
                       {"img", call.address + "/avatars/" + std::to_string(id)},
                       {"name", "Avatar " + std::to_string(id)},
                       {"game", "QJ"},
                       {"tag", "avatar" + std::to_string(id)}});
  }
  return {{"avatars", avatars}};
}

// One picture stands for icon, banner, tile and thumbnail. Width and height go into the tile only
// and measure 1 by 1 unless given.
Json Product(const Call& call, int32_t id, int32_t width = 1, int32_t height = 1) {
  std::string picture = call.address + "/images/products/" + std::to_string(id);
  return {{"id", id},
          {"name", "Game " + std::to_string(id)},
          {"description", "Another game"},
          {"status", "published"},
          {"icon_url", picture},
          {"banner_url", picture},
          {"shop_digital_url", call.address},
          {"shop_physical_url", nullptr},
          {"tile", {{"width", width}, {"height", height}, {"image_url", picture}}},
          {"images", Json::array({{{"image_url", picture}, {"thumb_url", picture}}})},
          {"videos", Json::array()},
          {"awards", Json::array({{{"name", "Game of the year"}, {"image_url", picture}}})}};
}

Json Products(Call& call) {
  // Twelve products in all: the first has a tile of 2 by 2, the second one of 2 by 1, and 3 to 12
  // keep the default.
  Json products = Json::array({Product(call, 1, 2, 2), Product(call, 2, 2, 1)});
  for (int32_t id = 3; id <= 12; ++id) products.push_back(Product(call, id));
  return {{"products", products}};
}

Json Games(Call& call) {
  Json game = {{"id", "QJ"}, {"name", "Tessivar"}, {"icon", call.address + "/images/qj"}, {"status", "published"}};
  // The nested braces make "games" an object with the game's id as key, not an array.
  return {{"games", {{"QJ", game}}}};
}

Json Filters(Call&) { return {{"filters", Json::array({{{"id", 1}, {"name", "All"}}})}}; }

}  // namespace

const std::vector<Route> kCatalogueRoutes = {
    {"GET", "/avatar/filters/{}", &Filters},
    {"GET", "/avatars", &Avatars},
    {"GET", "/avatars/{}", &Avatars},
    {"GET", "/games", &Games},
    {"GET", "/main/v3/showcase/banner/{}/{}",
     [](Call& call) {
       // Json has to be named, since a lambda without a declared return type can't deduce one from
       // bare braces, and Route wants a function that returns Json.
       return Json{{"product", Product(call, 1)}};
     }},
    {"GET", "/main/v3/showcase/games/{}/{}", &Products},
    {"GET", "/main/v3/showcase/interstitial/{}/{}", &Products},
    {"GET", "/showcase/lastchange",
     [](Call&) {
       return Json{{"lastchange", 1'700'000'000}};
     }},
};
