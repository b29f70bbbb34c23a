/*
 * Checks that a palette keeps its colors in order of registration and links them into a ring.
 * Colors are found by name, type or index, and a color belongs to the palette that registered it.
 */
#include "foundation/PlayerColor.h"

#include <gtest/gtest.h>

#include <stdexcept>

using namespace Tessivar;
using ColorType = PlayerColor::ColorType;

TEST(PlayerColorPalette, IsARingInTheOrderOfRegistration) {
  PlayerColorPalette palette;
  for (auto type : {ColorType::Blue, ColorType::Green, ColorType::Yellow, ColorType::Purple}) {
    palette.RegisterPlayerColorWithType(type);
  }
  auto* blue = palette.First();
  // Going back from the first color leads to the last, and forward from the last to the first.
  EXPECT_EQ(blue->Previous()->Type(), ColorType::Purple);
  EXPECT_EQ(palette.Last()->Next(), blue);
  EXPECT_EQ(palette.ColorByName("Yellow")->Index(), 2u);
  EXPECT_EQ(palette.ColorByType(ColorType::Green), palette.ColorAtIndex(1));
  // Four colors have the indexes 0 to 3.
  EXPECT_THROW(palette.ColorAtIndex(4), std::out_of_range);
  try {
    palette.RegisterPlayerColorWithType(ColorType::Blue);
    ADD_FAILURE() << "registered twice";
  } catch (const std::invalid_argument& error) {
    EXPECT_STREQ(error.what(), "Color Blueis already registered");
  }
  EXPECT_EQ(palette.ColorsCount(), 4);

  PlayerColorPalette other;
  // The same name in another palette is still a foreign color: Next answers null, while IndexOf
  // throws.
  other.RegisterColorWithName("Blue");
  EXPECT_EQ(palette.Next(other.First()), nullptr);
  EXPECT_THROW(palette.IndexOf(other.First()), std::out_of_range);
}
