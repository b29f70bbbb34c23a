/*
 * Checks how LocalizedText fills the RichLabel beside it from a key and arguments, and when it
 * follows a change of language. Start sets up the application whose manager the texts use;
 * ChangeToFrench then tells that manager's listeners of another language.
 */
#include "foundation/screen/LocalizedText.h"

#include <gtest/gtest.h>

#include "engine/text/RichLabel.h"
#include "foundation/CoreApplication.h"
#include "foundation/KeyValueStore.h"
#include "tests/support/AppDriver.h"
#include "tests/support/LogCapture.h"

using namespace Tessivar;

namespace {

constexpr auto kKey = "ErrorAlert.Quit.Button";

struct LocalizedTextTest : testing::Test {
  LogCapture log;
  AppDriver driver{{}};
  // ChangeToFrench stores the language in this shared instance, where later tests would find it.
  ~LocalizedTextTest() override { KeyValueStore::ResetInstance(); }

  static LocalizationManager& Start() {
    auto& application = Engine::Object::Create("Root").Add<CoreApplication>();
    application.LocalizationManager()->Init();
    return *application.LocalizationManager();
  }

  static void ChangeToFrench(LocalizationManager& manager) {
    KeyValueStore::SetString("CurrentLanguage", "fr_FR");
    // A second manager picks up the stored language in Init, and is then handed to
    // OnLanguageChanged of the first.
    LocalizationManager french({});
    french.Init();
    manager.OnLanguageChanged(french);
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
  ChangeToFrench(manager);
  EXPECT_EQ(label.Text(), "Quit");
  object.SetActive(true);
  // Told again, since the first change passed while the object was switched off and left the label
  // at "Quit".
  ChangeToFrench(manager);
  EXPECT_EQ(label.Text(), "Quitter");
}

TEST_F(LocalizedTextTest, KeepsItsArgumentsAndReadsTagsInMarkupOnly) {
  auto& manager = Start();
  auto& object = Engine::Object::Create("Winner");
  auto& label = object.Add<Engine::RichLabel>();
  label.SetText("Juno");
  auto& text = object.Add<LocalizedText>();
  EXPECT_EQ(label.Text(), "Juno");  // without a key it is none of its business

  text.Show("EndOfTurnPopup.Winner.Format", "<size=900%>Bo");
  // A word joiner (U+2060) after the "<" keeps the name from being read as a tag, so nobody's name
  // can blow up the text.
  EXPECT_EQ(label.Text(), "<\u2060size=900%>Bo wins the trick");
  ChangeToFrench(manager);
  EXPECT_EQ(label.Text(), "<\u2060size=900%>Bo remporte le pli");
  // A new key drops the arguments of Show: "{0}" stays as it is and isn't filled with the old
  // name.
  text.SetKey("{0}");
  EXPECT_EQ(label.Text(), "{0}");

  // A plain string has its "<" broken up, while Markup passes unchanged and the number 5 is simply
  // written out.
  EXPECT_EQ(Text("{0}: {1} {2}", "<u>", Markup{"<sprite name=G5>"}, 5), "<\u2060u>: <sprite name=G5> 5");
}

TEST_F(LocalizedTextTest, GoesOnWithoutALabelOrAnApplication) {
  // There is neither a label nor an application yet. The missing label is logged, once for each
  // object, which makes 2 with "Late".
  Engine::Object::Create("Early").Add<LocalizedText>().SetKey(kKey);
  EXPECT_EQ(log.Count("[Error][LocalizedText] There is no text label on \"Early\""), 1);
  Start();
  Engine::Object::Create("Late").Add<LocalizedText>().SetKey(kKey);
  EXPECT_EQ(log.Count("[Error][LocalizedText]"), 2);
}

}  // namespace
