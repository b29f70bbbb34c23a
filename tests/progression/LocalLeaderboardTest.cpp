/*
 * Checks the two stores behind the leaderboards: the file per game mode on this device, and the
 * window of online entries that is held while scrolling. The file tests work in a test folder,
 * where they add entries or write the file themselves and then read names, contents and logged
 * errors. The window test needs no files and follows which ranks remain after each addition.
 */
#include <gtest/gtest.h>

#include "engine/platform/Files.h"
#include "progression/leaderboards/LocalLeaderboardData.h"
#include "progression/leaderboards/OnlineEntries.h"
#include "tests/support/LogCapture.h"
#include "tests/support/TestFolder.h"

using namespace Tessivar;

namespace {

struct LocalLeaderboardTest : testing::Test {
  LogCapture log;
  TestFolder folder;

  static std::string Names(GameMode mode) {
    std::string names;
    for (auto& entry : LocalLeaderboardData::GetLocalEntries(mode)) names += entry.loginName + " ";
    return names;
  }
};

TEST_F(LocalLeaderboardTest, TheFewestPointsAreFirst) {
  auto add = [](const char* name, uint32_t score, GameMode mode = GameMode::Solo) {
    return LocalLeaderboardData::AddLocalEntry(mode, name, 7, score);
  };
  // The result tells whether the new entry is now the first of its mode.
  EXPECT_TRUE(add("Anna", 12));
  // More than a signed 32-bit number can hold, so a score that turned negative on the way would be
  // put first.
  EXPECT_FALSE(add("Benno", 4'000'000'000));
  EXPECT_FALSE(add("Chloé", 12)) << "the older one stays before an equal one";
  EXPECT_TRUE(add("David", 0));
  EXPECT_TRUE(add("Emma", 5, GameMode::PassAndPlay));
  EXPECT_EQ(Names(GameMode::Solo), "David Anna Chloé Benno ");
  EXPECT_EQ(Names(GameMode::PassAndPlay), "Emma ");
  EXPECT_EQ(Engine::Files::Read(folder.path / "PassAndPlay_LocalLeaderboard.dat"),
            R"({"entries":[{"loginName":"Emma","quenlorId":7,"score":5}]})");
}

TEST_F(LocalLeaderboardTest, ADamagedBoardIsSetAsideForANewOne) {
  auto file = LocalLeaderboardData::GetFullPath(GameMode::Solo);
  int count = 0;
  // No text at all, text that isn't JSON, a score below zero, and an object where the list should
  // be.
  for (std::string text : {"", "pearls", R"({"entries":[{"loginName":"Anna","score":-1}]})", R"({"entries":{}})"}) {
    // Replace returns an error, so false means that the file was written.
    ASSERT_FALSE(Engine::Files::Replace(file, text));
    EXPECT_EQ(Names(GameMode::Solo), "") << text;
    EXPECT_NE(log.Errors().find("Unable to get the local leaderboard entries"), std::string::npos) << text;
    EXPECT_TRUE(LocalLeaderboardData::AddLocalEntry(GameMode::Solo, "Anna", 0, 1));
    EXPECT_EQ(Names(GameMode::Solo), "Anna ");
    // The number grows with each damaged file, so those set aside earlier aren't overwritten.
    auto aside = file.string() + ".broken-" + std::to_string(++count);
    EXPECT_EQ(Engine::Files::Read(aside), text);
    EXPECT_NE(log.Errors().find(aside), std::string::npos);
  }
  ASSERT_FALSE(Engine::Files::Replace(file, "{}"));
  EXPECT_TRUE(LocalLeaderboardData::AddLocalEntry(GameMode::Solo, "Anna", 0, 1)) << "no entries are no damage";
}

TEST_F(LocalLeaderboardTest, ABoardMayHaveAnyLength) {
  std::string entries = R"({"loginName":"Anna","quenlorId":0,"score":7})";
  // Each pass doubles the list, so 17 of them turn one entry into 131072.
  for (int i = 0; i < 17; ++i) entries += "," + entries;
  ASSERT_FALSE(
      Engine::Files::Replace(LocalLeaderboardData::GetFullPath(GameMode::Solo), "{\"entries\":[" + entries + "]}"));
  EXPECT_TRUE(LocalLeaderboardData::AddLocalEntry(GameMode::Solo, "Benno", 0, 1));
  EXPECT_EQ(LocalLeaderboardData::GetLocalEntries(GameMode::Solo).size(), (1u << 17) + 1);
}

TEST(OnlineEntriesTest, WhatIsTooMuchGoesAtTheOtherEnd) {
  auto ranks = [](int32_t first, int32_t count) {
    OnlineEntries::List list;
    for (int32_t i = 0; i < count; ++i) list.push_back({first + i, "", 0, 0});
    return list;
  };
  OnlineEntries entries(4, 1);
  auto expect = [&](int32_t min, int32_t max) {
    auto& range = entries.DisplayedEntriesIndexRange();
    // The range counts from zero and excludes its end: ranks 2 to 4 are 1 to 4.
    EXPECT_EQ(std::pair(range.min, range.max), std::pair(min, max));
    ASSERT_EQ(entries.Count(), max - min);
    for (int32_t i = 0; i < entries.Count(); ++i) EXPECT_EQ(entries[i].rank, min + i + 1);
  };
  entries.AddGreaterEntries(ranks(2, 3));
  expect(1, 4);
  entries.AddGreaterEntries(ranks(5, 3));
  // Room is for four. Ranks 2 to 7 would be six, so 2 and 3 go at the front and 4 to 7 stay.
  expect(3, 7);
  entries.AddLowerEntries(ranks(2, 2));
  // Now 2 and 3 come back at the front, and 6 and 7 go at the end.
  expect(1, 5);
}

}  // namespace
