/*
 * Finds sprites and colours by player type and player colour in lists that are filled through the
 * Describe methods. Lookups go through Single, which allows for a lacking entry, or Required,
 * which throws. Avatars and portraits prefer a coloured variant and fall back to the plain one.
 * Results are references into the binder's own lists, so they last no longer than those entries.
 * ValidatePlayerAssets logs faulty lists ahead of time, where a lookup would throw at the first
 * one it meets.
 */
#include "screens/application/AssetBinder.h"

#include <stdexcept>

#include "engine/scene/Fields.h"
#include "foundation/QlorLogger.h"

namespace Tessivar {

namespace {

// The single entry whose member has this value, or none.
template <class Entry, class Member, class Value>
const Entry* Single(const std::vector<Entry>& entries, Member member, const Value& value) {
  const Entry* found = nullptr;
  for (auto& entry : entries) {
    if (entry.*member != value) continue;
    // The search goes on after a match just to notice a second one. Two entries for Blue therefore
    // throw instead of letting the first win.
    if (found) throw std::logic_error("Listed twice: " + Engine::NameOf(value));
    found = &entry;
  }
  return found;
}

// For lists without a fallback: a value that isn't listed is an error in the asset and throws.
template <class Entry, class Member, class Value>
const Entry& Required(const std::vector<Entry>& entries, Member member, const Value& value) {
  if (auto* found = Single(entries, member, value)) return *found;
  throw std::logic_error("Not listed: " + Engine::NameOf(value));
}

template <class Entry, class Member>
bool HasDuplicates(const std::vector<Entry>& entries, Member member) {
  for (size_t i = 0; i < entries.size(); ++i) {
    // Compares each entry with those before it, so three entries take three comparisons. An empty
    // list or a single entry has no duplicates.
    for (size_t k = 0; k < i; ++k) {
      if (entries[i].*member == entries[k].*member) return true;
    }
  }
  return false;
}

}  // namespace

void AssetBinder::PlayerAssets::Describe(Engine::Fields& fields) {
  fields("type", type);
  fields("off", offSprite);
  fields("on", onSprite);
  fields("selected", selectedSprite);
  fields("white", whiteSprite);
  fields("portrait", portrait);
}

// Each colour has a player list of its own, with entries of the same form as the plain list.
void AssetBinder::ColoredPlayerAssets::Describe(Engine::Fields& fields) {
  fields("color", color);
  fields("players", playerAssets);
}

// Read twice for a slot, once under "human" and once under "bot".
void AssetBinder::PlayerSlotAssets::PlayerTypeSpecificAssets::Describe(Engine::Fields& fields) {
  fields("background", background);
  fields("overlay", overlay);
  fields("doorLeft", doorLeft);
  fields("doorRight", doorRight);
}

void AssetBinder::PlayerSlotAssets::Describe(Engine::Fields& fields) {
  fields("color", playerColor);
  fields("human", humanSpecificAssets);
  fields("bot", botSpecificAssets);
  fields("glow", GlowingEffectParticlesColor);
  fields("sparks", SparkEffectParticlesColor);
}

void AssetBinder::CommmunityHubAssets::Describe(Engine::Fields& fields) {
  fields("color", playerColor);
  fields("chatBubble", chatBubbleColor);
}

void AssetBinder::MiscellaneousColoredAssets::Describe(Engine::Fields& fields) {
  fields("color", playerColor);
  fields("scoringBall", scoringBall);
  fields("tint", tint);
}

// The texts are the names under which the data is found and differ from the members, such as
// "slots" for _playerSlotAssets. Renaming a member is harmless, changing a text is not.
void AssetBinder::Describe(Engine::Fields& fields) {
  fields("players", playerAssets);
  fields("coloredPlayers", coloredPlayerAssets);
  fields("emptySlotBackground", emptySlotBackground);
  fields("onlineOverlay", onlineOverlay);
  fields("defaultPlayerAvatar", defaultPlayerAvatar);
  fields("slots", _playerSlotAssets);
  fields("defaultChatBubbleColor", defaultChatBubbleColor);
  fields("communityHub", _communityHubAssets);
  fields("miscellaneous", _miscellaneousColoredAssets);
}

const Engine::Sprite& AssetBinder::PlayerSprite(PlayerType type, OptionalColor color, SpriteKind kind) const {
  // Without a colour, or with one that isn't listed, both pointers stay null and the plain list
  // decides.
  auto* ofColor = color ? Single(coloredPlayerAssets, &ColoredPlayerAssets::color, *color) : nullptr;
  auto* colored = ofColor ? Single(ofColor->playerAssets, &PlayerAssets::type, type) : nullptr;
  // An entry whose sprite of this kind is unset counts as lacking. A coloured entry may thus hold
  // a portrait alone and leave the other sprites to the plain entry.
  if (colored && colored->*kind) return colored->*kind;
  return Required(playerAssets, &PlayerAssets::type, type).*kind;
}

const Engine::Sprite& AssetBinder::PlayerAvatarOffSprite(PlayerType type, OptionalColor color) const {
  return PlayerSprite(type, color, &PlayerAssets::offSprite);
}
const Engine::Sprite& AssetBinder::PlayerAvatarOnSprite(PlayerType type, OptionalColor color) const {
  return PlayerSprite(type, color, &PlayerAssets::onSprite);
}
const Engine::Sprite& AssetBinder::PlayerAvatarSelectedSprite(PlayerType type, OptionalColor color) const {
  return PlayerSprite(type, color, &PlayerAssets::selectedSprite);
}
const Engine::Sprite& AssetBinder::PlayerPortraitSprite(PlayerType type, OptionalColor color) const {
  return PlayerSprite(type, color, &PlayerAssets::portrait);
}
// Takes no colour and so looks in the plain list directly.
const Engine::Sprite& AssetBinder::PlayerAvatarWhiteSprite(PlayerType type) const {
  return Required(playerAssets, &PlayerAssets::type, type).whiteSprite;
}

const AssetBinder::PlayerSlotAssets& AssetBinder::PlayerSlotAssetsForColor(ColorType playerColor) const {
  return Required(_playerSlotAssets, &PlayerSlotAssets::playerColor, playerColor);
}

const Engine::Color& AssetBinder::ChatBubbleColor(OptionalColor playerColor) const {
  auto* found = playerColor ? Single(_communityHubAssets, &CommmunityHubAssets::playerColor, *playerColor) : nullptr;
  // No colour and an unlisted colour both end at the default; a colour listed twice still throws
  // in Single.
  return found ? found->chatBubbleColor : defaultChatBubbleColor;
}

const Engine::Sprite& AssetBinder::ScoringBall(ColorType playerColor) const {
  return Required(_miscellaneousColoredAssets, &MiscellaneousColoredAssets::playerColor, playerColor).scoringBall;
}
const Engine::Color& AssetBinder::Tint(ColorType playerColor) const {
  return Required(_miscellaneousColoredAssets, &MiscellaneousColoredAssets::playerColor, playerColor).tint;
}

void AssetBinder::ValidatePlayerAssets(const std::string& assetName) const {
  constexpr auto kDuplicate = " contains at least one duplicate, this is not allowed";
  constexpr auto kIncomplete = ", at least one color is missing or duplicated. All colors must be listed once";
  constexpr size_t kColors = std::size(Engine::EnumNames<ColorType>::kNames);
  // Logs and carries on, so one run reports the problems of several lists.
  auto check = [&assetName](bool isWrong, const std::string& list, const char* problem) {
    if (isWrong) QlorLogger::Error("AssetBinder", assetName + " in " + list + problem);
  };
  check(HasDuplicates(playerAssets, &PlayerAssets::type), "Player Assets", kDuplicate);
  check(HasDuplicates(coloredPlayerAssets, &ColoredPlayerAssets::color), "Colored Player Assets", kDuplicate);
  for (auto& colored : coloredPlayerAssets) {
    check(HasDuplicates(colored.playerAssets, &PlayerAssets::type),
          "Colored Player Assets (" + Engine::NameOf(colored.color) + ")", kDuplicate);
  }
  check(HasDuplicates(_communityHubAssets, &CommmunityHubAssets::playerColor), "Community Hub Assets", kDuplicate);
  // Size and duplicates are checked together because neither is enough alone. With two colours,
  // Blue twice has the right size but a duplicate, and Blue alone has no duplicate but the wrong
  // size. A list that passes both names each colour once.
  check(_communityHubAssets.size() != kColors, "Community Hub Assets", kIncomplete);
  check(HasDuplicates(_miscellaneousColoredAssets, &MiscellaneousColoredAssets::playerColor), "Miscellaneous",
        kDuplicate);
  check(_miscellaneousColoredAssets.size() != kColors, "Miscellaneous", kIncomplete);
}

}  // namespace Tessivar
