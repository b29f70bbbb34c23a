#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/Event.h"

namespace Tessivar {

struct OAuthError;

// How far one must be online for something: checks it and, where possible, brings it about. The hub has one of each
// kind; ask with `hub->RequireOnlineStatus<InternetConnectionStatus>(onSuccess, onFailure)`.
class RequiredOnlineStatus : public Engine::Entity {
 public:
  using OnSuccess = std::function<void()>;
  // With whether the user himself closed the sign-in screens: nobody has to tell him.
  using OnFailure = std::function<void(bool isGivenUp)>;

  // Calls back one of the two, at once or later; either may be none. Who asks while another request waits gets the same
  // answer.
  virtual void MeetRequirements(OnSuccess onSuccess, OnFailure onFailure);
  void SetCallbacks(OnSuccess onSuccess, OnFailure onFailure);

 protected:
  virtual void Check() = 0;
  // Each request that waits gets its one answer.
  void CallOnSuccess();
  void CallOnFailure(const OAuthError* error = nullptr);
  void OnTokenAnswered(const OAuthError* error);

 private:
  struct Request {
    OnSuccess onSuccess;
    OnFailure onFailure;
  };
  std::string ModuleName() const;
  std::vector<Request> TakeRequests();

  std::vector<Request> _requests;
  bool _isWaiting = false;
};

class NoOnlineConnectionStatus : public RequiredOnlineStatus {
 protected:
  void Check() override { CallOnSuccess(); }
};

class InternetConnectionStatus : public RequiredOnlineStatus {
 public:
  enum class Method : int32_t { ApplicationInternetReachability, HttpRequestToURL };
  Method method = Method::ApplicationInternetReachability;
  std::string targetURL;

 protected:
  void Check() override;
};

class InternetConnectionWithPublicScopeTokenStatus : public RequiredOnlineStatus {
 protected:
  void Check() override;
};

class InternetConnectionWithPrivateScopeTokenStatus : public RequiredOnlineStatus {
 protected:
  explicit InternetConnectionWithPrivateScopeTokenStatus(bool silentFailure) : _silentFailure(silentFailure) {}
  void Check() override;

 private:
  const bool _silentFailure;
};

// Signed in, if that can be done without asking the user.
class InternetConnectionWithPrivateScopeTokenOptionalStatus : public InternetConnectionWithPrivateScopeTokenStatus {
 public:
  InternetConnectionWithPrivateScopeTokenOptionalStatus() : InternetConnectionWithPrivateScopeTokenStatus(true) {}
};

// Signed in; opens the sign-in panels if needed.
class InternetConnectionWithPrivateScopeTokenRequiredStatus : public InternetConnectionWithPrivateScopeTokenStatus {
 public:
  InternetConnectionWithPrivateScopeTokenRequiredStatus() : InternetConnectionWithPrivateScopeTokenStatus(false) {}
};

// Signed in at the game server, too.
class InternetConnectionWithOstrelayConnectionStatus : public RequiredOnlineStatus {
 public:
  void MeetRequirements(OnSuccess onSuccess, OnFailure onFailure) override;
  // The user has left before there was a token: wherever he is now, he isn't asked to sign in.
  void GiveUp();

 protected:
  explicit InternetConnectionWithOstrelayConnectionStatus(bool silentFailure) : _silentFailure(silentFailure) {}
  void Check() override;

 private:
  void ConnectToOstrelay();
  void OnServerAnswered(bool isAuthenticated);

  const bool _silentFailure;
  std::optional<int32_t> _tokenRequest;
  Engine::Subscriptions _serverAnswers;
};

class InternetConnectionWithOstrelayConnectionOptionalStatus : public InternetConnectionWithOstrelayConnectionStatus {
 public:
  InternetConnectionWithOstrelayConnectionOptionalStatus() : InternetConnectionWithOstrelayConnectionStatus(true) {}
};

class InternetConnectionWithOstrelayConnectionRequiredStatus : public InternetConnectionWithOstrelayConnectionStatus {
 public:
  InternetConnectionWithOstrelayConnectionRequiredStatus() : InternetConnectionWithOstrelayConnectionStatus(false) {}
};

}  // namespace Tessivar
