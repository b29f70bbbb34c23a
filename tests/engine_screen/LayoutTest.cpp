/*
 * Checks where groups and fitters put children, and how large they make them, against sums done by
 * hand. The panel is 200 by 100. A test changes settings and then has the layout run, through
 * LayoutNow(), ArrangeNow() for a single axis or a step of the world; only then are the places
 * read.
 */
#include <gtest/gtest.h>

#include "engine/layout/AspectRatioFitter.h"
#include "engine/layout/ContentSizeFitter.h"
#include "engine/layout/GridGroup.h"
#include "engine/layout/LayoutElement.h"
#include "engine/layout/LinearGroup.h"

using namespace Engine;

namespace {

// Text that takes 10 a letter and 20 a line.
class Words : public Component, public LayoutSource {
 public:
  int letters = 0, resized = 0;
  SizeWish WishedSize(Axis axis) override {
    if (axis == kHorizontal) return {-1, letters * 10.0f, -1};
    // The height follows from the width, so the width has to be settled first. At least 10, so
    // that a size of zero doesn't divide by zero.
    float width = std::max(Transform().Size().x, 10.0f);
    return {-1, 20 * std::ceil(letters * 10 / width), -1};
  }
  void OnResized() override { ++resized; }
};

class LayoutTest : public testing::Test {
 protected:
  LayoutTest() { panel.Transform().SetSizeDelta({200, 100}); }

  Object& Add(Vec2 size, Object& parent) {
    auto& child = Object::Create("Child", &parent);
    child.Transform().SetSizeDelta(size);
    return child;
  }
  Object& Add(Vec2 size) { return Add(size, panel); }
  // Counted from the panel's upper left corner.
  static Rect PlaceOf(Object& child) {
    auto& transform = child.Transform();
    Vec2 size = transform.Size(), parent = child.Parent()->Transform().Size();
    // The local position leads from the parent's pivot to the child's; both are taken out before y
    // is turned over.
    Vec2 corner = Vec2(transform.LocalPosition()) + child.Parent()->Transform().Pivot() * parent;
    corner -= size * transform.Pivot();
    return {corner.x, parent.y - corner.y - size.y, size.x, size.y};
  }

  World world;
  Layout layout;
  Object& panel = Object::Create("Panel");
};

TEST_F(LayoutTest, ARowPlacesWhatTakesPart) {
  auto& row = panel.Add<HorizontalGroup>();
  row.SetPadding({10, 5, 10, 5});
  row.SetSpacing(6);
  row.SetChildAlignment(Alignment::BottomRight);
  auto& first = Add({50, 20});
  Add({50, 20}).SetActive(false);
  Add({50, 20}).Add<LayoutElement>().SetIgnoresLayout(true);
  auto& last = Add({30, 40});
  last.Transform().SetPivot({0, 1});
  world.LayoutNow();
  // From the right: 200 - 10 - 30 = 160, then 160 - 6 - 50 = 104. Both end 5 above the bottom,
  // whatever their pivot. The inactive child and the ignoring one cost neither room nor spacing.
  EXPECT_EQ(PlaceOf(first), (Rect{104, 75, 50, 20}));
  EXPECT_EQ(PlaceOf(last), (Rect{160, 55, 30, 40}));
  // 10 + 50 + 6 + 30 + 10; the height below is 5 + 40 + 5, from the tallest.
  EXPECT_EQ(row.WishedSize(kHorizontal).preferred, 106);
  EXPECT_EQ(row.WishedSize(kVertical).preferred, 50);

  row.SetEnabled(false);
  first.Transform().SetAnchoredPosition({1, 2});
  world.LayoutNow();
  EXPECT_EQ(first.Transform().AnchoredPosition(), Vec2(1, 2));
}

TEST_F(LayoutTest, ControlledChildrenShrinkToTheirMinimumAndShareWhatIsLeftOver) {
  auto& row = panel.Add<HorizontalGroup>();
  row.SetControl(true, true);
  auto& a = Add({0, 0}).Add<LayoutElement>();
  auto& b = Add({0, 0}).Add<LayoutElement>();
  a.SetMinWidth(20);
  a.SetPreferredWidth(60);
  b.SetPreferredWidth(80);
  b.SetFlexibleWidth(1);
  b.SetFlexibleHeight(1);
  struct Case {
    float room, a, b;
  };
  // In 200, the 60 left over go to b, the flexible one. In 80, the 60 above the minimum are half
  // of the 120 wished for, so each gets half: 20 + 20 and 0 + 40. In 10, a keeps its minimum and
  // sticks out.
  for (auto [room, widthA, widthB] : {Case{200, 60, 140}, {80, 40, 40}, {10, 20, 0}}) {
    panel.Transform().SetWidth(room);
    row.ArrangeNow(kHorizontal);
    EXPECT_FLOAT_EQ(a.Transform().Size().x, widthA);
    EXPECT_FLOAT_EQ(b.Transform().Size().x, widthB);
  }
  row.ArrangeNow(kVertical);
  EXPECT_EQ(b.Transform().Size().y, 100);
}

TEST_F(LayoutTest, AColumnGrowsWithWrappedTextAndTellsWhoIsResized) {
  panel.Add<VerticalGroup>().SetControl(true, true);
  panel.Add<ContentSizeFitter>().SetFit(ContentSizeFitter::Fit::None, ContentSizeFitter::Fit::Preferred);
  auto& words = Add({0, 0}).Add<Words>();
  auto& below = Add({70, 30});
  words.letters = 30;
  world.Step(0.1f);
  // 300 of letters in 200 make two lines, 40 high; with the 30 below, the panel grows to 70. Later
  // 50 letters make three lines: 60 + 30 = 90.
  EXPECT_EQ(words.Transform().Size(), Vec2(200, 40));
  EXPECT_EQ(PlaceOf(below), (Rect{0, 40, 70, 30}));
  EXPECT_EQ(panel.Transform().Size().y, 70);
  EXPECT_EQ(words.resized, 1);
  world.Step(0.1f);
  // A pass that changes no size tells nobody.
  EXPECT_EQ(words.resized, 1);
  words.letters = 50;
  EXPECT_EQ(words.resized, 1);
  world.Step(0.1f);
  EXPECT_EQ(words.resized, 2);
  EXPECT_EQ(panel.Transform().Size().y, 90);
}

TEST_F(LayoutTest, AGridWrapsAndARatioIsKept) {
  auto& grid = panel.Add<GridGroup>();
  grid.SetCellSize({90, 30});
  grid.SetChildAlignment(Alignment::Top);
  Object* cells[] = {&Add({0, 0}), &Add({0, 0}), &Add({0, 0})};
  auto& picture = Add({0, 0}, *cells[2]).Add<AspectRatioFitter>();
  picture.SetRatio(0.5f);
  picture.SetMode(AspectRatioFitter::Mode::Inside);
  world.LayoutNow();
  // Two cells of 90 fit, and the 20 left over are split, so rows start at 10. The third cell
  // starts there too, not in the middle.
  EXPECT_EQ(PlaceOf(*cells[1]), (Rect{100, 0, 90, 30}));
  EXPECT_EQ(PlaceOf(*cells[2]), (Rect{10, 30, 90, 30}));
  // Inside, the height of 30 decides: 15 wide, (90 - 15) / 2 from the left. Around, the width
  // does: 180 high, (30 - 180) / 2 = -75.
  EXPECT_EQ(PlaceOf(picture.Owner()), (Rect{37.5f, 0, 15, 30}));
  picture.SetMode(AspectRatioFitter::Mode::Around);
  world.LayoutNow();
  EXPECT_EQ(PlaceOf(picture.Owner()), (Rect{0, -75, 90, 180}));
}

}  // namespace
