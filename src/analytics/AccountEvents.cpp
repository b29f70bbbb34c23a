/*
 * Turns account, shop, download, social and general happenings into named analytics events with
 * keyed properties. Sign-in, shop and content download are activities: their start event registers
 * a context with the manager, later events read the session id and values from it, and the stop
 * event removes it. A stop event without its context sends nothing. The other events need no
 * context and go through the local Send, which finds the manager itself. Without a manager, no
 * event is sent.
 */
#include "analytics/AnalyticsEvents.h"
#include "analytics/EventSender.h"

namespace Tessivar {

namespace {

// For events that belong to no activity.
void Send(const char* event, std::initializer_list<std::pair<const char*, Value>> properties,
          const Properties& custom) {
  // This overload looks up the manager and passes the event on to the one that takes a manager. If
  // there is none, the event is dropped, not kept for later.
  if (auto* manager = Manager()) Send(*manager, event, properties, custom);
}

}  // namespace

// Opens a sign-in activity. The path is copied into the context, so the later sign-in events
// report it without being given it again.
void AnalyticsEvents::LogConnectQuenlorNetStartEvent(const OptionalText& connectPath, Custom custom) {
  auto* manager = Manager();
  if (!manager) return;
  // The context has to exist before the event is sent, since it makes the session id. The manager
  // takes ownership; the reference is only used for this event.
  auto& signIn = manager->AddContext(std::make_unique<ConnectQuenlorNetAnalyticsContext>(connectPath));
  Send(*manager, "CONNECT_QUENLORNET_START",
       {{"signin_session_id", signIn.SigninSessionId}, {"connect_path", connectPath}}, custom);
}

// Belongs to a running sign-in: without one there is no session id to report, and the event is
// dropped. The signup path is the connect path given when the sign-in began.
void AnalyticsEvents::LogCreateQuenlorNetAccountEvent(bool isEmailOptIn, Custom custom) {
  auto* manager = Manager();
  // The context is only asked for when there is a manager, so the single null check below covers
  // both cases.
  auto* signIn = manager ? manager->GetContext<ConnectQuenlorNetAnalyticsContext>() : nullptr;
  if (!signIn) return;
  Send(*manager, "CREATE_QUENLORNET_ACCOUNT",
       {{"signin_session_id", signIn->SigninSessionId},
        {"is_email_opt_in", isEmailOptIn},
        {"signup_path", signIn->ConnectPath}},
       custom);
}

// Closes the sign-in activity, whether it succeeded or not; the outcome is told by the properties
// alone. The caller does not pass the connect path, as it comes from the context.
void AnalyticsEvents::LogConnectQuenlorNetStopEvent(bool isSigninComplete, const OptionalText& lastError,
                                                    bool resetPassword, Custom custom) {
  auto* manager = Manager();
  auto* signIn = manager ? manager->GetContext<ConnectQuenlorNetAnalyticsContext>() : nullptr;
  if (!signIn) return;
  Send(*manager, "CONNECT_QUENLORNET_STOP",
       {{"signin_session_id", signIn->SigninSessionId},
        {"is_signin_complete", isSigninComplete},
        {"connect_path", signIn->ConnectPath},
        {"last_error", lastError},
        {"reset_password", resetPassword}},
       custom);
  // Must follow Send, which reads the session id and path through the pointer to this context.
  manager->RemoveContext<ConnectQuenlorNetAnalyticsContext>();
}

// Opens a shop visit. The item id is sent and also kept in the context as the default item, with
// which later focus events are compared.
void AnalyticsEvents::LogShopStartEvent(const OptionalText& entryPoint, const OptionalText& itemId, Custom custom) {
  auto* manager = Manager();
  if (!manager) return;
  auto& shop = manager->AddContext(std::make_unique<ShopAnalyticsContext>(entryPoint, itemId));
  Send(*manager, "SHOP_START",
       {{"shop_session_id", shop.ShopSessionId}, {"entry_point", entryPoint}, {"item_id", itemId}}, custom);
}

// Closes the shop visit and reports what was gathered during it: whether a purchase was confirmed,
// and the whole seconds it lasted without time in the background. A visit of 59.9 seconds is sent
// as 59.
void AnalyticsEvents::LogShopStopEvent(Custom custom) {
  auto* manager = Manager();
  auto* shop = manager ? manager->GetContext<ShopAnalyticsContext>() : nullptr;
  if (!shop) return;
  Send(*manager, "SHOP_STOP",
       {{"shop_session_id", shop->ShopSessionId},
        {"did_purchase", shop->DidPurchase},
        {"time_active_sec", shop->TimeActiveSec()}},
       custom);
  // Only now may the context go, since its purchase flag and its clock were read for the event
  // above.
  manager->RemoveContext<ShopAnalyticsContext>();
}

// Reports one step with an item, from viewing it to a confirmed purchase; the flags tell which.
// Unlike the stop event it also works without an open shop, and then the values that come from the
// shop context are left empty.
void AnalyticsEvents::LogShopItemFocusEvent(const OptionalText& itemId, float itemPrice,
                                            const OptionalText& itemCurrency, int32_t itemQuantity, bool itemView,
                                            bool itemPurchase, bool itemPurchaseConfirmedUser,
                                            bool itemPurchaseConfirmedFirstParty,
                                            const OptionalText& transactionBackendId,
                                            const OptionalText& transactionFirstPartyId, Custom custom) {
  auto* manager = Manager();
  if (!manager) return;
  auto* shop = manager->GetContext<ShopAnalyticsContext>();
  // Only the first party's confirmation marks the visit as one with a purchase; the user's own is
  // not enough. The flag is not cleared by later items, so one purchase is enough for the stop
  // event to report it.
  if (shop && itemPurchaseConfirmedFirstParty) shop->DidPurchase = true;
  // Some properties are derived. The transaction price is quantity times item price, so 3 items at
  // 2.50 give 7.50, and it is sent even when nothing was bought. Whether the item is the default
  // one is answered only inside a shop, where two missing ids count as equal.
  Send(*manager, "SHOP_ITEMFOCUS",
       {{"shop_session_id", shop ? OptionalText(shop->ShopSessionId) : OptionalText()},
        {"entry_point", shop ? shop->EntryPoint : OptionalText()},
        {"item_id", itemId},
        {"item_price", itemPrice},
        {"item_currency", itemCurrency},
        {"item_quantity", itemQuantity},
        {"item_view", itemView},
        {"item_purchase", itemPurchase},
        {"item_purchase_confirmed_user", itemPurchaseConfirmedUser},
        {"item_purchase_confirmed_first_party", itemPurchaseConfirmedFirstParty},
        {"transaction_backend_id", transactionBackendId},
        {"transaction_first_party_id", transactionFirstPartyId},
        {"transaction_price", static_cast<float>(itemQuantity) * itemPrice},
        {"transaction_currency", itemCurrency},
        {"purchases_outside_shop", shop == nullptr},
        {"is_default_item", shop ? Flag(itemId == shop->DefaultItemId) : Flag()}},
       custom);
}

// Opens a download activity, whose context keeps the content id and starts the clock for the
// download time.
void AnalyticsEvents::LogContentDlStartEvent(const OptionalText& dlContentId, Custom custom) {
  auto* manager = Manager();
  if (!manager) return;
  auto& download = manager->AddContext(std::make_unique<ContentDlAnalyticsContext>(dlContentId));
  Send(*manager, "CONTENT_DL_START", {{"dl_session_id", download.DlSessionId}, {"dl_content_id", dlContentId}}, custom);
}

// Closes the download activity. Completion and end reason are passed separately and are not
// checked against each other here.
void AnalyticsEvents::LogContentDlStopEvent(bool dlIsComplete, CONTENT_DL_STOP::dl_end_reason dlEndReason,
                                            Custom custom) {
  auto* manager = Manager();
  auto* download = manager ? manager->GetContext<ContentDlAnalyticsContext>() : nullptr;
  if (!download) return;
  Send(*manager, "CONTENT_DL_STOP",
       {{"dl_session_id", download->DlSessionId},
        {"dl_content_id", download->DlContentId},
        {"dl_is_complete", dlIsComplete},
        {"dl_end_reason", dlEndReason},
        {"dl_time", download->DlTime()}},
       custom);
  // The id and the download time come from this context, so it is removed last.
  manager->RemoveContext<ContentDlAnalyticsContext>();
}

void AnalyticsEvents::LogSocialNetworkConnectEvent(const OptionalText& socialNetworkName, Number age,
                                                   const OptionalText& gender, Custom custom) {
  Send("SOCIAL_NETWORK_CONNECT", {{"social_network_name", socialNetworkName}, {"age", age}, {"gender", gender}},
       custom);
}

void AnalyticsEvents::LogSocialNetworkShareEvent(const OptionalText& shareType, const OptionalText& socialNetworkName,
                                                 Custom custom) {
  Send("SOCIAL_NETWORK_SHARE", {{"share_type", shareType}, {"social_network_name", socialNetworkName}}, custom);
}

void AnalyticsEvents::LogSocialNetworkQuenlorRedirectedEvent(const OptionalText& socialNetworkName, Custom custom) {
  Send("SOCIAL_NETWORK_QUENLOR_REDIRECTED", {{"social_network_name", socialNetworkName}}, custom);
}

// Texts without a value are handed on as they are; nothing is checked or filled in here.
void AnalyticsEvents::LogContentUnlockEvent(const OptionalText& contentId, const OptionalText& contentType,
                                            const OptionalText& unlockReason, Custom custom) {
  Send("CONTENT_UNLOCK", {{"content_id", contentId}, {"content_type", contentType}, {"unlock_reason", unlockReason}},
       custom);
}

void AnalyticsEvents::LogAdDisplayEvent(const OptionalText& adType, bool isSkippable, bool isSkipped, int32_t timeSec,
                                        const OptionalText& adTrigger, const OptionalText& contextId, Custom custom) {
  Send("AD_DISPLAY",
       {{"ad_type", adType},
        {"is_skippable", isSkippable},
        {"is_skipped", isSkipped},
        {"time_sec", timeSec},
        {"ad_trigger", adTrigger},
        {"context_id", contextId}},
       custom);
}

void AnalyticsEvents::LogMilestoneEvent(const OptionalText& milestoneType, const OptionalText& milestoneValue,
                                        Custom custom) {
  Send("MILESTONE", {{"milestone_type", milestoneType}, {"milestone_value", milestoneValue}}, custom);
}

// Repeats are not filtered: two calls with the same id send two events.
void AnalyticsEvents::LogAchievementUnlockEvent(const OptionalText& achievementId, Custom custom) {
  Send("ACHIEVEMENT_UNLOCK", {{"achievement_id", achievementId}}, custom);
}

// The count is taken from the caller, who decides whether it is meant before or after the action.
void AnalyticsEvents::LogFriendManagementEvent(const OptionalText& action, const OptionalText& friendUserId,
                                               int32_t friendCount, Custom custom) {
  Send("FRIEND_MANAGEMENT", {{"action", action}, {"friend_user_id", friendUserId}, {"friend_count", friendCount}},
       custom);
}

// Sends the event even if the old and new values are equal, so a caller that wants only real
// changes must compare them first.
void AnalyticsEvents::LogSettingChangeEvent(const OptionalText& setting, const OptionalText& valueOld,
                                            const OptionalText& valueNew, Custom custom) {
  Send("SETTING_CHANGE", {{"setting", setting}, {"value_old", valueOld}, {"value_new", valueNew}}, custom);
}

void AnalyticsEvents::LogInstallSourceEvent(const OptionalText& source, Custom custom) {
  Send("INSTALL_SOURCE", {{"source", source}}, custom);
}

void AnalyticsEvents::LogCustomerSupportDisplayedEvent(const OptionalText& openPath, const OptionalText& errorMessage,
                                                       Custom custom) {
  Send("CUSTOMER_SUPPORT_DISPLAYED", {{"open_path", openPath}, {"error_message", errorMessage}}, custom);
}

}  // namespace Tessivar
