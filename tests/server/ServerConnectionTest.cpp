/*
 * Runs real client connections against a GameServer inside the test and checks how they sign in,
 * reconnect, pause, follow the network and cope with odd or endless input. Most tests share a
 * fixture with one server and one device, anna. They set faults on the server or change the
 * device's surroundings, usually cut the links, and then wait for a state, an event or a log line.
 * Faults are set before the links are cut, since a client may come back at once. Time passes
 * through clients.Sleep and clients.clock.Advance. The frame reader and the alarm are tested on
 * their own, without a server.
 */
#include <gtest/gtest.h>

#include "server/OstrelayHelper.h"
#include "tests/support/GameClient.h"
#include "tests/support/SelfSigned.h"

using namespace Tessivar;
using State = ServerConnection::ConnectionState;

namespace {

// Tells the server whose token it was shown. Any other text gives an empty result, so it belongs
// to nobody.
std::optional<GameServer::Account> AccountOf(const std::string& token) {
  if (token == "token of Anna") return GameServer::Account{7, "Anna"};
  if (token == "token of Ben") return GameServer::Account{8, "Ben"};
  return {};
}

// The order of the members matters: clients is built from server and anna from clients, and they
// are destroyed the other way round, so the server outlives its users.
struct ServerConnectionTest : testing::Test {
  GameServer server{AccountOf};
  GameClients clients{server};
  GameClients::Device anna = clients.Add("Anna", 7);

  // Returns when the sign-in is complete, so the next step of a test meets an open link. A failed
  // ASSERT leaves just this method; the test records the failure and goes on.
  void SignIn() {
    anna.Connection().Connect();
    ASSERT_TRUE(clients.Await([&] { return anna.IsSignedIn(); }));
  }
  // Counts since the server was made, not since the last look. After one SignIn, an
  // AsyncAuthRequest count of 2 therefore means one more sign-in attempt.
  int CountOf(const std::string& request) const {
    auto all = server.Received();
    return static_cast<int>(std::count(all.begin(), all.end(), request));
  }
};

TEST(FrameReaderTest, FindsFramesHoweverTheBytesCome) {
  std::string stream = FrameReader::MakeFrame("one") + FrameReader::MakeFrame("two") + FrameReader::MakeFrame("three");
  // Tries pieces from one byte up to the whole stream, so a cut falls inside the lengths as well
  // as the contents, and the largest piece brings all three frames in one call.
  for (size_t piece = 1; piece <= stream.size(); ++piece) {
    FrameReader reader;
    std::string found;
    for (size_t at = 0; at < stream.size(); at += piece) {
      EXPECT_TRUE(reader.Read(std::string_view(stream).substr(at, piece), [&](auto frame) {
        found += frame;
        found += ";";
      }));
    }
    EXPECT_EQ(found, "one;two;three;") << piece;
  }
  // Two lengths that are too large and a length of zero must make Read return false without
  // handing out a frame. The view is rebuilt with a size of 4 because a view made from a literal
  // ends at its first zero byte. Each length reads the same from either end, so the byte order
  // plays no part.
  for (std::string_view length : {"\xff\xff\xff\xff", "\x01\x00\x00\x01", "\x00\x00\x00\x00"}) {
    EXPECT_FALSE(FrameReader().Read({length.data(), 4}, [](auto) { ADD_FAILURE(); }));
  }
}

TEST_F(ServerConnectionTest, SignsInAndKeepsItsSession) {
  SignIn();
  EXPECT_EQ(anna.Authentication().AuthenticatedPlayer()->w_w_w_id(), 7);
  server.CutLinks();
  ASSERT_TRUE(clients.AwaitSignIns({anna}));
  EXPECT_EQ(CountOf("AsyncAuthRequest"), 2);
  EXPECT_FALSE(clients.log.Has("token of Anna")) << "secrets stay out of the log";
}

TEST_F(ServerConnectionTest, ALinkCutInTheMiddleOfAnAnswerIsOpenedAgain) {
  SignIn();
  server.SetFaults({.cutsNextFrame = true});
  int answers = 0;
  anna.Connection().Ask<async::ServerStatisticsRequest>(async::AskServerStatisticsRequest(),
                                                        [&](const auto&) { ++answers; });
  ASSERT_TRUE(clients.AwaitSignIns({anna}));
  // The first answer would add 1 and this one adds 10. A total of 10 thus means that the second
  // was heard once and the first not at all; 11 would mean both.
  anna.Connection().Ask<async::ServerStatisticsRequest>(async::AskServerStatisticsRequest(),
                                                        [&](const auto&) { answers += 10; });
  EXPECT_TRUE(clients.Await([&] { return answers > 0; }));
  EXPECT_EQ(answers, 10) << "nothing is left of the half answer";
}

TEST_F(ServerConnectionTest, AnAccountIsOnTheLastDeviceThatSignedIn) {
  for (bool closesFirst : {false, true}) {
    server.SetFaults({.closesFirst = closesFirst});
    SignIn();
    auto other = clients.Add("Anna", 7);
    other.Connection().Connect();
    ASSERT_TRUE(clients.Await([&] { return anna.Connection().State() == State::NotConnected; }));
    // A minute leaves room for a reconnection. If anna came back by herself she would push out the
    // other device, which could then do the same to her.
    clients.Sleep(60);
    EXPECT_EQ(anna.Connection().State(), State::NotConnected) << "they don't throw each other out for ever";
    EXPECT_TRUE(other.IsSignedIn());
  }
}

TEST_F(ServerConnectionTest, GivesUpAfterTenAttemptsAndCanBeAskedAgain) {
  SignIn();
  server.SetFaults({.connectsToRefuse = 1000});
  server.CutLinks();
  // Relies on the order of the enum: the states before Connected are those without a working link.
  ASSERT_TRUE(clients.Await([&] { return anna.Connection().State() < State::Connected; }));
  EXPECT_TRUE(clients.Await(
      [&] {
        // Each look moves the clock by half a second, so the waits between the ten attempts pass
        // quickly.
        clients.clock.Advance(0.5);
        return clients.log.Has("Can't reconnect to the server (10/10)");
      },
      30));
  EXPECT_EQ(anna.Connection().State(), State::FailedToConnect);
  // Takes all faults back. Signing in again then shows that FailedToConnect isn't final.
  server.SetFaults({});
  SignIn();
}

TEST_F(ServerConnectionTest, ClosesWithAGoodbyeWhilePausedAndComesBack) {
  SignIn();
  anna.Connection().HandlePause(true);
  anna.Connection().HandlePause(false);  // before the link is closed
  // The pause ends before its goodbye has closed the link. The link still closes and a new one
  // opens: two sign-ins, but one goodbye.
  ASSERT_TRUE(clients.Await([&] { return CountOf("AsyncAuthRequest") == 2 && anna.IsSignedIn(); }));
  EXPECT_EQ(CountOf("AsyncDisconnectRequest"), 1);
  anna.Connection().DisconnectAfterDelay();
  // Still connected after 9 seconds and told to go after 11, so the delay must end in between.
  clients.Sleep(9);
  EXPECT_EQ(anna.Connection().State(), State::Connected);
  clients.Sleep(2);
  EXPECT_TRUE(clients.Await([&] { return anna.Connection().State() == State::NotConnected; }));
  // There is no pause to end here, so this must not open a link that was closed on purpose.
  anna.Connection().HandlePause(false);
  EXPECT_EQ(anna.Connection().State(), State::NotConnected) << "the pause is long over";
}

TEST_F(ServerConnectionTest, ALostLinkComesBackWhateverKeepsItFromTheFirstSignIn) {
  SignIn();
  bool hasGivenUp = false;
  anna.Connection().GaveUp.Subscribe(&anna.manager, [&] { hasGivenUp = true; });
  anna.Connection().DisconnectedFromServer.Subscribe(&anna.manager,
                                                     [&] { EXPECT_TRUE(anna.Connection().IsComingBack()); });
  // Lives outside the cases because the second one subscribes in its lambda, and the subscription
  // has to last until the link is cut. It is ended after each round, or it would age the token in
  // the later cases too.
  Engine::Subscription onLost;
  auto runOut = [&] { anna.surroundings->isTokenOld = true; };
  const std::pair<const char*, std::function<void()>> cases[] = {
      {"token ran out", runOut},
      {"token runs out while the link opens",
       [&] { onLost = anna.Connection().DisconnectedFromServer.Subscribe(&anna.manager, runOut); }},
      {"token is refused", [&] { anna.surroundings->isTokenRefused = true; }},
      {"server is full for a while", [&] { server.SetFaults({.signInsToRefuse = 3}); }}};
  for (auto& [name, happens] : cases) {
    happens();
    server.CutLinks();
    ASSERT_TRUE(clients.AwaitSignIns({anna}, 0.1)) << name;
    onLost.End();
  }
  EXPECT_FALSE(hasGivenUp);

  // Now the refused token can't be replaced. That is the cause that ends the reconnection: GaveUp
  // is raised and IsComingBack() turns false, while each loss above still found it true.
  anna.surroundings->isTokenRefused = true;
  anna.surroundings->canRenewToken = false;
  server.CutLinks();
  EXPECT_TRUE(clients.Await([&] {
    clients.clock.Advance(0.1);
    return hasGivenUp;
  }));
  EXPECT_FALSE(anna.Connection().IsComingBack());
}

TEST_F(ServerConnectionTest, AServerThatEndsEachLinkIsLeftAfterTenAttempts) {
  bool hasGivenUp = false;
  anna.Connection().GaveUp.Subscribe(&anna.manager, [&] { hasGivenUp = true; });
  // Cuts the link as soon as a sign-in succeeds, so a success must not reset the count of
  // attempts, or this would go on for ever.
  anna.Authentication().Authenticated.Subscribe(&anna.manager, [&] { server.CutLinks(); });
  anna.Connection().Connect();
  ASSERT_TRUE(clients.Await([&] { return CountOf("AsyncAuthRequest") == 2; })) << "the first attempt is made at once";
  // The first new attempt came without a wait. The next must not come within five seconds.
  clients.Sleep(5);
  EXPECT_EQ(CountOf("AsyncAuthRequest"), 2);
  EXPECT_TRUE(clients.Await([&] {
    // The clock moves only between attempts. Moving it while a link opens would use up the time
    // that the attempt itself is given.
    if (anna.Connection().State() < State::Connecting) clients.clock.Advance(0.1);
    return hasGivenUp;
  }));
  // One sign-in from Connect() and ten attempts after it.
  EXPECT_EQ(CountOf("AsyncAuthRequest"), 11);
}

// Nobody is on the online screens any more, and the link would be closed in a moment.
TEST_F(ServerConnectionTest, WhoHasLeftStaysAway) {
  auto loseLink = [&] {
    server.CutLinks();
    ASSERT_TRUE(clients.Await([&] { return !anna.IsSignedIn(); }));
  };
  auto nothing = [] {};
  const struct {
    const char* name;
    // The first runs while she is signed in, the second after the delayed disconnect was asked
    // for, so trouble on either side of that call is covered.
    std::function<void()> before, after;
  } cases[] = {{"he waits", nothing, nothing},
               {"a lost link is being opened again",
                [&] {
                  server.SetFaults({.connectsToRefuse = 1});
                  loseLink();
                },
                nothing},
               {"the link is lost", nothing, loseLink},
               {"the device is locked", nothing,
                [&] {
                  anna.Connection().HandlePause(true);
                  anna.Connection().HandlePause(false);
                }},
               {"the network is lost", nothing, [&] {
                  anna.surroundings->SetReachable(false);
                  anna.surroundings->SetReachable(true);
                }}};
  for (auto& [name, before, after] : cases) {
    SignIn();
    before();
    anna.Connection().DisconnectAfterDelay();
    after();
    // Well beyond the delay of DisconnectAfterDelay(), so a link opened again by mistake would
    // show.
    clients.Sleep(30);
    EXPECT_TRUE(clients.Await([&] { return server.LinkCount() == 0; })) << name;
    // Also accepts states that stand before NotConnected in the enum, as a failed attempt may be
    // where it ended.
    EXPECT_LE(anna.Connection().State(), State::NotConnected) << name;
  }
}

TEST_F(ServerConnectionTest, TheFirstSignInWaitsForANewTokenOrFails) {
  anna.surroundings->isTokenRefused = true;
  SignIn();
  anna.Connection().Disconnect(false);
  ASSERT_TRUE(clients.Await([&] { return anna.Connection().State() == State::NotConnected; }));
  // The first refusal was overcome with a new token. Without one, the same refusal has to reach
  // the caller as FailedToAuthenticate.
  anna.surroundings->isTokenRefused = true;
  anna.surroundings->canRenewToken = false;
  bool hasFailed = false;
  anna.Authentication().FailedToAuthenticate.Subscribe(&anna.manager, [&] { hasFailed = true; });
  anna.Connection().Connect();
  EXPECT_TRUE(clients.Await([&] { return hasFailed; }));
}

TEST_F(ServerConnectionTest, AServerThatSaysNothingIsLeft) {
  SignIn();
  server.SetFaults({.isSilent = true});
  server.CutLinks();
  // Waits until the silent server has the second request, so the fault is lifted only after that
  // sign-in went unanswered. The client then has to leave the link by itself and try again.
  ASSERT_TRUE(clients.Await([&] { return CountOf("AsyncAuthRequest") == 2; }));
  server.SetFaults({});
  clients.Sleep(20);
  EXPECT_TRUE(clients.Await([&] { return anna.IsSignedIn(); }));
}

TEST_F(ServerConnectionTest, APauseWhileItReconnectsCostsNoAttempts) {
  SignIn();
  server.SetFaults({.connectsToRefuse = 1000});
  server.CutLinks();
  ASSERT_TRUE(clients.Await([&] {
    clients.clock.Advance(0.5);
    return clients.log.Has("Reconnection attempt (3/10)");
  }));
  // Waits for the gap between two attempts, so the pause begins with a retry pending and not with
  // a link opening.
  ASSERT_TRUE(clients.Await([&] { return anna.Connection().State() == State::NotConnected; }));
  anna.Connection().HandlePause(true);
  server.SetFaults({});
  // Long enough for the remaining attempts to be spent if they went on during the pause.
  clients.Sleep(60);
  EXPECT_EQ(anna.Connection().State(), State::NotConnected);
  anna.Connection().HandlePause(false);
  EXPECT_TRUE(clients.Await([&] { return anna.IsSignedIn(); })) << "at once";
}

TEST_F(ServerConnectionTest, FollowsTheNetwork) {
  SignIn();
  anna.surroundings->SetReachable(false);
  // Looked at without Await: the state has to change within the call that reports the loss.
  EXPECT_EQ(anna.Connection().State(), State::NotConnected);
  anna.surroundings->SetReachable(true);
  EXPECT_TRUE(clients.Await([&] { return anna.IsSignedIn(); }));
}

TEST_F(ServerConnectionTest, WaitsForTheNetworkThoughALinkWorkedWithoutIt) {
  anna.Connection().Connect();
  // The network is reported lost while the link opens, and the link works all the same. After the
  // cut, the report of its return is what must bring her back.
  anna.surroundings->SetReachable(false);
  ASSERT_TRUE(clients.Await([&] { return anna.IsSignedIn(); }));
  server.CutLinks();
  ASSERT_TRUE(clients.Await([&] { return !anna.IsSignedIn(); }));
  anna.surroundings->SetReachable(true);
  EXPECT_TRUE(clients.Await([&] { return anna.IsSignedIn(); }));
}

TEST_F(ServerConnectionTest, WhoLeavesStaysAwayThoughTheNetworkComesAndGoes) {
  SignIn();
  anna.Connection().Disconnect(false);
  // The goodbye is still under way. Losing the network ends it at once, and the network's return
  // must not treat it as a lost link.
  anna.surroundings->SetReachable(false);  // before the link is closed
  EXPECT_EQ(anna.Connection().State(), State::NotConnected);
  anna.surroundings->SetReachable(true);
  EXPECT_EQ(anna.Connection().State(), State::NotConnected);
}

TEST_F(ServerConnectionTest, APauseInAnyStateEndsWhereItBegan) {
  anna.Connection().HandlePause(true);
  anna.Connection().HandlePause(false);
  EXPECT_EQ(anna.Connection().State(), State::NotConnected);
  for (bool isLong : {false, true}) {
    anna.Connection().Connect();
    anna.Connection().HandlePause(true);  // while it connects
    // Covers a pause that ends almost at once and one of 20 seconds. Both must end in a sign-in,
    // since she was connecting when they began.
    if (isLong) clients.Sleep(20);
    anna.Connection().HandlePause(false);
    ASSERT_TRUE(clients.Await([&] { return anna.IsSignedIn(); }));
    anna.Connection().Disconnect(false);
    ASSERT_TRUE(clients.Await([&] { return anna.Connection().State() == State::NotConnected; }));
  }
}

TEST_F(ServerConnectionTest, AnotherAccountNeedsAnotherLink) {
  SignIn();
  anna.surroundings->SignIn("Anna", 7);  // her record was fetched again
  EXPECT_EQ(CountOf("AsyncDisconnectRequest"), 0);
  // An empty name with id 0 means that nobody is signed in.
  anna.surroundings->SignIn("", 0);
  EXPECT_TRUE(clients.Await([&] { return anna.Connection().State() == State::NotConnected; }));

  anna.surroundings->SignIn("Anna", 7);
  anna.Connection().Connect();
  // Signing out while the link opens is a failure to connect, unlike signing out of a working
  // link, which ends in NotConnected.
  anna.surroundings->SignIn("", 0);
  EXPECT_EQ(anna.Connection().State(), State::FailedToConnect) << "who waits for it is told";

  server.SetFaults({.isSilent = true});
  anna.surroundings->SignIn("Anna", 7);
  anna.Connection().Connect();
  // The total is 2 because the attempt before was ended before it sent its request. Ben therefore
  // arrives while Anna's sign-in is waiting for its answer.
  ASSERT_TRUE(clients.Await([&] { return CountOf("AsyncAuthRequest") == 2; }));
  anna.surroundings->SignIn("Ben", 8);
  EXPECT_TRUE(clients.Await([&] { return anna.Connection().State() == State::NotConnected; }));
}

TEST_F(ServerConnectionTest, FiveUnansweredPingsAreALostNetwork) {
  SignIn();
  server.SetFaults({.swallowsPings = true});
  // Some pings have gone unanswered after 16 seconds, which makes the heartbeat unstable. After 58
  // seconds in all it has failed and the link is given up.
  clients.Sleep(16);
  EXPECT_EQ(anna.manager.HeartbeatWorkflow()->State(), HeartbeatState::Unstable);
  clients.Sleep(42);
  EXPECT_TRUE(clients.log.Has("Unstable -> Failure"));
  EXPECT_EQ(anna.Connection().State(), State::NotConnected);
}

TEST_F(ServerConnectionTest, DropsWhatMakesNoSenseAndReadsOn) {
  SignIn();
  // One packet has a number and no content, the other has content that isn't accepted for this
  // number. Both count as unknown messages.
  mm::Packet bare, wrong;
  bare.mutable_payload()->set_request_number(406);
  wrong.mutable_payload()->set_request_number(406);
  wrong.mutable_payload()->mutable_commit_action_request();
  for (auto& packet : {bare, wrong}) server.Send(FrameReader::MakeFrame(packet.SerializeAsString()));
  for (int i = 0; i < 3; ++i) server.Send(FrameReader::MakeFrame("\xff\xff no packet"));
  int answers = 0;
  // This answer comes behind the five useless frames, so hearing it shows that they were skipped
  // and the link was kept.
  anna.Connection().Ask<async::ServerStatisticsRequest>(async::AskServerStatisticsRequest(),
                                                        [&](const auto&) { ++answers; });
  EXPECT_TRUE(clients.Await([&] { return answers == 1; }));
  EXPECT_TRUE(clients.log.Has("Unknown Message Received (request_number:406)"));
  for (auto* line : {"Unknown Message Received", "bytes are no packet"}) {
    EXPECT_EQ(clients.log.Count(line), 1) << "a flood of them doesn't fill the log";
  }
  EXPECT_TRUE(anna.IsSignedIn());
}

// In order, the end of the link included.
TEST_F(ServerConnectionTest, AServerThatSaysALotIsHeardLittleByLittle) {
  SignIn();
  constexpr int kCount = 50'000;
  std::string flood;
  mm::Packet packet;
  packet.mutable_payload()->set_request_number(409);
  for (int i = 1; i <= kCount; ++i) {
    packet.mutable_payload()->mutable_server_statistics_request()->set_players(i);
    flood += FrameReader::MakeFrame(packet.SerializeAsString());
  }
  int last = 0, frames = 0;
  anna.Connection().Received<async::ServerStatisticsRequest>().Subscribe(&anna.manager, [&](auto& message) {
    EXPECT_EQ(message.players(), last + 1);
    last = message.players();
  });
  // The four zero bytes are a length of zero, which the frame reader refuses. They end the link,
  // but only after the 50,000 messages before them were delivered.
  server.Send(flood + std::string(4, '\0'));
  EXPECT_TRUE(clients.Await(
      [&] {
        // Counts the looks at which something had already been heard. More than three show that
        // the flood is spread out and not handled in one go.
        frames += last > 0;
        return anna.Connection().State() != State::Connected;
      },
      300));
  EXPECT_EQ(last, kCount);
  EXPECT_GT(frames, 3);
}

// As long as the main thread doesn't get to what came.
TEST_F(ServerConnectionTest, AServerThatTalksWithoutEndHasToWait) {
  // A bare socket plays the server, so the test sees how much the client takes in. Port 0 lets the
  // system choose a free port, and it must be in the parameters before Ben's device is added.
  asio::io_context context;
  asio::ip::tcp::acceptor port(context, {asio::ip::address_v4::loopback(), 0});
  clients.parameters.HostPort = port.local_endpoint().port();
  auto ben = clients.Add("Ben", 8);
  ben.Connection().Connect();
  auto link = port.accept();
  // When the buffers are full, a write then returns zero bytes instead of blocking the test.
  link.non_blocking(true);

  constexpr size_t kFlood = 64 << 20;
  mm::Packet packet;
  packet.mutable_payload()->set_request_number(409);
  packet.mutable_payload()->mutable_server_statistics_request();
  std::string frame = FrameReader::MakeFrame(packet.SerializeAsString()), frames;
  while (frames.size() < 1 << 20) frames += frame;
  size_t sent = 0;
  auto send = [&] {
    asio::error_code wouldBlock;
    // A write may stop in the middle of a frame, and the next goes on from there. If frames held
    // 1,000 bytes and 1,030 were sent, it would start at byte 30, so the stream stays made of
    // whole frames.
    size_t at = sent % frames.size(), count = link.write_some(asio::buffer(frames) + at, wouldBlock);
    sent += count;
    return count > 0;
  };
  // A hundred refusals in a row, a millisecond apart, mean that the client has stopped reading. A
  // single accepted byte starts the count again.
  for (int refusals = 0; refusals < 100 && sent < kFlood;) {
    if (send()) {
      refusals = 0;
    } else {
      ++refusals;
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
  }
  EXPECT_LT(sent, kFlood);
  // Await lets the client handle what came, which makes room, so a write succeeds again.
  EXPECT_TRUE(clients.Await(send)) << "and then it is heard further";
}

TEST(AlarmTest, RingsOnceAfterALongStall) {
  Engine::FixedClock clock;
  Alarm alarm;
  alarm.Start(10, Alarm::Repeat::Yes);
  // The times are steps and add up to 9, 11, 45, 45, 54 and 56. At 45 several intervals have
  // passed, but it rings once. The next interval counts from there: 54 is too early and 56 is past
  // 55.
  for (auto [time, rings] : {std::pair(9, false), {2, true}, {34, true}, {0, false}, {9, false}, {2, true}}) {
    clock.Advance(time);
    EXPECT_EQ(alarm.HasRung(), rings) << time;
  }
}

TEST(SecureServerTest, AServerThatNeverShakesHandsIsGivenUp) {
  SelfSigned identity;
  GameServer server(AccountOf, &identity);
  server.SetFaults({.neverShakesHands = true});
  GameClients clients(server);
  clients.parameters.UseSSL = true;
  auto anna = clients.Add("Anna", 7);
  anna.Connection().Connect();
  ASSERT_TRUE(clients.Await([&] { return server.LinkCount() == 1; }));
  // Still connecting after 9 seconds and failed after 11, so the limit for the handshake lies
  // between them.
  clients.Sleep(9);
  EXPECT_EQ(anna.Connection().State(), State::Connecting);
  clients.Sleep(2);
  EXPECT_EQ(anna.Connection().State(), State::FailedToConnect);
}

TEST(SecureServerTest, TrustsOnlyThePinnedKey) {
  SelfSigned identity(SelfSigned::NewRsaKey()), other(SelfSigned::NewRsaKey());
  GameServer server(AccountOf, &identity);
  // Tiny writes make the handshake and the answers arrive in fragments.
  server.SetFaults({.bytesAWrite = 3});
  GameClients clients(server);
  clients.parameters.UseSSL = true;
  // Pins a key that the server doesn't have. Later the pin is changed to the server's own key
  // before anna is added, and the same server is then accepted.
  clients.parameters.HostPinPublicKeys = {other.PublicKey()};
  auto stranger = clients.Add("Ben", 8);
  stranger.Connection().Connect();
  EXPECT_TRUE(clients.Await([&] { return stranger.Connection().State() == State::FailedToConnect; }));
  clients.parameters.HostPinPublicKeys = {identity.PublicKey()};
  auto anna = clients.Add("Anna", 7);
  anna.Connection().Connect();
  EXPECT_TRUE(clients.Await([&] { return anna.IsSignedIn(); }));
}

}  // namespace
