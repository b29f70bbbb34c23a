/*
 * Runs WebChecker's request routine against the fixture's own WebServer and checks which of the
 * two outcomes is reported. Check starts the routine in a World, steps that world until the
 * routine has ended, and returns what the callbacks left in heard. The reachability is pretended,
 * so the result doesn't hang on the network of the machine.
 */
#include "foundation/WebChecker.h"

#include <gtest/gtest.h>

#include "engine/platform/Network.h"
#include "engine/scene/DataAsset.h"
#include "engine/scene/World.h"
#include "foundation/Foundation.h"
#include "foundation/OutsideServices.h"
#include "tests/support/TestFolder.h"
#include "tests/support/WebServer.h"

using Tessivar::WebChecker;

namespace {

struct WebCheckerTest : testing::Test, Engine::Entity {
  Engine::World world;
  WebServer server;
  std::string heard;

  WebCheckerTest() {
    Engine::Network::PretendReachability(Engine::Network::Reachability::LocalNetwork);
    server.On("/healthz", WebServer::Response());
    // Gives no response at all, so a request for this path can end only by its time-out.
    server.On("/silent", [](auto&) { return std::nullopt; });
  }
  // The pretended reachability is static and would otherwise reach into later tests.
  ~WebCheckerTest() override { Engine::Network::PretendReachability(std::nullopt); }

  void Run(Engine::Routine routine) {
    auto handle = world.Routines().Start(this, std::move(routine));
    while (handle.IsRunning()) world.Step(0.1f);
  }
  std::string Check(const std::string& path) {
    // Cleared first, so that a request that calls neither callback yields "" and not the previous
    // answer.
    heard.clear();
    Run(WebChecker::WebRequest([this] { heard = "yes"; }, [this] { heard = "no"; }, server.Address() + path));
    return heard;
  }
  // The "!" follows a frame later, so "success!" proves that the routine ran to its end and wasn't
  // merely started.
  Engine::Routine Says(std::string text) {
    heard = text;
    co_await Engine::NextFrame();
    heard += "!";
  }
};

TEST_F(WebCheckerTest, AsksTheAddressUnlessTheDeviceIsOffline) {
  EXPECT_EQ(Check("/healthz"), "yes");
  EXPECT_EQ(Check("/missing"), "no");
  // Both paths reached the server, so the "no" for "/missing" came from its answer. Offline the
  // count stays at 2, as nothing is sent.
  EXPECT_EQ(server.Requests().size(), 2u);
  Engine::Network::PretendReachability(Engine::Network::Reachability::None);
  EXPECT_EQ(Check("/healthz"), "no");
  EXPECT_EQ(server.Requests().size(), 2u);
}

TEST_F(WebCheckerTest, GivesUpWhenNoAnswerComes) {
  double timeOut = std::exchange(WebChecker::timeOut, 0.2);
  EXPECT_EQ(Check("/silent"), "no");
  WebChecker::timeOut = timeOut;
}

TEST_F(WebCheckerTest, RunsOneOfTwoRoutinesToItsEnd) {
  Run(WebChecker::WebRequest(Says("success"), Says("error"), server.Address() + "/healthz"));
  EXPECT_EQ(heard, "success!");
  // Without a routine for the failure nothing runs, and heard keeps the text of the first run. Had
  // the unused Says begun, it would read "success" without the "!".
  Run(WebChecker::WebRequest(Says("success"), std::nullopt, server.Address() + "/missing"));
  EXPECT_EQ(heard, "success!");
}

TEST_F(WebCheckerTest, KnowsTheWebServiceFromTheDataAndTheInstallation) {
  TestFolder folder;
  Tessivar::RegisterFoundation();
  Engine::DataAsset::ForgetAll();
  // Read before services.xml is written. That file names just the web address, so the content
  // address must still be this one afterwards.
  std::string content = Tessivar::OutsideServices::Current().content.address;
  folder.Write("services.xml", "<OutsideServices><web address=\"" + server.Address() + "\"/></OutsideServices>");
  Engine::DataAsset::ForgetAll();
  EXPECT_EQ(WebChecker::DefaultTargetURL(), server.Address() + "/healthz");
  EXPECT_EQ(Tessivar::OutsideServices::Current().content.address, content);
  EXPECT_TRUE(content.starts_with("https://"));
  Engine::DataAsset::ForgetAll();
}

}  // namespace
