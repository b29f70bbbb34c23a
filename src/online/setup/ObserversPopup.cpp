/*
 * Holds two copies of a choice, the one it was opened with and the one being edited, and answers
 * with one of them when it closes. Clicks change the edited copy and redraw the buttons from it
 * through UpdateUI; OK returns that copy and going back returns the first. The caller hears
 * nothing before the popup has closed. Init has to run first, since it sets the choices, the time
 * limit and the completion.
 */
#include "online/setup/ObserversPopup.h"

#include "engine/scene/Fields.h"
#include "ui/DurationFormater.h"
#include "ui/Easing.h"
#include "ui/PopUp.h"

namespace Tessivar {

void ObserversPopup::Describe(Engine::Fields& fields) {
  fields("none", _noneButton);
  fields("buddies", _buddiesButton);
  fields("all", _allButton);
  fields("observedContent", _observedContentButton);
  fields("notObservable", _notObservableLabel);
  fields("OnNoneButtonClicked", &ObserversPopup::OnNoneButtonClicked);
  fields("OnBuddiesButtonClicked", &ObserversPopup::OnBuddiesButtonClicked);
  fields("OnAllButtonClicked", &ObserversPopup::OnAllButtonClicked);
  fields("OnObservedContentButtonClicked", &ObserversPopup::OnObservedContentButtonClicked);
  fields("OnOkButtonClicked", &ObserversPopup::OnOkButtonClicked);
  fields("OnBackClicked", &ObserversPopup::OnBackClicked);
}

std::string ObserversPopup::StatusOf(ObserversType observers, ObservedContentType observedContent) {
  // Without observers it doesn't matter what they would see, so "none" has no ending.
  if (observers == ObserversType::None) return "none";
  return std::string(observers == ObserversType::Buddies ? "buddies" : "all") +
         (observedContent == ObservedContentType::PrivateData ? "_private" : "_public");
}

void ObserversPopup::Init(ObserversType observers, ObservedContentType observedContent, int32_t timeout,
                          int32_t observabilityTimeoutLimit, Completion completion) {
  _initialChoice = _choice = {observers, observedContent};
  _timeout = timeout;
  _observabilityTimeoutLimit = observabilityTimeoutLimit;
  _completion = std::move(completion);
  UpdateUI();
  auto& chosen = observers == ObserversType::None      ? _noneButton
                 : observers == ObserversType::Buddies ? _buddiesButton
                                                       : _allButton;
  // Points out the choice that holds at present.
  StartRoutine(TransformExtension::Bounce(&chosen->Owner(), 1.25f, 0.5f));
}

void ObserversPopup::Choose(ObserversType observers) {
  _choice.observers = observers;
  UpdateUI();
}

void ObserversPopup::OnObservedContentButtonClicked() {
  bool isPublic = _choice.observedContent == ObservedContentType::PublicData;
  _choice.observedContent = isPublic ? ObservedContentType::PrivateData : ObservedContentType::PublicData;
  UpdateUI();
}

void ObserversPopup::UpdateUI() {
  auto statusOf = [this](ObserversType observers) {
    return std::string(_choice.observers == observers ? "selected" : "deselected");
  };
  _noneButton->SetStatus(statusOf(ObserversType::None));
  // The limit itself still counts as observable: with a limit of 600, a timeout of 600 passes and
  // 601 doesn't.
  bool isObservable = _timeout <= _observabilityTimeoutLimit;
  // The button for nobody is not in this list and stays in both cases.
  for (auto& button : {_buddiesButton, _allButton, _observedContentButton}) button->Owner().SetActive(isObservable);
  _notObservableLabel->Owner().SetActive(!isObservable);
  if (!isObservable) {
    return _notObservableLabel->Show("GameSetup.Online.ObserversPopup.NotObservable",
                                     DurationFormater::Format(_observabilityTimeoutLimit, false, 2));
  }
  // Private data means that the cards are hidden. The word is also the ending for the two buttons
  // below, as in "selected_hide_cards".
  std::string content = _choice.observedContent == ObservedContentType::PrivateData ? "hide_cards" : "show_cards";
  _observedContentButton->SetStatus(content);
  _buddiesButton->SetStatus(statusOf(ObserversType::Buddies) + "_" + content);
  _allButton->SetStatus(statusOf(ObserversType::All) + "_" + content);
}

// Of several answers during the fade, the first one counts.
void ObserversPopup::Dismiss(Choice choice) {
  auto* popup = Owner().Find<PopUp>();
  if (popup->IsClosing()) return;
  for (auto& button : {_noneButton, _buddiesButton, _allButton, _observedContentButton}) button->SetInteractable(false);
  // Holds completion and choice by value and is bound to the popup, so it needs nothing of this
  // component when it runs. The completion has been moved away, which is why a second call must
  // stop at IsClosing.
  popup->closed.Subscribe(popup, [completion = std::move(_completion), choice] {
    if (completion) completion(choice.observers, choice.observedContent);
  });
  popup->Close("ObserversPopup");
}

}  // namespace Tessivar
