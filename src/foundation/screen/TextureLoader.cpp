/*
 * Gets a picture's bytes from the web or a file, decodes them on the pool and shows the texture in
 * an image. LoadTexture is a single routine that goes through these steps, waiting in between, and
 * reports the outcome when it ends. The other functions are tests on addresses and bytes, and a
 * conversion of asset paths to resource names.
 */
#include "foundation/screen/TextureLoader.h"

#include <strings.h>

#include <algorithm>
#include <optional>

#include "engine/core/Jobs.h"
#include "engine/drawing/Image.h"
#include "engine/drawing/RawImage.h"
#include "engine/platform/Files.h"
#include "engine/platform/Http.h"
#include "foundation/QlorLogger.h"

namespace Tessivar {

namespace {

constexpr auto kModuleName = "TextureLoader";

bool HasPrefix(std::string_view text, std::string_view prefix) {
  return text.size() >= prefix.size() && strncasecmp(text.data(), prefix.data(), prefix.size()) == 0;
}

void Show(const std::shared_ptr<Engine::Texture>& texture, Engine::Graphic& target) {
  if (auto* image = dynamic_cast<Engine::Image*>(&target)) {
    image->SetSprite(Engine::Sprite(texture, Engine::Vec2(0)));
  } else if (auto* rawImage = dynamic_cast<Engine::RawImage*>(&target)) {
    rawImage->SetTexture(texture);
  } else {
    QlorLogger::Error(kModuleName, "Parameter 'image' is not of type Image or RawImage");
  }
}

}  // namespace

Engine::Routine TextureLoader::LoadTexture(Source source, std::string url, Engine::Ref<Engine::Graphic> image,
                                           AfterLoading afterLoading) {
  // The callback is a parameter kept in the routine's frame, so this reference holds across the
  // waits.
  auto report = [&afterLoading](bool success, const std::string* bytes) {
    if (afterLoading) afterLoading(success, bytes);
  };

  std::optional<std::string> bytes;
  std::string error = "Not a web address";
  if (source == Source::File) {
    bytes = Engine::Files::Read(url);
    error = "Can't read the file";
  } else if (IsWebAddress(url)) {
    Engine::HttpRequest request;
    request.url = url;
    auto transfer = Engine::Http::Send(request);
    Engine::HttpDone done(transfer);
    co_await done;
    // The body of a failed answer, such as an error page, is not taken for a picture.
    if (transfer->Response().Succeeded()) bytes = transfer->Response().body;
    error = transfer->Response().error;
  }
  if (!bytes) {
    QlorLogger::Error(kModuleName, "Download failed", {{"url", url}, {"error", error}});
    report(false, nullptr);
    co_return;
  }

  std::shared_ptr<Engine::Texture> texture;
  auto decode = [&] { texture = Decode(*bytes); };
  co_await Engine::OnPool(decode);
  // The image may vanish during a wait, so it is tested here and once more after the next frame.
  if (!image || !texture) {
    QlorLogger::Error(kModuleName, "Something was wrong with the image or the texture",
                      {{"url", url}, {"image", bool(image)}, {"texture", texture != nullptr}});
    report(false, &*bytes);
    co_return;
  }
  Show(texture, *image);
  co_await Engine::NextFrame();
  if (image) {
    image->SetEnabled(true);
    image->Owner().SetActive(true);
  }
  co_await Engine::NextFrame();
  report(true, &*bytes);
}

std::shared_ptr<Engine::Texture> TextureLoader::Decode(std::string_view bytes) {
  // Exceptions of the decoder end here as a missing texture, so that they do not leave the pool's
  // job.
  try {
    return Engine::Texture::FromFile({reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()});
  } catch (const std::exception&) {
    return nullptr;
  }
}

bool TextureLoader::IsWebAddress(std::string_view url) {
  return HasPrefix(url, "http://") || HasPrefix(url, "https://");
}

std::string TextureLoader::GetResourcePath(const std::string& path) {
  constexpr std::string_view kFolder = "Resources/";
  std::string name = path;
  std::replace(name.begin(), name.end(), '\\', '/');
  size_t dot = name.rfind('.');
  // A dot starts an extension only if no slash follows it: "Resources/v1.2/star" stays whole.
  if (dot != name.npos && name.find('/', dot) == name.npos) name.erase(dot);
  // In "Assets/Resources/Icons/star" the folder is found at 7; 7 + 10 skips it and its slash and
  // leaves "Icons/star".
  return name.substr(name.find("Resources") + kFolder.size());
}

bool TextureLoader::StartWithJPEGHeader(std::string_view data) {
  // The end marker is tested as well as the start, so a JPEG that was cut short fails.
  return data.size() > 4 && data.starts_with("\xFF\xD8") && data.ends_with("\xFF\xD9");
}

bool TextureLoader::StartWithPNGHeader(std::string_view data) { return data.starts_with("\x89PNG\r\n\x1A\n"); }

}  // namespace Tessivar
