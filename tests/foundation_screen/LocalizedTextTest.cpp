#include "foundation/screen/LocalizedText.h"

#include <gtest/gtest.h>

#include "engine/text/RichLabel.h"
#include "foundation/CoreApplication.h"
#include "foundation/KeyValueStore.h"
#include "tests/support/AppDriver.h"
#include "tests/support/LogCapture.h"

using namespace Tessivar;
using Language = LocalizationManager::Language;

namespace {

constexpr auto kKey = "ErrorAlert.Quit.Button";

struct LocalizedTextTest : testing::Test {
  LogCapture log;
  AppDriver driver{{}};
  ~LocalizedTextTest() override { KeyValueStore::ResetInstance(); }

  static LocalizationManager& Start() {
    auto& application = Engine::Object::Create("Root").Add<CoreApplication>();
    application.LocalizationManager()->Init();
    return *application.LocalizationManager();
  }
};

TEST_F(LocalizedTextTest, ShowsItsTextInTheCurrentLanguageWhileItIsOn) {
  auto& manager = Start();
  auto& object = Engine::Object::Create("Quit");
  auto& label = object.Add<Engine::RichLabel>();
  auto& text = object.Add<LocalizedText>();
  text.SetKey(kKey);
  EXPECT_EQ(label.Text(), "Quit");
  object.SetActive(false);
  KeyValueStore::SetString("CurrentLanguage", "fr_FR");
  LocalizationManager french({});
  french.Init();
  manager.OnLanguageChanged(french);
  EXPECT_EQ(label.Text(), "Quit");
  object.SetActive(true);
  manager.OnLanguageChanged(french);
  EXPECT_EQ(label.Text(), "Quitter");
}

TEST_F(LocalizedTextTest, GoesOnWithoutALabelOrAnApplication) {
  Engine::Object::Create("Early").Add<LocalizedText>().SetKey(kKey);
  EXPECT_EQ(log.Count("[Error][LocalizedText] There is no text label on \"Early\""), 1);
  Start();
  Engine::Object::Create("Late").Add<LocalizedText>().SetKey(kKey);
  EXPECT_EQ(log.Count("[Error][LocalizedText]"), 2);
}

}  // namespace
