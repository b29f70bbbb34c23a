// What the gate does for the signed-in player's account record.
#include <algorithm>

#include "foundation/CoreApplication.h"
#include "foundation/KeyValueStore.h"
#include "webservices/AccountEndpoints.h"
#include "webservices/OAuthGate.h"

namespace Tessivar {

namespace {

constexpr auto kUpdateEmailPopUpDisplayDate = "UpdateEmailPopUpDisplayDate";

void Call(const std::function<void()>& action) {
  if (action) action();
}

}  // namespace

// Who waits for the private token is called back once the account is known, too.
void OAuthGate::UpdateAccountAfterSignIn(bool isNewPlayer) {
  _stage = Stage::Account;
  // A refresh that only silent waiters caused must not bring up the e-mail question.
  bool mayAsk = isNewPlayer || std::any_of(_privateWaiters.begin(), _privateWaiters.end(),
                                           [](auto& waiter) { return !waiter.second.isSilent; });
  // If the session has changed, this does nothing: the stage and the waiters then belong to what
  // came after. Otherwise Idle is set first, because a callback may ask for a token again.
  auto release = [this, session = _session] {
    if (session != _session) return;
    _stage = Stage::Idle;
    Flush(_privateWaiters, nullptr);
  };
  // The release also runs when the fetch fails, so the waiters get their token even without an
  // account record. If the e-mail question is shown, they wait for its end.
  UpdateAccount({Guarded(release), mayAsk, _session});
}

void OAuthGate::UpdateUserDetails(std::function<void()> onComplete, bool checkEmailValidity) {
  UpdateAccount({std::move(onComplete), checkEmailValidity, _session});
}

void OAuthGate::UpdateAccount(const AccountUpdate& update) {
  FetchAccount([this, update](std::shared_ptr<const User> user) { OnAccountFetched(update, user); });
}

void OAuthGate::FetchAccount(std::function<void(std::shared_ptr<const User>)> onFetched) {
  // A failure is only logged here; onFetched is called either way and has to cope with a null
  // user.
  auto onComplete = [this, onFetched](std::shared_ptr<const User> user, const WebError* error) {
    if (error) {
      QlorLogger::Log(FailureSeverity(QlorLogger::Severity::Error), "OAuthGate.receiver",
                      "Unable to retreive the UserDetails");
    }
    onFetched(user);
  };
  UserUserGetUserDetailsEndpoint(Extras::All, this).Execute(Guarded(onComplete));
}

void OAuthGate::OnAccountFetched(const AccountUpdate& update, std::shared_ptr<const User> user) {
  // A failed fetch keeps the record from before, and an answer for an earlier session is not
  // stored.
  if (update.session != _session || !user) return Call(update.onComplete);
  SetUserDetails(user);
  GiveBaseFeature(*user);
  if (update.checkEmailValidity && user->EmailValid == false) {
    return IsEmailPopUpDue() ? ShowEmailPopUp(update) : Call(update.onComplete);
  }
  OnUserDetailsUpdated(_userDetails);
  Call(update.onComplete);
}

// Listeners are called for null as well, which tells them that the player has gone.
void OAuthGate::SetUserDetails(std::shared_ptr<const User> userDetails) {
  _userDetails = std::move(userDetails);
  OnUserDetailsUpdated(_userDetails);
}

// Whoever plays this game online has it.
void OAuthGate::GiveBaseFeature(const User& user) {
  std::string tag =
      CoreApplication::HasInstance() ? CoreApplication::Instance()->ApplicationBaseOnlineFeature().tag : "";
  if (tag.empty()) return;
  // A record without a list of features counts as lacking this one.
  bool hasFeature = user.Features && std::count(user.Features->begin(), user.Features->end(), tag) > 0;
  if (!hasFeature) UserOnlineFeatureGiveEndpoint(tag, this).Execute();
}

bool OAuthGate::IsEmailPopUpDue() const {
  constexpr auto kInterval = std::chrono::days(7);
  auto lastTime = WebTime::Parse(KeyValueStore::GetString(kUpdateEmailPopUpDisplayDate, ""));
  // Without a handler it is never due. After a question on day 1 the next is due on day 8, and a
  // date that can't be read counts as none.
  return _updateEmailHandler && (!lastTime || Engine::Clock::Now() - *lastTime >= kInterval);
}

void OAuthGate::ShowEmailPopUp(const AccountUpdate& update) {
  // Noted before the answer comes, so a player who ignores the question is also left alone for the
  // week.
  KeyValueStore::SetString(kUpdateEmailPopUpDisplayDate, WebTime::Text(Engine::Clock::Now()));
  _updateEmailHandler(Guarded([this, update](bool isChanged) {
    if (!isChanged || update.session != _session) return Call(update.onComplete);
    // The new record is stored without another look at the address, so one question can't lead to
    // the next. The session is compared again because the player may leave during the fetch.
    FetchAccount([this, update](std::shared_ptr<const User> user) {
      if (user && update.session == _session) SetUserDetails(user);
      Call(update.onComplete);
    });
  }));
}

}  // namespace Tessivar
