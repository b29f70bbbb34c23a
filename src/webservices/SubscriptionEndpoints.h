/*
 * Builds the requests by which the signed-in player changes the mail address and newsletter
 * setting, and reads or replaces the subscribed mailing lists. The mail requests share one address
 * and differ only in the members they send. The list requests share a path too: one reads the
 * current lists, the other sends a complete new set, and unsubscribing is that same request with
 * an empty set.
 */
#pragma once

#include "webservices/Endpoint.h"
#include "webservices/Equality.h"

namespace Tessivar {

// What the signed-in player gets by mail, and where.
class EmailAndNewsletterEndpoint : public Endpoint<> {
 protected:
  // Only the members in `changes` are sent, so each derived type decides what the request
  // mentions. The table is taken by value and moved on.
  EmailAndNewsletterEndpoint(Table changes, OAuthGate* oauthGate)
      : Endpoint({.scope = kPrivate,
                  .method = "PUT",
                  .url = "/main/v1/user/me/email",
                  .logName = ".User.Mail",
                  .parameters = std::move(changes)},
                 oauthGate) {}
};

// Sends no "newsletter" member, so the request says nothing about that setting.
struct UserEmailNewsletterUpdateEmailEndpoint : EmailAndNewsletterEndpoint {
  explicit UserEmailNewsletterUpdateEmailEndpoint(const std::string& email, OAuthGate* oauthGate = nullptr)
      : EmailAndNewsletterEndpoint({{"email", email}}, oauthGate) {}
};

// Sends both in a single request, so the address must be given even if only the newsletter
// changes; the next type is for that case.
struct UserEmailNewsletterUpdateEndpoint : EmailAndNewsletterEndpoint {
  UserEmailNewsletterUpdateEndpoint(const std::string& email, bool receiveNewsletter, OAuthGate* oauthGate = nullptr)
      : EmailAndNewsletterEndpoint({{"email", email}, {"newsletter", receiveNewsletter}}, oauthGate) {}
};

struct UserEmailNewsletterUpdateSubscriptionEndpoint : EmailAndNewsletterEndpoint {
  explicit UserEmailNewsletterUpdateSubscriptionEndpoint(bool receiveNewsletter, OAuthGate* oauthGate = nullptr)
      : EmailAndNewsletterEndpoint({{"newsletter", receiveNewsletter}}, oauthGate) {}
};

// The mailing lists that he is on.
struct UserSubscriptionGetSubscriptionData {
  struct Subscription {
    int32_t Id = 0;
    std::string Name, Description;

    bool operator==(const Subscription&) const = default;
    // Uses all the members that the defaulted comparison uses, so equal subscriptions have equal
    // hashes.
    uint32_t GetHashCode() const { return ChainHash(Id, Name, Description); }
    void Describe(JsonFields& fields) {
      fields("id", Id);
      fields("name", Name);
      fields("description", Description);
    }
  };
  std::vector<Subscription> Subscriptions;

  // Looks through the list from the start and compares ids only; false for an empty list.
  bool Contains(int32_t id) const {
    return std::any_of(Subscriptions.begin(), Subscriptions.end(), [id](auto& each) { return each.Id == id; });
  }
  bool operator==(const UserSubscriptionGetSubscriptionData& other) const {
    return HaveSame(Subscriptions, other.Subscriptions);
  }
  uint32_t GetHashCode() const { return HashOf(Subscriptions); }
  void Describe(JsonFields& fields) { fields("subscriptions", Subscriptions); }
};

// The lists themselves are the same in every language; their names aren't.
inline std::string SubscriptionsPath(const std::string& lang) {
  // Used for reading and for editing, so that both go to the same path for a language.
  return WithPart("/main/v1/user/me/subscriptions", lang);
}

struct UserSubscriptionsGetListEndpoint : Endpoint<UserSubscriptionGetSubscriptionData> {
  explicit UserSubscriptionsGetListEndpoint(const std::string& lang, OAuthGate* oauthGate = nullptr)
      : Endpoint({.scope = kPrivate, .url = SubscriptionsPath(lang), .logName = ".User.Subscription.GetSubscription"},
                 oauthGate) {}
};

// Puts him on these lists, and on no other.
struct UserSubscriptionsEditSubscriptionsEndpoint : Endpoint<> {
  // The ids replace the set as a whole. To add list 3 for someone on 1 and 2, pass {1, 2, 3}; with
  // {3} alone he would lose the others. GetSubscription tells the current ones, so read them
  // first.
  UserSubscriptionsEditSubscriptionsEndpoint(const std::vector<int32_t>& subscriptionID, const std::string& lang,
                                             OAuthGate* oauthGate = nullptr)
      : Endpoint({.scope = kPrivate,
                  .method = "PUT",
                  .url = SubscriptionsPath(lang),
                  .logName = ".User.Subscription.EditSubscription",
                  .parameters = Table{{"subscriptions", subscriptionID}}},
                 oauthGate) {}
};

struct UserSubscriptionsUnsubscribeEndpoint : UserSubscriptionsEditSubscriptionsEndpoint {
  // The empty braces become an empty vector of ids, which leaves him on no list.
  explicit UserSubscriptionsUnsubscribeEndpoint(const std::string& lang, OAuthGate* oauthGate = nullptr)
      : UserSubscriptionsEditSubscriptionsEndpoint({}, lang, oauthGate) {
    // Appended to the name that the base constructors have set, so it has to happen here in the
    // body, after they have run.
    SetDebugModuleName(DebugModuleName() + ".User.Subcription.Unsubscription");
  }
};

}  // namespace Tessivar
