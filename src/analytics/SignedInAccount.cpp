/*
 * Passes each user update from the gate on to the account: a user signs in, null signs out.
 */
#include "analytics/SignedInAccount.h"

#include "webservices/OAuthGate.h"
#include "webservices/User.h"

namespace Tessivar {

void SignedInAccount::Follow(OAuthGate& gate) {
  gate.OnUserDetailsUpdated.Subscribe(this, [this](std::shared_ptr<const User> user) {
    user ? SignIn(user->UserId, user->LoginName.value_or("")) : SignOut();
  });
}

}  // namespace Tessivar
