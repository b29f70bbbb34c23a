#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/core/EnumNames.h"
#include "engine/core/Event.h"

namespace Tessivar::RulesEngine {

// Who occupies a seat: a person, a known or a random opponent, or nobody yet.
class PlayerDescriptor {
 public:
  enum class PlayerType : int32_t {
    Unknown = -1,
    Human,
    // Random opponents: one whose identity is shown, one whose identity stays hidden.
    PublicRandom,
    HiddenRandom,
    Buffalo,
    Rooster,
    Dragon,
    Monkey,
    Rat,
    Rabbit,
    Tiger,
    Tutorial
  };

  // Those that random opponents turn out to be.
  static const std::vector<PlayerType> AllowedBotTypes;

  PlayerDescriptor(PlayerType publicType, std::string nickname, int32_t quenlorId);
  // For stored descriptors: a random opponent stays who he was.
  PlayerDescriptor(PlayerType publicType, PlayerType resolvedType, std::string nickname, int32_t quenlorId);
  PlayerDescriptor(const PlayerDescriptor&) = delete;
  PlayerDescriptor& operator=(const PlayerDescriptor&) = delete;

  // The type that everybody is shown. Setting it draws a random opponent anew.
  PlayerType PublicType() const { return _publicType; }
  void SetPublicType(PlayerType publicType);
  // The type that plays.
  PlayerType ResolvedType() const { return _resolvedType; }
  // The type that score displays show.
  PlayerType DisclosedType() const;

  const std::string& Nickname() const { return _nickname; }
  void SetNickname(std::string nickname);
  // The web account: 0 for a person without one, -1 for a bot or an empty seat.
  int32_t QuenlorId() const { return _quenlorId; }
  void SetQuenlorId(int32_t quenlorId) { _quenlorId = quenlorId; }

  bool IsBot() const { return _resolvedType != PlayerType::Unknown && _resolvedType != PlayerType::Human; }
  bool IsOnline() const { return _quenlorId > 0; }
  bool CanPay() const { return _resolvedType != PlayerType::Unknown; }

  // Raised after a new nickname, and whenever the public type is set.
  Engine::Event<PlayerDescriptor*> onPlayerModified;

 private:
  PlayerType _publicType;
  PlayerType _resolvedType;
  int32_t _quenlorId;
  std::string _nickname;
};

}  // namespace Tessivar::RulesEngine

template <>
struct Engine::EnumNames<Tessivar::RulesEngine::PlayerDescriptor::PlayerType> {
  using PlayerType = Tessivar::RulesEngine::PlayerDescriptor::PlayerType;
  static constexpr std::pair<std::string_view, PlayerType> kNames[] = {{"Unknown", PlayerType::Unknown},
                                                                       {"Human", PlayerType::Human},
                                                                       {"PublicRandom", PlayerType::PublicRandom},
                                                                       {"HiddenRandom", PlayerType::HiddenRandom},
                                                                       {"Buffalo", PlayerType::Buffalo},
                                                                       {"Rooster", PlayerType::Rooster},
                                                                       {"Dragon", PlayerType::Dragon},
                                                                       {"Monkey", PlayerType::Monkey},
                                                                       {"Rat", PlayerType::Rat},
                                                                       {"Rabbit", PlayerType::Rabbit},
                                                                       {"Tiger", PlayerType::Tiger},
                                                                       {"Tutorial", PlayerType::Tutorial}};
};
