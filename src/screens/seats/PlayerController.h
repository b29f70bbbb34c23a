#pragma once

#include <vector>

#include "engine/drawing/ParticleEffect.h"
#include "hub/AccountAvatar.h"
#include "rules/PlayerGameData.h"
#include "screens/seats/PlayerClockController.h"
#include "ui/StatusWidgets.h"

namespace Tessivar {

// A seat at the table: who sits there, with how many points and cards. It grows and glows while its player is to play.
class PlayerController : public Engine::Component {
 public:
  using GameData = RulesEngine::PlayerGameData;

  // Of the person who holds the device.
  bool IsLocalPlayer() const { return _isLocalPlayer; }
  void SetIsLocalPlayer(bool isLocalPlayer);
  void SetDisplayCardsCount(bool displayCardsCount);
  void UpdateCardsCount();
  // Without a player: the seat is empty. The same player keeps the data given first.
  const GameData& PlayerGameData() const { return _playerGameData; }
  void SetPlayerGameData(const GameData& playerGameData);
  bool IsCurrentPlayer() const { return _isCurrentPlayer; }
  void SetIsCurrentPlayer(bool isCurrentPlayer);
  void SetPlayerIndex(int32_t playerIndex);
  // Shows how much time the player has, and whether he is there.
  void SetIsOnline(bool isOnline);

  // Where cards come from and go to.
  Engine::Object& CardControllerOrigin() const { return *_cardControllerOrigin; }
  // Beside the seat: where it is said that the player passes.
  Engine::Object& PassPlace() const { return *_passPlace; }
  PlayerClockController* Clock() const { return _playerClockController.Get(); }
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnEnabled() override;
  void OnStarted() override;
  void OnDisabled() override;

 private:
  struct CardsCountBackground {
    int32_t minimumValue = 0, maximumValue = 0;
    Engine::Sprite background;
    void Describe(Engine::Fields& fields);
  };

  void Init();
  void ShowPlayer();
  void ShowPortrait();
  void ForgetFace();
  void ShowEmptySeat();
  void UpdatePlayerInfo();
  void UpdatePlayerClockAndPresence();
  void UpdatePlayerHighlight();
  void UpdatePresenceSubscription();
  Engine::Routine ScaleTo(float scale);
  Engine::Routine MoveTo(float worldY);

  bool _isLocalPlayer = false, _displayCardsCount = true;
  Engine::Ref<Engine::Label> _playerNameLabel, _scoreLabel, _cardsCountLabel;
  Engine::Ref<Engine::Object> _cardsCountContainer, _cardControllerOrigin, _passPlace, _knot, _infosContainer;
  Engine::Ref<Engine::Image> _cardsCountBackgroundImage, _background, _portrait, _overlay, _avatarOverlay;
  std::vector<CardsCountBackground> _cardsCountBackgrounds;
  std::vector<Engine::Ref<Engine::ParticleEffect>> _glowingEffects;
  Engine::Ref<Engine::ParticleEffect> _sparks;
  Engine::Ref<StatusObject> _presenceStatusIndicator;
  Engine::Ref<PlayerClockController> _playerClockController;
  Engine::Ref<Engine::Object> _regularYPos, _highlightedYPos;
  float _highlightedScale = 1.1f, _highlighAnimationSpeed = 3.5f;

  GameData _playerGameData;
  bool _isCurrentPlayer = false, _isOnline = false;
  Engine::Subscription _presenceSubscription;
  int32_t _playerIndex = -1;
  Engine::RoutineHandle _scaleRoutine, _positionRoutine;
  AccountAvatar _accountAvatar;
  // Whose portrait is shown: his kind, his colour and his account.
  struct Face {
    RulesEngine::PlayerDescriptor::PlayerType type;
    PlayerColor::ColorType color;
    int32_t account;
    bool operator==(const Face&) const = default;
  };
  std::optional<Face> _face;
};

}  // namespace Tessivar
