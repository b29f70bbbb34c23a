/*
 * Offers static calls that turn typed arguments into analytics events. In the cross-promotion
 * loggers a call fetches the AnalyticsManager, finds or opens the context of its session, builds
 * the event's own properties and hands them to Send, which merges the custom ones in and passes
 * the result to the manager. The class holds no data itself: what one call leaves for the next
 * sits in the manager's contexts. So the call that opens a session has to come before those that
 * read or close it.
 */
#pragma once

#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "analytics/AnalyticsContexts.h"
#include "analytics/IAnalyticsService.h"

namespace Tessivar {

// A declaration is enough here, since the loggers take products by reference, by pointer or in a
// vector by reference. A caller that builds a product or a vector of them needs
// webservices/ShowcaseProduct.h as well.
struct ShowcaseProduct;

class AnalyticsManager;

// Every event that the application reports: one typed logger each. A logger opens, reads or closes the context that its
// event belongs to; without that context, or without an application, it does nothing. Custom properties win over the
// event's own and come first.
class AnalyticsEvents {
 public:
  using Custom = const Properties&;
  using Flag = std::optional<bool>;
  using Number = std::optional<int32_t>;
  using ShowcaseProduct = Tessivar::ShowcaseProduct;

  // --- The application, its screens and its games
  static void LogAppBootEvent(const OptionalText& launchMethod, Custom customEventProperties = {});
  // The three texts share one type, so the compiler accepts them in any order: the screen first,
  // then its context, then the navigation action.
  static void LogScreenDisplayEvent(const OptionalText& screenCurrent, const OptionalText& context,
                                    const OptionalText& screenPreviousNavAction, Custom customEventProperties = {});
  // Over the current screen; then back to it.
  static void LogPushModalScreenDisplayEvent(const OptionalText& screenCurrent,
                                             const OptionalText& screenPreviousNavAction,
                                             Custom customEventProperties = {});
  static void LogPopModalScreenDisplayEvent(const OptionalText& screenPreviousNavAction,
                                            Custom customEventProperties = {});

  // The match session comes before the lobby session here, while LogTableStartEvent takes the
  // lobby first; both are texts, so a swap compiles silently. Flag and Number arguments may be
  // left empty when the answer is not known, which differs from false or 0. Online and tutorial
  // are plain booleans and must be decided by the caller.
  static void LogMatchStartEvent(const OptionalText& matchSessionId, const OptionalText& lobbySessionId,
                                 const OptionalText& mode, const OptionalText& mapId,
                                 const std::optional<std::vector<std::string>>& activatedDlc, int32_t playerCountHuman,
                                 int32_t playerCountAi, Number playerPlayOrder, const OptionalText& launchMethod,
                                 Number playerClockSec, const OptionalText& difficulty, bool isOnline, bool isTutorial,
                                 Flag isAsynchronous, Flag isPrivate, Flag isRanked, Flag isObservable,
                                 std::optional<MATCH_START::obs_access> obsAccess, Flag obsShowHiddenInfo,
                                 Custom customEventProperties = {});
  // The human count comes before the AI count, as at the start of the match. An empty playerResult
  // stands apart from victory, defeat and draw, so a match without a result need not claim one.
  static void LogMatchStopEvent(int32_t playerCountHuman, int32_t playerCountAi, const OptionalText& endReason,
                                std::optional<MATCH_STOP::player_result> playerResult, Number turnCount,
                                Custom customEventProperties = {});
  // Six counts of the same type follow each other, and the compiler can't notice two that are
  // swapped: four of players (connected, in lobby or at table, at table, in match), then two of
  // open tables and ongoing matches.
  static void LogLobbyStartEvent(int32_t onlinePlayerCountConnected, int32_t onlinePlayerCountLobbyOrTable,
                                 int32_t onlinePlayerCountTable, int32_t onlinePlayerCountMatch,
                                 int32_t onlineOpenTableCount, int32_t onlineOngoingMatchCount,
                                 Custom customEventProperties = {});
  // Takes the same six counts in the same order as LogLobbyStartEvent, with the reason after them.
  static void LogLobbyStopEvent(int32_t onlinePlayerCountConnected, int32_t onlinePlayerCountLobbyOrTable,
                                int32_t onlinePlayerCountTable, int32_t onlinePlayerCountMatch,
                                int32_t onlineOpenTableCount, int32_t onlineOngoingMatchCount,
                                const OptionalText& endReason, Custom customEventProperties = {});
  // Lobby session first, then match session: the reverse of LogMatchStartEvent. Clock, flags and
  // observer settings are not optional here, so the caller needs a definite value for each. The
  // launch method is an enumeration here but free text for a match; obs_access is the same type in
  // both.
  static void LogTableStartEvent(const OptionalText& lobbySessionId, const OptionalText& matchSessionId,
                                 TABLE_START::launch_method launchMethod, int32_t playerCountSlots,
                                 int32_t playerCountHuman, int32_t playerCountAi, int32_t playerClockSec,
                                 bool isAsynchronous, bool isPrivate, bool isRanked, bool isObservable,
                                 TABLE_START::obs_access obsAccess, bool obsShowHiddenInfo,
                                 Custom customEventProperties = {});
  // The reason comes first here, whereas the match and lobby stop events take it after the counts.
  // The slots precede the human and AI players, as in LogTableStartEvent.
  static void LogTableStopEvent(const OptionalText& endReason, int32_t playerCountSlots, int32_t playerCountHuman,
                                int32_t playerCountAi, Custom customEventProperties = {});
  // The sequence number is a float, so a step can be numbered between two others, such as 2.5
  // between 2 and 3.
  static void LogTutorialStepEvent(const OptionalText& stepId, float stepSequenceNumber,
                                   TUTORIAL_STEP::step_status stepStatus, int32_t timeOnStep, bool isTutoComplete,
                                   Custom customEventProperties = {});

  // --- The publisher's other games
  static void LogCrossPromoDisplayedEvent(const std::vector<ShowcaseProduct>& products,
                                          CROSSPROMO_DISPLAYED::crosspromo_type crossPromoType,
                                          Custom customEventProperties = {});
  // Goes on with the session that is there; its type counts then.
  static void LogCrossPromoOpenedEvent(std::optional<CROSSPROMO_OPENED::crosspromo_type> crossPromoType = {},
                                       Custom customEventProperties = {});
  // Needs a session that LogCrossPromoDisplayedEvent or LogCrossPromoOpenedEvent has begun.
  // Without a product or a tile coordinate the matching properties are sent as null. The product
  // is only read during the call, so the pointer need not outlive it.
  static void LogCrossPromoScreenDisplayEvent(CROSSPROMO_SCREEN_DISPLAY::screen_current screen,
                                              CROSSPROMO_SCREEN_DISPLAY::screen_previous_nav_action action,
                                              const ShowcaseProduct* product = nullptr,
                                              std::optional<std::pair<float, float>> tileCoordinate = {},
                                              Custom customEventProperties = {});
  // Takes the product by reference because this event can't do without one, unlike the screen
  // display.
  static void LogCrossPromoRedirectedEvent(const ShowcaseProduct& product, Custom customEventProperties = {});
  // Ends the session, so a later screen or redirect call does nothing until a new one begins.
  static void LogCrossPromoClosedEvent(Custom customEventProperties = {});

  // --- Account, shop, content and others
  static void LogCreateQuenlorNetAccountEvent(bool isEmailOptIn, Custom customEventProperties = {});
  // Only the path is given here; the outcome goes to LogConnectQuenlorNetStopEvent.
  static void LogConnectQuenlorNetStartEvent(const OptionalText& connectPath, Custom customEventProperties = {});
  // Success and the error are separate arguments, and nothing in the signature keeps them in
  // agreement; lastError may stay empty.
  static void LogConnectQuenlorNetStopEvent(bool isSigninComplete, const OptionalText& lastError, bool resetPassword,
                                            Custom customEventProperties = {});
  // Leave the age empty when it is unknown; 0 would be an age like any other.
  static void LogSocialNetworkConnectEvent(const OptionalText& socialNetworkName, Number age,
                                           const OptionalText& gender, Custom customEventProperties = {});
  // The share type comes before the network, while the two neighbouring social events begin with
  // the network.
  static void LogSocialNetworkShareEvent(const OptionalText& shareType, const OptionalText& socialNetworkName,
                                         Custom customEventProperties = {});
  static void LogSocialNetworkQuenlorRedirectedEvent(const OptionalText& socialNetworkName,
                                                     Custom customEventProperties = {});
  static void LogShopStartEvent(const OptionalText& entryPoint, const OptionalText& itemId,
                                Custom customEventProperties = {});
  static void LogShopStopEvent(Custom customEventProperties = {});
  // Also without a shop session.
  static void LogShopItemFocusEvent(const OptionalText& itemId, float itemPrice, const OptionalText& itemCurrency,
                                    int32_t itemQuantity, bool itemView, bool itemPurchase,
                                    bool itemPurchaseConfirmedUser, bool itemPurchaseConfirmedFirstParty,
                                    const OptionalText& transactionBackendId,
                                    const OptionalText& transactionFirstPartyId, Custom customEventProperties = {});
  // The content is named only here; LogContentDlStopEvent has no argument for it.
  static void LogContentDlStartEvent(const OptionalText& dlContentId, Custom customEventProperties = {});
  // Completion is told twice, by the flag and by the reason, and the signature does not tie them
  // together: pass true with completed, and false with aborted_by_user or network_issue.
  static void LogContentDlStopEvent(bool dlIsComplete, CONTENT_DL_STOP::dl_end_reason dlEndReason,
                                    Custom customEventProperties = {});
  static void LogContentUnlockEvent(const OptionalText& contentId, const OptionalText& contentType,
                                    const OptionalText& unlockReason, Custom customEventProperties = {});
  // Two booleans stand side by side: whether the ad could be skipped, then whether it was.
  static void LogAdDisplayEvent(const OptionalText& adType, bool isSkippable, bool isSkipped, int32_t timeSec,
                                const OptionalText& adTrigger, const OptionalText& contextId,
                                Custom customEventProperties = {});
  static void LogMilestoneEvent(const OptionalText& milestoneType, const OptionalText& milestoneValue,
                                Custom customEventProperties = {});
  static void LogAchievementUnlockEvent(const OptionalText& achievementId, Custom customEventProperties = {});
  static void LogFriendManagementEvent(const OptionalText& action, const OptionalText& friendUserId,
                                       int32_t friendCount, Custom customEventProperties = {});
  // The old value comes before the new one. Both are texts, so a number or a switch has to be
  // formatted by the caller.
  static void LogSettingChangeEvent(const OptionalText& setting, const OptionalText& valueOld,
                                    const OptionalText& valueNew, Custom customEventProperties = {});
  static void LogInstallSourceEvent(const OptionalText& source, Custom customEventProperties = {});
  // The error message may be empty, for support that is opened without a preceding error.
  static void LogCustomerSupportDisplayedEvent(const OptionalText& openPath, const OptionalText& errorMessage,
                                               Custom customEventProperties = {});
};

}  // namespace Tessivar
