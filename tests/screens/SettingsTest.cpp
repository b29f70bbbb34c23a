/*
 * Runs the settings panel, first from the menu of a running game and then on its own, and checks
 * what a change does to the settings, the analytics and the key-value store. SettingsPanelTest
 * starts a table and installs SettingChanges as the analytics service, which writes reports into
 * the string that the tests compare at the end. CountingStore replaces the global store in one
 * test, to count writes.
 */
#include <gtest/gtest.h>

#include "analytics/AnalyticsManager.h"
#include "engine/widgets/Slider.h"
#include "foundation/NonPersistentKeyValueStore.h"
#include "screens/settings/SettingsManager.h"
#include "tests/support/TablePlayer.h"

using namespace Tessivar;

namespace {

// "setting old new", one after the other.
class SettingChanges : public IAnalyticsService {
 public:
  explicit SettingChanges(std::string& told) : _told(told) {}
  void LogEvent(const std::string& type, const Properties& event) override {
    // A volume going from 100 to 40 adds "music_volume 100 40 ", with the space at the end, so
    // reports can simply be strung together.
    if (type != "SETTING_CHANGE") return;
    for (auto* part : {"setting", "value_old", "value_new"}) _told += event[part].get<std::string>() + " ";
  }
  void UpdateUserProperties(const Properties&) override {}
  void SetUserId(const std::optional<std::string>&) override {}

 private:
  std::string& _told;
};

struct SettingsPanelTest : testing::Test {
  // Has to stay the first member: driver refers into it, and the settings are fetched once it is
  // constructed.
  TablePlayer table;
  AppDriver& driver = table.driver;
  ApplicationSettings& settings = *TessivarApplicationDelegate::Settings();
  std::string changes;

  SettingsPanelTest() {
    CoreApplication::Instance()->AnalyticsManager()->SetAnalyticsService(std::make_unique<SettingChanges>(changes));
  }
  Engine::Slider& SliderOf(const char* row) { return driver.Get<Engine::Slider>(std::string(row) + "/slider/reach"); }
  void OpenAtTheTable() {
    driver.Tap("toggle");
    driver.Step(10);
    driver.Tap("Settings");
    driver.Step(10);
  }
};

TEST_F(SettingsPanelTest, ChangesTheGameAtOnceAndReportsOnlyWhatIsDifferentInTheEnd) {
  OpenAtTheTable();
  driver.Tap("sounds/switch");
  driver.Tap("animations/switch");
  EXPECT_FALSE(settings.SfxState().Value());
  EXPECT_EQ(settings.Sfx().Value(), 100);
  EXPECT_TRUE(settings.FastAnimation());
  SliderOf("music").SetValue(40);
  SliderOf("sounds").SetValue(60);
  // Back where it began: 100, 60, 100 is no difference in the end, so the expected text has no
  // volume for the sounds.
  SliderOf("sounds").SetValue(100);
  EXPECT_EQ(settings.Music().Value(), 40);

  driver.Tap("language/switch");
  EXPECT_TRUE(driver.IsThere("Musique"));
  EXPECT_TRUE(driver.IsThere("Rapides"));
  EXPECT_NE(AppDriver::TextOf(driver.Get("plank/title")).find("Réglages"), std::string::npos);

  EXPECT_FALSE(table.CanPress("card/green"));  // the colour stays during a game
  EXPECT_TRUE(table.CanPress("card/blue"));
  driver.Press("Escape");
  driver.Press("Escape");
  driver.Step(10);
  EXPECT_FALSE(driver.IsThere("Settings"));
  EXPECT_EQ(changes, "music_volume 100 40 sfx_state on off animation_speed regular fast ");
}

TEST_F(SettingsPanelTest, OutsideAGameAColourIsChosenWithItsPicture) {
  auto& panel = Engine::Template<SettingsManager>("settings").Instantiate();
  driver.Step(10);
  auto picture = driver.Get("person").Find<Engine::Image>()->Sprite();
  driver.Tap("card/green");
  EXPECT_EQ(settings.PlayerColor().Value(), PlayerColor::ColorType::Green);
  EXPECT_TRUE(driver.IsThere("Green"));
  panel.OnClickOk();
  // The second click must not report again: the change from Blue to Green is expected once.
  panel.OnClickOk();
  driver.Step(10);
  EXPECT_EQ(changes, "player_color Blue Green ");
}

// Counts how often the store is written to.
class CountingStore : public NonPersistentKeyValueStore {
 public:
  int saves = 0;

 protected:
  void OnSave() override { ++saves; }
};

TEST_F(SettingsPanelTest, AVolumeIsSavedOnceASecondAndWhenThePanelGoes) {
  auto& panel = Engine::Template<SettingsManager>("settings").Instantiate();
  driver.Step(20);
  // The panel has had its steps by now, so writes made while it opens are not counted. The old
  // store is kept because the instance is global and has to be put back.
  auto before = KeyValueStore::Instance();
  auto store = std::make_shared<CountingStore>();
  KeyValueStore::SetInstance(store);
  for (int volume = 99; volume > 74; --volume) {
    SliderOf("music").SetValue(volume);
    driver.Step();
  }
  // 25 changes, from 99 down to 75 and one step apart, end in two writes.
  EXPECT_EQ(store->saves, 2);
  // No slider has moved since, yet removing the panel has to write once more.
  panel.Owner().Remove();
  EXPECT_EQ(store->saves, 3);
  KeyValueStore::SetInstance(before);
}

}  // namespace
