/*
 * Holds the values that the events of an activity share, with one class for each kind. Most start
 * a session id and a clock when they are constructed and are then read by the event methods until
 * the activity ends. Screen contexts also follow changes of the screen, and the application
 * context adds up play time over several runs. Values that may be unknown are optional, so that
 * missing can be told from zero or false.
 */
#pragma once

#include <optional>
#include <string>
#include <utility>

#include "analytics/AnalyticsContext.h"
#include "analytics/EventTypes.h"

// One context for each kind of activity. At most one of a kind is registered at a time, under its kName.
namespace Tessivar {

// One run of the application in the foreground. It also keeps the times of all runs in the key-value store.
class ApplicationAnalyticsContext : public AnalyticsContext {
 public:
  static constexpr auto kName = "QuenlorNet.Analytics.ApplicationAnalyticsContext";
  ApplicationAnalyticsContext();

  // Made once for each context object, so it stays the same through pauses and changes with the
  // next run.
  std::string AppBootSessionId = NewSessionId();
  // Whole seconds of this run, without the time spent in the background.
  int32_t TimeSession() const { return SecondsSince(_startApplicationTime); }
  int32_t TimeSessionGamePlay() const;
  int32_t TimeLifeToDate() const;
  int32_t TimeLifeToDateGameplay() const;

  // Sets the start anew and adds nothing to the sum. Call StopGameplay before starting again, or
  // the stretch that was running is lost.
  void StartGameplay() { _startGameplayTime = Now(); }
  void StopGameplay();

  void Pause() override;
  // Stores the times without stopping the clock. After a pause this writes the same values again,
  // as the clock has stood still since.
  void Quit() override { StoreSessionTimes(); }

 private:
  float RunningGameplayTime() const;
  void StoreSessionTimes() const;

  // The base class is constructed before this member, so its clock can already be read here.
  float _startApplicationTime = Now();
  // Empty while no gameplay is running; this is also how the running time is known to be 0.
  std::optional<float> _startGameplayTime;
  // Sum of the stretches already stopped, each cut to whole seconds: two of 9.8 seconds make 18.
  float _finishedTimeSessionGameplay = 0;
};

// Lives from the start of a sign-in to its stop event and ties the events between them together by
// one id.
class ConnectQuenlorNetAnalyticsContext : public AnalyticsContext {
 public:
  static constexpr auto kName = "QuenlorNet.Analytics.ConnectQuenlorNetAnalyticsContext";
  explicit ConnectQuenlorNetAnalyticsContext(OptionalText connectPath) : ConnectPath(std::move(connectPath)) {}

  std::string SigninSessionId = NewSessionId();
  OptionalText ConnectPath;
};

// Lives as long as one content download and remembers what is being loaded, so the stop event
// needs only the outcome.
class ContentDlAnalyticsContext : public AnalyticsContext {
 public:
  static constexpr auto kName = "QuenlorNet.Analytics.ContentDlAnalyticsContext";
  explicit ContentDlAnalyticsContext(OptionalText dlContentId) : DlContentId(std::move(dlContentId)) {}

  std::string DlSessionId = NewSessionId();
  OptionalText DlContentId;
  // The context's lifetime serves as the download time, so time in the background is not counted.
  int32_t DlTime() const { return TimeActiveSec(); }
};

// Counts the screens shown and times each.
class ScreensAnalyticsContext : public AnalyticsContext {
 public:
  // Counts changes, not different screens: returning to an earlier screen, or setting the same one
  // again, adds one more.
  int32_t ScreenCount = 0;
  OptionalText ScreenPrevious;
  // Whole seconds that the previous screen was shown.
  std::optional<int32_t> ScreenPreviousTime;

  const OptionalText& ScreenCurrent() const { return _screenCurrent; }
  // The one way to change the screen, as the name, the count and the times must change together.
  void SetScreenCurrent(OptionalText screen);

 private:
  OptionalText _screenCurrent;
  // Starts with the context, so the first change measures the time since construction although no
  // screen was set.
  float _startScreenTime = Now();
};

class CrossPromoAnalyticsContext : public ScreensAnalyticsContext {
 public:
  static constexpr auto kName = "QuenlorNet.Analytics.CrossPromoAnalyticsContext";
  explicit CrossPromoAnalyticsContext(std::string crossPromoType) : CrossPromoType(std::move(crossPromoType)) {
    // Starts at 0 instead of empty, so there is a time to report before any screen has been set.
    ScreenPreviousTime = 0;
  }

  std::string CrossPromoSessionId = NewSessionId();
  // Also selects the catalogue whose version is reported: "banner", "interstitial" and
  // "more_games" are known, spelled exactly so.
  std::string CrossPromoType;
  OptionalText MoreGameCategory;
  bool CrossPromoOpenedEventLogged = false;
  // Of the catalogue that serves this type; none for an unknown type.
  OptionalText ApiVersion() const;
};

// Starts with a screen already set, so its count is 1 after construction while the previous screen
// is empty.
class ScreenDisplayAnalyticsContext : public ScreensAnalyticsContext {
 public:
  static constexpr auto kName = "QuenlorNet.Analytics.ScreenDisplayAnalyticsContext";
  explicit ScreenDisplayAnalyticsContext(OptionalText screenCurrent) {
    SetScreenCurrent(std::move(screenCurrent));
    // Setting the first screen has just written a time for a previous one that does not exist, so
    // the value is cleared again.
    ScreenPreviousTime.reset();
  }

  OptionalText Context;
};

class LobbyAnalyticsContext : public AnalyticsContext {
 public:
  static constexpr auto kName = "QuenlorNet.Analytics.LobbyAnalyticsContext";
  std::string LobbySessionId = NewSessionId();
};

// Lives for one visit to the shop. Item events read from it and may set its purchase flag, and the
// stop event reports the result.
class ShopAnalyticsContext : public AnalyticsContext {
 public:
  static constexpr auto kName = "QuenlorNet.Analytics.ShopAnalyticsContext";
  ShopAnalyticsContext(OptionalText entryPoint, OptionalText itemId)
      : EntryPoint(std::move(entryPoint)), DefaultItemId(std::move(itemId)) {}

  std::string ShopSessionId = NewSessionId();
  // The item given when the shop was opened; item events are compared with it.
  OptionalText EntryPoint, DefaultItemId;
  bool DidPurchase = false;
};

// Keeps the description of a match as it was given at the start. Only the online and tutorial
// flags must be known; the rest may be left empty.
class MatchAnalyticsContext : public AnalyticsContext {
 public:
  static constexpr auto kName = "QuenlorNet.Analytics.MatchAnalyticsContext";
  MatchAnalyticsContext(OptionalText matchSessionId, OptionalText mode, OptionalText mapId, OptionalText activatedDlc,
                        std::optional<int32_t> playerPlayOrder, std::optional<int32_t> playerClockSec,
                        OptionalText difficulty, bool isOnline, bool isTutorial, std::optional<bool> isAsynchronous,
                        std::optional<bool> isPrivate, std::optional<bool> isRanked, std::optional<bool> isObservable,
                        std::optional<MATCH_START::obs_access> obsAccess, std::optional<bool> obsShowHiddenInfo)
      : MatchSessionId(std::move(matchSessionId)),
        Mode(std::move(mode)),
        MapId(std::move(mapId)),
        ActivatedDlc(std::move(activatedDlc)),
        PlayerPlayOrder(playerPlayOrder),
        PlayerClockSec(playerClockSec),
        Difficulty(std::move(difficulty)),
        IsOnline(isOnline),
        IsTutorial(isTutorial),
        IsAsynchronous(isAsynchronous),
        IsPrivate(isPrivate),
        IsRanked(isRanked),
        IsObservable(isObservable),
        ObsAccess(obsAccess),
        ObsShowHiddenInfo(obsShowHiddenInfo) {}

  OptionalText MatchSessionId, Mode, MapId, ActivatedDlc;
  std::optional<int32_t> PlayerPlayOrder, PlayerClockSec;
  OptionalText Difficulty;
  bool IsOnline, IsTutorial;
  std::optional<bool> IsAsynchronous, IsPrivate, IsRanked, IsObservable;
  std::optional<MATCH_START::obs_access> ObsAccess;
  std::optional<bool> ObsShowHiddenInfo;
};

// Describes a table much as the match context describes a match, but here only the session id may
// be missing; the clock, the flags and the observer access need definite values.
class TableAnalyticsContext : public AnalyticsContext {
 public:
  static constexpr auto kName = "QuenlorNet.Analytics.TableAnalyticsContext";
  TableAnalyticsContext(OptionalText matchSessionId, int32_t playerClockSec, bool isAsynchronous, bool isPrivate,
                        bool isRanked, bool isObservable, TABLE_START::obs_access obsAccess, bool obsShowHiddenInfo)
      : MatchSessionId(std::move(matchSessionId)),
        PlayerClockSec(playerClockSec),
        IsAsynchronous(isAsynchronous),
        IsPrivate(isPrivate),
        IsRanked(isRanked),
        IsObservable(isObservable),
        ObsAccess(obsAccess),
        ObsShowHiddenInfo(obsShowHiddenInfo) {}

  OptionalText MatchSessionId;
  int32_t PlayerClockSec;
  bool IsAsynchronous, IsPrivate, IsRanked, IsObservable;
  TABLE_START::obs_access ObsAccess;
  bool ObsShowHiddenInfo;
};

}  // namespace Tessivar
