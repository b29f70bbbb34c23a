/*
 * Asks the web service for products and keeps their records and pictures as files under one cache
 * folder. A request goes through the slot of its kind, which admits one at a time; the records in
 * its answer are handed to background jobs for saving before the caller gets them. A picture comes
 * from its file while that is fresh, else from the web, and its bytes are then written back. The
 * writing jobs take turns, and each one that succeeds trims the folder.
 */
#include "hub/moregames/CrossPromoCacheManager.h"

#include <fmt/format.h>

#include <algorithm>
#include <cstring>
#include <mutex>

#include "engine/core/Jobs.h"
#include "engine/platform/Files.h"
#include "foundation/CoreApplication.h"
#include "foundation/QlorLogger.h"
#include "foundation/screen/TextureLoader.h"

namespace Tessivar {

namespace {

using Path = CrossPromoCacheManager::Path;

constexpr auto kModuleName = "CrossPromoCacheManager";
constexpr std::chrono::hours kFresh(24);
// 50 << 20 is 52,428,800 bytes, which is 50 MiB.
constexpr uintmax_t kLargestCache = 50 << 20;

// The one request of a kind that is under way.
template <class TEndpoint>
struct Slot {
  std::optional<TEndpoint> endpoint;
  int32_t number = 0;  // of the request: an answer to an older one is ignored

  template <class Make, class Succeeded>
  void Send(Make make, Succeeded onSucceed, CrossPromoCacheManager::Failed onFailed) {
    if (endpoint) return;
    try {
      // If make() throws, the slot stays empty, so a later Send can try again.
      endpoint.emplace(make());
    } catch (const std::exception&) {
      if (onFailed) onFailed();
      return;
    }
    // The lambda keeps the number its request was sent with. If request 1 is cancelled, the count
    // goes to 2 and the next request is 3; a late answer to 1 then matches nothing and is dropped.
    endpoint->Execute([this, sent = ++number, onSucceed, onFailed](auto result, const WebError* error) {
      if (sent != number || !endpoint) return;
      // Emptied before the callbacks run, since one of them may send the next request of this
      // kind, which a full slot would ignore.
      endpoint.reset();
      if (error) {
        if (onFailed) onFailed();
      } else {
        onSucceed(*result);
      }
    });
  }

  void Cancel() {
    if (!endpoint) return;
    // Raised before Abort(), so that even an answer delivered during the abort counts as an old
    // one.
    ++number;
    endpoint->Abort();
    endpoint.reset();
  }
};

Slot<ShowcaseProductGetGameEndpoint> requestGames;
Slot<ShowcaseProductGetInterstitialEndpoint> requestInterstitial;
Slot<ShowcaseProductGetBannerEndpoint> requestBanner;

std::string LanguageCode() {
  return CoreApplication::HasInstance() ? CoreApplication::Instance()->LocalizationManager()->CurrentLanguageCode()
                                        : "";
}

// The last part of an address, if a file can have that name; else nothing.
std::string FileName(const std::string& address) {
  // Without a slash, rfind gives npos, and npos + 1 wraps to 0, so the whole text is the name.
  // "a/b/icon.png" gives "icon.png", and an address ending in a slash gives an empty name.
  std::string name = address.substr(address.rfind('/') + 1);
  // Names made only of dots are refused, as ".." would lead out of the product's folder.
  // "a.png?v=2" is refused for its question mark. Bytes above 127 pass, because they are compared
  // as unsigned.
  bool isPlain =
      name.size() <= 100 && name.find_first_not_of('.') != name.npos &&
      std::all_of(name.begin(), name.end(), [](unsigned char c) { return c >= ' ' && !strchr("\\:?*|<>\"", c); });
  return isPlain ? name : "";
}

// With its dot. None for a name without one.
std::string Extension(const std::string& address) {
  std::string name = FileName(address);
  size_t dot = name.rfind('.');
  return dot == name.npos ? "" : name.substr(dot);
}

// Nothing is ever read that isn't asked for again: what was written longest ago goes first.
void KeepSmall(const Path& folder) {
  struct File {
    std::filesystem::file_time_type written;
    Path path;
    uintmax_t size;
  };
  std::vector<File> files;
  uintmax_t size = 0;
  std::error_code error;
  // The forms that take an error code are used throughout, so a folder that can't be walked ends
  // the loop instead of throwing inside the job.
  for (std::filesystem::recursive_directory_iterator entry(folder, error), end; !error && entry != end;
       entry.increment(error)) {
    std::error_code failure;
    if (!entry->is_regular_file(failure)) continue;
    files.push_back({entry->last_write_time(failure), entry->path(), entry->file_size(failure)});
    size += files.back().size;
  }
  std::sort(files.begin(), files.end(), [](auto& a, auto& b) { return a.written < b.written; });
  // Stops as soon as the rest fits: of 60 MiB, with the two oldest files at 6 and 5 MiB, both go
  // and 49 MiB stay. A file that can't be removed still counts, so newer ones go in its stead.
  for (auto file = files.begin(); size > kLargestCache && file != files.end(); ++file) {
    if (std::filesystem::remove(file->path, error)) size -= file->size;
  }
}

// Off the main thread; the cache does without what can't be written.
void Write(Path file, std::function<std::string()> makeBytes) {
  // The folder is asked for here, on the calling thread, and the job only carries the result.
  Engine::Jobs::Run([file = std::move(file), makeBytes = std::move(makeBytes),
                     folder = CrossPromoCacheManager::BasePath()] {
    // Made before the lock is taken, so that turning a product into text doesn't hold up the other
    // writers.
    std::string bytes = makeBytes();
    // Shared by all the jobs: no two of them write or trim the folder at the same time.
    static std::mutex mutex;
    std::lock_guard lock(mutex);
    std::error_code error;
    std::filesystem::create_directories(file.parent_path(), error);
    if (!error) error = Engine::Files::Replace(file, bytes);
    if (error) {
      return QlorLogger::Info(kModuleName, [&] { return "Not kept: " + error.message(); }, {{"path", file.string()}});
    }
    KeepSmall(folder);
  });
}

Path ProductFolder(const ShowcaseProduct& product) {
  return CrossPromoCacheManager::BasePath() / "Product" / std::to_string(product.Id);
}

void SaveProductInCache(const ShowcaseProduct& product, const Path& pathProductJson) {
  // A fresh record is left alone even if the product has changed since; the next write comes once
  // the file is over a day old or gone.
  if (!CrossPromoCacheManager::FreshResourceInCache(pathProductJson)) {
    Write(pathProductJson, [product] { return product.ToJson(); });
  }
}

}  // namespace

Path CrossPromoCacheManager::BasePath() {
  return Engine::Files::PersistentFolder() / "QuenlorDigital" / "CrossPromo" / "Cache";
}

bool CrossPromoCacheManager::FreshResourceInCache(const Path& pathCache) {
  std::error_code error;
  auto written = std::filesystem::last_write_time(pathCache, error);
  // A missing file and an empty path both set the error and so count as not fresh. A file aged
  // exactly 24 hours is still fresh.
  return !error && std::filesystem::file_time_type::clock::now() - written <= kFresh;
}

// --- Lists

namespace {

template <class Then>
auto SavingProducts(Then then) {
  // Wraps the caller's callback. The products are saved even if the caller gave none.
  return [then](const CrossPromoCacheManager::Products& products) {
    for (auto& product : products) {
      SaveProductInCache(product, ProductFolder(product) / fmt::format("product_{}.json", product.Id));
    }
    if (then) then(products);
  };
}

}  // namespace

void CrossPromoCacheManager::LoadMoreGame(std::optional<GameProductTag> filter,
                                          std::function<void(const Products&)> onSucceed,
                                          Failed onCannotLoadMoreGames) {
  // Runs only if the slot is free, so a request that is ignored never gets as far as building an
  // endpoint.
  auto make = [filter] {
    return filter ? ShowcaseProductGetGameEndpoint(CoreApplication::Channel(), LanguageCode(), *filter)
                  : ShowcaseProductGetGameEndpoint(CoreApplication::Channel(), LanguageCode());
  };
  requestGames.Send(make, SavingProducts(std::move(onSucceed)), std::move(onCannotLoadMoreGames));
}

void CrossPromoCacheManager::LoadInterstitial(std::function<void(const Products&)> onSucceed,
                                              Failed onCannotLoadInterstitial) {
  auto make = [] { return ShowcaseProductGetInterstitialEndpoint(CoreApplication::Channel(), LanguageCode()); };
  requestInterstitial.Send(make, SavingProducts(std::move(onSucceed)), std::move(onCannotLoadInterstitial));
}

void CrossPromoCacheManager::LoadBanner(std::function<void(const ShowcaseProduct&)> onSucceed,
                                        Failed onCannotLoadBanner) {
  auto make = [] { return ShowcaseProductGetBannerEndpoint(CoreApplication::Channel(), LanguageCode()); };
  auto save = [onSucceed](const ShowcaseProduct& product) {
    // One file whichever product the banner shows, unlike the lists, whose records lie in a folder
    // for each product.
    SaveProductInCache(product, BasePath() / "banner.json");
    if (onSucceed) onSucceed(product);
  };
  requestBanner.Send(make, save, std::move(onCannotLoadBanner));
}

void CrossPromoCacheManager::CancelLoadMoreGame() { requestGames.Cancel(); }
void CrossPromoCacheManager::CancelLoadInterstitial() { requestInterstitial.Cancel(); }
void CrossPromoCacheManager::CancelLoadBanner() { requestBanner.Cancel(); }

// --- Pictures

Engine::Routine CrossPromoCacheManager::LoadProductTileImage(ShowcaseProduct product,
                                                             Engine::Ref<Engine::Graphic> image, Loaded afterLoading) {
  auto& tile = product.Tile;
  // A 2 by 1 tile with a PNG picture becomes "tile_url_2x1.png", so that pictures for different
  // tile sizes of one product don't overwrite each other.
  auto name = fmt::format("tile_url_{}x{}{}", tile.Width, tile.Height, Extension(tile.ImageUrl));
  return LoadTexture(tile.ImageUrl, ProductFolder(product) / name, std::move(image), std::move(afterLoading));
}

Engine::Routine CrossPromoCacheManager::LoadProductIcon(ShowcaseProduct product, Engine::Ref<Engine::Graphic> image,
                                                        Loaded afterLoading) {
  auto file = ProductFolder(product) / ("icon_url" + Extension(product.IconUrl));
  return LoadTexture(product.IconUrl, file, std::move(image), std::move(afterLoading));
}

Engine::Routine CrossPromoCacheManager::LoadBannerImage(ShowcaseProduct product, Engine::Ref<Engine::Graphic> image,
                                                        Loaded afterLoading) {
  auto file = ProductFolder(product) / ("banner_url" + Extension(product.BannerUrl));
  return LoadTexture(product.BannerUrl, file, std::move(image), std::move(afterLoading));
}

Engine::Routine CrossPromoCacheManager::LoadProductImage(ShowcaseProduct product, std::string pathImage,
                                                         Engine::Ref<Engine::Graphic> image, Loaded afterLoading) {
  auto name = FileName(pathImage);
  // An empty path turns the cache off for this picture: it is never fresh, so the web is asked,
  // and nothing is written afterwards.
  auto file = name.empty() ? Path() : ProductFolder(product) / "Images" / name;
  return LoadTexture(std::move(pathImage), file, std::move(image), std::move(afterLoading));
}

Engine::Routine CrossPromoCacheManager::LoadProductAward(ShowcaseProduct product, std::string pathImage,
                                                         Engine::Ref<Engine::Graphic> image, Loaded afterLoading) {
  auto name = FileName(pathImage);
  auto file = name.empty() ? Path() : ProductFolder(product) / "Awards" / name;
  return LoadTexture(std::move(pathImage), file, std::move(image), std::move(afterLoading));
}

// Tries the file first and the web second, both through the same keep callback. The parameters are
// values because the routine goes on after the function that made it has returned, when references
// to that function's locals would dangle.
Engine::Routine CrossPromoCacheManager::LoadTexture(std::string path, Path pathLocalCache,
                                                    Engine::Ref<Engine::Graphic> image, Loaded onComplete) {
  bool isLoaded = false;
  std::string downloaded;
  auto keep = [&](bool success, const std::string* bytes) {
    isLoaded = success;
    if (success && bytes) downloaded = *bytes;
  };
  if (FreshResourceInCache(pathLocalCache)) {
    auto fromCache = TextureLoader::LoadTexture(TextureLoader::Source::File, pathLocalCache.string(), image, keep);
    co_await std::move(fromCache);
  }
  // Also reached when a fresh file could not be loaded, so a damaged one is replaced by the new
  // download.
  if (!isLoaded) {
    QlorLogger::Warning(kModuleName, "Asset needs to be refreshed", {{"path", path}});
    auto fromWeb = TextureLoader::LoadTexture(TextureLoader::Source::Web, path, image, keep);
    co_await std::move(fromWeb);
    if (isLoaded && !pathLocalCache.empty()) {
      Write(pathLocalCache, [bytes = std::move(downloaded)] { return bytes; });
    }
  }
  // Called once, with the final outcome: a failed read of the file is not reported if the web then
  // delivers.
  if (onComplete) onComplete(isLoaded);
}

}  // namespace Tessivar
