/*
 * Defines the enumerations for event values and, below them, the table of names for each. A logger
 * takes the enumeration as an argument; Value in EventSender.h or the logger itself turns it into
 * its name, and that text is what the event carries. The structs are mere scopes named after
 * events, so that equal names such as launch_method can have different values. A new enumerator
 * needs a row in its table too, and changing a text there changes the data sent.
 */
#pragma once

#include <cstdint>

#include "engine/core/EnumNames.h"

// The values that events may have under keys with a fixed set of them. They are sent by name.
namespace Tessivar {

// AnalyticsManager.cpp writes these same words as plain text, in EventProperties and
// ConnectionType, so a change here does not reach them by itself.
struct HEADER {
  enum class environment : int32_t { dev, prod };
  enum class connection_type : int32_t { carrier_data_network, local_area_network, no_connection };
};

// A different type from TABLE_START::launch_method, though the name is the same; the two can't be
// mixed up in a call.
struct APP_BOOT {
  enum class launch_method : int32_t { boot, resume, notification };
};

// The tables borrow this obs_access through aliases. An alias is the same type, so one value fits
// both match and table events, and the single name table below serves them all.
struct MATCH_START {
  enum class obs_access : int32_t { friends_only, everyone };
};

// Has no value for a match without a result; LogMatchStopEvent takes an optional for that.
struct MATCH_STOP {
  enum class player_result : int32_t { victory, defeat, draw };
  using obs_access = MATCH_START::obs_access;
};

// Only obs_access is shared with the match; the ways to launch are the table's own.
struct TABLE_START {
  enum class launch_method : int32_t { create, create_automatch, join, invite_received };
  using obs_access = MATCH_START::obs_access;
};

struct TABLE_STOP {
  using obs_access = MATCH_START::obs_access;
};

// The status tells how one step ended. Whether the whole tutorial is complete is a separate
// argument of LogTutorialStepEvent.
struct TUTORIAL_STEP {
  enum class step_status : int32_t { completed, failed, quit };
};

// Lacks more_games, which only an opening can have. Its numbers therefore differ from those of
// CROSSPROMO_OPENED: banner is 1 here and interstitial is 1 there, so a cast between the two would
// change the meaning. The session keeps the name instead, which is the same in both.
struct CROSSPROMO_DISPLAYED {
  enum class crosspromo_type : int32_t { interstitial, banner };
};

// The widest set of types, so the later events of a session alias this one. Of these, only
// interstitial makes LogCrossPromoOpenedEvent report is_automatic as true.
struct CROSSPROMO_OPENED {
  enum class crosspromo_type : int32_t { more_games, interstitial, banner };
};

// The screen, the action that led to it and what it showed. Two of the screens, interstitial and
// banner, have the same names as promotion types but are separate values.
struct CROSSPROMO_SCREEN_DISPLAY {
  enum class screen_current : int32_t { more_games, game_detail, zoom_image, interstitial, banner };
  // The four click_filter values also choose the session's category in CategoryOf; the others
  // leave it as it was.
  enum class screen_previous_nav_action : int32_t {
    automatic,
    click_image,
    click_banner,
    click_tile,
    click_learn_more,
    click_close,
    click_board_game,
    click_back,
    click_filter_featured,
    click_filter_gamer,
    click_filter_family,
    click_filter_boardgame
  };
  // CategoryOf returns these words as text rather than through this type, so the two places have
  // to agree.
  enum class more_game_category : int32_t { featured, family, advanced, tabletop };
  // The same two words that TypeOf in CrossPromoEvents.cpp returns as text.
  enum class game_detail_product_type : int32_t { digital, boardgame };
  using crosspromo_type = CROSSPROMO_OPENED::crosspromo_type;
};

struct CROSSPROMO_REDIRECTED {
  using crosspromo_type = CROSSPROMO_OPENED::crosspromo_type;
  using more_game_category = CROSSPROMO_SCREEN_DISPLAY::more_game_category;
  using product_type = CROSSPROMO_SCREEN_DISPLAY::game_detail_product_type;
};

struct CROSSPROMO_CLOSED {
  using crosspromo_type = CROSSPROMO_OPENED::crosspromo_type;
};

// Completed is a reason as well, so a stop event has one even when nothing went wrong.
struct CONTENT_DL_STOP {
  enum class dl_end_reason : int32_t { completed, aborted_by_user, network_issue };
};

}  // namespace Tessivar

// The specializations stand outside Tessivar because a template of Engine can only be specialized
// in a namespace that encloses it. Each must be seen before its names are first used, which is why
// they share the header with the enumerations.
template <>
struct Engine::EnumNames<Tessivar::APP_BOOT::launch_method> {
  using E = Tessivar::APP_BOOT::launch_method;
  static constexpr std::pair<std::string_view, E> kNames[] = {
      {"boot", E::boot}, {"resume", E::resume}, {"notification", E::notification}};
};

// Also covers the obs_access of MATCH_STOP, TABLE_START and TABLE_STOP. A second specialization
// for one of those aliases would be a redefinition.
template <>
struct Engine::EnumNames<Tessivar::MATCH_START::obs_access> {
  using E = Tessivar::MATCH_START::obs_access;
  static constexpr std::pair<std::string_view, E> kNames[] = {{"friends_only", E::friends_only},
                                                              {"everyone", E::everyone}};
};

template <>
struct Engine::EnumNames<Tessivar::MATCH_STOP::player_result> {
  using E = Tessivar::MATCH_STOP::player_result;
  static constexpr std::pair<std::string_view, E> kNames[] = {
      {"victory", E::victory}, {"defeat", E::defeat}, {"draw", E::draw}};
};

template <>
struct Engine::EnumNames<Tessivar::TABLE_START::launch_method> {
  using E = Tessivar::TABLE_START::launch_method;
  static constexpr std::pair<std::string_view, E> kNames[] = {{"create", E::create},
                                                              {"create_automatch", E::create_automatch},
                                                              {"join", E::join},
                                                              {"invite_received", E::invite_received}};
};

template <>
struct Engine::EnumNames<Tessivar::TUTORIAL_STEP::step_status> {
  using E = Tessivar::TUTORIAL_STEP::step_status;
  static constexpr std::pair<std::string_view, E> kNames[] = {
      {"completed", E::completed}, {"failed", E::failed}, {"quit", E::quit}};
};

template <>
struct Engine::EnumNames<Tessivar::CROSSPROMO_DISPLAYED::crosspromo_type> {
  using E = Tessivar::CROSSPROMO_DISPLAYED::crosspromo_type;
  static constexpr std::pair<std::string_view, E> kNames[] = {{"interstitial", E::interstitial}, {"banner", E::banner}};
};

// Separate from the table above although two names recur: these are distinct types, and each needs
// its own.
template <>
struct Engine::EnumNames<Tessivar::CROSSPROMO_OPENED::crosspromo_type> {
  using E = Tessivar::CROSSPROMO_OPENED::crosspromo_type;
  static constexpr std::pair<std::string_view, E> kNames[] = {
      {"more_games", E::more_games}, {"interstitial", E::interstitial}, {"banner", E::banner}};
};

template <>
struct Engine::EnumNames<Tessivar::CROSSPROMO_SCREEN_DISPLAY::screen_current> {
  using E = Tessivar::CROSSPROMO_SCREEN_DISPLAY::screen_current;
  static constexpr std::pair<std::string_view, E> kNames[] = {{"more_games", E::more_games},
                                                              {"game_detail", E::game_detail},
                                                              {"zoom_image", E::zoom_image},
                                                              {"interstitial", E::interstitial},
                                                              {"banner", E::banner}};
};

// Each text equals its enumerator, letter for letter. Nothing in the language checks this, so a
// renamed enumerator needs its text looked at as well.
template <>
struct Engine::EnumNames<Tessivar::CROSSPROMO_SCREEN_DISPLAY::screen_previous_nav_action> {
  using E = Tessivar::CROSSPROMO_SCREEN_DISPLAY::screen_previous_nav_action;
  static constexpr std::pair<std::string_view, E> kNames[] = {{"automatic", E::automatic},
                                                              {"click_image", E::click_image},
                                                              {"click_banner", E::click_banner},
                                                              {"click_tile", E::click_tile},
                                                              {"click_learn_more", E::click_learn_more},
                                                              {"click_close", E::click_close},
                                                              {"click_board_game", E::click_board_game},
                                                              {"click_back", E::click_back},
                                                              {"click_filter_featured", E::click_filter_featured},
                                                              {"click_filter_gamer", E::click_filter_gamer},
                                                              {"click_filter_family", E::click_filter_family},
                                                              {"click_filter_boardgame", E::click_filter_boardgame}};
};

// Rows pair a text with a value explicitly, so a text stays with its enumerator even if the
// enumeration is reordered.
template <>
struct Engine::EnumNames<Tessivar::CROSSPROMO_SCREEN_DISPLAY::more_game_category> {
  using E = Tessivar::CROSSPROMO_SCREEN_DISPLAY::more_game_category;
  static constexpr std::pair<std::string_view, E> kNames[] = {
      {"featured", E::featured}, {"family", E::family}, {"advanced", E::advanced}, {"tabletop", E::tabletop}};
};

template <>
struct Engine::EnumNames<Tessivar::CROSSPROMO_SCREEN_DISPLAY::game_detail_product_type> {
  using E = Tessivar::CROSSPROMO_SCREEN_DISPLAY::game_detail_product_type;
  static constexpr std::pair<std::string_view, E> kNames[] = {{"digital", E::digital}, {"boardgame", E::boardgame}};
};

template <>
struct Engine::EnumNames<Tessivar::CONTENT_DL_STOP::dl_end_reason> {
  using E = Tessivar::CONTENT_DL_STOP::dl_end_reason;
  static constexpr std::pair<std::string_view, E> kNames[] = {
      {"completed", E::completed}, {"aborted_by_user", E::aborted_by_user}, {"network_issue", E::network_issue}};
};

template <>
struct Engine::EnumNames<Tessivar::HEADER::environment> {
  using E = Tessivar::HEADER::environment;
  static constexpr std::pair<std::string_view, E> kNames[] = {{"dev", E::dev}, {"prod", E::prod}};
};

// These texts match what ConnectionType returns for the connection_type property.
template <>
struct Engine::EnumNames<Tessivar::HEADER::connection_type> {
  using E = Tessivar::HEADER::connection_type;
  static constexpr std::pair<std::string_view, E> kNames[] = {{"carrier_data_network", E::carrier_data_network},
                                                              {"local_area_network", E::local_area_network},
                                                              {"no_connection", E::no_connection}};
};
