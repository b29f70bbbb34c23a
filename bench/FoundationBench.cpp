/*
 * Times single small calls that other code makes often: looking up a text, posting a notification
 * without observers, writing a log line, and running a queued step. Objects are set up before the
 * loops, so only the call itself counts.
 */
#include <benchmark/benchmark.h>

#include "foundation/CodeStepQueue.h"
#include "foundation/LocalizationManager.h"
#include "foundation/NotificationCenter.h"
#include "foundation/QlorLogger.h"

using namespace Tessivar;

namespace {

void LocalizedText(benchmark::State& state) {
  Tessivar::LocalizationManager texts({});
  texts.Init();
  for (auto _ : state) benchmark::DoNotOptimize(texts.GetLocalizedText("ErrorAlert.Quit.Button"));
}
BENCHMARK(LocalizedText);

void NotificationToNobody(benchmark::State& state) {
  Tessivar::NotificationCenter center;
  for (auto _ : state) center.PostNotification("CardsPlayed");
}
BENCHMARK(NotificationToNobody);

void LogLineBelowTheLevel(benchmark::State& state) {
  int number = 0;
  for (auto _ : state) {
    // The message is a lambda, so its text is built only if the logger calls it; the list of
    // fields is built on every call.
    Tessivar::QlorLogger::Trace("Bench", [&] { return std::to_string(++number); }, {{"number", number}});
  }
}
BENCHMARK(LogLineBelowTheLevel);

// A step among a hundred others, with its log lines left out.
void Step(benchmark::State& state) {
  Tessivar::CodeStepQueue root("Root");
  Tessivar::QlorLogger::SetLogLevel(Tessivar::QlorLogger::Severity::Error);
  for (int i = 0; i < 100; ++i) root.Push([] {}, "Waiting");
  for (auto _ : state) {
    root.Push([] {}, "Step");
    root.Step();
  }
}
BENCHMARK(Step);

}  // namespace
