/*
 * Keeps the play times that outlast a run of the application, and the rules for screen changes and
 * catalogue versions. Times of the current run are written to the key-value store on pause and
 * quit; the next run adds them to the totals of finished runs when its context is constructed.
 */
#include "analytics/AnalyticsContexts.h"

#include "foundation/KeyValueStore.h"
#include "webservices/ShowcaseEndpoints.h"

namespace Tessivar {

namespace {

// Two pairs of keys, for session and gameplay time: the last stored run, and the sum of those
// before it.
constexpr auto kPreviousSession = "TimePreviousSession";
constexpr auto kFinishedSessions = "CumulatedTimeFinishedSession";
constexpr auto kPreviousGameplay = "TimeGameplayPreviousSession";
constexpr auto kFinishedGameplay = "CumulatedTimeGameplayFinishedSession";

// The last session joins the finished ones, once: it must not count again after a crash.
void Finish(const char* previous, const char* finished) {
  // With 120 seconds stored for the last run and 1000 for the finished ones, the total becomes
  // 1120 and the last run 0.
  KeyValueStore::SetInt(finished, KeyValueStore::GetInt(previous, 0) + KeyValueStore::GetInt(finished, 0));
  KeyValueStore::SetInt(previous, 0);
}

}  // namespace

ApplicationAnalyticsContext::ApplicationAnalyticsContext() {
  Finish(kPreviousSession, kFinishedSessions);
  Finish(kPreviousGameplay, kFinishedGameplay);
}

float ApplicationAnalyticsContext::RunningGameplayTime() const {
  // Whole seconds since gameplay started, so 9.8 counts as 9; zero while none is running.
  return _startGameplayTime ? static_cast<float>(SecondsSince(*_startGameplayTime)) : 0;
}

int32_t ApplicationAnalyticsContext::TimeSessionGamePlay() const {
  return static_cast<int32_t>(_finishedTimeSessionGameplay + RunningGameplayTime());
}

int32_t ApplicationAnalyticsContext::TimeLifeToDate() const {
  // The stored total does not include this run, so its time can be added without counting twice.
  return KeyValueStore::GetInt(kFinishedSessions, 0) + TimeSession();
}

int32_t ApplicationAnalyticsContext::TimeLifeToDateGameplay() const {
  return KeyValueStore::GetInt(kFinishedGameplay, 0) + TimeSessionGamePlay();
}

void ApplicationAnalyticsContext::StopGameplay() {
  // Must come before the reset, after which the running time is 0. A second stop therefore adds
  // nothing.
  _finishedTimeSessionGameplay += RunningGameplayTime();
  _startGameplayTime.reset();
}

void ApplicationAnalyticsContext::Pause() {
  // Stops the clock first, so both times are stored for the same moment. Storing overwrites the
  // earlier values, so repeated pauses do not add up.
  AnalyticsContext::Pause();
  StoreSessionTimes();
}

void ApplicationAnalyticsContext::StoreSessionTimes() const {
  KeyValueStore::SetInt(kPreviousSession, TimeSession());
  KeyValueStore::SetInt(kPreviousGameplay, TimeSessionGamePlay());
}

void ScreensAnalyticsContext::SetScreenCurrent(OptionalText screen) {
  ScreenPrevious = std::exchange(_screenCurrent, std::move(screen));
  ++ScreenCount;
  // Has to be read before the start time is replaced: a screen shown at 10.0 and left at 14.7
  // gives 4 seconds.
  ScreenPreviousTime = SecondsSince(_startScreenTime);
  _startScreenTime = Now();
}

OptionalText CrossPromoAnalyticsContext::ApiVersion() const {
  if (CrossPromoType == "banner") return std::to_string(ShowcaseProductGetBannerEndpoint::GetEndpointVersion());
  if (CrossPromoType == "interstitial")
    return std::to_string(ShowcaseProductGetInterstitialEndpoint::GetEndpointVersion());
  if (CrossPromoType == "more_games") return std::to_string(ShowcaseProductGetGameEndpoint::GetEndpointVersion());
  return std::nullopt;
}

}  // namespace Tessivar
