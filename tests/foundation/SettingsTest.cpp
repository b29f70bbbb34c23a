/*
 * Checks settings and the key-value store beneath them. A setting keeps its value under
 * "Settings." plus its name, announces changes to subscribers and falls back to its default when
 * nothing usable is stored. The fixture installs an in-memory store before each test and resets it
 * afterwards, because the store is shared static state. Single tests take the store away or
 * replace it with one that writes a file.
 */
#include <gmock/gmock.h>

#include "foundation/ApplicationSettings.h"
#include "foundation/Foundation.h"
#include "foundation/NonPersistentKeyValueStore.h"
#include "foundation/PersistentKeyValueStore.h"
#include "tests/support/LogCapture.h"
#include "tests/support/TestFolder.h"

using namespace Tessivar;

namespace {

struct Listener : Engine::Entity {
  std::string heard;
  void OnInt(int32_t old, int32_t now) { heard += std::to_string(old) + ">" + std::to_string(now) + " "; }
};

struct SettingsTest : testing::Test {
  LogCapture log;
  Listener listener;
  SettingsTest() { KeyValueStore::SetInstance(std::make_shared<NonPersistentKeyValueStore>()); }
  ~SettingsTest() override { KeyValueStore::ResetInstance(); }
};

TEST_F(SettingsTest, StoresAndAnnouncesOnlyChanges) {
  IntSetting setting("Core.AnimationLevel");
  setting.OnValueChanged.Subscribe(&listener, &Listener::OnInt);
  // Zero is already the default, so nothing is stored or announced.
  setting.SetValue(0);
  EXPECT_FALSE(KeyValueStore::HasKey("Settings.Core.AnimationLevel"));
  setting.SetValue(2);
  setting.SetValue(2);
  EXPECT_EQ(KeyValueStore::GetInt("Settings.Core.AnimationLevel", 0), 2);
  EXPECT_EQ(setting.ToString(), "Core.AnimationLevel=2 (default:0)");
  // Clearing removes the key and announces the way back to the default, "2>0". The second call
  // changes nothing and stays silent.
  setting.Clear();
  setting.Clear();
  EXPECT_FALSE(KeyValueStore::HasKey("Settings.Core.AnimationLevel"));
  EXPECT_EQ(listener.heard, "0>2 2>0 ");
}

TEST_F(SettingsTest, ReadWhatIsStored) {
  BoolSetting on("on");
  PlayerColorSetting color("color");
  // A stored 2 reads as true, and the -1 further down as false.
  KeyValueStore::SetInt("Settings.on", 2);
  KeyValueStore::SetString("Settings.color", "Purple");
  EXPECT_TRUE(on.Value());
  EXPECT_EQ(color.Value(), PlayerColor::ColorType::Purple);
  KeyValueStore::SetInt("Settings.on", -1);
  // Names are matched with their case, so "purple" is unknown and the color falls back to Blue.
  KeyValueStore::SetString("Settings.color", "purple");
  EXPECT_FALSE(on.Value());
  EXPECT_EQ(color.Value(), PlayerColor::ColorType::Blue);
}

TEST_F(SettingsTest, HaveTheirDefaultsFromTheApplicationsData) {
  RegisterFoundation();
  auto settings = Engine::DataAsset::Load<ApplicationSettings>("ApplicationSettings");
  ASSERT_TRUE(settings);
  EXPECT_THAT(settings->ToString(),
              testing::StartsWith("[Core.Music=100 (default:100)] [Core.MusicState=True (default:True)] "));
  // Fast animation has no value of its own here: it shows up as animation level 2, and clearing
  // the settings turns it off again.
  settings->SetFastAnimation(true);
  EXPECT_EQ(settings->AnimationLevel().Value(), 2);
  EXPECT_TRUE(settings->FastAnimation());
  settings->Clear();
  EXPECT_FALSE(settings->FastAnimation());
}

TEST_F(SettingsTest, ReadAsDefaultsWithoutABackend) {
  KeyValueStore::ResetInstance();
  KeyValueStore::SetString("k", "dropped");
  EXPECT_EQ(KeyValueStore::GetInt("k", 7), 7);
  EXPECT_FALSE(KeyValueStore::HasKey("k"));
  // The write, the read and the key check each leave one trace, which makes three.
  EXPECT_EQ(log.Count("[Trace][KeyValueStore] KeyValueStore is not set"), 3);
}

TEST_F(SettingsTest, KeepValuesOfOneTypeInMemory) {
  KeyValueStore::SetString("k", "a");
  EXPECT_EQ(KeyValueStore::GetInt("k", 3), 3);
  // A key holds one value of one type. The number replaces the text, so reading a text gives the
  // default.
  KeyValueStore::SetInt("k", 5);
  EXPECT_EQ(KeyValueStore::GetString("k", "d"), "d");
  KeyValueStore::DeleteAll();
  EXPECT_FALSE(KeyValueStore::HasKey("k"));
}

TEST_F(SettingsTest, OutliveTheRunInAFileOfTheOwnerAlone) {
  TestFolder folder;
  KeyValueStore::SetInstance(std::make_shared<PersistentKeyValueStore>());
  KeyValueStore::SetString("RefreshToken", "secret");
  // Drops the first store, so the second can know the token only from the file.
  KeyValueStore::ResetInstance();
  KeyValueStore::SetInstance(std::make_shared<PersistentKeyValueStore>());
  EXPECT_EQ(KeyValueStore::GetString("RefreshToken", ""), "secret");
  auto permissions = std::filesystem::status(Engine::Files::PersistentFolder() / "preferences.json").permissions();
  // The mask covers owner, group and others, so the comparison also fails if group or others have
  // any right.
  EXPECT_EQ(permissions & std::filesystem::perms::all,
            std::filesystem::perms::owner_read | std::filesystem::perms::owner_write);
  EXPECT_FALSE(log.Has("secret"));
}

}  // namespace
