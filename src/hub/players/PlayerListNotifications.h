/*
 * Defines the requests that go through the notification center to bring up a list, open a player's
 * card or change a link with a player. Each concrete type passes its fixed name to the base and
 * holds its data in const members, so a receiver can read but not change them. The two link
 * changes share a template and differ in their name and in the kind of origin they accept.
 */
#pragma once

#include <string>
#include <utility>

#include "foundation/Notification.h"
#include "hub/players/PlayerLinks.h"

namespace Tessivar {

// Brings a list to the front, by its module's name.
class ShowPlayerListModuleNotification : public Notification {
 public:
  static constexpr auto kName = "ShowPlayerListModuleNotification";
  explicit ShowPlayerListModuleNotification(std::string moduleName)
      : Notification(kName), _moduleName(std::move(moduleName)) {}
  const std::string& ModuleName() const { return _moduleName; }

 private:
  const std::string _moduleName;
};

// Opens a player's card.
class PlayerOverlayShowPlayerNotification : public Notification {
 public:
  static constexpr auto kName = "PlayerOverlayShowPlayerNotification";
  explicit PlayerOverlayShowPlayerNotification(com::velmarch::Player player)
      : Notification(kName), _player(std::move(player)) {}
  const com::velmarch::Player& Player() const { return _player; }

 private:
  // Held by value, so the request doesn't depend on the sender's list staying as it is.
  const com::velmarch::Player _player;
};

// Asks for a new link with a player, or for the end of one. The origin is told how that went; it may be none.
template <class Interaction>
class LinkModifiedNotification : public Notification {
 public:
  Interaction* Origin() const { return _origin.Get(); }
  const com::velmarch::Player& Player() const { return _player; }
  // True asks for the link, false for its end. Both go out under the same name, so a receiver has
  // to look here to tell them apart.
  bool Add() const { return _add; }

 protected:
  // Protected, so that it is reached through a derived type, which supplies the name.
  LinkModifiedNotification(const char* name, Interaction* origin, com::velmarch::Player player, bool add)
      : Notification(name), _origin(origin), _player(std::move(player)), _add(add) {}

 private:
  const Engine::Ref<Interaction> _origin;
  const com::velmarch::Player _player;
  const bool _add;
};

class BuddyLinkModifiedNotification : public LinkModifiedNotification<IBuddyInteraction> {
 public:
  static constexpr auto kName = "BuddyLinkModifiedNotification";
  BuddyLinkModifiedNotification(IBuddyInteraction* origin, com::velmarch::Player player, bool add)
      : LinkModifiedNotification(kName, origin, std::move(player), add) {}
};

class IgnoredLinkModifiedNotification : public LinkModifiedNotification<IIgnoredInteraction> {
 public:
  static constexpr auto kName = "IgnoredLinkModifiedNotification";
  IgnoredLinkModifiedNotification(IIgnoredInteraction* origin, com::velmarch::Player player, bool add)
      : LinkModifiedNotification(kName, origin, std::move(player), add) {}
};

}  // namespace Tessivar
