/*
 * Checks what the logger and the tester built on it write, where they send it and when they stay
 * silent. LogCapture collects the lines written while it lives, so the tests log first and then
 * compare the captured text or channel. QlorTester turns failed conditions and reports into log
 * lines, alerts, exceptions or calls of an installed handler. Test mode, the debug-build flag, the
 * presenter and the handler are static state that outlasts a test, so the tests that change them
 * put them back.
 */
#include <gtest/gtest.h>

#include <nlohmann/json.hpp>
#include <stdexcept>
#include <thread>

#include "foundation/QlorTester.h"
#include "tests/support/LogCapture.h"

using namespace Tessivar;
using Engine::Log::Channel;
using Severity = QlorLogger::Severity;

namespace {

TEST(QlorLogger, WritesTimeSeverityModuleMessageAndExtraInfo) {
  LogCapture log;
  QlorLogger::Warning("M", "x");
  // The byte \xff is not valid UTF-8 and comes out as the replacement character instead of making
  // the JSON output fail. A null stays null, and a severity is written by its name.
  QlorLogger::Warning("M", "x", {{"n", 3}, {"bad", "\xff"}, {"none", nullptr}, {"s", Severity::Info}});
  // An empty table must leave no trace, neither "{}" nor a trailing space.
  QlorLogger::Warning("M", "x", Table());
  QlorLogger::Warning("M", nullptr);
  ASSERT_EQ(log.lines.size(), 4u);
  // The time is in UTC with seven digits after the point. Message() gives the line without its
  // time, which is why the other lines can be compared exactly.
  EXPECT_THAT(log.lines[0].text,
              testing::MatchesRegex(
                  R"(\[[0-9]{4}-[0-9]{2}-[0-9]{2}T[0-9]{2}:[0-9]{2}:[0-9]{2}\.[0-9]{7}Z\]\[Warning\]\[M\] x)"));
  EXPECT_EQ(log.Message(1), R"([Warning][M] x {"n":3,"bad":"�","none":null,"s":"Info"})");
  EXPECT_EQ(log.Message(2), "[Warning][M] x");
  EXPECT_EQ(log.Message(3), "[Warning][M] ");
}

TEST(QlorLogger, SendsErrorsToTheWarningChannelInTestMode) {
  LogCapture log;
  // Info goes to the Info channel, Notice to Warning and Fatal to Error. The fourth line is an
  // Error too, but test mode lowers it to the Warning channel.
  for (auto severity : {Severity::Info, Severity::Notice, Severity::Fatal}) QlorLogger::Log(severity, "M", "x");
  QlorLogger::SetEnableTestMode(true);
  QlorLogger::Error("M", "x");
  QlorLogger::SetEnableTestMode(false);
  std::vector<Channel> channels;
  for (auto& line : log.lines) channels.push_back(line.channel);
  EXPECT_EQ(channels, (std::vector{Channel::Info, Channel::Warning, Channel::Error, Channel::Warning}));
}

TEST(QlorLogger, KeepsOneLevelPerThreadAndBuildsNothingBelowIt) {
  LogCapture log;
  QlorLogger::SetLogLevel(Severity::Warning);
  bool built = false;
  // The comma expression sets the flag and returns an empty string, so the flag tells whether the
  // message was built at all.
  QlorLogger::Debug("M", [&] { return built = true, std::string(); });
  EXPECT_FALSE(built);
  EXPECT_TRUE(log.lines.empty());
  for (bool isDebugBuild : {true, false}) {
    bool old = QlorLogger::IsDebugBuild();
    QlorLogger::SetIsDebugBuild(isDebugBuild);
    // A new thread does not take over the Warning level set above. It starts from the default of
    // the build: Debug in a debug build, otherwise Warning.
    Severity other{};
    std::thread([&] { other = QlorLogger::LogLevel(); }).join();
    EXPECT_EQ(other, isDebugBuild ? Severity::Debug : Severity::Warning);
    QlorLogger::SetIsDebugBuild(old);
  }
}

TEST(QlorLogger, DescribesAnExceptionAndItsCause) {
  LogCapture log;
  try {
    try {
      throw std::invalid_argument("cause");
    } catch (...) {
      // Wraps the caught exception inside the new one, so that the log can name both the effect
      // and its cause.
      std::throw_with_nested(std::runtime_error("effect"));
    }
  } catch (...) {
    QlorLogger::LogException(std::current_exception(), "M", Severity::Error);
  }
  EXPECT_THAT(log.Message(0), testing::StartsWith("[Error][M] Inner Exception {\"type\":"));
  EXPECT_THAT(log.Message(0), testing::HasSubstr(R"("message":"effect","inner_type":"std::invalid_argument",)"
                                                 R"("inner_message":"cause","stack":")"));
}

TEST(QlorTester, ReportsOnlyWhatDoesNotHold) {
  LogCapture log;
  bool built = false;
  auto message = [&] { return built = true, std::string("x"); };
  EXPECT_TRUE(QlorTester::Test(true, Severity::Fatal, "M", message));
  EXPECT_FALSE(built);
  EXPECT_FALSE(QlorTester::Test(false, Severity::Warning, "M", message));
  // The code is joined to the module name, so module M with code 3 is logged as "M-3".
  EXPECT_FALSE(QlorTester::Test(false, Severity::Warning, "M", message, 3));
  EXPECT_EQ(log.Message(0), "[Warning][M] x");
  EXPECT_EQ(log.Message(1), "[Warning][M-3] x");
}

TEST(QlorTester, ShowsErrorsInDebugBuildsAndThrowsFatalOnes) {
  LogCapture log;
  std::string alerts;
  QlorTester::SetAlertPresenter([&](auto& title, auto& text) { alerts += title + ":" + text + ";"; });
  bool old = QlorLogger::IsDebugBuild();
  QlorLogger::SetIsDebugBuild(false);
  QlorTester::ReportError("M", "release", 1);
  QlorLogger::SetIsDebugBuild(true);
  QlorTester::ReportError("M", "x", 3);
  // An alert is shown only for a report from the main thread, so this one must not appear in the
  // expected text.
  std::thread([] { QlorTester::ReportError("M", "other thread", 3); }).join();
  try {
    QlorTester::ReportFatal("M", "x", 3);
    ADD_FAILURE() << "a fatal report returned";
  } catch (const std::runtime_error& error) {
    EXPECT_STREQ(error.what(), "M-3 - x");
  }
  QlorLogger::SetIsDebugBuild(old);
  // The presenter refers to a local string and must be gone before that string is.
  QlorTester::SetAlertPresenter(nullptr);
  // One alert comes from the debug-build error and one from the fatal report, which shows its
  // alert before it throws.
  EXPECT_EQ(alerts, "M-3:x;M-3:x;");
}

TEST(QlorTester, HandsReportsToTheInstalledHandler) {
  LogCapture log;
  std::string heard;
  // The handler takes the place of logging and throwing, so the fatal report below returns. It
  // dereferences the code, so it is removed before the warning that has none.
  QlorTester::SetFailedConditionHandler(
      [&](Severity, auto& module, auto& text, auto code) { heard = module + text + std::to_string(*code); });
  QlorTester::ReportFatal("M", "x", 3);
  QlorTester::SetFailedConditionHandler(nullptr);
  EXPECT_EQ(heard, "Mx3");
  EXPECT_TRUE(log.lines.empty());
  QlorTester::ReportWarning("M", "x");
  EXPECT_EQ(log.lines.size(), 1u);
}

}  // namespace
