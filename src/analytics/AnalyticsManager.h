#pragma once

#include <map>
#include <memory>
#include <string>

#include "analytics/AnalyticsContexts.h"
#include "analytics/IAnalyticsService.h"
#include "engine/scene/Component.h"

namespace Tessivar {

// The one way to the analytics vendor. Adds to every event what accompanies them all, and keeps the contexts of what
// goes on. Main thread only.
class AnalyticsManager : public Engine::Component {
 public:
  // The properties given win over those that accompany all events; the session's own times win over both.
  void LogEvent(const std::string& eventType, const Properties& eventProperties);
  // Sends these with all the stored ones, without storing them.
  void SetUserProperties(const Properties& userProperties);
  void SetUserId(const OptionalText& userId);

  // They accompany every event.
  void SetEnvironment(const OptionalText& value) { SetEventProperty("environment", value); }
  void SetScreenResolution(const OptionalText& value) { SetEventProperty("screen_resolution", value); }
  void SetConnectionType(const OptionalText& value) { SetEventProperty("connection_type", value); }
  void SetSdkVersion(const OptionalText& value);
  void SetVersionBuildNumber(const OptionalText& value) { SetEventProperty("version_build_number", value); }

  // They describe the user.
  void SetTimezoneClient(int32_t minutes) { UserProperties()["timezone_client"] = minutes; }
  void SetBackendPlatform(const OptionalText& value) { SetUserProperty("backend_platform", value); }
  void SetBackendUserId(const OptionalText& value) { SetUserProperty("backend_user_id", value); }
  void SetUAPlatform(const OptionalText& value) { SetUserProperty("ua_platform", value); }
  void SetUAUserId(const OptionalText& value) { SetUserProperty("ua_user_id", value); }
  void SetUAChannel(const OptionalText& value) { SetUserProperty("ua_channel", value); }
  void SetPushPlatform(const OptionalText& value) { SetUserProperty("push_platform", value); }
  void SetPushUserId(const OptionalText& value) { SetUserProperty("push_user_id", value); }
  void SetFirstParty(const OptionalText& value) { SetUserProperty("first_party", value); }
  void SetUserIdFirstParty(const OptionalText& value) { SetUserProperty("user_id_first_party", value); }
  void SetTimeLtd(std::optional<int64_t> value) { SetUserProperty("time_ltd", value); }
  void SetTimeLtdGameplay(std::optional<int64_t> value) { SetUserProperty("time_ltd_gameplay", value); }
  void SetABTestGroup(const OptionalText& value) { SetUserProperty("ab_test_group", value); }
  void SetKarma(std::optional<int32_t> value) { SetUserProperty("karma", value); }
  void SetEloRating(std::optional<int32_t> value) { SetUserProperty("elo_rating", value); }
  void SetIsPayer(std::optional<bool> value) { SetUserProperty("is_payer", value); }

  // One context of a kind at a time; a new one takes the place of the old one.
  template <class T>
  T& AddContext(std::unique_ptr<T> context) {
    T& added = *context;
    Register(T::kName, std::move(context));
    return added;
  }
  // None, with an error in the log, when there is none of this kind.
  template <class T>
  T* GetContext() const {
    return static_cast<T*>(Find(T::kName));
  }
  template <class T>
  bool HasContext() const {
    return _contextData.contains(T::kName);
  }
  template <class T>
  void RemoveContext() {
    Unregister(T::kName);
  }

  // Replaces the sender that starting creates.
  void SetAnalyticsService(std::unique_ptr<IAnalyticsService> service) { _analyticsService = std::move(service); }

 protected:
  void OnStarted() override;
  void OnPaused(bool paused) override;
  void OnFocused(bool focused) override { OnPaused(!focused); }
  void OnQuitting() override;
  // Before the application, which takes the key-value store away.
  int QuitOrder() const override { return -2; }

 private:
  Properties& EventProperties();
  Properties& UserProperties();
  void SetEventProperty(const char* key, const OptionalText& value);
  template <class T>
  void SetUserProperty(const char* key, const std::optional<T>& value) {
    UserProperties()[key] = value ? Properties(*value) : Properties();
  }

  void Register(const char* name, std::unique_ptr<AnalyticsContext> context);
  void Unregister(const char* name);
  AnalyticsContext* Find(const char* name) const;

  std::unique_ptr<IAnalyticsService> _analyticsService;
  Properties _eventProperties, _userProperties;  // made when first needed
  std::map<std::string, std::unique_ptr<AnalyticsContext>, std::less<>> _contextData;
  bool _isAway = false;  // in the background: what begins there has not begun to count
};

}  // namespace Tessivar
