/*
 * Checks the screens made for reading: the parser for pages of rules, the displayer that turns
 * them, the rules book with its list of chapters, and the credits. A small reader opens a scene
 * and offers what the tests share, such as reading a text, changing the language or tapping a link
 * inside a label. Most checks compare the displayed markup, so they depend on the exact tags that
 * the screens write.
 */
#include <gtest/gtest.h>

#include "app/Compose.h"
#include "engine/platform/Files.h"
#include "engine/platform/Links.h"
#include "engine/widgets/Button.h"
#include "foundation/CoreApplication.h"
#include "screens/reading/CreditDisplayerManager.h"
#include "screens/reading/RulesBookManager.h"
#include "screens/reading/RulesPage.h"
#include "tests/support/AppDriver.h"
#include "tests/support/LogCapture.h"
#include "ui/UINavigationManager.h"

using namespace Tessivar;

namespace {

struct Reader {
  AppDriver driver;
  explicit Reader(const std::string& scene) : driver({.scene = scene, .step = 0.1f, .compose = Compose}) {
    // With steps of 0.1 seconds this gives the scene two seconds to settle before a test touches
    // it.
    driver.Step(20);
  }

  std::string TextOf(const char* page) { return AppDriver::TextOf(driver.Get(page)); }
  bool CanPress(const char* button) { return driver.Get<Engine::Button>(button).IsInteractable(); }
  void SetLanguage(LocalizationManager::Language language) {
    CoreApplication::Instance()->LocalizationManager()->SetCurrentLanguage(language);
    driver.Step(2);
  }
  // Where a finger would.
  void TapLink(const char* page, const std::string& id) {
    // Searches the label in a grid of 4 units, row by row from the top, until LinkAt() answers
    // with the wanted id. LinkAt() counts y upwards, so the distance from the top is subtracted
    // from the height.
    auto& label = driver.Get<Engine::RichLabel>(page);
    auto rect = label.Transform().Rect();
    auto pixels = driver.PixelsOf(label.Owner());
    for (float y = 4; y < rect.height; y += 4) {
      for (float x = 4; x < rect.width; x += 4) {
        if (label.LinkAt({rect.x + x, rect.y + rect.height - y}) != id) continue;
        driver.Tap({pixels.x + x * pixels.width / rect.width, pixels.y + y * pixels.height / rect.height});
        return driver.Step(2);
      }
    }
    // FAIL() leaves only this function; the test that called it goes on and is marked as failed.
    FAIL() << page << " has no link " << id;
  }
};

TEST(RulesPageTest, IsReadWholeOrNotAtAll) {
  LogCapture log;
  // The name of the root does not matter, links may lie deeper inside, and the unknown action 'up'
  // is passed over. Tags within the content are dropped while their text stays, and entities are
  // decoded, which leaves "a bold <u>word".
  auto page = RulesPage::Parse(
      "<any><link action='up'>x</link><div><link action='next' type='textasset'>b</link></div>"
      "<content>a <b>bold</b> &lt;u&gt;word</content></any>",
      "good");
  ASSERT_TRUE(page);
  EXPECT_FALSE(page->previous);
  EXPECT_EQ(page->next->target, "b");
  EXPECT_EQ(page->content, "a bold <u>word");
  EXPECT_EQ(log.Errors(), "");

  // One flaw each: tags that are not closed, no content, two contents, two links for the same
  // action. The result is then empty rather than half a page.
  for (auto* broken : {"<page><content>", "<page/>", "<page><content/><content/></page>",
                       "<page><link action='next'/><link action='next'/><content/></page>"}) {
    EXPECT_FALSE(RulesPage::Parse(broken, "broken")) << broken;
  }
}

TEST(RulesDisplayerTest, TurnsPagesInTheUsersLanguageOrInEnglish) {
  Reader reader("RulesDisplayerTests");
  EXPECT_FALSE(reader.CanPress("previous"));
  reader.TapLink("page/text", "page2");
  // A position of 0 means that the text begins with these words, not merely that it contains them.
  EXPECT_EQ(reader.TextOf("page/text").find("The second page"), 0u);
  EXPECT_FALSE(reader.CanPress("next"));
  // The second page stays in English after the switch to French, as the language has no version of
  // it. Going back then shows the first page in French.
  reader.driver.Tap("Français");
  EXPECT_EQ(reader.TextOf("page/text").find("The second page"), 0u);
  reader.driver.Tap("previous");
  EXPECT_EQ(reader.TextOf("page/text").find("La première page"), 0u);
}

TEST(RulesDisplayerTest, ReadsPagesFromFilesAndKeepsWhatItShowsWhenOneCannotBeRead) {
  Reader reader("RulesDisplayerTests");
  auto& page = reader.driver.Get<RulesDisplayerManager>("page/text");
  auto path = (reader.driver.Folder() / "guide").string();
  // Replace() yields something false when it succeeds. The file's name carries the language and
  // the ending, while the page is loaded below by the bare path.
  ASSERT_FALSE(Engine::Files::Replace(path + "-en_US.xml",
                                      "<page><link action='next' type='file'>" + path +
                                          "2</link><link action='previous'/><content>A guide</content></page>"));
  page.LoadContentFromFile(path);
  EXPECT_EQ(reader.TextOf("page/text"), "A guide");
  // The link to the previous page has no target, yet its mere presence enables the button.
  EXPECT_TRUE(reader.CanPress("previous"));
  // Begins only here, so that the error found below comes from the tap. The next page leads to a
  // file that was not written, and the displayer keeps the old text.
  LogCapture log;
  reader.driver.Tap("next");
  EXPECT_EQ(reader.TextOf("page/text"), "A guide");
  EXPECT_NE(log.Errors().find("RulesDisplayerManager"), std::string::npos);
}

TEST(RulesBookTest, MarksTheChapterThatIsReadInEveryLanguage) {
  Reader reader("MainScreen");
  auto& driver = reader.driver;
  driver.Tap("Menu/rules");
  driver.Step(10);
  reader.TapLink("summary", "chapter-cards");
  // The chapter being read is recognised by the colour and indent in front of its link. The mark
  // has to survive a change of language and has to move when the page is turned.
  EXPECT_NE(reader.TextOf("summary").find("<color=#A96A08><pos=1.2><link=chapter-cards>"), std::string::npos);
  EXPECT_NE(reader.TextOf("chapter/text").find("<sprite name=bell>"), std::string::npos);
  reader.SetLanguage(LocalizationManager::Language::fr_FR);
  EXPECT_NE(reader.TextOf("summary").find("<color=#A96A08><pos=1.2><link=chapter-cards>Les cartes"), std::string::npos);
  driver.Tap("previous");
  EXPECT_NE(reader.TextOf("summary").find("<color=#A96A08><pos=1.2><link=chapter-aim>"), std::string::npos);

  std::string opened;
  // Catches addresses instead of opening them, and answers true as long as the address is not
  // empty.
  Engine::Links::SetOpener([&opened](auto& address) { return !(opened = address).empty(); });
  auto before = reader.TextOf("summary");
  driver.Get<RichTextHyperlink>("chapter/text").SetContent("<link=https://example.org/rules>More</link>");
  reader.TapLink("chapter/text", "https://example.org/rules");
  EXPECT_EQ(opened, "https://example.org/rules");
  // An outside address goes to the opener and does not count as a chapter, so the summary keeps
  // its mark.
  EXPECT_EQ(reader.TextOf("summary"), before);
  // The opener is shared by the whole program and refers to a local string, so it must be removed
  // before the test ends.
  Engine::Links::SetOpener({});

  driver.Press("Escape");
  driver.Step(10);
  EXPECT_FALSE(driver.IsThere("RulesBook"));
}

TEST(RulesBookTest, KeysGoThroughTheListOfChapters) {
  Reader reader("MainScreen");
  auto& driver = reader.driver;
  driver.Tap("Menu/rules");
  driver.Step(10);
  auto* navigation = UINavigationManager::Current();
  // Moves the focus on until it reaches the list of chapters, with six presses at most so that a
  // list that cannot be reached does not hang the test.
  for (int i = 0; i < 6 && !(navigation->HasFocus() && navigation->CurrentFocusable()->Owner().Name() == "summary");
       ++i) {
    driver.Press("Tab");
  }
  auto shows = [&](const char* chapter) {
    return reader.TextOf("summary").find("<color=#A96A08><pos=1.2><link=" + std::string(chapter)) != std::string::npos;
  };
  // Two down and one up end one chapter below the start, which is "chapter-cards".
  for (auto* key : {"Down", "Down", "Up"}) driver.Press(key);
  EXPECT_TRUE(shows("chapter-cards"));
  for (int i = 0; i < 9; ++i) driver.Press("Down");
  EXPECT_TRUE(shows("chapter-points"));
}

struct CreditsTest : testing::Test {
  Reader reader{"MainScreen"};
  AppDriver& driver = reader.driver;
  Engine::Entity receiver;
  int finished = 0;

  CreditsTest() {
    // Registered before the credits are opened, so that no message about their end can be missed.
    CoreApplication::Instance()->NotificationCenter().AddObserver(
        &receiver, CreditDisplayerManager::kCreditsDidFinishToScrollNotification,
        [this](const Notification&) { ++finished; });
    driver.Tap("Menu/creditsEntry");
    driver.Step(5);
  }
  float HeightOf(const char* object) { return driver.Get(object).Transform().Size().y; }
  // From the first line at the top to the last one gone.
  float ScrollSeconds() { return (HeightOf("moving") - HeightOf("Credits/view")) / 45; }
};

TEST_F(CreditsTest, ScrollOnceToTheirEndAndTellOfIt) {
  float seconds = ScrollSeconds();
  EXPECT_GT(seconds, 10);
  // Nothing may be told until one second before the computed end, and the message must come within
  // the two seconds after that. Five more seconds make sure that it is not repeated.
  EXPECT_FALSE(driver.WaitUntil([&] { return finished > 0; }, seconds - 1));
  EXPECT_TRUE(driver.WaitUntil([&] { return finished > 0; }, 2));
  EXPECT_FALSE(driver.WaitUntil([&] { return finished > 1; }, 5));
  driver.Press("Escape");
  driver.Step(10);
  EXPECT_FALSE(driver.IsThere("Credits/view"));
}

TEST_F(CreditsTest, GiveWayToTheTermsWhichOneReadsByHand) {
  // Measured before the tap, while the moving text is still that of the credits.
  float seconds = ScrollSeconds();
  driver.Tap("terms");
  EXPECT_EQ(reader.TextOf("moving/text").find("<font=\"Vollkorn Black\"><size=170%>Terms"), 0u);
  // Waits longer than the credits would have taken: the terms neither finish them nor scroll by
  // themselves, so the position is still 0 afterwards.
  EXPECT_FALSE(driver.WaitUntil([&] { return finished > 0; }, seconds + 2));
  auto& content = driver.Get("moving").Transform();
  EXPECT_EQ(content.LocalPosition().y, 0);
  driver.Press("Down");
  driver.Press("Down");
  driver.Press("Down");
  EXPECT_GT(content.LocalPosition().y, 50);

  // In other letters they begin anew.
  auto* preferences = CoreApplication::Instance()->Preferences();
  // A new size of the letters lays out the text anew, so the reader is put back at the top from
  // wherever the keys had led.
  preferences->SetInterfaceDisplayMode(Preferences::DisplayMode::Small);
  driver.Step(3);
  EXPECT_EQ(content.LocalPosition().y, 0);
}

}  // namespace
