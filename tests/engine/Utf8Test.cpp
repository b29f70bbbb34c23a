/*
 * Pins down how Utf8 repairs, steps through, trims and cuts text by comparing results with
 * literals. Positions are byte offsets, and one beyond the end leads to the end.
 */
#include "engine/core/Utf8.h"

#include <gtest/gtest.h>

namespace Engine {

TEST(Utf8, ReplacesWhatIsInvalid) {
  // Each byte that belongs to no valid character becomes a U+FFFD of its own, so the two bytes of
  // a cut character give two.
  constexpr std::pair<std::string_view, std::string_view> kCases[] = {
      {"Zoë 你 🃏", "Zoë 你 🃏"},
      {"a\xFF"
       "b",
       "a\uFFFDb"},
      {"cut \xE4\xBD", "cut \uFFFD\uFFFD"},
      {"\xC0\xAF", "\uFFFD\uFFFD"},                      // an overlong slash
      {"\xED\xA0\x80", "\uFFFD\uFFFD\uFFFD"},            // half a surrogate pair
      {"\xF4\x90\x80\x80", "\uFFFD\uFFFD\uFFFD\uFFFD"},  // beyond the last character
  };
  for (auto& [text, clean] : kCases) EXPECT_EQ(Utf8::Clean(text), clean);
}

TEST(Utf8, FindsTheNeighboursOfACharacter) {
  std::string_view text = "a你b";
  EXPECT_EQ(Utf8::After(text, 1), 4u);
  EXPECT_EQ(Utf8::Before(text, 4), 1u);
  EXPECT_EQ(Utf8::Before(text, 0), 0u);
  EXPECT_EQ(Utf8::After(text, 9), 5u);
  EXPECT_EQ(Utf8::Count(text), 3u);
}

TEST(Utf8, KnowsWhatNobodySees) {
  for (auto* text : {"", " \t\n", "\u00A0\u3000\u200B", "\u2800"}) EXPECT_TRUE(Utf8::IsBlank(text)) << text;
  for (auto* text : {" .", "你", "\xFF"}) EXPECT_FALSE(Utf8::IsBlank(text)) << text;
  for (auto* text : {"你 b", " 你 b ", "\u200B\u00A0你 b\t\uFEFF"}) EXPECT_EQ(Utf8::Trimmed(text), "你 b");
  EXPECT_EQ(Utf8::Trimmed("\u00A0 "), "");
}

TEST(Utf8, CutsNoCharacterWhoseUnitsDoNotFit) {
  // The card takes two UTF-16 units: with 3 allowed, one is left after "a你", so it is dropped
  // whole; 4 admits it.
  for (auto [count, first] : {std::pair(0, ""), {1, "a"}, {2, "a你"}, {3, "a你"}, {4, "a你🃏"}, {9, "a你🃏"}}) {
    EXPECT_EQ(Utf8::FirstUnits("a你🃏", count), first) << count;
  }
}

}  // namespace Engine
