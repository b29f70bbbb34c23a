#pragma once

#include <functional>

#include "foundation/screen/LocalizedText.h"
#include "online/OnlineGameSetupDataModel.h"
#include "ui/StatusWidgets.h"

namespace Tessivar {

// Asks who may watch a game, and whether they see the players' cards. Nobody may when the game can go on for long.
class ObserversPopup : public Engine::Component {
 public:
  using ObserversType = OnlineGameSetupDataModel::ObserversType;
  using ObservedContentType = OnlineGameSetupDataModel::ObservedContentType;
  using Completion = std::function<void(ObserversType observers, ObservedContentType observedContent)>;

  // Called back once, when the popup is gone. Times are in seconds.
  void Init(ObserversType observers, ObservedContentType observedContent, int32_t timeout,
            int32_t observabilityTimeoutLimit, Completion completion);
  // What buttons and indicators call it: "none", "all_public", "buddies_private"...
  static std::string StatusOf(ObserversType observers, ObservedContentType observedContent);
  void Describe(Engine::Fields& fields) override;

 private:
  struct Choice {
    ObserversType observers = ObserversType::None;
    ObservedContentType observedContent = ObservedContentType::PublicData;
  };
  void Choose(ObserversType observers);
  void OnNoneButtonClicked() { Choose(ObserversType::None); }
  void OnBuddiesButtonClicked() { Choose(ObserversType::Buddies); }
  void OnAllButtonClicked() { Choose(ObserversType::All); }
  void OnObservedContentButtonClicked();
  void OnOkButtonClicked() { Dismiss(_choice); }
  // All stays as it was.
  void OnBackClicked() { Dismiss(_initialChoice); }
  void UpdateUI();
  void Dismiss(Choice choice);

  Engine::Ref<StatusButton> _noneButton, _buddiesButton, _allButton, _observedContentButton;
  Engine::Ref<LocalizedText> _notObservableLabel;
  Completion _completion;
  Choice _initialChoice, _choice;
  int32_t _timeout = 0, _observabilityTimeoutLimit = 0;
};

}  // namespace Tessivar
