/*
 * Moves showcase products between JSON and memory, and compares them. The Describe methods bind
 * members to the service's names for reading, while ToJson builds the same structure by hand with
 * the JsonOf overloads. Both sides spell out the names, so a new field has to be entered in each
 * of them to survive the way out and back.
 */
#include "webservices/ShowcaseProduct.h"

#include "webservices/Equality.h"
#include "webservices/JsonFields.h"

namespace Tessivar {

namespace {

using Json = JsonFields::Json;

// A missing text is written as null, so its name stays in the object.
Json JsonOf(const std::optional<std::string>& text) { return text ? Json(*text) : Json(); }
Json JsonOf(const ShowcaseTile& tile) {
  return {{"width", tile.Width}, {"height", tile.Height}, {"image_url", tile.ImageUrl}};
}
Json JsonOf(const ShowcaseImage& image) { return {{"image_url", image.ImageUrl}, {"thumb_url", image.ThumbUrl}}; }
Json JsonOf(const ShowcaseVideo& video) { return {{"video_url", video.VideoUrl}, {"thumb_url", video.ThumbUrl}}; }
Json JsonOf(const ShowcaseAward& award) { return {{"name", award.Name}, {"image_url", award.ImageUrl}}; }
// Calls the overload for the element's type. Those are in an unnamed namespace, where lookup by
// argument type doesn't find them later, so an overload for a new element type must be declared
// above this template.
template <class T>
Json JsonOf(const std::vector<T>& list) {
  // An empty list gives an empty array; a default Json would be null.
  Json array = Json::array();
  for (auto& element : list) array.push_back(JsonOf(element));
  return array;
}

}  // namespace

void ShowcaseTile::Describe(JsonFields& fields) {
  fields("width", Width);
  fields("height", Height);
  fields("image_url", ImageUrl);
}

void ShowcaseImage::Describe(JsonFields& fields) {
  fields("image_url", ImageUrl);
  fields("thumb_url", ThumbUrl);
}

void ShowcaseVideo::Describe(JsonFields& fields) {
  fields("video_url", VideoUrl);
  fields("thumb_url", ThumbUrl);
}

void ShowcaseAward::Describe(JsonFields& fields) {
  fields("name", Name);
  fields("image_url", ImageUrl);
}

void ShowcaseProduct::Describe(JsonFields& fields) {
  fields("id", Id);
  fields("name", Name);
  fields("description", Description);
  fields("status", Status);
  fields("icon_url", IconUrl);
  fields("banner_url", BannerUrl);
  fields("shop_digital_url", ShopDigitalUrl);
  fields("shop_physical_url", ShopPhysicalUrl);
  fields("tile", Tile);
  fields("images", Images);
  fields("videos", Videos);
  fields("awards", Awards);
}

std::string ShowcaseProduct::ToJson() const {
  // Status is written by its name, such as "soon", and not by its number.
  Json json = {{"id", Id},
               {"name", Name},
               {"description", Description},
               {"status", Engine::NameOf(Status)},
               {"icon_url", IconUrl},
               {"banner_url", BannerUrl},
               {"shop_digital_url", JsonOf(ShopDigitalUrl)},
               {"shop_physical_url", JsonOf(ShopPhysicalUrl)},
               {"tile", JsonOf(Tile)},
               {"images", JsonOf(Images)},
               {"videos", JsonOf(Videos)},
               {"awards", JsonOf(Awards)}};
  return json.dump();
}

bool ShowcaseProduct::operator==(const ShowcaseProduct& other) const {
  // Two products with three images each can be equal although the addresses of the images differ,
  // provided that the other compared members match.
  return Id == other.Id && Name == other.Name && Description == other.Description && Status == other.Status &&
         IconUrl == other.IconUrl && BannerUrl == other.BannerUrl && ShopDigitalUrl == other.ShopDigitalUrl &&
         ShopPhysicalUrl == other.ShopPhysicalUrl && Images.size() == other.Images.size() &&
         Videos.size() == other.Videos.size() && Awards.size() == other.Awards.size();
}

uint32_t ShowcaseProduct::GetHashCode() const {
  // Leaves out the numbers of images, videos and awards that the comparison looks at. Equal
  // products still get equal hashes, and those that differ only in such a number share one. A
  // member that isn't compared must not be added here.
  return ChainHash(Id, Name, Description, Status, IconUrl, BannerUrl, ShopDigitalUrl, ShopPhysicalUrl);
}

}  // namespace Tessivar
