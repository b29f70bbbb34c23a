#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace Tessivar {

// The version of the catalogue's interface, as its paths name it.
inline constexpr int32_t kShowcaseVersion = 3;

enum class ProductStatus : int32_t { published, soon };

struct ShowcaseTile {
  int32_t Width = 0, Height = 0;  // cells of the grid
  std::string ImageUrl;
};
struct ShowcaseImage {
  std::string ImageUrl, ThumbUrl;
};
struct ShowcaseVideo {
  std::string VideoUrl, ThumbUrl;
};
struct ShowcaseAward {
  std::string Name, ImageUrl;
};

// One of the publisher's other games.
struct ShowcaseProduct {
  int32_t Id = 0;
  std::string Name, Description;
  ProductStatus Status = ProductStatus::published;
  std::string IconUrl, BannerUrl;
  std::optional<std::string> ShopDigitalUrl, ShopPhysicalUrl;
  ShowcaseTile Tile;
  std::vector<ShowcaseImage> Images;
  std::vector<ShowcaseVideo> Videos;
  std::vector<ShowcaseAward> Awards;
};

}  // namespace Tessivar
