/*
 * Fills one row by way of the shared row's SetData, then sets its ownership mark, friend sign and
 * language flag from the same player and link.
 */
#include "hub/players/PlayerListModulePlayerListCellTsvr.h"

#include "engine/scene/Fields.h"
#include "server/OstrelayHelper.h"

namespace Tessivar {

void PlayerListModulePlayerListCellTsvr::Describe(Engine::Fields& fields) {
  PlayerListModulePlayerListCell::Describe(fields);
  fields("flagStatusObject", _flagStatusObject);
  fields("buddyIndicatorObject", _buddyIndicatorObject);
}

void PlayerListModulePlayerListCellTsvr::SetData(const com::velmarch::Player& player, LinkWithPlayer linkWithPlayer,
                                                 PickHandler pickPlayerHandler) {
  PlayerListModulePlayerListCell::SetData(player, linkWithPlayer, std::move(pickPlayerHandler));
  SetOwnerOfThisGame(OstrelayHelper::OwnThisGame(player));
  if (_buddyIndicatorObject) _buddyIndicatorObject->SetActive(linkWithPlayer == LinkWithPlayer::Buddy);
  constexpr int32_t kLastLanguage = 4;
  // A language outside 0 to 4 falls back to status "0": 4 gives "4", while 5 and -1 both give "0".
  bool isKnown = player.language() >= 0 && player.language() <= kLastLanguage;
  if (_flagStatusObject) _flagStatusObject->SetStatus(std::to_string(isKnown ? player.language() : 0));
}

}  // namespace Tessivar
