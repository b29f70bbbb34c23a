/*
 * Tests the way from a user or player to a picture on screen: AvatarManager finds the address,
 * TextureLoader fetches the bytes, and the image shows them. FakeSearch stands in for the user
 * search, and a WebServer records which targets were asked for. Completions append "shown " or
 * "failed " to heard, and WaitFor steps the application until the expected sequence is there. The
 * picture is 2 pixels wide, so ShownWidth gives 2 when it is shown and 0 when the image is empty.
 */
#include <gtest/gtest.h>

#include <thread>

#include "engine/drawing/RawImage.h"
#include "engine/scene/DataAsset.h"
#include "foundation/CoreApplication.h"
#include "foundation/Foundation.h"
#include "foundation/screen/AvatarManager.h"
#include "foundation/screen/FoundationScreen.h"
#include "foundation/screen/TextureLoader.h"
#include "game.pb.h"
#include "tests/support/AppDriver.h"
#include "tests/support/LogCapture.h"
#include "tests/support/TestFolder.h"
#include "tests/support/WebServer.h"

using namespace Tessivar;
using testing::ElementsAre;

namespace {

// Answers like the web service does: a user a page.
class FakeSearch : public UserSearch {
 public:
  // Static, so a test can change the answers between searches without getting hold of the search
  // object that the factory makes.
  static inline std::map<int32_t, std::string> known;

  explicit FakeSearch(std::vector<int32_t> ids) : _ids(std::move(ids)) {}
  // Answers within the call. The list needs at least one id, as Answer reads the first one
  // straight away.
  void Execute(Completion onCompletion) override { Answer(0, onCompletion); }
  void Abort() override {}

 private:
  void Answer(size_t index, const Completion& onCompletion) {
    Page page;
    // An unknown user gets a page without elements, and the search still goes on to the next one.
    // Asking contains first keeps operator[] from adding the user to the map.
    if (known.contains(_ids[index])) page.elements.push_back({_ids[index], known[_ids[index]]});
    // For 7, 8 and 9 the first two pages have a next and the page of 9 has none, which ends the
    // search. The function holds a bare this, so the search must live until the last page is
    // fetched.
    if (index + 1 < _ids.size()) page.next = [this, index](auto next) { Answer(index + 1, next); };
    // The page is a local variable: the receiver may use the pointer only during this call.
    onCompletion(&page);
  }
  std::vector<int32_t> _ids;
};

struct PicturesTest : testing::Test {
  LogCapture log;
  WebServer server;
  AppDriver driver{{}};
  TestFolder folder;
  std::string png;
  AvatarManager* manager = nullptr;
  Engine::Ref<Engine::Image> image;
  std::string heard;

  PicturesTest() {
    Tessivar::RegisterFoundation();
    Tessivar::RegisterFoundationScreen();
    // The factories are shared by the whole process, so the destructor clears this one again.
    Tessivar::CoreApplication::Factories().userSearch = [](auto& ids, int32_t) {
      return std::make_shared<FakeSearch>(ids);
    };
    std::string host = "address=\"" + server.Address() + "\"";
    folder.Write("services.xml", "<OutsideServices><content " + host + "/><upload " + host + "/></OutsideServices>");
    // Drops data that was loaded earlier, so that the addresses are read from the file just
    // written.
    Engine::DataAsset::ForgetAll();
    Engine::SavePng({2, 1, {0xff0000ff, 0xff00ff00}}, folder.path / "a.png");
    png = *Engine::Files::Read(folder.path / "a.png");
    // This answer also serves paths without a handler of their own, such as "/seven" or "/two".
    server.On("/", {200, png, ""});
    server.On("/missing", {404, "", ""});
    manager = &Engine::Object::Create("Root").Add<AvatarManager>();
    image = &Engine::Object::Create("Picture").Add<Engine::Image>();
  }
  ~PicturesTest() override {
    Tessivar::CoreApplication::Factories().userSearch = nullptr;
    Engine::DataAsset::ForgetAll();
  }

  AvatarManager::Completion Hears() {
    return [this](bool shown) { heard += shown ? "shown " : "failed "; };
  }
  // Gives up after 2000 steps, so a missing answer fails the test instead of hanging it. The pause
  // of a millisecond a step leaves the server real time to answer. Taking heard out at the end
  // lets the next wait start empty.
  void WaitFor(const std::string& expected) {
    for (int i = 0; i < 2000 && heard != expected; ++i) {
      driver.Step();
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    EXPECT_EQ(std::exchange(heard, ""), expected);
  }
  int ShownWidth() { return image->Sprite() ? image->Sprite().texture->Width() : 0; }
};

TEST_F(PicturesTest, FindTheirAddressOnceAndAreKept) {
  FakeSearch::known = {{7, server.Address() + "/seven"}, {8, server.Address() + "/missing"}, {10, ""}};
  EXPECT_TRUE(manager->LoadPlayerAvatar(7, image, Hears()));
  WaitFor("shown ");
  EXPECT_EQ(ShownWidth(), 2);
  // False means that nothing had to be loaded: the kept picture is shown and the completion called
  // before the method returns.
  EXPECT_FALSE(manager->LoadPlayerAvatar(7, image, Hears()));
  EXPECT_EQ(std::exchange(heard, ""), "shown ");
  EXPECT_THAT(server.Targets(), ElementsAre("/seven"));
  // A pause lets go of the kept pictures, so the same user has to be loaded once more.
  driver.World().SetPaused(true);
  driver.World().SetPaused(false);
  EXPECT_TRUE(manager->LoadPlayerAvatar(7, image, Hears()));
  WaitFor("shown ");
  // Three ways to have no picture: 8 has an address that answers 404, 9 is unknown to the search,
  // and 10 has an empty address. The image must not keep the picture of user 7.
  for (int missing : {8, 9, 10}) {
    manager->LoadPlayerAvatar(missing, image, Hears());
    WaitFor("failed ");
    EXPECT_EQ(ShownWidth(), 0);
  }
  EXPECT_THROW(manager->LoadPlayerAvatar(0, image), std::invalid_argument);
}

TEST_F(PicturesTest, AreFoundForManyUsersAtOnceEvenWhenOneHasNone) {
  FakeSearch::known = {{7, server.Address() + "/seven"}, {8, ""}, {9, server.Address() + "/nine"}};
  manager->CacheURLForUserIds({7, 8, 9}, Hears());
  // Already complete without a step, as the fake search answers at once. User 8 without an address
  // doesn't spoil the whole.
  EXPECT_EQ(std::exchange(heard, ""), "shown ");
  // From here on the search knows nobody, so user 9 can be shown only with the address remembered
  // from above.
  FakeSearch::known.clear();
  manager->LoadPlayerAvatar(9, image, Hears());
  WaitFor("shown ");
}

TEST_F(PicturesTest, OfPlayersComeOnlyFromTheWeb) {
  auto load = [&](const std::string& name, const std::string& location, int id) {
    com::velmarch::Player player;
    // The player's own number must not be used to find the picture; the last case asks for
    // "/avatars/7", by the number of the avatar.
    player.set_id(1);  // everybody's number in some game
    player.mutable_avatar()->set_image(name);
    player.mutable_avatar()->set_location(location);
    player.mutable_avatar()->set_id(id);
    manager->LoadPlayerAvatar(&player, image, Hears());
    WaitFor("shown ");
  };
  // A name wins over a location, so "ignored" is never requested.
  load("a.png", "ignored", 7);
  // The slash and the question mark are escaped as %2F and %3F, which keeps the name a single part
  // of the path.
  load("../x?y", "", 7);
  load("", server.Address() + "/anywhere", 7);
  // A location on the disk isn't opened, even though the file exists; the neutral avatar is
  // fetched instead.
  load("", "file://" + (folder.path / "a.png").string(), 7);
  load("", "", 7);
  EXPECT_THAT(server.Targets(), ElementsAre("/images/avatars/a.png", "/images/avatars/..%2Fx%3Fy", "/anywhere",
                                            "/images/avatars/avatar-neutral.jpg", "/avatars/7"));
  EXPECT_THROW(manager->LoadPlayerAvatar(nullptr, image), std::invalid_argument);
}

TEST_F(PicturesTest, ShowInAnImageWhatWasAskedForLast) {
  auto aborted = manager->LoadPlayerAvatar(1, server.Address() + "/missing", image, Hears());
  aborted->Abort();
  manager->LoadPlayerAvatar(2, server.Address() + "/two", image, Hears());
  // The aborted request reports its failure before the newer one is shown.
  WaitFor("failed shown ");
  EXPECT_EQ(ShownWidth(), 2);

  // A late failure of an older request that nobody aborted.
  server.On("/slow", [](auto&) {
    // Long enough for the request after it to overtake this one.
    std::this_thread::sleep_for(std::chrono::milliseconds(50));
    return WebServer::Response{404, "", ""};
  });
  manager->LoadPlayerAvatar(3, server.Address() + "/slow", image, Hears());
  manager->LoadPlayerAvatar(2, server.Address() + "/two", image, Hears());
  WaitFor("shown failed ");
  // The late failure belongs to an older request and must not empty the image again.
  EXPECT_EQ(ShownWidth(), 2);
}

struct TextureLoaderTest : PicturesTest {
  using Source = TextureLoader::Source;

  // What was reported, and the number of bytes that came with it.
  std::pair<bool, int> Load(Source source, const std::string& url, Engine::Ref<Engine::Graphic> target) {
    std::pair<bool, int> result;
    auto after = [&](bool success, const std::string* bytes) {
      // -1 marks that no bytes were handed over, as distinct from an empty file with 0.
      result = {success, bytes ? static_cast<int>(bytes->size()) : -1};
    };
    auto handle = manager->StartRoutine(TextureLoader::LoadTexture(source, url, target, after));
    while (handle.IsRunning()) driver.Step();
    return result;
  }
};

TEST_F(TextureLoaderTest, ReadsTheWebAndFilesEachOnlyWhenAskedTo) {
  std::string file = (folder.path / "a.png").string();
  auto& raw = Engine::Object::Create("Raw").Add<Engine::RawImage>();
  // Switched off beforehand, so that the check below shows that loading switches the target on.
  raw.Owner().SetActive(false);
  std::pair<bool, int> good(true, png.size()), none(false, -1);
  EXPECT_EQ(Load(Source::Web, server.Address() + "/a", image), good);
  EXPECT_EQ(Load(Source::File, file, &raw), good);
  EXPECT_TRUE(raw.Owner().IsActive() && raw.Texture());
  // Still the one request from the web: reading the file didn't touch the server.
  EXPECT_EQ(server.Requests().size(), 1u);
  EXPECT_EQ(Load(Source::Web, file, image), none);
  EXPECT_EQ(Load(Source::Web, "file://" + file, image), none);
  EXPECT_EQ(Load(Source::Web, server.Address() + "/missing", image), none);
  EXPECT_EQ(Load(Source::File, file + "x", image), none);
  // Without a target the bytes are still read and passed on, but the result is no success.
  EXPECT_EQ(Load(Source::File, file, nullptr), std::make_pair(false, good.second));
  EXPECT_EQ(log.Count("[Error][TextureLoader]"), 5);
}

TEST_F(TextureLoaderTest, KnowsPicturesByTheirBytes) {
  EXPECT_TRUE(TextureLoader::StartWithPNGHeader(png));
  // The first four bytes of the PNG signature aren't enough.
  EXPECT_FALSE(TextureLoader::StartWithPNGHeader("\x89PNG"));
  // The start marker FF D8 and the end marker FF D9 need something between them; the two alone are
  // refused in the next check.
  EXPECT_TRUE(TextureLoader::StartWithJPEGHeader("\xFF\xD8 \xFF\xD9"));
  EXPECT_FALSE(TextureLoader::StartWithJPEGHeader("\xFF\xD8\xFF\xD9"));
  // Backslashes are turned round, all up to "Resources" is cut off, and so is the extension.
  EXPECT_EQ(TextureLoader::GetResourcePath("C:\\Assets\\Resources\\Icons\\star.png"), "Icons/star");
}

}  // namespace
