/*
 * Draws quads, meshes and rounded shapes with GlRenderer into a frame of 100 by 50 and compares
 * pixels read back from it; batching and picture files are checked without drawing. One window
 * serves the whole suite and is made before any fixture, since OpenGL calls need its context. The
 * view maps one unit to one pixel with y upwards, whereas pictures count rows from the top.
 */
#include <gmock/gmock.h>

#include <glm/gtc/matrix_transform.hpp>

#include "engine/drawing/GlRenderer.h"
#include "engine/window/Window.h"

namespace Engine {
namespace {

using testing::ElementsAre;

constexpr Pixel kRed = 0xff0000ff, kGreen = 0xff00ff00, kBlue = 0xffff0000, kNone = 0xff000000;

class Drawing : public testing::Test {
 protected:
  static void SetUpTestSuite() {
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    window = std::make_unique<Window>("test", 64, 64, false);
  }
  static void TearDownTestSuite() { window.reset(); }

  Drawing() { list.SetView(glm::ortho(0.f, 100.f, 0.f, 50.f, -100.f, 100.f)); }
  Picture Draw() {
    renderer.Draw(list, 100, 50, kBlack);
    return renderer.ReadFrame();
  }

  static inline std::unique_ptr<Window> window;
  GlRenderer renderer;
  DrawList list;
  // Red over green on the left, blue over nothing on the right.
  std::shared_ptr<Texture> texture = std::make_shared<Texture>(Picture{2, 2, {kRed, kBlue, kGreen, 0}});
};

TEST_F(Drawing, PutsAPictureUprightAndUploadsWhatIsWrittenLater) {
  list.AddQuad(texture, {0, 0, 40, 40}, {0, 0, 1, 1}, kWhite);
  auto picture = Draw();
  EXPECT_EQ(picture.At(5, 15), kRed);
  EXPECT_EQ(picture.At(35, 15), kBlue);
  EXPECT_EQ(picture.At(5, 45), kGreen);
  EXPECT_EQ(picture.At(35, 45), kNone);
  EXPECT_EQ(picture.At(45, 25), kNone);

  // Only the lower right pixel of the 2 by 2 texture lies inside the written area; the rest is cut
  // off.
  texture->Write(1, 1, {4, 4, std::vector<Pixel>(16, kRed)});
  EXPECT_EQ(Draw().At(35, 45), kRed);

  // What is loaded when needed is loaded again after its memory was given back.
  int loads = 0;
  auto page = std::make_shared<Texture>(2, 2, 2, [&] {
    ++loads;
    return Texture::Pixels(5, kBlue);
  });
  list.AddQuad(page, {0, 0, 100, 50}, {0, 0, 1, 1}, kWhite);
  EXPECT_EQ(Draw().At(50, 25), kBlue);
  renderer.ReleaseUnused();
  Draw();
  EXPECT_EQ(loads, 1);
  // The release above came right after a frame with the page and kept it. Here an empty frame
  // comes first, so the page is unused, is given back and must be loaded a second time.
  list.Clear();
  Draw();
  renderer.ReleaseUnused();
  list.AddQuad(page, {0, 0, 100, 50}, {0, 0, 1, 1}, kWhite);
  Draw();
  EXPECT_EQ(loads, 2);
}

TEST_F(Drawing, CullsOnlyMeshesAndOnlyWhenTheyTurnAway) {
  Vec3 corners[] = {{0, 0, 0}, {0, 20, 0}, {20, 20, 0}, {20, 0, 0}};
  uint32_t clockwise[] = {0, 1, 2, 0, 2, 3};
  auto turned = glm::rotate(Mat4(1), glm::pi<float>(), Vec3(0, 1, 0));
  // Mirroring reverses the winding just as turning does, but the mesh must still be drawn. Both
  // poses flip x, so the case at 40 covers 20 to 40 and is read at column 30.
  auto mirrored = glm::scale(Mat4(1), Vec3(-1, 1, 1));
  struct Case {
    float x;
    Mat4 pose;
    bool isMesh;
    Pixel expected;
  } cases[] = {{0, Mat4(1), true, kRed},
               {40, turned, true, kNone},
               {60, mirrored, true, kRed},
               {80, turned, false, kRed},
               {100, mirrored, false, kRed}};
  for (auto& test : cases) {
    list.SetTransform(glm::translate(Mat4(1), Vec3(test.x, 0, 0)) * test.pose);
    if (test.isMesh) {
      list.AddMesh(nullptr, corners, {}, clockwise, {1, 0, 0, 1});
    } else {
      list.AddQuad(nullptr, {0, 0, 20, 20}, {}, {1, 0, 0, 1});
    }
  }
  auto picture = Draw();
  int column = 10;
  for (auto& test : cases) {
    EXPECT_EQ(picture.At(column, 40), test.expected) << column;
    column += 20;
  }
}

TEST_F(Drawing, MasksFadeInwardsAndFollowTheirOwnSpace) {
  // The matrix leads into the mask's space, where -40 to 40 means 10 to 90 in the frame. The fade
  // takes 20 units inwards: the centre of pixel 20 lies 10.5 inside, and 10.5 / 20 * 255 is about
  // 134. Without a vertical fade, row 0 is full.
  MaskArea mask{glm::translate(Mat4(1), Vec3(-50, 0, 0)), {-40, 0, 80, 50}, {20, 0}};
  list.SetMask(&mask);
  list.AddQuad(nullptr, {0, 0, 100, 50}, {}, kWhite);
  auto picture = Draw();
  auto red = [&](int x) { return picture.At(x, 25) & 255; };
  EXPECT_EQ(red(8), 0u);
  EXPECT_NEAR(red(20), 134, 4);
  EXPECT_EQ(red(50), 255u);
  EXPECT_NEAR(red(79), 134, 4);
  EXPECT_EQ(picture.At(50, 0) & 255, 255u);
}

TEST_F(Drawing, RoundedShapesAreSmoothWithoutSamples) {
  GlRenderer plain(false);
  list.SetScreen({100, 50});
  list.SetTransform(glm::rotate(glm::translate(Mat4(1), Vec3(50, 25, 0)), 0.2f, Vec3(0, 0, 1)));
  list.AddRounded(nullptr, {-30, -15, 60, 30}, {}, 8, kWhite);
  plain.Draw(list, 100, 50, kBlack);
  auto picture = plain.ReadFrame();
  EXPECT_EQ(picture.At(50, 25), 0xffffffffu);
  EXPECT_EQ(picture.At(10, 5), kNone);
  int smooth = 0;  // of 30 columns, where the upper edge lies aslant; here and there it meets a pixel's own
  for (int x = 35; x < 65; ++x) {
    for (int y = 0; y < 25; ++y) {
      uint32_t red = picture.At(x, y) & 255;
      if (red > 10 && red < 245) ++smooth;
    }
  }
  EXPECT_GE(smooth, 20);
}

TEST_F(Drawing, OpacityAndLightUsePremultipliedColours) {
  list.AddQuad(nullptr, {0, 0, 100, 50}, {}, {0, 0, 1, 1});
  list.SetOpacity(0.5f);
  list.AddQuad(nullptr, {0, 0, 50, 50}, {}, {1, 0, 0, 1});
  list.AddQuad(nullptr, {50, 0, 50, 50}, {}, {1, 0, 0, 1}, DrawList::Blend::Light);
  auto picture = Draw();
  // Red at half opacity is 0x80 and lets 0x7f of the blue through; Light adds the same red and
  // leaves the blue whole.
  EXPECT_EQ(picture.At(25, 25), 0xff7f0080u);
  EXPECT_EQ(picture.At(75, 25), 0xffff0080u);
}

TEST_F(Drawing, JoinsWhatNeedsOneCall) {
  auto other = std::make_shared<Texture>(2, 2);
  for (auto& page : {texture, texture, std::shared_ptr<Texture>(), other}) {
    list.AddQuad(page, {0, 0, 10, 10}, {0, 0, 1, 1}, kWhite);
  }
  // The quad without a texture fits into the batch before it, giving 3 * 6 indices; only the other
  // texture opens a new one.
  ASSERT_EQ(list.Batches().size(), 2u);
  EXPECT_EQ(list.Batches()[0].indexCount, 18u);
  EXPECT_EQ(list.Batches()[1].texture, other);
}

TEST_F(Drawing, ReadsPicturesItWroteAndRefusesBadOnes) {
  auto bytes = EncodePng({2, 1, {kRed, kBlue}});
  EXPECT_THAT(DecodePicture(bytes).pixels, ElementsAre(kRed, kBlue));

  auto huge = bytes;
  // Byte 16 is the highest of the width in a PNG header, so the picture claims over 268 million
  // columns. The 30 bytes of the next case end within that header.
  huge[16] = 0x10;
  auto cut = std::vector(bytes.begin(), bytes.begin() + 30);
  for (auto& bad : {huge, cut, std::vector<uint8_t>{'B', 'M', 1, 2}, std::vector<uint8_t>{}}) {
    EXPECT_THROW(DecodePicture(bad), std::runtime_error);
  }
}

TEST(Pictures, ShrinkToFitInTheirShape) {
  Picture picture{4, 2, {kRed, kRed, kBlue, kBlue, kRed, kRed, kBlue, kBlue}};
  // The tighter limit sets the scale for both sides, so 4 by 2 becomes 2 by 1 in either case. With
  // room to spare, nothing is enlarged.
  EXPECT_THAT(Shrunk(picture, 2, 9).pixels, ElementsAre(kRed, kBlue));
  EXPECT_THAT(Shrunk(picture, 9, 1).pixels, ElementsAre(kRed, kBlue));
  EXPECT_EQ(Shrunk(picture, 9, 9).width, 4);
}

}  // namespace
}  // namespace Engine
