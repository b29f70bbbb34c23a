/*
 * Runs the pack_art program on small SVG drawings in a temporary folder, then reads the result
 * through SpriteLibrary and checks sizes, colours and failures. SetUp() only writes the drawings;
 * a test has to call Pack() before it opens the library. Colours are checked at one corner, by
 * adding up the layers a sprite is drawn with.
 */
#include <gmock/gmock.h>

#include <unistd.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <sstream>

#include "engine/core/Log.h"
#include "engine/drawing/SpriteLibrary.h"

namespace Engine {
namespace {

namespace fs = std::filesystem;
using testing::ElementsAre;
using testing::HasSubstr;

// Packs a few drawings as the build packs the game's.
class SpriteTest : public testing::Test {
 protected:
  void SetUp() override {
    fs::remove_all(_folder);
    Draw("plain", R"(viewBox="0 0 10 20" data-slice="1 2 3 4" data-size="20")",
         R"(<path fill="#f00" d="M0 0H10V20H0Z"/>)");
    Draw("sub/same", R"(viewBox="0 0 10 20" data-size="20")", R"(<rect fill="#f00" width="10" height="20"/>)");
    Draw("icon", R"(viewBox="0 0 8 8" color="#00ff00")", R"(<rect fill="currentColor" width="8" height="4"/>)");
    // Violet under a half transparent layer in the chosen colour, green by default. The filter
    // turns everything blue and is packed as a sprite of its own, "button-night".
    Draw("button", R"(viewBox="0 0 8 8" color="#00ff00")",
         R"(<filter id="night"><feColorMatrix values="0 0 0 0 0 0 0 0 0 0 0 0 0 0 1 0 0 0 1 0"/></filter>
            <rect fill="#8000ff" width="8" height="8"/><rect fill="currentColor" opacity=".5" width="8" height="8"/>)");
  }
  void TearDown() override { fs::remove_all(_folder); }

  void Draw(const std::string& name, const std::string& attributes, const std::string& shapes) {
    fs::path file = _folder / "drawings" / (name + ".svg");
    fs::create_directories(file.parent_path());
    std::ofstream(file) << "<svg xmlns=\"http://www.w3.org/2000/svg\" " << attributes << ">" << shapes << "</svg>";
  }
  int Pack() {
    // The packer is expected in the same folder as the running test.
    auto program = fs::read_symlink("/proc/self/exe").parent_path() / "pack_art";
    std::ostringstream command;  // paths come in quotes
    command << program << " " << Art() << " " << _folder / "drawings"
            << " 2>" << _folder / "errors";
    return std::system(command.str().c_str());
  }
  fs::path Art() const { return _folder / "art"; }
  std::string Errors() const {
    std::ifstream stream(_folder / "errors");
    return {std::istreambuf_iterator<char>(stream), {}};
  }

  // The colour in the upper left corner when the sprite is drawn over nothing.
  static Color Shown(const Sprite& sprite, std::optional<Color> chosen = {}) {
    Color sum = {0, 0, 0, 0};
    sprite.EachLayer(chosen, [&](const Rect& texels, const Color& color, DrawList::Blend blend) {
      // Sprites count texels from below, the pixels in memory start with the top row.
      int row = sprite.texture->Height() - texels.Top();
      Pixel pixel = sprite.texture->LoadPixels()[row * sprite.texture->Width() + static_cast<int>(texels.x)];
      auto channel = [&](int shift) { return (pixel >> shift & 255) / 255.f; };
      sum.r += channel(0) * color.r;
      sum.g += channel(8) * color.g;
      sum.b += channel(16) * color.b;
      // Other blends add light without covering what is behind, so their alpha doesn't count.
      if (blend == DrawList::Blend::Over) sum.a += channel(24) * color.a;
    });
    return sum;
  }
  static void ExpectNear(const Color& a, const Color& b) {
    for (auto channel : {&Color::r, &Color::g, &Color::b, &Color::a}) EXPECT_NEAR(a.*channel, b.*channel, 0.01f);
  }

  const fs::path _folder = fs::temp_directory_path() / ("sprite_test_" + std::to_string(getpid()));
};

TEST_F(SpriteTest, PacksDrawingsAndFindsThemByName) {
  ASSERT_EQ(Pack(), 0) << Errors();
  SpriteLibrary library(Art());

  const Sprite& plain = library.Get("plain");
  EXPECT_EQ(plain.size, Vec2(10, 20));
  // Shown up to 20 wide, hence 40 texels, and 80 high by the drawing's shape.
  EXPECT_EQ(plain.rect.Size(), Vec2(40, 80));  // two texels for each unit of the largest size shown
  EXPECT_EQ(plain.borders, (Sprite::Borders{1, 2, 3, 4}));
  ExpectNear(Shown(plain), {1, 0, 0, 1});

  const Sprite& same = library.Get("sub/same");
  // A path here and a rectangle there, but the same picture, so it is packed once and shared.
  EXPECT_EQ(same.texture, plain.texture);
  EXPECT_EQ(same.rect, plain.rect);
}

TEST_F(SpriteTest, ShowsDrawingsInAnyColor) {
  ASSERT_EQ(Pack(), 0) << Errors();
  SpriteLibrary library(Art());
  ExpectNear(Shown(library.Get("icon")), {0, 1, 0, 1});
  ExpectNear(Shown(library.Get("icon"), kWhite), {1, 1, 1, 1});
  // Half violet and half green: (0.5, 0, 1) / 2 + (0, 1, 0) / 2. Red instead of green gives (0.75,
  // 0, 0.5), with the violet untouched.
  ExpectNear(Shown(library.Get("button")), {0.25f, 0.5f, 0.5f, 1});
  ExpectNear(Shown(library.Get("button"), Color{1, 0, 0, 1}), {0.75f, 0, 0.5f, 1});
  ExpectNear(Shown(library.Get("button-night")), {0, 0, 1, 1});
}

TEST_F(SpriteTest, NamesWhatIsBrokenAndShowsAPlaceholder) {
  ASSERT_EQ(Pack(), 0) << Errors();
  SpriteLibrary library(Art());
  std::vector<std::string> lines;
  Log::SetSink([&](Log::Channel, std::string_view text) { lines.emplace_back(text); });
  // Asked for twice, but the list below expects a single line about it.
  for (int i = 0; i < 2; ++i) EXPECT_EQ(library.Get("buton"), SpriteLibrary::Placeholder());
  // Pages are read when their pixels are first needed, so one cut short after the library was
  // opened still fails, and something visible has to be shown all the same.
  fs::resize_file(Art() / "page-0", 20);
  EXPECT_GT(Shown(library.Get("plain")).a, 0);
  // The sink writes to a local list, so it has to go before the test ends.
  Log::SetSink({});
  EXPECT_THAT(lines, ElementsAre(HasSubstr("\"buton\""), HasSubstr("page-0")));

  // The rect is left open, so the file isn't valid XML; the packer has to fail and say which file
  // it was.
  Draw("broken", "viewBox='0 0 8 8'", "<rect>");
  EXPECT_NE(Pack(), 0);
  EXPECT_THAT(Errors(), HasSubstr("broken.svg"));
}

}  // namespace
}  // namespace Engine
