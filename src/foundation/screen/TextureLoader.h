#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "engine/core/Routine.h"
#include "engine/drawing/Graphic.h"
#include "engine/drawing/Texture.h"

namespace Tessivar {

// Puts pictures from the web or from a file into images.
class TextureLoader {
 public:
  // Whoever calls says where the picture comes from: an address from outside must never name a file.
  enum class Source { Web, File };

  // Whether it worked, and the picture's bytes, if any were there.
  using AfterLoading = std::function<void(bool success, const std::string* bytes)>;

  // Shows the picture in an Image or RawImage, and switches that on.
  static Engine::Routine LoadTexture(Source source, std::string url, Engine::Ref<Engine::Graphic> image,
                                     AfterLoading afterLoading);

  // None for what is no PNG or JPEG.
  static std::shared_ptr<Engine::Texture> Decode(std::string_view bytes);

  static bool IsWebAddress(std::string_view url);

  // "Icons/star" for "Assets/Resources/Icons/star.png".
  static std::string GetResourcePath(const std::string& path);
  static bool StartWithJPEGHeader(std::string_view data);
  static bool StartWithPNGHeader(std::string_view data);
};

}  // namespace Tessivar
