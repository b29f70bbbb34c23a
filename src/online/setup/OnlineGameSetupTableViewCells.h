#pragma once

#include <optional>
#include <vector>

#include "engine/drawing/Image.h"
#include "engine/text/Label.h"
#include "hub/AccountAvatar.h"
#include "rules/PlayerDescriptor.h"
#include "server/Protocol.h"
#include "ui/StatusWidgets.h"
#include "ui/TableView.h"

namespace Tessivar {

// What stands above all lists, and above each.
class OnlineGameSetupHeadTableViewCell : public TableViewCell {};
class OnlineGameSetupTitleResumeTableViewCell : public TableViewCell {};
class OnlineGameSetupTitleJoinTableViewCell : public TableViewCell {};

// An online game in a list. A stranger may have written whatever it shows.
class OnlineGameSetupJoinTableViewCell : public TableViewCell {
 public:
  using OnlinePlayers = google::protobuf::RepeatedPtrField<com::velmarch::Player>;

  void Setup(const async::GameConfiguration& configuration, const OnlinePlayers& players, bool myTurn,
             bool invitationPending);
  void Select() { _background->SetColor(_selectedColor); }
  void Deselect() { _background->SetColor(_defaultColor); }
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnUpdate() override;

 private:
  // Who sits on a seat.
  struct PlayerAvatar {
    Engine::Ref<Engine::Image> image;
    Engine::Ref<Engine::Object> taken, free;
    AccountAvatar picture;
    int32_t accountId = 0;  // whose picture it shows; 0 for a computer's player
    bool isPictureMissing = false;
    void Describe(Engine::Fields& fields);
    void Show(const RulesEngine::PlayerDescriptor& player);
  };
  void SetupPlayable(const async::GameConfiguration& configuration, const OnlinePlayers& players, bool myTurn);
  void ShowPlayers(const async::GameConfiguration& configuration, const OnlinePlayers& players);

  Engine::Ref<Engine::Image> _background;
  Engine::Color _defaultColor, _selectedColor;
  Engine::Ref<Engine::Object> _deactivationTransform;  // its children are for games that can be played here
  Engine::Ref<Engine::Label> _gameNameLabel, _descriptionLabel;
  std::vector<PlayerAvatar> _playerAvatarImages;  // by seat
  Engine::Ref<Engine::Object> _protectedByPasswordObject, _yourTurnObject, _pendingInvitationObject;
  Engine::Ref<StatusButton> _rankButton, _karmaButton, _hotSwapButton, _observationButton;
  std::optional<double> _pictureTime;  // when missing pictures will be asked for
};

}  // namespace Tessivar
