/*
 * Plays a signed-in player who uses the lists of friends, lobby players, recent opponents, ignored
 * players and search results, while other players connect, enter the lobby and leave. The fixture
 * registers the players first; a test then signs in and enters the lobby as far as it needs, and
 * Show puts the lists on the screen. From there it works by taps, keys and text fields and waits
 * for texts to come or go. Links between players are read from the controller, and the searches
 * from the requests that reached the web service. Many tests end by checking that no error was
 * logged.
 */
#include <gtest/gtest.h>

#include "engine/drawing/Canvas.h"
#include "engine/drawing/CanvasScaler.h"
#include "engine/drawing/SpriteLibrary.h"
#include "engine/input/EventSystem.h"
#include "hub/players/PlayerListModuleSearchList.h"
#include "hub/players/PlayerOverlayManager.h"
#include "hub/players/PlayersListsContent.h"
#include "hub/players/PlayersListsHelper.h"
#include "tests/support/SignedInApp.h"

using namespace Tessivar;

namespace {

// The prepared answer about recent opponents further down writes Ben's id as a bare 8, so the two
// have to change together.
constexpr int32_t kBen = 8, kCleo = 9, kGabriel = 10, kAbba = 11;

// The names serve the searches: Gabriel and ABBA hold the letters a and b in different case,
// Cleo's name contains markup, and Gabriel alone has a feature, which makes him an owner once the
// application's feature is named.
struct PlayersListsTest : testing::Test, SignedInApp {
  PlayersListsContent content;

  PlayersListsTest() {
    Add({.id = kBen, .name = "Ben", .karma = 85, .rank = 3, .games = 12, .rankScore = 1234.9});
    Add({.id = kCleo, .name = "<b>Cleo"});
    Add({.id = kGabriel, .name = "Gabriel", .features = {"card game"}});
    Add({.id = kAbba, .name = "ABBA"});
  }

  // Where the panel has it.
  void Show() {
    content.LoadDisplayedContent(Preferences::DisplayMode::Regular);
    // An ASSERT leaves the function it stands in, here Show; the test that called it goes on.
    ASSERT_TRUE(content.Controller());
    auto& canvas = Engine::Object::Create("Panel");
    canvas.Add<Engine::Canvas>().SetOrder(100);
    content.Controller()->Owner().SetParent(&canvas, false);
    driver.Step(2);  // it has no size yet
    // The right quarter of the canvas, up to seven eighths of its height.
    content.DisplayedContent()->SetAnchors({0.75f, 0}, {1, 0.875f});
    driver.Step(3);
  }
  bool Sees(const std::string& text) {
    return Await([&] { return driver.IsThere(text); });
  }
  // Waits for the text to go. A plain !driver.IsThere asks about the present frame instead, which
  // suits what must not have appeared at that moment.
  bool SeesNo(const std::string& text) {
    return Await([&] { return !driver.IsThere(text); });
  }
  // By what the services know those who own this game: the application's data may say it.
  void NameFeature(const std::string& name) {
    // Describe hands the finder the field of this name, so the test can set it from outside. The
    // value is untyped, and the cast below holds only as long as the field is an OnlineFeature.
    Engine::FieldFinder found("applicationBaseOnlineFeature");
    application.Describe(found);
    *static_cast<OnlineFeature*>(found.value) = {name, name};
  }
  LinkWithPlayer LinkWith(int32_t id) {
    // The id is enough to look up the link; the other fields keep their defaults.
    com::velmarch::Player player;
    player.set_w_w_w_id(id);
    return content.Controller()->GetLinkWithPlayer(player);
  }
};

TEST_F(PlayersListsTest, AFriendIsFoundByNameAddedAndSeenToComeAndGo) {
  auto& ben = Connect(kBen);
  ASSERT_TRUE(SignIn() && EnterLobby());
  Show();
  EXPECT_TRUE(Sees("No friends yet. Find players by name, or tap one in the lobby."));
  // Tabs are numbered in the order of the lists: 0 friends, 1 lobby players, 2 recent opponents, 3
  // ignored players, 4 search.
  driver.Tap("tab#4");
  // The space at the end must not spoil the search.
  driver.Type("Be ");
  ASSERT_TRUE(Sees("Ben"));
  driver.Tap("Ben");
  ASSERT_TRUE(Sees("Add"));
  driver.Step(30);
  driver.Tap("Add");
  // A friend can't be ignored as well; that button is offered again once the friendship is ended.
  EXPECT_TRUE(Sees("Remove friend") && SeesNo("Ignore"));
  EXPECT_EQ(LinkWith(kBen), LinkWithPlayer::Buddy);
  driver.Tap("close");

  driver.Tap("tab#0");
  ASSERT_TRUE(Sees("1 player"));
  // Ben is connected but not in the lobby, so he is away. Entering it makes him here, and losing
  // the connection absent. His score of 1234.9 is cut to 1234, not rounded up.
  EXPECT_TRUE(Sees("presence/away") && Sees("1234") && Sees("12 games"));
  EnterLobby(ben);
  EXPECT_TRUE(Sees("presence/here"));
  ben.ServerConnection()->Disconnect(false);
  EXPECT_TRUE(Sees("presence/absent"));

  driver.Tap("Ben");
  driver.Step(30);
  driver.Tap("Remove friend");
  ASSERT_TRUE(Sees("Add"));
  driver.Tap("Ignore");
  EXPECT_TRUE(Sees("Stop ignoring"));
  EXPECT_EQ(LinkWith(kBen), LinkWithPlayer::Ignored);
  driver.Tap("tab#3");
  EXPECT_TRUE(Sees("1 player") && Sees("Ben"));
  EXPECT_EQ(log.Errors(), "");
}

TEST_F(PlayersListsTest, TheTabsFollowTheListsThatAreThere) {
  Show();
  auto& lists = content.Controller()->Owner();
  // Writes the lists in the order of the object tree, leaving out those the controller does not
  // know, then a bar and the list that is shown, if there is one.
  auto names = [&] {
    std::string names;
    for (auto* module : lists.FindAllInChildren<PlayerListModule>()) {
      if (content.Controller()->GetModuleWithName(module->ModuleName()) == module) names += module->ModuleName() + " ";
    }
    return names + "| " +
           (content.Controller()->ShownModule() ? content.Controller()->ShownModule()->ModuleName() : "");
  };
  // A reference to the dropdown's own list, so the checks below see its changes without asking for
  // it again.
  auto& options = lists.FindInChildren<Engine::Dropdown>(true)->Options();
  EXPECT_EQ(names(), "BuddyList PlayerList RecentOpponent IgnoredList Search | BuddyList");
  // Five lists and an empty entry after them, which stays last as lists go: at the end, two lists
  // make three options.
  EXPECT_EQ(options.size(), 6u);
  application.LocalizationManager()->SetCurrentLanguage(LocalizationManager::Language::fr_FR);
  EXPECT_EQ(options.front().text, "Amis");
  content.Controller()->ToggleValueHasChanged(5);  // the empty one
  content.Controller()->ToggleValueHasChanged(2);
  // RecentOpponent was chosen as index 2. It has to stay shown although it moves to index 1 when
  // the list before it goes.
  lists.Find<PlayerListModuleBuddyList>()->SetEnabled(false);
  EXPECT_EQ(names(), "PlayerList RecentOpponent IgnoredList Search | RecentOpponent");
  // Now the shown list itself goes, and PlayerList takes over. When that goes too, nothing is
  // shown until the whole is switched off and on again, which picks the first list left.
  lists.Find<PlayerListModuleRecentOpponentList>()->SetEnabled(false);
  EXPECT_EQ(names(), "PlayerList IgnoredList Search | PlayerList");
  lists.Find<PlayerListModulePlayerList>()->SetEnabled(false);
  EXPECT_EQ(names(), "IgnoredList Search | ");
  EXPECT_EQ(options.size(), 3u);
  EXPECT_EQ(options.back().text, "");

  lists.SetActive(false);
  EXPECT_EQ(names(), "| ");
  lists.SetActive(true);
  EXPECT_EQ(names(), "IgnoredList Search | IgnoredList");
  driver.Step(2);
  // With two lists left, tab 1 is no longer the lobby's but Search.
  driver.Tap("tab#1");
  EXPECT_EQ(names(), "IgnoredList Search | Search");
  EXPECT_EQ(log.Errors(), "");
}

TEST_F(PlayersListsTest, WithoutAConnectionNothingIsAskedAndTheListsComeBackWithIt) {
  auto& ben = Connect(kBen);
  // Signed in, but not yet in the lobby: the lists have to say so instead of looking empty.
  ASSERT_TRUE(SignIn());
  Show();
  constexpr auto kNoConnection = "No connection. The list will return when it does.";
  EXPECT_TRUE(Sees(kNoConnection));
  driver.Tap("tab#1");
  EXPECT_TRUE(Sees(kNoConnection));
  ASSERT_TRUE(EnterLobby());
  EXPECT_TRUE(Sees("Anna") && SeesNo(kNoConnection));
  EnterLobby(ben);
  ASSERT_TRUE(Sees("Ben"));
  driver.Tap("Ben");
  driver.Step(30);

  // The card is still open when the connection goes. A tap on Add now must not be kept for later:
  // the link stays None, and after the reconnection Ben has to be added anew.
  application.OstrelayManager()->ServerConnection()->Disconnect(true);
  driver.Tap("Add");
  EXPECT_TRUE(Sees(kNoConnection) && SeesNo("Add"));
  EXPECT_EQ(LinkWith(kBen), LinkWithPlayer::None);
  application.OstrelayManager()->ServerConnection()->Connect();
  EXPECT_TRUE(Sees("Ben"));
  driver.Tap("Ben");
  driver.Step(30);
  driver.Tap("Add");
  EXPECT_TRUE(Sees("Remove friend"));
  EXPECT_EQ(log.Errors(), "");
}

TEST_F(PlayersListsTest, ASearchWaitsForTheLastKeyAndReplacesTheOneBefore) {
  ASSERT_TRUE(SignIn());
  Show();
  driver.Tap("tab#4");
  auto& field = driver.Get<Engine::InputField>("field");
  // Lists the searches that reached the service, by the first four characters after the equals
  // sign. A percent sign follows the name, itself encoded, so AB is listed as "AB%2"; a leading <
  // arrives as %3C.
  auto searches = [this] {
    std::string all;
    for (auto& target : web.Targets()) {
      if (target.find("users?login=") != target.npos) all += target.substr(target.find('=') + 1, 4) + " ";
    }
    return all;
  };
  // The changes are ten frames apart, less than the search waits, so G and Ga are dropped and
  // nothing has been asked yet when the loop ends.
  for (auto* text : {"G", "Ga", "Gab"}) {
    field.SetText(text);
    driver.Step(10);
  }
  EXPECT_EQ(searches(), "");
  EXPECT_TRUE(driver.IsThere("Type at least two letters of a name."));
  EXPECT_TRUE(Sees("spinner") && !driver.IsThere("message"));
  EXPECT_TRUE(Sees("Gabriel"));
  field.SetText("AB");
  EXPECT_TRUE(Sees("ABBA") && !driver.IsThere("Gabriel"));
  // This text is not sent: it is missing from the searches below, and the results for AB stay
  // without a spinner.
  field.SetText("A?");
  driver.Step(30);
  EXPECT_TRUE(driver.IsThere("ABBA") && !driver.IsThere("spinner"));
  field.SetText("<b");
  EXPECT_TRUE(Sees("<b>Cleo"));
  field.SetText("Nobody");
  EXPECT_TRUE(Sees("Nobody by that name."));
  EXPECT_EQ(searches(), "Gab% AB%2 %3Cb Nobo ");

  ASSERT_TRUE(EnterLobby());
  web.Cut(true);
  field.SetText("Gab");
  ASSERT_TRUE(Sees("No connection. The list will return when it does."));
  // The field is not touched again. Once the web answers and the server's links have been cut, the
  // failed search has to be repeated by itself.
  web.Cut(false);
  server.CutLinks();
  EXPECT_TRUE(Sees("Gabriel"));
}

TEST_F(PlayersListsTest, AnotherListAnotherFilterAndNewResultsBeginAtTheTop) {
  ASSERT_TRUE(SignIn() && EnterLobby());
  // Twenty friends give the table enough rows to scroll; their ids stay clear of the four players
  // above.
  for (int32_t id = 20; id < 40; ++id) {
    Add({.id = id, .name = "Gabi " + std::to_string(id)});
    Connect(id);
    application.OstrelayManager()->GeneralWorkflow()->AddBuddy({}, id);
  }
  Show();
  ASSERT_TRUE(Sees("20 players"));
  auto& table = *content.Controller()->TableView();
  auto& field = driver.Get<Engine::InputField>("field");
  // Scrolls to the middle, makes the change and returns the first row seen afterwards. The steps
  // around the change give the table frames in which to lay itself out.
  auto firstRowAfter = [&](const std::function<void()>& change) {
    driver.Get<Engine::ScrollView>("table").SetVerticalPosition(0.5f);
    driver.Step(2);
    change();
    driver.Step(2);
    return table.IndexFirstCellVisible();
  };
  // Refreshing the same list keeps the reader's place. The other changes put different rows there
  // and go back to row 0.
  EXPECT_GT(firstRowAfter([&] { content.Controller()->ShownModule()->RefreshData(); }), 3);
  EXPECT_EQ(firstRowAfter([&] { field.SetText("Gabi"); }), 0);
  driver.Tap("tab#4");
  field.SetText("Gabi");
  ASSERT_TRUE(Sees("20 players"));
  EXPECT_EQ(firstRowAfter([&] {
              field.SetText("Ga");
              // The twenty and Gabriel, whose name begins with Ga but not with Gabi.
              EXPECT_TRUE(Sees("21 players"));
            }),
            0);
  EXPECT_EQ(firstRowAfter([&] { driver.Tap("tab#0"); }), 0);
}

TEST_F(PlayersListsTest, OwnersOfThisGameCanBeToldFromOthersOnceTheyAreKnown) {
  ASSERT_TRUE(SignIn());
  Show();
  driver.Tap("tab#4");
  EXPECT_TRUE(driver.IsThere("field") && !driver.IsThere("owners"));
  NameFeature("card game");
  // Naming the feature does not alter the tab that is open; the owners switch is there after
  // leaving the tab and coming back.
  driver.Tap("tab#0");
  driver.Tap("tab#4");
  driver.Tap("owners");
  auto& field = driver.Get<Engine::InputField>("field");
  field.SetText("Ga");
  EXPECT_TRUE(Sees("Gabriel"));
  field.SetText("AB");
  // ABBA fits the letters but lacks the feature, so the switch hides her until it is tapped again.
  EXPECT_TRUE(Sees("Nobody by that name."));
  driver.Tap("owners");
  EXPECT_TRUE(Sees("ABBA"));

  // Nobody says so of recent opponents.
  web.On("/main/v1/user/me/lastopponents",
         {200, R"({"data": {"opponents": [{"id": 8, "login_name": "Ben", "games": []}]}})"});
  // The mark is read by its alpha: 1 for a known owner, 0 where the answer says nothing of
  // features.
  auto mark = [this] { return driver.Get("found/owner").Find<Engine::Image>()->Color().a; };
  field.SetText("Ga");
  EXPECT_TRUE(Sees("Gabriel"));
  EXPECT_EQ(mark(), 1);
  application.OAuthGate()->ExpirePrivateToken();  // the list gets a new one
  driver.Tap("tab#2");
  ASSERT_TRUE(Sees("Ben"));
  EXPECT_EQ(mark(), 0);
}

TEST_F(PlayersListsTest, AFilterLooksForLettersAsTheyStand) {
  NameFeature("card game");
  for (int32_t id : {kGabriel, kAbba}) Connect(id);
  ASSERT_TRUE(SignIn() && EnterLobby());
  auto& general = *application.OstrelayManager()->GeneralWorkflow();
  for (int32_t id : {kGabriel, kAbba}) general.AddBuddy({}, id);
  Show();
  ASSERT_TRUE(Sees("Gabriel") && Sees("ABBA"));
  // Capitals count in this filter: "ab" is in Gabriel but not in ABBA.
  driver.Get<Engine::InputField>("field").SetText("ab");
  // One frame is enough, since the friends are already there and the filter needs no request.
  driver.Step();
  EXPECT_TRUE(driver.IsThere("Gabriel") && !driver.IsThere("ABBA"));
  driver.Tap("owners");
  EXPECT_TRUE(driver.IsThere("Gabriel"));
  // ABBA has the letters but not the game, Gabriel the game but not the letters, so together the
  // two conditions leave nobody.
  driver.Get<Engine::InputField>("field").SetText("AB");
  EXPECT_TRUE(Sees("Nobody by that name."));
  // Going to another tab and back clears both the text and the owners switch.
  driver.Tap("tab#1");
  driver.Tap("tab#0");
  EXPECT_TRUE(Sees("ABBA") && driver.IsThere("Gabriel"));
}

TEST_F(PlayersListsTest, WhoeverPicksPlayersIsOfferedThoseHeCanPick) {
  struct Picker : Engine::Entity, IPlayerListPicker {
    std::vector<int32_t> picked;
    bool CanSelectPlayer(const Player& player) const override { return player.w_w_w_id() != kAbba; }
    void AddPlayerToSelection(const Player& player) override {
      picked.push_back(player.w_w_w_id());
      // Tells the list that the selection has changed, so that it can take the Invite button away
      // from the player just picked.
      SelectedPlayersUpdated();
    }
    void RemovePlayerFromSelection(const Player&) override {}
    void RemoveAllPlayersFromSelection() override {}
    bool IsPlayerInSelection(const Player& player) const override {
      return std::count(picked.begin(), picked.end(), player.w_w_w_id()) > 0;
    }
    void HighlightPlayerInSelection(const Player&) override {}
  };
  for (int32_t id : {kGabriel, kAbba}) Connect(id);
  ASSERT_TRUE(SignIn() && EnterLobby());
  for (int32_t id : {kGabriel, kAbba}) application.OstrelayManager()->GeneralWorkflow()->AddBuddy({}, id);
  Show();
  Picker picker;
  // The picker is set on the friends' list alone; ABBA, whom it refuses, can be opened there but
  // not invited.
  content.Controller()->GetModuleWithName("BuddyList")->SetPlayerListPicker(&picker);
  ASSERT_TRUE(Sees("ABBA"));
  driver.Tap("ABBA");
  driver.Step(30);
  EXPECT_FALSE(driver.IsThere("Invite"));
  driver.Tap("Gabriel");
  driver.Tap("Invite");
  EXPECT_EQ(picker.picked, std::vector<int32_t>{kGabriel});
  EXPECT_FALSE(driver.IsThere("Invite"));
}

TEST_F(PlayersListsTest, KeysAloneAddAFriend) {
  EnterLobby(Connect(kBen));
  ASSERT_TRUE(SignIn() && EnterLobby());
  Show();
  auto focus = [] {
    auto* selected = Engine::EventSystem::Current()->Selected();
    return selected ? selected->Name() : "";
  };
  // Presses a key until the focus is on an object of the given name, at most 20 times, so that a
  // focus that never arrives fails the test instead of hanging it.
  auto press = [&](const char* key, const std::string& until) {
    for (int i = 0; i < 20 && focus() != until; ++i) {
      driver.Press(key);
      driver.Step(2);
    }
    return focus() == until;
  };
  ASSERT_TRUE(press("Right", "tab"));
  // The first press reached the first tab; one more leads to the lobby's players.
  driver.Press("Right");
  driver.Press("Enter");
  ASSERT_TRUE(Sees("Ben"));
  ASSERT_TRUE(press("Down", "player"));
  // One more than the first row, because Ben's is the second.
  driver.Press("Down");
  driver.Press("Enter");
  driver.Step(40);
  EXPECT_TRUE(driver.IsThere("Add"));
  EXPECT_TRUE(press("Tab", "add"));
  driver.Press("Enter");
  EXPECT_TRUE(Sees("Remove friend"));
  EXPECT_EQ(LinkWith(kBen), LinkWithPlayer::Buddy);
  driver.Press("Escape");
  driver.Press("Escape");
  EXPECT_TRUE(SeesNo("Remove friend"));
}

TEST_F(PlayersListsTest, ADoubleClickMakesAFriendAndKeepsHim) {
  EnterLobby(Connect(kBen));
  ASSERT_TRUE(SignIn() && EnterLobby());
  Show();
  driver.Tap("tab#1");
  ASSERT_TRUE(Sees("Ben"));
  driver.Tap("Ben");
  driver.Step(60);
  // Taken before the first click, because the button that will be at this spot afterwards is
  // another one.
  auto place = driver.PixelsOf(driver.Get("card/add")).Center();
  driver.SetStep(0.001f);  // the server answers before the second click
  driver.Tap(place);
  ASSERT_TRUE(Sees("Remove friend"));
  // The second click falls where Add was and Remove friend may now be. It must not undo the first.
  driver.Tap(place);
  driver.SetStep(1 / 60.0f);
  driver.Step(60);
  // Waits in the hope of failing: if the friendship were ended after a delay, Add would come back.
  EXPECT_FALSE(Await([&] { return driver.IsThere("Add"); }, 100));
  EXPECT_EQ(LinkWith(kBen), LinkWithPlayer::Buddy);
}

TEST_F(PlayersListsTest, ARowShowsWhateverAPeerSends) {
  Show();
  auto& row = Engine::Template<PlayerListModuleCell>("hub/players/player").Instantiate(&content.Controller()->Owner());
  struct Case {
    int32_t karma;
    double score;
    const char* karmaSprite;
    const char* text;
  };
  // Scores are cut, not rounded, and held to nine digits: 1e300 becomes 999999999. A score of -0.5
  // is cut to 0 and must not read as -0, while -1 and a value that is no number give a dash. Karma
  // outside its range takes the lowest or the highest sprite.
  for (auto [karma, score, sprite, text] :
       {Case{85, 1234.9, "karma-5", "1234"}, Case{59, -0.5, "karma-3", "0"}, Case{-5, -1, "karma-1", "–"},
        Case{INT32_MIN, 1e300, "karma-1", "999999999"}, Case{INT32_MAX, std::nan(""), "karma-5", "–"}}) {
    com::velmarch::Player player;
    player.set_name("<size=200%>");
    player.set_karma(karma);
    player.set_rank_score(score);
    player.set_language(-1);
    row.SetData(player, LinkWithPlayer::None, {});
    auto& shown = row.Owner();
    EXPECT_EQ(shown.FindChild("numbers/karma")->Find<Engine::Image>()->Sprite(),
              Engine::SpriteLibrary::Shared().Get(sprite));
    EXPECT_EQ(AppDriver::TextOf(*shown.FindChild("numbers/score")), text);
    // Markup in a name is shown as it was written and not obeyed.
    EXPECT_EQ(AppDriver::TextOf(*shown.FindChild("name")), "<size=200%>");
  }
  auto hasNumbers = [&](const com::velmarch::Player& player) {
    row.SetData(player, LinkWithPlayer::None, {});
    return row.Owner().FindChild("numbers")->IsActive();
  };
  EXPECT_TRUE(hasNumbers({}));  // somebody new
  // A player known by id and name alone has no numbers to show, which is not the same as a new
  // player whose numbers are all at their defaults.
  EXPECT_FALSE(hasNumbers(PlayersListsHelper::PlayerByName(kBen, "Ben", "")));
  EXPECT_EQ(log.Errors(), "");
}

}  // namespace
