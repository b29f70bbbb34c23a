/*
 * Checks the parts that touch the system: files, preferences, the device, network addresses, the
 * clock and links. Each test gets a folder of its own and gathers log lines, so it can count the
 * files left behind and the complaints made. The preference store is given no path; the tests rely
 * on its file being preferences.json in that folder. A non-empty directory in the place of a file
 * serves as a sure way to make writing fail.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <sys/stat.h>

#include <chrono>
#include <fstream>

#include "engine/core/Log.h"
#include "engine/platform/Clock.h"
#include "engine/platform/Device.h"
#include "engine/platform/FolderLock.h"
#include "engine/platform/Links.h"
#include "engine/platform/Network.h"
#include "engine/platform/PreferenceStore.h"
#include "tests/support/TestFolder.h"

using namespace Engine;
using namespace std::chrono_literals;

namespace {

class PlatformTest : public testing::Test {
 protected:
  PlatformTest() {
    Log::SetSink([this](Log::Channel, std::string_view line) { lines.emplace_back(line); });
  }
  // The sink refers to this fixture's lines, so it is taken away before they are destroyed.
  ~PlatformTest() override { Log::SetSink({}); }

  // Counts the direct entries only; a directory is one, whatever it holds.
  size_t CountFiles() const {
    return static_cast<size_t>(std::distance(std::filesystem::directory_iterator(folder), {}));
  }

  TestFolder ownFolder;
  // Refers into ownFolder, which therefore has to be declared first.
  const Files::Path& folder = ownFolder.path;
  std::vector<std::string> lines;
};

TEST_F(PlatformTest, ReplacingAFileLeavesTheOldOneOrTheNewOne) {
  Files::Path file = folder / "save.dat";
  std::string bytes("a\0b\n", 4);
  // Replace returns something that is true on failure, so EXPECT_FALSE here means that it worked.
  EXPECT_FALSE(Files::Replace(file, "old"));
  EXPECT_FALSE(Files::Replace(file, bytes));
  EXPECT_EQ(Files::Read(file), bytes);

  std::filesystem::create_directories(folder / "taken" / "full");
  EXPECT_TRUE(Files::Replace(folder / "taken", "x"));
  EXPECT_TRUE(Files::Replace(folder / "missing" / "file", "x"));
  // The two are save.dat and the directory "taken", which could not be replaced.
  EXPECT_EQ(CountFiles(), 2u) << "no temporary file may stay behind";
  EXPECT_EQ(Files::Read(folder / "taken"), std::nullopt);
}

TEST_F(PlatformTest, WhatAKilledGameWasWritingIsRemoved) {
  for (auto* name : {"save.dat", "save.dat.unfinished-aB3dE6", "save.dat.unfinished-zzzzzz"}) {
    std::ofstream(folder / name) << "x";
  }
  auto longAgo = std::filesystem::file_time_type::clock::now() - std::chrono::hours(1);
  // Old, but its name does not mark it as unfinished, so it stays; of the two marked files only
  // the one from an hour ago goes.
  std::filesystem::last_write_time(folder / "save.dat", longAgo);
  std::filesystem::last_write_time(folder / "save.dat.unfinished-aB3dE6", longAgo);
  Files::RemoveUnfinished(folder);
  EXPECT_EQ(CountFiles(), 2u) << "another game may still be writing";
  EXPECT_TRUE(Files::Read(folder / "save.dat"));
}

TEST_F(PlatformTest, AFolderServesOneProgramAtATime) {
  EXPECT_TRUE(Files::Reserve(folder));
  // The first reservation is still held, and it counts against the same program too.
  EXPECT_FALSE(Files::Reserve(folder));
  EXPECT_TRUE(Files::Reserve(folder / "missing") && Files::Reserve(folder / "missing")) << "there is nothing to lock";
}

TEST_F(PlatformTest, PreferencesThatCannotBeSavedAreToldOfOnce) {
  PreferenceStore store;
  std::filesystem::create_directories(folder / "preferences.json" / "full");
  auto save = [&](int value) {
    store.SetInt("games", value);
    return store.Save();
  };
  // The first save returns false, so the second is tried as well; two failures leave one line in
  // the log.
  EXPECT_FALSE(save(1) || save(2));
  EXPECT_EQ(lines.size(), 1u);
  std::filesystem::remove_all(folder / "preferences.json");
  // A successful save ends the silence: the next failure is told again, which makes two lines.
  EXPECT_TRUE(save(3));
  std::filesystem::remove(folder / "preferences.json");
  std::filesystem::create_directories(folder / "preferences.json" / "full");
  EXPECT_FALSE(save(4));
  EXPECT_EQ(lines.size(), 2u);
}

TEST_F(PlatformTest, PreferencesOutliveTheStoreAndAreTheOwnersAlone) {
  {
    PreferenceStore store;
    store.SetInt("games", -2'000'000'000);
    store.SetFloat("volume", 0.1f);
    store.SetFloat("speed", 2);
    // JSON has no way to write this number; the key is simply absent afterwards.
    store.SetFloat("nothing", NAN);
    store.SetString("name", "Zoë \"\n\x01");
    store.SetString("gone", "x");
    store.DeleteKey("gone");
    EXPECT_TRUE(store.Save());
  }
  PreferenceStore store;
  EXPECT_EQ(store.GetInt("games"), -2'000'000'000);
  EXPECT_EQ(store.GetFloat("volume"), 0.1f);
  EXPECT_EQ(store.GetFloat("speed"), 2);
  EXPECT_EQ(store.GetString("name"), "Zoë \"\n\x01");
  EXPECT_FALSE(store.HasKey("gone"));
  EXPECT_FALSE(store.HasKey("nothing"));
  EXPECT_EQ(store.GetInt("name", 7), 7) << "written as a text";

  struct stat status;
  ASSERT_EQ(stat((folder / "preferences.json").c_str(), &status), 0);
  // Only the owner may read and write the file.
  EXPECT_EQ(status.st_mode & 0777, 0600u);
  store.DeleteAll();
  EXPECT_TRUE(store.Save());
  EXPECT_FALSE(PreferenceStore().HasKey("games"));
}

TEST_F(PlatformTest, BrokenPreferencesAreSetAside) {
  // A text cut short, a list instead of an object, an empty file and a value of a kind that
  // preferences do not have.
  for (std::string broken : {"{\"token\": \"secret", "[1]", "", "{\"a\": {}}"}) {
    lines.clear();
    ASSERT_FALSE(Files::Replace(folder / "preferences.json", broken));
    PreferenceStore store;
    EXPECT_EQ(store.GetInt("a", 3), 3);
    ASSERT_EQ(lines.size(), 1u);
    // The complaint must not quote the file, which may hold things that do not belong in a log.
    EXPECT_THAT(lines[0], testing::Not(testing::HasSubstr("secret")));
    // The log line ends with the path of the file set aside, after the last space; this works as
    // long as the path has no space in it.
    Files::Path aside = lines[0].substr(lines[0].rfind(' ') + 1);
    EXPECT_EQ(Files::Read(aside), broken);
  }
  // One kept file for each round under a name of its own, and no preferences.json left.
  EXPECT_EQ(CountFiles(), 4u);
}

TEST_F(PlatformTest, DeviceIsNamedInEnglishAndKeepsItsId) {
  // The encoding after the dot and the variant after the @ do not matter; the region does for
  // Chinese, which without one is named plainly.
  for (auto [locale, language] : {std::pair{"fr_FR.UTF-8", "French"},
                                  {"en", "English"},
                                  {"zh_CN.UTF-8", "Chinese (Simplified)"},
                                  {"zh_TW", "Chinese (Traditional)"},
                                  {"zh", "Chinese"},
                                  {"sr_RS@latin", "Serbo-Croatian"},
                                  {"C.UTF-8", "Unknown"},
                                  {"", "Unknown"}}) {
    EXPECT_EQ(Device::LanguageOfLocale(locale), language) << locale;
  }
  std::string id = Device::Id();
  EXPECT_EQ(id.size(), 32u);
  EXPECT_EQ(Device::Id(), id);
}

TEST_F(PlatformTest, AddressesAreClassified) {
  using Kind = Network::Address::Kind;
  for (auto [text, kind] : {std::pair{"192.168.1.7", Kind::Ordinary},
                            {"127.0.1.1", Kind::Loopback},
                            {"169.254.3.4", Kind::LinkLocal},
                            {"2a01:e0a::1", Kind::Ordinary},
                            {"::1", Kind::Loopback},
                            {"ff02::1", Kind::Multicast},
                            {"fe80::1", Kind::LinkLocal},
                            {"fec0::1", Kind::SiteLocal},
                            {"2001:0:53aa::1", Kind::Teredo}}) {
    ASSERT_TRUE(Network::Address::Parse(text)) << text;
    EXPECT_EQ(Network::Address::Parse(text)->kind, kind) << text;
  }
  // An address with the name of an interface attached is not accepted.
  EXPECT_FALSE(Network::Address::Parse("fe80::1%eth0"));
}

TEST_F(PlatformTest, FixedClockMovesOnlyWhenTold) {
  // Replaces the time for the static Clock functions. 1000 seconds and 2.5 more give 1002 whole
  // ones; with the offset of 5400 that is 6402 seconds after midnight, 01:46.
  FixedClock clock(UtcTime(1000s), 90min);
  clock.Advance(2.5);
  EXPECT_EQ(Clock::Seconds(), 2.5);
  EXPECT_EQ(Clock::UnixSeconds(), 1002);
  EXPECT_EQ(Clock::UtcOffset(), 90min);
  EXPECT_EQ(Clock::ShortTime(Clock::Now()).substr(0, 5), "01:46");
}

TEST_F(PlatformTest, OnlyWebAddressesAreOpened) {
  std::vector<std::string> opened;
  // Stands in for the system's opener, so nothing is launched and the list shows what would have
  // been.
  Links::SetOpener([&](const std::string& address) {
    opened.push_back(address);
    return true;
  });
  EXPECT_TRUE(Links::Open("https://example.com/a?b=c"));
  for (auto address : {"file:///etc/passwd", "--help", "javascript:alert(1)", ""}) EXPECT_FALSE(Links::Open(address));
  EXPECT_THAT(opened, testing::ElementsAre("https://example.com/a?b=c"));
  // The opener refers to the local list and must not outlive it.
  Links::SetOpener({});
}

}  // namespace
