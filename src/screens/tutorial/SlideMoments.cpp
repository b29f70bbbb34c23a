/*
 * Decides for some kinds of slides whether their moment has come. Note keeps what a notification
 * said, and CanBeActivate, asked right after it, puts that together with the conditions of the
 * base class.
 */
#include "screens/tutorial/SlideMoments.h"

namespace Tessivar {

void SlideTutorialEndSetAnimation::Subscribe() {
  SlideTutorialGameSet::Subscribe();
  Observe(EndOfSetPopupHiddenNotification::Identifier);
}

void SlideTutorialEndSetAnimation::Note(const Notification& notification) {
  SlideTutorialGameSet::Note(notification);
  if (dynamic_cast<const EndOfSetPopupHiddenNotification*>(&notification)) _animationEnded = true;
}

void SlideTutorialOpen::Subscribe() {
  SlideTutorialGameTime::Subscribe();
  Observe(PlayerDidPlayNotification::identifier);
}

// The controller still has the cards that the player had to beat.
void SlideTutorialOpen::Note(const Notification& notification) {
  SlideTutorialGameTime::Note(notification);
  if (auto* played = dynamic_cast<const PlayerDidPlayNotification*>(&notification))
    _open = !played->Context().GameController()->TableCards();
}

bool SlideTutorialOpen::CanBeActivate() {
  // Cleared before the other conditions are asked, so that an opening counts for this one question
  // and not for a later one.
  bool hasOpened = std::exchange(_open, false);
  return SlideTutorialGameTime::CanBeActivate() && hasOpened;
}

bool SlideTutorialTsvr::CanBeActivate() {
  bool wasPlayed = std::exchange(lastCombinationIsTsvr, false);
  return AfterTsvr::CanBeActivate() && wasPlayed;
}

bool SlideTutorialChainedTsvr::CanBeActivate() {
  // The order matters: the flag is used up only when the other conditions hold. Until then it
  // stays, unless the next play overwrites it.
  return AfterTsvr::CanBeActivate() && std::exchange(lastCombinationIsTsvr, false);
}

}  // namespace Tessivar
