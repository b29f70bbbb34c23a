/*
 * Takes the whole tutorial with three sorts of player, then tries the slide classes singly against
 * hand-made events. TakeTutorial lets a Student act at the table while no slide is on screen,
 * dismisses the slides that come, and returns their titles in the order seen. SlideTest does
 * without the flow of a real game: Happen posts one notification per letter, and ShownBy tells
 * which of them brought a slide up. A slide that is up pauses the shared AnimationManager, so both
 * SlideTest tests also check that the pause ends with the last slide.
 */
#include <gtest/gtest.h>

#include "engine/widgets/Button.h"
#include "screens/Screens.h"
#include "screens/tutorial/SlideMoments.h"
#include "tests/rules/HandOf.h"
#include "tests/support/LogCapture.h"
#include "tests/support/Playout.h"
#include "tests/support/Screen.h"
#include "tests/support/TablePlayer.h"

using namespace Tessivar;

namespace {

// --- The tutorial, from its first slide to its last

struct Student {
  const char* name;
  // Called once per frame while no slide is on screen.
  void (*decide)(TablePlayer&);
  // Called after the slide's title has been noted. It has to get the slide dismissed, or the same
  // title is noted again and the comparison fails.
  void (*goOn)(AppDriver&);
};

// Takes the last allowed combination when nextButton can be pressed and leaves the other moves to
// Act. The hand is set in the controller, not by taps on cards, so a frame passes before
// playButton is tapped.
void PlayStrongest(TablePlayer& table) {
  auto& game = *table.Screen().GameController();
  if (!table.CanPress("nextButton")) return table.Act();
  game.CurrentPlayer()->HandToPlay() = game.AllowedCombinations().back();
  table.driver.Step();
  table.driver.Tap("playButton");
}

void PassIfPossible(TablePlayer& table) { table.CanPress("passButton") ? table.driver.Tap("passButton") : table.Act(); }

// The lambdas capture nothing, which lets them convert to the plain function pointers of Student.
const Student kStudents[] = {
    {"follows the arrows", [](TablePlayer& table) { table.Act(); }, [](AppDriver& app) { app.Tap("reach"); }},
    {"always passes", PassIfPossible, [](AppDriver& app) { app.Press("Escape"); }},
    {"plays his strongest", PlayStrongest,
     [](AppDriver& app) {
       app.Press("Tab");
       app.Press("Enter");
     }},
};

std::vector<std::string> TakeTutorial(const Student& student) {
  using Type = RulesEngine::PlayerDescriptor::PlayerType;
  TablePlayer table;
  table.SetFast(true);
  auto settings = GameBetween({Type::Human, Type::Tutorial, Type::Tutorial, Type::Tutorial}, 7);
  settings->isTutorial = true;
  auto game = std::make_shared<RulesEngine::GameController>();
  game->StartGame(settings);
  table.Show(game);
  std::vector<std::string> titles;
  // The loop asks this only after goOn and five more frames, so the last slide has been sent away
  // too, not merely seen.
  auto isAtTheEnd = [&] { return !titles.empty() && titles.back() == "You know the ropes"; };
  // The limit ends a tutorial that is stuck; the list of titles is then too short and the test
  // fails instead of hanging.
  for (int frame = 0; frame < 5000 && !isAtTheEnd(); ++frame) {
    if (!table.driver.IsThere("page")) {
      student.decide(table);
      table.driver.Step();
      continue;
    }
    auto& slide = *table.driver.Get("page").FindInParents<SlideTutorial>();
    // The page can be there before the slide takes input, and a tap that comes too early is
    // ignored.
    EXPECT_TRUE(table.driver.WaitUntil([&slide] { return slide.IsShow(); }));
    EXPECT_FALSE(table.Screen().IsAllowedToExecuteGameActions());
    EXPECT_EQ(table.driver.PixelsOf(slide.Owner()).width, table.driver.PixelsOf(table.driver.Get("Table/room")).width)
        << "the panel beside the table covers it";
    titles.push_back(AppDriver::TextOf(table.driver.Get("board/title")));
    student.goOn(table.driver);
    table.driver.Step(5);
  }
  // After the exchange of cards the game goes on.
  EXPECT_TRUE(table.PlayUntil([&] { return game->Game()->GameTurn() != nullptr; }));
  return titles;
}

TEST(TutorialTest, EverySlideComesOnceWhateverThePlayerDoes) {
  const std::vector<std::string> all = {
      "Welcome aboard", "High and low", "The first card", "Your turn",         "The end of a trick", "Three of a kind",
      "The pair",       "The straight", "The dragon",     "The flush",         "The full house",     "Nothing to play?",
      "The Tessivar",   "The points",   "The exchange",   "You know the ropes"};
  for (auto& student : kStudents) {
    SCOPED_TRACE(student.name);
    LogCapture log;
    EXPECT_EQ(TakeTutorial(student), all);
    EXPECT_EQ(log.Errors(), "");
  }
}

// --- The kinds of slides

struct SlideTest : testing::Test {
  // Comes before table, which is a component on one of this screen's panels.
  Screen screen;
  AnimationManager& table = screen.Panel("Table").Add<AnimationManager>();
  Playout play{1};
  RulesEngine::GameController controller;

  SlideTest() { RegisterScreens(); }

  // Writes the numbers while the object is inactive, so they are in place when it is activated.
  // The map orders its keys by pointer, not by text, so nothing may depend on the order in which
  // the fields are set.
  template <class Slide>
  Slide& Add(std::map<const char*, int32_t> numbers = {}) {
    auto& object = Engine::World::Current().Instantiate("tutorial/slide", &table.Owner());
    object.SetActive(false);
    auto& slide = object.Add<Slide>();
    for (auto& [name, number] : numbers) SetField(slide, name, number);
    object.SetActive(true);
    return slide;
  }
  // Looks at the first child, because the slide's own object stays active while it is still
  // waiting for its moment.
  static bool IsUp(const SlideTutorial& slide) { return slide.Owner().Child(0).IsActive(); }
  static void Tap(const SlideTutorial& slide) { slide.Owner().FindInChildren<Engine::Button>()->clicked(); }

  // S: the set starts, T: a trick, M: a move is over, P: a card is played, B: four equal ones, C: the cards that were
  // left have been counted; a figure: that slide is done.
  void Happen(char event) {
    // The events are only announced and the game itself doesn't move, so set, trick and player
    // stay the same through a whole string of them. That is why a slide for set 1 stays hidden in
    // "TST".
    auto& game = play.Current();
    GameController::Context context(&controller, nullptr, nullptr, &game, game.GameSet(), game.GameTurn());
    auto& center = CoreApplication::Instance()->NotificationCenter();
    auto cards = HandOf(event == 'B' ? "5G, 5G, 5Y, 5R" : "5G");
    if (event == 'S') center.PostNotification(GameSetDidStartNotification(context));
    if (event == 'T') center.PostNotification(GameTurnDidStartNotification(context));
    if (event == 'M') center.PostNotification(GameTurnDidProgressNotification(context));
    if (event == 'P' || event == 'B')
      center.PostNotification(PlayerDidPlayNotification(context, game.CurrentPlayer(), cards, false));
    if (event == 'C') center.PostNotification(EndOfSetPopupHiddenNotification());
    if (event >= '0' && event <= '9') center.PostNotification(TutorialSlideDoneNotification(event - '0'));
  }
  // Which event of these shows the slide; -1 when none does.
  int ShownBy(const SlideTutorial& slide, const std::string& events) {
    // Stops at the first event that shows the slide; the rest are not posted. With "TSP" and the
    // result 2, T and S left it hidden and P showed it.
    for (size_t i = 0; i < events.size(); ++i) {
      Happen(events[i]);
      if (IsUp(slide)) return static_cast<int>(i);
    }
    return -1;
  }
};

TEST_F(SlideTest, EachKindWaitsForItsMoment) {
  int32_t seat = play.Current().GameTurn()->CurrentPlayerIndex();
  // shownBy is an index into events. In "0STMTMM" with two moves wanted, the M at 3 counts one,
  // the T at 4 starts the count again, and the Ms at 5 and 6 make two, hence 6. In "BSPB" the
  // first B comes before the set has started and doesn't count. The seat 3 - seat is another one
  // for any seat from 0 to 3, such as 2 for 1.
  struct {
    SlideTutorial& slide;
    const char* events;
    int shownBy;
  } cases[] = {
      {Add<SlideTutorialGameSet>(), "TS", 1},
      {Add<SlideTutorialGameSet>({{"set", 1}}), "TST", -1},
      {Add<SlideTutorialGameTime>({{"trick", 1}}), "TST", -1},
      {Add<SlideTutorialGameTimeAndPlayer>({{"seat", seat}}), "TSMP", 3},
      {Add<SlideTutorialGameTimeAndPlayer>({{"seat", 3 - seat}}), "TSMP", -1},
      {Add<SlideTutorialOpen>(), "TSP", 2},
      {Add<SlideTutorialTsvr>(), "BSPB", 3},
      {Add<SlideTutorialEndSetAnimation>(), "SC", 1},
      {Add<SlideTutorialChained>({{"number", 2}}), "012", 1},
      {Add<SlideTutorialChainedGameSetAndTurn>({{"number", 1}}), "TS0", 2},
      {Add<SlideTutorialChainedGameSetAndTurnAndHand>({{"number", 1}, {"moves", 2}}), "0STMTMM", 6},
      {Add<SlideTutorialChainedTsvr>({{"number", 1}}), "SB0", 2},
  };
  // Notifications reach all active slides, so the others are switched off while one is tried.
  for (auto& one : cases) one.slide.Owner().SetActive(false);
  for (auto& one : cases) {
    one.slide.Owner().SetActive(true);
    EXPECT_EQ(ShownBy(one.slide, one.events), one.shownBy) << Engine::Log::TypeName(typeid(one.slide)) << one.events;
    // Removing a slide that is still up must also lift its pause, which is checked after the loop.
    one.slide.Owner().Remove();
  }
  EXPECT_FALSE(table.IsPaused(AnimationManager::AllAnimations));
}

TEST_F(SlideTest, TheTableWaitsUntilNoSlideIsLeft) {
  auto& first = Add<SlideTutorialChained>({{"number", 0}});  // shows itself
  auto& second = Add<SlideTutorialChained>({{"number", 1}});
  auto& other = Add<SlideTutorialGameSet>();
  EXPECT_TRUE(IsUp(first) && table.IsPaused(AnimationManager::QueuedAnimation));
  Tap(first);  // too early
  screen.driver.Step(5);
  EXPECT_TRUE(first.IsShow());
  Happen('S');
  screen.driver.Step(5);
  // The second tap on a slide that is already closing must do no harm.
  Tap(first);
  Tap(first);
  screen.driver.Step(5);
  // The end of slide 0 brings up slide 1, while the slide for the set has been up since S.
  EXPECT_TRUE(!IsUp(first) && IsUp(second) && IsUp(other));
  Tap(other);
  screen.driver.Step(5);
  // One slide of three is left, and it alone still holds the table.
  EXPECT_TRUE(!IsUp(other) && table.IsPaused(AnimationManager::InstantAnimation));
  second.Owner().Remove();
  EXPECT_FALSE(table.IsPaused(AnimationManager::AllAnimations));
  // A slide that has been dismissed doesn't come back when its event is repeated.
  Happen('S');
  EXPECT_FALSE(IsUp(other) || IsUp(first));
}

}  // namespace
