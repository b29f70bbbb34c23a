/*
 * Reports the life of a cross-promotion session: displayed, opened, screens shown, redirected,
 * closed. All calls share one CrossPromoAnalyticsContext held by the manager, which carries the
 * session id, type, screen history and chosen category from event to event. Displaying makes a new
 * context, opening continues it or makes one, and closing removes it. Apart from displaying and
 * opening with a type, a call without a context sends nothing.
 */
#include <fmt/format.h>

#include "analytics/AnalyticsEvents.h"
#include "analytics/EventSender.h"
#include "webservices/ShowcaseProduct.h"

namespace Tessivar {

namespace {

using NavAction = CROSSPROMO_SCREEN_DISPLAY::screen_previous_nav_action;

// A product with a digital shop address counts as "digital", any other as "boardgame".
const char* TypeOf(const ShowcaseProduct& product) { return product.ShopDigitalUrl ? "digital" : "boardgame"; }

// The category that a filter chooses; none for any other action.
OptionalText CategoryOf(NavAction action) {
  // The filter's name and the category differ for two of them: gamer gives "advanced" and
  // boardgame gives "tabletop".
  switch (action) {
    case NavAction::click_filter_featured:
      return "featured";
    case NavAction::click_filter_gamer:
      return "advanced";
    case NavAction::click_filter_family:
      return "family";
    case NavAction::click_filter_boardgame:
      return "tabletop";
    default:
      return {};
  }
}

}  // namespace

void AnalyticsEvents::LogCrossPromoDisplayedEvent(const std::vector<ShowcaseProduct>& products,
                                                  CROSSPROMO_DISPLAYED::crosspromo_type crossPromoType, Custom custom) {
  auto* manager = Manager();
  if (!manager) return;
  // A session still there, such as one shown but never opened, is replaced, and the manager
  // reports the duplicate.
  auto& session = manager->AddContext(std::make_unique<CrossPromoAnalyticsContext>(Engine::NameOf(crossPromoType)));
  std::string ids, names;
  for (auto& product : products) {
    // The loop variable is a reference, so its address tells whether this is the first product.
    // Ids 12 and 7 give "12,7"; an empty list gives empty texts.
    const char* separator = &product == &products.front() ? "" : ",";
    ids += separator + std::to_string(product.Id);
    names += separator + product.Name;
  }
  Send(*manager, "CROSSPROMO_DISPLAYED",
       {{"crosspromo_session_id", session.CrossPromoSessionId},
        {"api_version", session.ApiVersion()},
        {"crosspromo_type", session.CrossPromoType},
        {"product_id", ids},
        {"product_name", names}},
       custom);
}

void AnalyticsEvents::LogCrossPromoOpenedEvent(std::optional<CROSSPROMO_OPENED::crosspromo_type> crossPromoType,
                                               Custom custom) {
  auto* manager = Manager();
  if (!manager) return;
  // HasContext is asked because GetContext would log an error for what is a normal case here.
  // Without a session and without a type there is nothing to open.
  if (!manager->HasContext<CrossPromoAnalyticsContext>()) {
    if (!crossPromoType) return;
    manager->AddContext(std::make_unique<CrossPromoAnalyticsContext>(Engine::NameOf(*crossPromoType)));
  }
  // Can't be null: the context was there or has just been added.
  auto& session = *manager->GetContext<CrossPromoAnalyticsContext>();
  Send(*manager, "CROSSPROMO_OPENED",
       {{"crosspromo_session_id", session.CrossPromoSessionId},
        {"api_version", session.ApiVersion()},
        {"crosspromo_type", session.CrossPromoType},
        {"is_automatic", session.CrossPromoType == "interstitial"}},
       custom);
  // Keeps LogCrossPromoScreenDisplayEvent from sending the opening again, and allows
  // LogCrossPromoClosedEvent to end the session.
  session.CrossPromoOpenedEventLogged = true;
}

void AnalyticsEvents::LogCrossPromoScreenDisplayEvent(CROSSPROMO_SCREEN_DISPLAY::screen_current screen,
                                                      NavAction action, const ShowcaseProduct* product,
                                                      std::optional<std::pair<float, float>> tileCoordinate,
                                                      Custom custom) {
  auto* manager = Manager();
  auto* session = manager ? manager->GetContext<CrossPromoAnalyticsContext>() : nullptr;
  if (!session) return;
  // The opening has to precede the first screen. No type is needed as the session exists, and
  // opening does not replace it, so the pointer stays valid. The custom properties go with the
  // screen event only.
  if (!session->CrossPromoOpenedEventLogged) LogCrossPromoOpenedEvent();
  // Set before the properties are read below, so that they describe this display.
  session->SetScreenCurrent(Engine::NameOf(screen));
  // Any other action leaves the category alone: after click_filter_gamer, a click_tile and a
  // redirect still report "advanced".
  if (auto category = CategoryOf(action)) session->MoreGameCategory = category;

  // What stays empty here is sent as null, so the keys are present in each screen event.
  OptionalText productId, productName, productType, tileSize, tilePosition;
  if (product) {
    productId = std::to_string(product->Id);
    productName = product->Name;
    productType = TypeOf(*product);
    tileSize = fmt::format("{}x{}", product->Tile.Width, product->Tile.Height);
  }
  // Coordinates 1.5 and 2.5 give "1.5-2.5".
  if (tileCoordinate) tilePosition = fmt::format("{}-{}", tileCoordinate->first, tileCoordinate->second);
  Send(*manager, "CROSSPROMO_SCREEN_DISPLAY",
       {{"crosspromo_session_id", session->CrossPromoSessionId},
        {"crosspromo_type", session->CrossPromoType},
        {"screen_count", session->ScreenCount},
        {"screen_current", session->ScreenCurrent()},
        {"screen_previous", session->ScreenPrevious},
        {"screen_previous_time_sec", session->ScreenPreviousTime},
        {"screen_previous_nav_action", action},
        {"more_game_category", session->MoreGameCategory},
        {"game_detail_product_id", productId},
        {"game_detail_product_name", productName},
        {"game_detail_product_type", productType},
        {"clicked_crosspromo_tile_size", tileSize},
        {"clicked_crosspromo_tile_position_xy", tilePosition}},
       custom);
}

void AnalyticsEvents::LogCrossPromoRedirectedEvent(const ShowcaseProduct& product, Custom custom) {
  auto* manager = Manager();
  auto* session = manager ? manager->GetContext<CrossPromoAnalyticsContext>() : nullptr;
  if (!session) return;
  Send(*manager, "CROSSPROMO_REDIRECTED",
       {{"crosspromo_session_id", session->CrossPromoSessionId},
        {"crosspromo_type", session->CrossPromoType},
        {"more_game_category", session->MoreGameCategory},
        {"product_id", std::to_string(product.Id)},
        {"product_name", product.Name},
        {"product_type", std::string(TypeOf(product))}},
       custom);
}

// Shown but never opened, a session goes on.
void AnalyticsEvents::LogCrossPromoClosedEvent(Custom custom) {
  auto* manager = Manager();
  auto* session = manager ? manager->GetContext<CrossPromoAnalyticsContext>() : nullptr;
  // The context is kept when no opening was logged, so a later opening can go on with it.
  if (!session || !session->CrossPromoOpenedEventLogged) return;
  Send(*manager, "CROSSPROMO_CLOSED",
       {{"crosspromo_session_id", session->CrossPromoSessionId},
        {"crosspromo_type", session->CrossPromoType},
        {"time_active_sec", session->TimeActiveSec()}},
       custom);
  // Comes last, since it destroys the context that session points to.
  manager->RemoveContext<CrossPromoAnalyticsContext>();
}

}  // namespace Tessivar
