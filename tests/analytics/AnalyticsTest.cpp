/*
 * Tests analytics and user reports inside a small running application. The fixture builds that
 * application on a clock that moves only by hand, and puts a recorder where the analytics service
 * would be. Tests then log events through the static functions of AnalyticsEvents and compare what
 * the recorder wrote down. The tests of sending go further and let real requests reach a local web
 * server, stepping the world until they have arrived.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <thread>

#include "analytics/Analytics.h"
#include "analytics/AnalyticsEvents.h"
#include "analytics/AnalyticsManager.h"
#include "analytics/SignedInAccount.h"
#include "analytics/TsvrUserReporting.h"
#include "analytics/VeltraceHttp.h"
#include "engine/platform/Clock.h"
#include "engine/scene/World.h"
#include "foundation/CoreApplication.h"
#include "foundation/CoreApplicationDelegate.h"
#include "foundation/EventManager.h"
#include "foundation/Foundation.h"
#include "foundation/KeyValueStore.h"
#include "foundation/OutsideServices.h"
#include "foundation/SavedGamesManager.h"
#include "tests/support/LogCapture.h"
#include "tests/support/TestFolder.h"
#include "tests/support/WebServer.h"
#include "webservices/ShowcaseProduct.h"

using namespace Tessivar;
using Tessivar::CoreApplication;
using Tessivar::KeyValueStore;
using Tessivar::ShowcaseProduct;

namespace {

// Writes down what it is given, without what accompanies every event.
class Recorder : public IAnalyticsService {
 public:
  // Lives outside the recorder, because the manager takes ownership of that one while the test
  // still has to read the results.
  struct Log {
    std::string events;
    Properties last, user;
  };
  explicit Recorder(Log& log) : _log(log) {}

  // Keeps the full properties of the latest event in `last`, and adds a shortened line to
  // `events`. Tests of the common properties look at the first, the catalogue at the second.
  void LogEvent(const std::string& type, const Properties& properties) override {
    _log.last = properties;
    Properties own = properties;
    for (auto* key :
         {"environment", "screen_resolution", "connection_type", "version_build_number", "app_boot_session_id",
          "client_local_time", "time_session", "time_session_gameplay", "time_ltd", "time_ltd_gameplay"}) {
      own.erase(key);
    }
    // Erasing already yields the next position, so the iterator is advanced only when the entry
    // stays.
    for (auto it = own.begin(); it != own.end();) it = it.key().ends_with("_sdk_version") ? own.erase(it) : ++it;
    for (auto& [key, value] : own.items()) {
      // Generated ids differ from run to run and have 36 characters; they become "id". Ids that a
      // test passes in, such as "m", stay as they are, so the expected texts can tell the two
      // apart.
      if (key.ends_with("_session_id") && value.is_string() && value.get<std::string>().size() == 36) value = "id";
    }
    // Adds to the text instead of replacing it, since one call may log several events.
    _log.events += type + " " + own.dump() + "\n";
  }
  void UpdateUserProperties(const Properties& properties) override { _log.user = properties; }
  void SetUserId(const std::optional<std::string>&) override {}

 private:
  Log& _log;
};

class AnalyticsTest : public testing::Test {
 protected:
  AnalyticsTest() {
    Tessivar::RegisterFoundation();
    RegisterAnalytics();
    auto& root = Engine::Object::Create("Root");
    // The object stays inactive until all components and the recorder are in place, so that
    // whatever activation starts finds them there.
    root.SetActive(false);
    root.Add<CoreApplication>();
    root.Add<Tessivar::CoreApplicationDelegate>();
    root.Add<Tessivar::EventManager>();
    manager = &root.Add<AnalyticsManager>();
    manager->SetAnalyticsService(std::make_unique<Recorder>(log));
    root.SetActive(true);
    world.Step(0.1f);
    // The 8 comes back as a measure in the report that the last test checks.
    world.SetWaiting(2, 8);
  }
  // The flag is static and outlives the fixture. Without this, the test that quits the world would
  // leave it set for the next one.
  ~AnalyticsTest() override { CoreApplication::SetIsQuitting(false); }

  // Members are built from top to bottom, so folder and clock are there before the world and go
  // after it.
  TestFolder folder;
  Engine::FixedClock clock;
  Engine::World world;
  Recorder::Log log;
  AnalyticsManager* manager;
};

// Calls the logging functions one after the other and compares the complete text of what each one
// logs. The cases share one application, so later ones build on earlier ones: they can't be
// reordered or run singly.
TEST_F(AnalyticsTest, TheWholeCatalogue) {
  using E = AnalyticsEvents;
  ShowcaseProduct game;
  game.Id = 12;
  game.Name = "A";
  // Turns up as the tile size "2x1" in the event for the cross promotion's screen.
  game.Tile = {2, 1, ""};
  // Differs from the first product in its id and in having ShopDigitalUrl assigned; the events are
  // to call it "digital" and the first one "boardgame".
  ShowcaseProduct digital = game;
  digital.Id = 7;
  digital.ShopDigitalUrl = "";
  struct Case {
    std::function<void()> call;
    // Null if the call must log nothing.
    const char* expected;
  };
  // State runs through the list. The screen count goes 1, 2, 3, and closing the modal screen leads
  // back to "menu". All durations are 0 because the clock stands still. An item focused before
  // SHOP_START has no shop session and counts as bought outside; its transaction price is 1.5 * 3
  // = 4.5. Within the shop, "i" is the default item because SHOP_START named it, and its purchase
  // makes SHOP_STOP report did_purchase.
  const Case cases[] = {
      {[] { E::LogAppBootEvent("boot"); }, R"(APP_BOOT {"launch_method":"boot"})"},
      {[] { E::LogScreenDisplayEvent("menu", "outgame", "automatic"); },
       R"(SCREEN_DISPLAY {"screen_previous":null,"screen_current":"menu","screen_count":1,"context":"outgame","screen_previous_nav_action":"automatic","time_screen_previous_sec":null})"},
      {[] { E::LogPushModalScreenDisplayEvent("rules", "click"); },
       R"(SCREEN_DISPLAY {"screen_previous":"menu","screen_current":"rules","screen_count":2,"context":"outgame","screen_previous_nav_action":"click","time_screen_previous_sec":0})"},
      {[] { E::LogPopModalScreenDisplayEvent("close"); },
       R"(SCREEN_DISPLAY {"screen_previous":"rules","screen_current":"menu","screen_count":3,"context":"outgame","screen_previous_nav_action":"close","time_screen_previous_sec":0})"},
      {[] {
         // The two DLC names are joined to "a,b", and arguments left unset appear as null instead
         // of being left out.
         E::LogMatchStartEvent("m", "l", "solo", "x", {{"a", "b"}}, 1, 3, 0, "create", {}, "none", false, true, {}, {},
                               {}, {}, MATCH_START::obs_access::everyone, {});
       },
       R"(MATCH_START {"match_session_id":"m","lobby_session_id":"l","mode":"solo","map_id":"x","activated_dlc":"a,b","player_count_human":1,"player_count_ai":3,"player_playorder":0,"launch_method":"create","player_clock_sec":null,"difficulty":"none","is_online":false,"is_tutorial":true,"is_asynchronous":null,"is_private":null,"is_ranked":null,"is_observable":null,"obs_access":"everyone","obs_show_hidden_info":null})"},
      {[] {
         // Id, mode, map and flags aren't passed again: they come from the start event. The
         // caller's own turn_count stands in front. The same call follows once more and must log
         // nothing, as the match is already over.
         E::LogMatchStopEvent(1, 3, "quit", MATCH_STOP::player_result::defeat, {}, {{"turn_count", 9}});
       },
       R"(MATCH_STOP {"turn_count":9,"match_session_id":"m","mode":"solo","map_id":"x","activated_dlc":"a,b","player_count_human":1,"player_count_ai":3,"player_playorder":0,"time_active_sec":0,"end_reason":"quit","player_result":"defeat","player_clock_sec":null,"difficulty":"none","is_online":false,"is_tutorial":true,"is_asynchronous":null,"is_private":null,"is_ranked":null,"is_observable":null,"obs_access":"everyone","obs_show_hidden_info":null})"},
      {[] { E::LogMatchStopEvent(1, 3, "quit", {}, {}); }, nullptr},
      {[] { E::LogLobbyStartEvent(1, 2, 3, 4, 5, 6); },
       R"(LOBBY_START {"lobby_session_id":"id","online_player_count_connected":1,"online_player_count_lobbyortable":2,"online_player_count_table":3,"online_player_count_match":4,"online_open_table_count":5,"online_ongoing_match_count":6})"},
      {[] { E::LogLobbyStopEvent(1, 2, 3, 4, 5, 6, "left"); },
       R"(LOBBY_STOP {"lobby_session_id":"id","online_player_count_connected":1,"online_player_count_lobbyortable":2,"online_player_count_table":3,"online_player_count_match":4,"online_open_table_count":5,"online_ongoing_match_count":6,"time_active_sec":0,"end_reason":"left"})"},
      {[] {
         // The stop event after this one gets only the reason and the player counts, and has to
         // repeat the clock of 45 seconds, the flags and the observer access from here.
         E::LogTableStartEvent("l", "m", TABLE_START::launch_method::join, 4, 2, 2, 45, true, false, true, false,
                               TABLE_START::obs_access::friends_only, true);
       },
       R"(TABLE_START {"lobby_session_id":"l","match_session_id":"m","launch_method":"join","player_count_slots":4,"player_count_human":2,"player_count_ai":2,"player_clock_sec":45,"is_asynchronous":true,"is_private":false,"is_ranked":true,"is_observable":false,"obs_access":"friends_only","obs_show_hidden_info":true})"},
      {[] { E::LogTableStopEvent("over", 4, 2, 2); },
       R"(TABLE_STOP {"match_session_id":"m","end_reason":"over","player_count_slots":4,"player_count_human":2,"player_count_ai":2,"player_clock_sec":45,"is_asynchronous":true,"is_private":false,"is_ranked":true,"is_observable":false,"obs_access":"friends_only","obs_show_hidden_info":true,"time_active_sec":0})"},
      {[] { E::LogTutorialStepEvent("s", 1.5f, TUTORIAL_STEP::step_status::quit, 3, false); },
       R"(TUTORIAL_STEP {"step_id":"s","step_sequence_number":1.5,"step_status":"quit","time_on_step":3,"is_tuto_complete":false})"},
      {[&] {
         // Several products are joined into one value: "12,7" and "A,A". The closing call that
         // follows logs nothing, because the promotion was displayed but not yet opened.
         E::LogCrossPromoDisplayedEvent({game, digital}, CROSSPROMO_DISPLAYED::crosspromo_type::interstitial);
       },
       R"(CROSSPROMO_DISPLAYED {"crosspromo_session_id":"id","api_version":"3","crosspromo_type":"interstitial","product_id":"12,7","product_name":"A,A"})"},
      {[] { E::LogCrossPromoClosedEvent(); }, nullptr},
      {[&] {
         // The first screen also opens the promotion, so two events are expected,
         // CROSSPROMO_OPENED first. The position 2.0, 0.0 is written as "2-0". The filter that was
         // clicked gives the category "advanced", which the redirection after it still carries.
         E::LogCrossPromoScreenDisplayEvent(CROSSPROMO_SCREEN_DISPLAY::screen_current::more_games,
                                            CROSSPROMO_SCREEN_DISPLAY::screen_previous_nav_action::click_filter_gamer,
                                            &game, std::pair{2.0f, 0.0f});
       },
       R"(CROSSPROMO_OPENED {"crosspromo_session_id":"id","api_version":"3","crosspromo_type":"interstitial","is_automatic":true}
CROSSPROMO_SCREEN_DISPLAY {"crosspromo_session_id":"id","crosspromo_type":"interstitial","screen_count":1,"screen_current":"more_games","screen_previous":null,"screen_previous_time_sec":0,"screen_previous_nav_action":"click_filter_gamer","more_game_category":"advanced","game_detail_product_id":"12","game_detail_product_name":"A","game_detail_product_type":"boardgame","clicked_crosspromo_tile_size":"2x1","clicked_crosspromo_tile_position_xy":"2-0"})"},
      {[&] { E::LogCrossPromoRedirectedEvent(digital); },
       R"(CROSSPROMO_REDIRECTED {"crosspromo_session_id":"id","crosspromo_type":"interstitial","more_game_category":"advanced","product_id":"7","product_name":"A","product_type":"digital"})"},
      {[] { E::LogCrossPromoClosedEvent(); },
       R"(CROSSPROMO_CLOSED {"crosspromo_session_id":"id","crosspromo_type":"interstitial","time_active_sec":0})"},
      {[] { E::LogConnectQuenlorNetStartEvent("hub"); },
       R"(CONNECT_QUENLORNET_START {"signin_session_id":"id","connect_path":"hub"})"},
      {[] { E::LogCreateQuenlorNetAccountEvent(true); },
       R"(CREATE_QUENLORNET_ACCOUNT {"signin_session_id":"id","is_email_opt_in":true,"signup_path":"hub"})"},
      {[] { E::LogConnectQuenlorNetStopEvent(false, {}, true); },
       R"(CONNECT_QUENLORNET_STOP {"signin_session_id":"id","is_signin_complete":false,"connect_path":"hub","last_error":null,"reset_password":true})"},
      {[] { E::LogShopItemFocusEvent("i", 1.5f, "EUR", 3, true, false, false, false, {}, {}); },
       R"(SHOP_ITEMFOCUS {"shop_session_id":null,"entry_point":null,"item_id":"i","item_price":1.5,"item_currency":"EUR","item_quantity":3,"item_view":true,"item_purchase":false,"item_purchase_confirmed_user":false,"item_purchase_confirmed_first_party":false,"transaction_backend_id":null,"transaction_first_party_id":null,"transaction_price":4.5,"transaction_currency":"EUR","purchases_outside_shop":true,"is_default_item":null})"},
      {[] { E::LogShopStartEvent("menu", "i"); },
       R"(SHOP_START {"shop_session_id":"id","entry_point":"menu","item_id":"i"})"},
      {[] { E::LogShopItemFocusEvent("i", 1.99f, "EUR", 1, false, true, true, true, "b", "f"); },
       R"(SHOP_ITEMFOCUS {"shop_session_id":"id","entry_point":"menu","item_id":"i","item_price":1.99,"item_currency":"EUR","item_quantity":1,"item_view":false,"item_purchase":true,"item_purchase_confirmed_user":true,"item_purchase_confirmed_first_party":true,"transaction_backend_id":"b","transaction_first_party_id":"f","transaction_price":1.99,"transaction_currency":"EUR","purchases_outside_shop":false,"is_default_item":true})"},
      {[] { E::LogShopStopEvent(); }, R"(SHOP_STOP {"shop_session_id":"id","did_purchase":true,"time_active_sec":0})"},
      {[] { E::LogContentDlStartEvent("c"); }, R"(CONTENT_DL_START {"dl_session_id":"id","dl_content_id":"c"})"},
      {[] { E::LogContentDlStopEvent(false, CONTENT_DL_STOP::dl_end_reason::network_issue); },
       R"(CONTENT_DL_STOP {"dl_session_id":"id","dl_content_id":"c","dl_is_complete":false,"dl_end_reason":"network_issue","dl_time":0})"},
      {[] { E::LogSocialNetworkConnectEvent("n", {}, "f"); },
       R"(SOCIAL_NETWORK_CONNECT {"social_network_name":"n","age":null,"gender":"f"})"},
      {[] { E::LogSocialNetworkShareEvent("s", "n"); },
       R"(SOCIAL_NETWORK_SHARE {"share_type":"s","social_network_name":"n"})"},
      {[] { E::LogSocialNetworkQuenlorRedirectedEvent("n"); },
       R"(SOCIAL_NETWORK_QUENLOR_REDIRECTED {"social_network_name":"n"})"},
      {[] { E::LogContentUnlockEvent("i", "t", "r"); },
       R"(CONTENT_UNLOCK {"content_id":"i","content_type":"t","unlock_reason":"r"})"},
      {[] { E::LogAdDisplayEvent("a", true, false, 5, "t", "c"); },
       R"(AD_DISPLAY {"ad_type":"a","is_skippable":true,"is_skipped":false,"time_sec":5,"ad_trigger":"t","context_id":"c"})"},
      {[] { E::LogMilestoneEvent("t", "v"); }, R"(MILESTONE {"milestone_type":"t","milestone_value":"v"})"},
      {[] { E::LogAchievementUnlockEvent("70"); }, R"(ACHIEVEMENT_UNLOCK {"achievement_id":"70"})"},
      {[] { E::LogFriendManagementEvent("add", "5", 2); },
       R"(FRIEND_MANAGEMENT {"action":"add","friend_user_id":"5","friend_count":2})"},
      {[] { E::LogSettingChangeEvent("music", "1", "2"); },
       R"(SETTING_CHANGE {"setting":"music","value_old":"1","value_new":"2"})"},
      {[] { E::LogInstallSourceEvent("s"); }, R"(INSTALL_SOURCE {"source":"s"})"},
      {[] { E::LogCustomerSupportDisplayedEvent("menu", {}); },
       R"(CUSTOMER_SUPPORT_DISPLAYED {"open_path":"menu","error_message":null})"},
  };
  LogCapture capture;
  for (auto& one : cases) {
    // Only the text is cleared; what analytics remembers of sessions, screens and matches stays
    // for the next case.
    log.events.clear();
    one.call();
    // The recorder ends each event with a line break, so the expected text gets one too.
    EXPECT_EQ(log.events, one.expected ? std::string(one.expected) + "\n" : "");
  }
}

// Follows the played time through losses of focus, a pause, a match and the end of the
// application. The clock is moved by hand, so each figure can be worked out.
TEST_F(AnalyticsTest, SessionTimesLeaveOutTheBackground) {
  // Left by earlier sessions. At boot the 100 seconds join the 400, which makes a lifetime of 500,
  // and the first value starts again from 0.
  KeyValueStore::SetInt("TimePreviousSession", 100);
  KeyValueStore::SetInt("CumulatedTimeFinishedSession", 400);
  AnalyticsEvents::LogAppBootEvent("boot");
  EXPECT_EQ(log.last["time_ltd"], 500);
  EXPECT_EQ(KeyValueStore::GetInt("TimePreviousSession", -1), 0);

  world.SetFocused(true);  // focus without a loss before it changes nothing
  // Stored and logged times are whole seconds rounded down, so this shows as 125.
  clock.Advance(125.9);
  world.SetFocused(false);
  clock.Advance(10);
  // Losing focus has already stopped the count. If the pause stopped it again, the 10 seconds in
  // between would wrongly be added.
  world.SetPaused(true);  // the second report of the same pause
  EXPECT_EQ(KeyValueStore::GetInt("TimePreviousSession", 0), 125);
  clock.Advance(20);
  world.SetPaused(false);
  world.SetFocused(true);
  AnalyticsEvents::LogMilestoneEvent("t", "v");
  // Neither the 10 nor the 20 seconds in the background are counted.
  EXPECT_EQ(log.last["time_session"], 125);

  // The match is started while the application is in the background, which must not count as play.
  world.SetFocused(false);
  AnalyticsEvents::LogMatchStartEvent("m", {}, {}, {}, {}, 1, 3, {}, {}, {}, {}, false, false, {}, {}, {}, {}, {}, {});
  clock.Advance(30);  // it begins when the player comes back
  world.SetFocused(true);
  clock.Advance(5.5);
  AnalyticsEvents::LogMatchStopEvent(1, 3, "quit", {}, {});
  // Of the 35.5 seconds since the start only the 5.5 with focus count, rounded down to 5.
  EXPECT_EQ(log.last["time_active_sec"], 5);
  EXPECT_EQ(log.last["time_session_gameplay"], 5) << "the match that ends counts already";

  // Quitting takes the store away, so it is held here and put back to read what was saved last.
  auto store = KeyValueStore::Instance();  // goes with the application
  world.Quit();
  KeyValueStore::SetInstance(store);
  // 125.9 + 5.5 = 131.4: the fractions are kept until the end. Adding the rounded parts would give
  // only 130.
  EXPECT_EQ(KeyValueStore::GetInt("TimePreviousSession", 0), 131);
  EXPECT_EQ(KeyValueStore::GetInt("TimeGameplayPreviousSession", 0), 5);
  // The next test must not find this store.
  KeyValueStore::ResetInstance();
}

// A caller may replace some of the common properties but not the measured ones: its "environment"
// is kept, while its 99 for "time_session" gives way to the real 0.
TEST_F(AnalyticsTest, WhoWinsForAKey) {
  AnalyticsEvents::LogAppBootEvent("boot", {{"environment", "mine"}, {"time_session", 99}});
  EXPECT_EQ(log.last["environment"], "mine");
  EXPECT_EQ(log.last["time_session"], 0);
  // SetKarma gives a value to fall back on. Properties passed in go before it, but only for that
  // call: with none given, the 7 is back.
  manager->SetKarma(7);
  manager->SetUserProperties({{"karma", 3}});
  EXPECT_EQ(log.user["karma"], 3);
  manager->SetUserProperties(Properties::object());
  EXPECT_EQ(log.user["karma"], 7);
}

// Missing and repeated contexts are logged as errors but stop nothing.
TEST_F(AnalyticsTest, TheRegistryNamesWhatIsTwiceOrMissing) {
  const std::string name = LobbyAnalyticsContext::kName;
  LogCapture capture;
  // Merely asking logs nothing. The three lines expected below come from getting, removing and
  // adding twice.
  EXPECT_FALSE(manager->HasContext<LobbyAnalyticsContext>());
  EXPECT_EQ(manager->GetContext<LobbyAnalyticsContext>(), nullptr);
  manager->RemoveContext<LobbyAnalyticsContext>();
  manager->AddContext(std::make_unique<LobbyAnalyticsContext>());
  auto& second = manager->AddContext(std::make_unique<LobbyAnalyticsContext>());
  // In spite of the error, the newer context takes the place of the older one.
  EXPECT_EQ(manager->GetContext<LobbyAnalyticsContext>(), &second);
  // An assertion that ends the test, since the lines are then accessed by index.
  ASSERT_EQ(capture.lines.size(), 3u);
  EXPECT_EQ(capture.Message(0), "[Error][AnalyticsManager] The required context " + name + " does not exist");
  EXPECT_EQ(capture.Message(1), "[Error][AnalyticsManager] Try to remove unknown context " + name);
  EXPECT_EQ(capture.Message(2), "[Error][AnalyticsManager] Context " + name + " already exist");
}

// Sends an event and a user report to a local server and checks what arrives there.
TEST_F(AnalyticsTest, EventsAndReportsReachTheirServices) {
  WebServer server;
  server.On("/", WebServer::Response{});
  folder.Write("services.xml", "<OutsideServices><analytics address=\"" + server.Address() +
                                   "\" prod=\"secret\"/><userReports address=\"" + server.Address() +
                                   "\" project=\"p1\"/></OutsideServices>");
  // Makes the application read its settings again, so that it finds the server's address just
  // written.
  Engine::DataAsset::ForgetAll();
  // This event must not arrive: the first request has to be the one for FIRST, with event_id 0.
  VeltraceHttp("").LogEvent("NO_KEY", {});
  VeltraceHttp sender("secret");
  // Updates cause no request of their own. They are merged and travel with the next event, which
  // therefore has to carry both values.
  sender.UpdateUserProperties({{"karma", 2}});
  sender.UpdateUserProperties({{"elo_rating", 1200}});
  sender.LogEvent("FIRST", {{"a", 1}});
  // Steps the world until so many requests have arrived, or gives up after 500 rounds. It reports
  // no failure itself, so the checks after it have to. The short sleep gives the server's thread
  // time to work.
  auto wait = [&](size_t count) {
    for (int i = 0; i < 500 && server.Requests().size() < count; ++i) {
      world.Step(0.01f);
      std::this_thread::sleep_for(std::chrono::milliseconds(2));
    }
  };
  wait(1);
  ASSERT_EQ(server.Requests().size(), 1u);
  EXPECT_EQ(server.Requests()[0].target, "/httpapi");
  EXPECT_THAT(server.Requests()[0].headers, testing::HasSubstr("application/x-www-form-urlencoded"));
  // Serves only to encode the expected text as a form. The name is empty, so the body begins with
  // "=", which substr(1) cuts off. Only the end of the event is compared; what comes before
  // "event_id" is not checked.
  Engine::HttpRequest expected;
  expected.SetForm({{"", R"("event_id":0,"event_type":"FIRST","event_properties":{"a":1},)"
                         R"("user_properties":{"elo_rating":1200,"karma":2}})"}});
  EXPECT_THAT(server.Requests()[0].body, testing::StartsWith("api_key=secret&event="));
  EXPECT_THAT(server.Requests()[0].body, testing::EndsWith(expected.body.substr(1)));

  using Tessivar::TsvrUserReporting;
  // A saved solo game is attached to the report: hence two attachments below, against one in the
  // next test.
  folder.Write("Solo_SavedGame.dat", "game");
  // Refused, and the first of the run: it must not spoil the set-up for those that follow.
  std::thread([] { TsvrUserReporting::CreateUserReport("Code-00", "other thread", "stack", true, false); }).join();
  TsvrUserReporting::CreateUserReport("Code-01", "message", "stack", true, false);
  // Comes while the first report is still under way, and must be dropped. That the last dimension
  // ends in ".Code-01" shows which one was kept.
  TsvrUserReporting::CreateUserReport("Code-02", "dropped", "stack", true, false);
  // The report can be read only after this update, which is called by hand instead of waiting for
  // a frame.
  UserReportClient::Current().Update();
  auto report = TsvrUserReporting::CurrentUserReport();
  ASSERT_TRUE(report);
  // The player signs in after the report was made, and his id must still get into its metadata.
  Tessivar::SignedInAccount::Current().SignIn(42, "anna");
  EXPECT_EQ((*report->deviceMetadata)["QuenlorID"], "42");
  EXPECT_EQ(report->attachments.size(), 2u);
  EXPECT_EQ(report->attachments[0].bytes, "game");
  EXPECT_EQ(report->dimensions.back().second, (*report->deviceMetadata)["Platform"] + ".Code-01");
  EXPECT_TRUE(TsvrUserReporting::IsSubmitting());
  // Three in all: the event from before, the ping and the report.
  wait(3);
  // A request that has arrived at the server isn't finished on this side yet, so the world is
  // stepped on until the reply has been dealt with.
  for (int i = 0; i < 200 && TsvrUserReporting::IsSubmitting(); ++i) {
    world.Step(0.01f);
    std::this_thread::sleep_for(std::chrono::milliseconds(2));
  }
  EXPECT_FALSE(TsvrUserReporting::IsSubmitting());
  auto targets = server.Targets();
  // Sorted, so that the test doesn't depend on whether ping or report comes first.
  std::sort(targets.begin(), targets.end());
  EXPECT_EQ(targets, (std::vector<std::string>{"/api/userreporting/projects/p1/ping",
                                               "/api/userreporting/projects/p1/reports", "/httpapi"}));
  // Account and settings are shared by the whole process; later tests must find neither this
  // player nor this server.
  Tessivar::SignedInAccount::Current().SignOut();
  Engine::DataAsset::ForgetAll();
}

// Only one report can be under way at a time, so one that fails or is cancelled must make room
// again. The test lets the first fail, cancels the second and expects the third to succeed.
TEST_F(AnalyticsTest, AReportThatCameToNothingDoesNotSilenceTheNext) {
  using Tessivar::TsvrUserReporting;
  // Throws when asked for the device's metadata, which makes the report fail while it is being put
  // together.
  struct Failing : UserReportPlatform {
    std::shared_ptr<Metadata> GetDeviceMetadata() override { throw std::runtime_error("no metadata"); }
  };
  auto& client = UserReportClient::Current();
  auto report = [] { TsvrUserReporting::CreateUserReport("Code", "message", "stack", false, false); };
  LogCapture capture;

  report();
  // Swapped in after the report was requested and before the update, so that the update runs into
  // the exception.
  client.Configure(std::make_shared<Failing>());
  client.Update();
  EXPECT_TRUE(TsvrUserReporting::CanCreateANewReport());

  report();
  // Cancelled between request and update, when there is no finished report yet. The update must
  // not produce one afterwards.
  TsvrUserReporting::CancelUserReport();
  client.Update();
  EXPECT_FALSE(TsvrUserReporting::CurrentUserReport()) << "cancelled";

  // Nothing here takes the failing platform out again, yet this report has to come with real
  // metadata.
  report();
  client.Update();
  auto made = TsvrUserReporting::CurrentUserReport();
  ASSERT_TRUE(made);
  EXPECT_EQ(made->deviceMetadata->at("Version"), "1.0.0485");
  EXPECT_EQ(made->attachments.size(), 1u) << "no solo game";
  // The 8 that the fixture passed to SetWaiting.
  EXPECT_FLOAT_EQ(made->measures["Engine.WaitForTargetFPSInMilliseconds"], 8);
  // The client is shared, so no report may be left over for the tests that follow.
  TsvrUserReporting::CancelUserReport();
}

}  // namespace
