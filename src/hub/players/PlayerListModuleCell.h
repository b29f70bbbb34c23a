#pragma once

#include <functional>
#include <vector>

#include "engine/text/Label.h"
#include "engine/widgets/Button.h"
#include "foundation/screen/LocalizedText.h"
#include "hub/AccountAvatar.h"
#include "hub/players/PlayerLinks.h"
#include "hub/players/PresenceUI.h"
#include "ui/TableView.h"

namespace Tessivar {

class PlayersListsContentController;

// Shows one player.
class IPlayerCell {
 public:
  using Player = com::velmarch::Player;
  using PickHandler = std::function<void(const Player&)>;  // none: he can't be picked

  virtual ~IPlayerCell() = default;
  virtual void SetData(const Player& player, LinkWithPlayer linkWithPlayer, PickHandler pickPlayerHandler) = 0;
  virtual void SetOwnerOfThisGame(bool state) = 0;
};

// All that is known of a player, as far as its template has places for it.
class PlayerListModuleCell : public TableViewCell, public IPlayerCell {
 public:
  // None before it shows one.
  const com::velmarch::Player* Player() const { return _hasPlayer ? &_player : nullptr; }
  void SetData(const com::velmarch::Player& player, LinkWithPlayer linkWithPlayer,
               PickHandler pickPlayerHandler) override;
  void SetOwnerOfThisGame(bool state) final;
  void OnPickPlayerButtonClicked();
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnUpdate() override;
  void OnDisabled() override;

 private:
  void ShowAvatar();
  void ShowKarma();
  void ShowNumbers();
  void ShowLink(LinkWithPlayer linkWithPlayer);

  Engine::Ref<Engine::Label> _playerName, _rankText, _scoreText;
  Engine::Ref<LocalizedText> _gameCountText;
  std::string _gameCountKey;                   // of a sentence with the number; without one it stands alone
  Engine::Ref<Engine::Object> _numbersObject;  // hidden for a player of whom only the name is known
  Engine::Ref<Engine::Image> _avatarImage, _karmaImage, _linkWithCurrentPlayerImage, _ownerOfThisGameImage;
  Engine::Ref<Engine::Button> _pickPlayerButton;
  Engine::Ref<PresenceUI> _presenceSystem;
  Engine::Sprite _linkDefaultSprite, _linkBuddySprite, _linkIgnoredSprite;

  com::velmarch::Player _player;
  bool _hasPlayer = false, _isOwnerOfThisGame = false;
  AccountAvatar _avatar;
  std::optional<double> _avatarTime;  // when it will be asked for
  Engine::Sprite _avatarStandIn;      // until the picture is there
  PickHandler _pickPlayerAction;
};

// A row: pressing it opens the player's card, and it looks different as long as that is open.
class PlayerListModulePlayerListCell : public PlayerListModuleCell {
 public:
  void SetData(const com::velmarch::Player& player, LinkWithPlayer linkWithPlayer,
               PickHandler pickPlayerHandler) override;
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnEnabled() override;
  void OnUpdate() override;

 private:
  // A part that has another colour while the card is open.
  struct Ink {
    Engine::Ref<Engine::Graphic> graphic;
    Engine::Color chosen, normal;
    void Describe(Engine::Fields& fields);
  };
  void OpenCard();

  Engine::Ref<Engine::Button> _cellButton, _linkButton;
  Engine::Ref<Engine::Object> _chosenObject;
  std::vector<Ink> _inks;
  Engine::Ref<PlayersListsContentController> _controller;
};

class PlayerListModulePlayerSearchCell : public PlayerListModulePlayerListCell {};

}  // namespace Tessivar
