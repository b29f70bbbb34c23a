/*
 * Chooses from a plan that is rebuilt for every decision. SelectHandToPlay and SelectHandWithM1
 * start the thinking, let ComputeHandsToBePlayed fill _handsToBePlayed weakest first, and then
 * read it: Answer looks from the front for the least hand that fits, Open works from the back.
 * Meanwhile PlayerDidPlay takes the played cards out of _cardsInGameLeft, the set that Masters
 * compares the plan with. Without a plan Open returns an empty hand.
 */
#include "bots/PenguinBot.h"

#include <fmt/format.h>

#include <algorithm>

#include "rules/CombinationRules.h"

namespace Tessivar::RulesEngine {

namespace {

constexpr uint32_t kDangerouslyFewCards = 5;

// The default-constructed iterator marks the end of the set.
std::string TextOf(CardSet cards) { return Deck(CardList(cards.begin(), {})).ToString(); }

std::string TextOf(const std::vector<Hand>& hands) {
  std::string text;
  for (const Hand& hand : hands) text += (text.empty() ? "" : "\n") + hand.ToString();
  return text;
}

}  // namespace

// --- Following the game

void PenguinBot::GameSetDidStart(const IContext&) {
  // All 64 bits are set: every card counts as unseen until it is played or found in the bot's own
  // hand.
  _cardsInGameLeft = CardSet(~uint64_t{0});
  _gameSetDidStart = true;
}

// The bot's own cards leave with its first plan. In a resumed set it may have played before that.
void PenguinBot::PlayerDidPlay(const IContext&, Player* player, const Hand& playedHand, bool) {
  if (player == &Me() && !_gameSetDidStart) return;
  Log(
      [&] {
        return fmt::format("{} removes hand {} played by {} from _cardsInGameLeft {}", Me().Name(),
                           playedHand.ToString(), player->Name(), TextOf(_cardsInGameLeft));
      },
      true);
  _cardsInGameLeft -= playedHand.Set();
}

// Not at the set's start: what the bot gave away in the exchange of cards stays among the unseen ones.
void PenguinBot::ComputeHandsToBePlayed(bool needM1) {
  if (_gameSetDidStart) {
    Log(
        [&] {
          return fmt::format("{} removes his hand {} from _cardsInGameLeft", Me().Name(), Me().Hand().ToString());
        },
        true);
    // This happens once per set. From here on PlayerDidPlay skips the bot's own plays, whose cards
    // are already gone.
    _cardsInGameLeft -= Me().Hand().Set();
    _gameSetDidStart = false;
  }
  Log([&] { return "→ ComputeHandsToBePlayed  " + TextOf(_cardsInGameLeft); }, true);
  HandPlanner planner([this] { return CanContinueThinking(); });
  _handsToBePlayed = planner.Plan(Me().Hand().Set(), needM1);
  LogPath(planner.BestPath());
  Log([&] { return fmt::format("_handsToBePlayed ({})\n{}", _handsToBePlayed.size(), TextOf(_handsToBePlayed)); },
      true);
}

void PenguinBot::LogPath(const std::vector<HandPlanner::Node>& path) const {
  if (!path.empty()) Log([&] { return fmt::format("bestNode score {}", path.back().score); }, true);
  // Counts down without letting the unsigned level wrap: a path of 3 gives 2, 1, 0.
  for (size_t level = path.size(); level-- > 0;) {
    auto& [hand, score] = path[level];
    Log([&] { return fmt::format(" {} {} ({})", level, Hand(hand.cards, hand.kind).ToString(), score); }, true);
  }
}

// --- Deciding

Hand PenguinBot::SelectHandToPlay(const Hand* tableCards, bool nextPlayerHasOneCard) {
  // The planner asks CanContinueThinking while it searches, so the thinking is started before the
  // plan is computed.
  StartThinking();
  ComputeHandsToBePlayed(false);
  Hand selection = tableCards ? Answer(*tableCards, nextPlayerHasOneCard) : Open(nextPlayerHasOneCard);
  Log([&] { return selection.Empty() ? "passes" : "selects " + selection.ToString(); });
  return selection;
}

Hand PenguinBot::SelectHandWithM1() {
  StartThinking();
  ComputeHandsToBePlayed(true);
  // If no plan was found in time, the loop has nothing to look at and the result is an empty hand.
  for (const Hand& hand : _handsToBePlayed) {
    if (hand.Set().Contains(kM1)) return hand;
  }
  return {};
}

Hand PenguinBot::Answer(const Hand& table, bool nextPlayerHasOneCard) const {
  Hand selection;
  for (const Hand& planned : _handsToBePlayed) {
    if (!planned.CanBePlayedOnTopOf(&table)) continue;
    selection = planned;
    Log(
        [&] {
          return fmt::format("founds that {} is the weakest hand in _handsToBePlayed to be played over {}",
                             planned.ToString(), table.ToString());
        },
        true);
    break;
  }
  // With an opponent close to the end, the plan's last hand overrides a weaker fit, provided it is
  // a Brakk that beats the table.
  if (IsDangerous() && !_handsToBePlayed.empty()) {
    const Hand& strongest = _handsToBePlayed.back();
    if (strongest.IsBrakkOf() && strongest.CanBePlayedOnTopOf(&table)) {
      selection = strongest;
      Log([&] { return "dangerous situation -> selects a Brakk " + selection.ToString(); }, true);
    }
  }
  // A selection of several cards over a single stands; an empty one or a single goes on to the
  // highest-card rule.
  if (!nextPlayerHasOneCard || table.Count() != 1 || selection.Count() > 1) return selection;

  // Only the highest card may answer a single now.
  Log("next player has one card and we play singles");
  Hand highest{CardSet(Me().BestCard())};
  if (highest.GreaterThan(table, false)) {
    if (selection != highest) {
      const char* how = selection.Empty() ? "selects" : "finally selects";
      Log([&] { return fmt::format("{} his highest card {}", how, highest.ToString()); }, true);
    }
    return highest;
  }
  Log(
      [&] {
        return fmt::format("fails: his highest card {} can't beat the table {}", highest.ToString(), table.ToString());
      },
      true);
  return {};
}

bool PenguinBot::IsDangerous() const {
  for (const Player* player : Game().Players()) {
    // Five cards already count as few; six don't.
    if (player == &Me() || player->Hand().Count() > kDangerouslyFewCards) continue;
    Log([&] {
      return fmt::format("dangerous situation: {} has {} cards (<5)", player->Name(), player->Hand().Count());
    });
    return true;
  }
  return false;
}

Hand PenguinBot::Open(bool nextPlayerHasOneCard) const {
  Log("begins the turn");
  if (_handsToBePlayed.empty()) return {};
  auto masters = Masters();
  if (!masters.empty() && !nextPlayerHasOneCard) {
    Log([&] { return "Master hand found!\n" + TextOf(masters); }, true);
    // Masters keeps the plan's order, so back() is the strongest of them.
    return WeakestOfTheLast(masters.back().Count());
  }
  Log(nextPlayerHasOneCard ? "nextPlayerHasOneCard" : "No master hand found", true);
  const Hand& strongest = _handsToBePlayed.back();
  // Since the plan rises in strength, a single at its end means there is nothing larger to open
  // with.
  if (strongest.Count() == 1 && nextPlayerHasOneCard) {
    Log([&] { return "_handsToBePlayed contains only singles, select the highest " + strongest.ToString(); }, true);
    return strongest;
  }
  return WeakestOfTheLast(strongest.Count());
}

Hand PenguinBot::WeakestOfTheLast(uint32_t size) const {
  Hand selection;
  // Walks back over the run of equal size at the plan's end and keeps the last one met: sizes 1,
  // 2, 5, 5 with size 5 give the third hand.
  for (auto hand = _handsToBePlayed.rbegin(); hand != _handsToBePlayed.rend() && hand->Count() == size; ++hand) {
    selection = *hand;
  }
  Log([&] { return "selects the weakest combination containing the maximum number of cards " + selection.ToString(); },
      true);
  return selection;
}

// The planned hands that nothing unseen ranks above, four cards or more of one value apart.
std::vector<Hand> PenguinBot::Masters() const {
  Combinations unseen(_cardsInGameLeft);
  std::vector<Hand> masters;
  for (const Hand& planned : _handsToBePlayed) {
    auto ranksNotAbove = [&](const Combinations::Combination& one) {
      return CombinationRules::Compare(planned.Set(), planned.CombinationType(), one.cards, one.kind, false) >= 0;
    };
    // In order for this comparison too: of any card there are two at most, and a planned hand has one of them.
    auto above = std::partition_point(unseen.All().begin(), unseen.All().end(), ranksNotAbove);
    // Here above is the first unseen hand that ranks higher. As the list rises, a Brakk there
    // means that only Brakks can top the planned hand, which is still a master unless it is a
    // Brakk itself.
    bool isMaster = above == unseen.All().end() || (!planned.IsBrakkOf() && CombinationMethods::IsABrakk(above->kind));
    if (!isMaster) continue;
    Log([&] { return "founds the weakest master hand " + planned.ToString(); }, true);
    masters.push_back(planned);
  }
  return masters;
}

}  // namespace Tessivar::RulesEngine
