/*
 * Fills one row of a player table from values that its caller has worked out: avatar, name, score,
 * clock and two marks. Setup sets each part anew on every call, shown or hidden, so a row can be
 * used again for another seat. Colours come from the asset binder by seat colour, except for the
 * player whose turn it is.
 */
#include "online/setup/OnlineGameDetailsPlayerTableViewCell.h"

#include "engine/scene/Fields.h"
#include "foundation/screen/LocalizedText.h"
#include "hub/SignedInServer.h"
#include "screens/application/TessivarApplicationDelegate.h"

namespace Tessivar {

namespace {

// The text is set even if the mark is hidden.
void ShowMark(Engine::Object& mark, bool isShown, const char* text) {
  mark.SetActive(isShown);
  mark.FindInChildren<LocalizedText>(true)->SetKey(text);
}

}  // namespace

void OnlineGameDetailsPlayerTableViewCell::Describe(Engine::Fields& fields) {
  fields("avatar", _playerAvatarIndicator);
  fields("background", _background);
  fields("name", _playerNameLabel);
  fields("scoreContainer", _scoreContainer);
  fields("score", _scoreLabel);
  fields("clock", _playerClockController);
  fields("turn", _itsYourTurnIndicator);
  fields("invitation", _waitingInvitationIndicator);
  fields("activeColor", _activeColor);
  fields("activeInk", _activeInk);
}

// The marks speak to the user on his own seat, and about the others on theirs.
void OnlineGameDetailsPlayerTableViewCell::Setup(const RulesEngine::PlayerDescriptor& playerDescriptor,
                                                 const PlayerColor& color, int32_t score, int32_t remainingTime,
                                                 bool yourTurn, bool waitingInvitation) {
  auto type = playerDescriptor.PublicType();
  // Nobody sits here yet, so a text for a free seat stands in for the nickname.
  bool isFree = type == RulesEngine::PlayerDescriptor::PlayerType::Unknown;
  _playerAvatarIndicator->Setup(type, color, playerDescriptor.QuenlorId());
  _playerNameLabel->SetText(isFree ? Text("OnlineSetup.Free") : playerDescriptor.Nickname());
  auto& binder = *TessivarApplicationDelegate::Instance()->assetBinder;
  // In spite of its name, yourTurn is true for whichever player is to move, not just for the user.
  _playerNameLabel->SetColor(yourTurn ? _activeInk : binder.Tint(color.Type()));
  _background->SetColor(yourTurn ? _activeColor : binder.ChatBubbleColor(color.Type()));

  // 0 is a real score and is shown; -1 hides the container, whatever the label says.
  _scoreContainer->SetActive(score >= 0);
  _scoreLabel->SetText(std::to_string(score));
  _playerClockController->Owner().SetActive(remainingTime >= 0);
  _playerClockController->SetRemainingSeconds(remainingTime);
  // The other clocks show their time standing still.
  _playerClockController->SetIsCountingDown(yourTurn);

  bool isUser = playerDescriptor.QuenlorId() == SignedInServer::PlayerId();
  ShowMark(*_itsYourTurnIndicator, yourTurn, isUser ? "OnlineDetails.YourTurn" : "OnlineDetails.TheirTurn");
  ShowMark(*_waitingInvitationIndicator, waitingInvitation,
           isUser ? "OnlineDetails.Invitation" : "OnlineDetails.NoAnswer");
}

}  // namespace Tessivar
