#include <gtest/gtest.h>

#include <deque>
#include <string>
#include <vector>

#include "foundation/Format.h"
#include "foundation/FormatText.h"
#include "foundation/ListExtension.h"

using namespace QuenlorNet::Utils;

namespace {

TEST(FormatText, FillsNumberedPlacesAndKeepsOtherBraces) {
  EXPECT_EQ(FormatText("{1} of {0}, {1}", 7, "x"), "x of 7, x");
  EXPECT_EQ(FormatText("{2} {a} {0 {", 1), "{2} {a} {0 {");
  EXPECT_EQ(FormatText("{0}{1}", "{1}", "y"), "{1}y");
}

TEST(Format, WritesHexadecimal) {
  EXPECT_EQ(Format::HexStringFromUInt64(0), "0");
  EXPECT_EQ(Format::HexStringFromString("4096"), "1000");
  for (auto bad : {"", "-1", "12x", "18446744073709551616"}) {
    EXPECT_THROW(Format::HexStringFromString(bad), std::invalid_argument) << bad;
  }
}

TEST(ListExtension, TakesEndsOfListsThatMayBeEmpty) {
  std::deque<int> numbers{1, 2, 3};
  EXPECT_EQ(ListExtension::RemoveFirst(numbers), 1);
  EXPECT_EQ(ListExtension::RemoveLast(numbers), 3);
  EXPECT_EQ(ListExtension::First(numbers), ListExtension::Last(numbers));
  std::vector<const char*> none;
  EXPECT_EQ(ListExtension::RemoveLast(none), nullptr);
  EXPECT_EQ(ListExtension::First(std::vector<std::string>()), std::nullopt);
}

TEST(ListExtension, AddsWithWrapAroundAndNeverFindsLessThanMinusOne) {
  EXPECT_EQ(ListExtension::Max(std::vector<int32_t>{-5, -7}), -1);
  EXPECT_EQ(ListExtension::Max(std::vector<int32_t>{3, 9}), 9);
  EXPECT_EQ(ListExtension::Max(std::vector<std::optional<int32_t>>{{}, -7}), -7);
  EXPECT_EQ(ListExtension::Sum(std::vector<int32_t>{INT32_MAX, 1}), INT32_MIN);
}

}  // namespace
