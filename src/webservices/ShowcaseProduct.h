/*
 * Holds the data of a product in the showcase as plain values. A product owns its tile, pictures,
 * videos and awards, and its Describe hands each of them to the fields by name, where their own
 * Describe methods come in.
 */
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/EnumNames.h"

namespace Tessivar {

// Declared only, since the methods here just take references to it; the source file includes the
// full class.
class JsonFields;

enum class ProductStatus : int32_t { published, soon };

struct ShowcaseTile {
  int32_t Width = 0, Height = 0;  // cells of the grid
  std::string ImageUrl;
  void Describe(JsonFields& fields);
};
struct ShowcaseImage {
  std::string ImageUrl, ThumbUrl;
  void Describe(JsonFields& fields);
};
struct ShowcaseVideo {
  std::string VideoUrl, ThumbUrl;
  void Describe(JsonFields& fields);
};
struct ShowcaseAward {
  std::string Name, ImageUrl;
  void Describe(JsonFields& fields);
};

// One of the publisher's other games.
struct ShowcaseProduct {
  int32_t Id = 0;
  std::string Name, Description;
  ProductStatus Status = ProductStatus::published;
  std::string IconUrl, BannerUrl;
  // Either shop may be missing, which is different from an empty address: ToJson writes null for
  // it.
  std::optional<std::string> ShopDigitalUrl, ShopPhysicalUrl;
  ShowcaseTile Tile;
  std::vector<ShowcaseImage> Images;
  std::vector<ShowcaseVideo> Videos;
  std::vector<ShowcaseAward> Awards;

  // As the service writes it.
  std::string ToJson() const;

  // Of pictures, videos and awards only the number counts.
  bool operator==(const ShowcaseProduct& other) const;
  uint32_t GetHashCode() const;
  void Describe(JsonFields& fields);
};

}  // namespace Tessivar

// ToJson needs these names for Status, so each new ProductStatus has to get its entry here.
template <>
struct Engine::EnumNames<Tessivar::ProductStatus> {
  static constexpr std::pair<std::string_view, Tessivar::ProductStatus> kNames[] = {
      {"published", Tessivar::ProductStatus::published}, {"soon", Tessivar::ProductStatus::soon}};
};
