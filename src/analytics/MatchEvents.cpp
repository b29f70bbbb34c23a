/*
 * Builds the analytics events for app boot, screens, matches, lobbies, tables and tutorial steps,
 * and hands each one to Send together with the manager and the caller's custom values. Facts that
 * outlive a single call sit in context objects held by the manager: a start event adds one, and
 * the matching stop event reads it, sends its values again and then removes it. The order of calls
 * therefore matters, since a match start needs the boot event before it and a stop without its
 * start sends nothing. Without a manager, every method here returns without sending.
 */
#include <fmt/ranges.h>

#include "analytics/AnalyticsEvents.h"
#include "analytics/EventSender.h"

namespace Tessivar {

// Has to come before the match events: LogMatchStartEvent and LogMatchStopEvent look up the
// application context added here to start and stop gameplay, and send nothing without it.
void AnalyticsEvents::LogAppBootEvent(const OptionalText& launchMethod, Custom custom) {
  auto* manager = Manager();
  if (!manager) return;
  manager->AddContext(std::make_unique<ApplicationAnalyticsContext>());
  // An explicit empty object, because a default Properties value would be JSON null instead of a
  // table without entries.
  manager->SetUserProperties(Properties::object());
  Send(*manager, "APP_BOOT", {{"launch_method", launchMethod}}, custom);
}

// The first call creates the screen context, and later calls hand it the new screen through
// SetScreenCurrent. The previous screen, the count and the time in the event are read from that
// context and not from the caller, so the update has to happen before Send.
void AnalyticsEvents::LogScreenDisplayEvent(const OptionalText& screenCurrent, const OptionalText& context,
                                            const OptionalText& screenPreviousNavAction, Custom custom) {
  auto* manager = Manager();
  if (!manager) return;
  if (manager->HasContext<ScreenDisplayAnalyticsContext>()) {
    manager->GetContext<ScreenDisplayAnalyticsContext>()->SetScreenCurrent(screenCurrent);
  } else {
    manager->AddContext(std::make_unique<ScreenDisplayAnalyticsContext>(screenCurrent));
  }
  auto& screens = *manager->GetContext<ScreenDisplayAnalyticsContext>();
  // Kept so that the push and pop events of modal screens can repeat it without being given one.
  screens.Context = context;
  Send(*manager, "SCREEN_DISPLAY",
       {{"screen_previous", screens.ScreenPrevious},
        {"screen_current", screens.ScreenCurrent()},
        {"screen_count", screens.ScreenCount},
        {"context", context},
        {"screen_previous_nav_action", screenPreviousNavAction},
        {"time_screen_previous_sec", screens.ScreenPreviousTime}},
       custom);
}

// A modal screen takes over the context text of the screen it opens on. Before the first screen
// display there is nothing to take over, and no event is sent.
void AnalyticsEvents::LogPushModalScreenDisplayEvent(const OptionalText& screenCurrent,
                                                     const OptionalText& screenPreviousNavAction, Custom custom) {
  auto* manager = Manager();
  auto* screens = manager ? manager->GetContext<ScreenDisplayAnalyticsContext>() : nullptr;
  // The text is passed as a copy, because LogScreenDisplayEvent takes it by reference and assigns
  // to this very field.
  if (screens) LogScreenDisplayEvent(screenCurrent, OptionalText(screens->Context), screenPreviousNavAction, custom);
}

// Closing a modal screen is logged as a new display of the earlier one: if the context holds
// "menu" as ScreenPrevious, "menu" is passed on as the current screen.
void AnalyticsEvents::LogPopModalScreenDisplayEvent(const OptionalText& screenPreviousNavAction, Custom custom) {
  auto* manager = Manager();
  auto* screens = manager ? manager->GetContext<ScreenDisplayAnalyticsContext>() : nullptr;
  if (!screens) return;
  // Both values are copied first, since the called method updates the same context before it
  // builds the event and would otherwise hold references into what it changes.
  LogScreenDisplayEvent(OptionalText(screens->ScreenPrevious), OptionalText(screens->Context), screenPreviousNavAction,
                        custom);
}

// Stores the settings of the match in a context and sends them with MATCH_START, so that
// LogMatchStopEvent can repeat them without asking its caller again. The lobby session, the launch
// method and the player counts go into this event but not into the context.
void AnalyticsEvents::LogMatchStartEvent(
    const OptionalText& matchSessionId, const OptionalText& lobbySessionId, const OptionalText& mode,
    const OptionalText& mapId, const std::optional<std::vector<std::string>>& activatedDlc, int32_t playerCountHuman,
    int32_t playerCountAi, Number playerPlayOrder, const OptionalText& launchMethod, Number playerClockSec,
    const OptionalText& difficulty, bool isOnline, bool isTutorial, Flag isAsynchronous, Flag isPrivate, Flag isRanked,
    Flag isObservable, std::optional<MATCH_START::obs_access> obsAccess, Flag obsShowHiddenInfo, Custom custom) {
  auto* manager = Manager();
  if (!manager) return;
  OptionalText dlc;
  // The list becomes one text: "base" and "sea" are sent as "base,sea". An empty list gives an
  // empty text, while a missing list leaves dlc unset.
  if (activatedDlc) dlc = fmt::format("{}", fmt::join(*activatedDlc, ","));
  manager->AddContext(std::make_unique<MatchAnalyticsContext>(
      matchSessionId, mode, mapId, dlc, playerPlayOrder, playerClockSec, difficulty, isOnline, isTutorial,
      isAsynchronous, isPrivate, isRanked, isObservable, obsAccess, obsShowHiddenInfo));
  auto* application = manager->GetContext<ApplicationAnalyticsContext>();
  // The application context comes from LogAppBootEvent. Without it no gameplay is started and
  // MATCH_START is not sent.
  if (!application) return;
  application->StartGameplay();
  Send(*manager, "MATCH_START",
       {{"match_session_id", matchSessionId},
        {"lobby_session_id", lobbySessionId},
        {"mode", mode},
        {"map_id", mapId},
        {"activated_dlc", dlc},
        {"player_count_human", playerCountHuman},
        {"player_count_ai", playerCountAi},
        {"player_playorder", playerPlayOrder},
        {"launch_method", launchMethod},
        {"player_clock_sec", playerClockSec},
        {"difficulty", difficulty},
        {"is_online", isOnline},
        {"is_tutorial", isTutorial},
        {"is_asynchronous", isAsynchronous},
        {"is_private", isPrivate},
        {"is_ranked", isRanked},
        {"is_observable", isObservable},
        {"obs_access", obsAccess},
        {"obs_show_hidden_info", obsShowHiddenInfo}},
       custom);
}

// The caller supplies what is known only at the end, such as the reason, the result and the turn
// count. The player counts are passed again too, as the context does not hold them.
void AnalyticsEvents::LogMatchStopEvent(int32_t playerCountHuman, int32_t playerCountAi, const OptionalText& endReason,
                                        std::optional<MATCH_STOP::player_result> playerResult, Number turnCount,
                                        Custom custom) {
  auto* manager = Manager();
  auto* match = manager ? manager->GetContext<MatchAnalyticsContext>() : nullptr;
  // Each lookup depends on the one before it, so a null application also covers a missing manager
  // or match, and a single test is enough before all three are used.
  auto* application = match ? manager->GetContext<ApplicationAnalyticsContext>() : nullptr;
  if (!application) return;
  application->StopGameplay();
  Send(*manager, "MATCH_STOP",
       {{"match_session_id", match->MatchSessionId},
        {"mode", match->Mode},
        {"map_id", match->MapId},
        {"activated_dlc", match->ActivatedDlc},
        {"player_count_human", playerCountHuman},
        {"player_count_ai", playerCountAi},
        {"player_playorder", match->PlayerPlayOrder},
        {"time_active_sec", match->TimeActiveSec()},
        {"end_reason", endReason},
        {"player_result", playerResult},
        {"player_clock_sec", match->PlayerClockSec},
        {"difficulty", match->Difficulty},
        {"is_online", match->IsOnline},
        {"is_tutorial", match->IsTutorial},
        {"is_asynchronous", match->IsAsynchronous},
        {"is_private", match->IsPrivate},
        {"is_ranked", match->IsRanked},
        {"is_observable", match->IsObservable},
        {"obs_access", match->ObsAccess},
        {"obs_show_hidden_info", match->ObsShowHiddenInfo},
        {"turn_count", turnCount}},
       custom);
  // Has to follow Send, because match points to the context removed here and the event is built
  // from its fields and its TimeActiveSec. A further stop then needs a new match start.
  manager->RemoveContext<MatchAnalyticsContext>();
}

void AnalyticsEvents::LogLobbyStartEvent(int32_t onlinePlayerCountConnected, int32_t onlinePlayerCountLobbyOrTable,
                                         int32_t onlinePlayerCountTable, int32_t onlinePlayerCountMatch,
                                         int32_t onlineOpenTableCount, int32_t onlineOngoingMatchCount, Custom custom) {
  auto* manager = Manager();
  if (!manager) return;
  // The session id is not a parameter: it is read from the new context, and LogLobbyStopEvent
  // reads it there again, which ties the two events together.
  auto& lobby = manager->AddContext(std::make_unique<LobbyAnalyticsContext>());
  Send(*manager, "LOBBY_START",
       {{"lobby_session_id", lobby.LobbySessionId},
        {"online_player_count_connected", onlinePlayerCountConnected},
        {"online_player_count_lobbyortable", onlinePlayerCountLobbyOrTable},
        {"online_player_count_table", onlinePlayerCountTable},
        {"online_player_count_match", onlinePlayerCountMatch},
        {"online_open_table_count", onlineOpenTableCount},
        {"online_ongoing_match_count", onlineOngoingMatchCount}},
       custom);
}

// Needs the context of LogLobbyStartEvent for the session id and the active time. The online
// counts are not stored there, so the caller gives the current ones.
void AnalyticsEvents::LogLobbyStopEvent(int32_t onlinePlayerCountConnected, int32_t onlinePlayerCountLobbyOrTable,
                                        int32_t onlinePlayerCountTable, int32_t onlinePlayerCountMatch,
                                        int32_t onlineOpenTableCount, int32_t onlineOngoingMatchCount,
                                        const OptionalText& endReason, Custom custom) {
  auto* manager = Manager();
  auto* lobby = manager ? manager->GetContext<LobbyAnalyticsContext>() : nullptr;
  if (!lobby) return;
  Send(*manager, "LOBBY_STOP",
       {{"lobby_session_id", lobby->LobbySessionId},
        {"online_player_count_connected", onlinePlayerCountConnected},
        {"online_player_count_lobbyortable", onlinePlayerCountLobbyOrTable},
        {"online_player_count_table", onlinePlayerCountTable},
        {"online_player_count_match", onlinePlayerCountMatch},
        {"online_open_table_count", onlineOpenTableCount},
        {"online_ongoing_match_count", onlineOngoingMatchCount},
        {"time_active_sec", lobby->TimeActiveSec()},
        {"end_reason", endReason}},
       custom);
  // Only after Send, since lobby is still read while the event is built.
  manager->RemoveContext<LobbyAnalyticsContext>();
}

void AnalyticsEvents::LogTableStartEvent(const OptionalText& lobbySessionId, const OptionalText& matchSessionId,
                                         TABLE_START::launch_method launchMethod, int32_t playerCountSlots,
                                         int32_t playerCountHuman, int32_t playerCountAi, int32_t playerClockSec,
                                         bool isAsynchronous, bool isPrivate, bool isRanked, bool isObservable,
                                         TABLE_START::obs_access obsAccess, bool obsShowHiddenInfo, Custom custom) {
  auto* manager = Manager();
  if (!manager) return;
  // Holds what TABLE_STOP repeats. The lobby session, the launch method and the player and slot
  // counts are left out, so they go only into the event below.
  manager->AddContext(std::make_unique<TableAnalyticsContext>(matchSessionId, playerClockSec, isAsynchronous, isPrivate,
                                                              isRanked, isObservable, obsAccess, obsShowHiddenInfo));
  Send(*manager, "TABLE_START",
       {{"lobby_session_id", lobbySessionId},
        {"match_session_id", matchSessionId},
        {"launch_method", launchMethod},
        {"player_count_slots", playerCountSlots},
        {"player_count_human", playerCountHuman},
        {"player_count_ai", playerCountAi},
        {"player_clock_sec", playerClockSec},
        {"is_asynchronous", isAsynchronous},
        {"is_private", isPrivate},
        {"is_ranked", isRanked},
        {"is_observable", isObservable},
        {"obs_access", obsAccess},
        {"obs_show_hidden_info", obsShowHiddenInfo}},
       custom);
}

// Combines the settings kept since LogTableStartEvent with the counts at the end, which may differ
// from those at the start. If no table context exists, nothing is sent.
void AnalyticsEvents::LogTableStopEvent(const OptionalText& endReason, int32_t playerCountSlots,
                                        int32_t playerCountHuman, int32_t playerCountAi, Custom custom) {
  auto* manager = Manager();
  auto* table = manager ? manager->GetContext<TableAnalyticsContext>() : nullptr;
  if (!table) return;
  Send(*manager, "TABLE_STOP",
       {{"match_session_id", table->MatchSessionId},
        {"end_reason", endReason},
        {"player_count_slots", playerCountSlots},
        {"player_count_human", playerCountHuman},
        {"player_count_ai", playerCountAi},
        {"player_clock_sec", table->PlayerClockSec},
        {"is_asynchronous", table->IsAsynchronous},
        {"is_private", table->IsPrivate},
        {"is_ranked", table->IsRanked},
        {"is_observable", table->IsObservable},
        {"obs_access", table->ObsAccess},
        {"obs_show_hidden_info", table->ObsShowHiddenInfo},
        {"time_active_sec", table->TimeActiveSec()}},
       custom);
  manager->RemoveContext<TableAnalyticsContext>();
}

// Stands alone: no context is kept between steps, so the caller supplies the sequence number and
// the time on the step, and neither is checked here.
void AnalyticsEvents::LogTutorialStepEvent(const OptionalText& stepId, float stepSequenceNumber,
                                           TUTORIAL_STEP::step_status stepStatus, int32_t timeOnStep,
                                           bool isTutoComplete, Custom custom) {
  auto* manager = Manager();
  if (!manager) return;
  Send(*manager, "TUTORIAL_STEP",
       {{"step_id", stepId},
        {"step_sequence_number", stepSequenceNumber},
        {"step_status", stepStatus},
        {"time_on_step", timeOnStep},
        {"is_tuto_complete", isTutoComplete}},
       custom);
}

}  // namespace Tessivar
