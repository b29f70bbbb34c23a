/*
 * Runs a game in memory, with no screens. Start makes this object the game's listener and the
 * engine of its four players, so a player's move comes back here as Pass, PlayHand or GiveCard.
 * Each of these writes the optional record, updates the players concerned and then has Prepare ask
 * the game for the next turn. The two expectation callbacks keep what the coming move may be, and
 * PlayRandomMove chooses from that, so Start has to come first.
 */
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "rules/Croupier.h"
#include "rules/Game.h"
#include "rules/Replay.h"
#include "rules/TutorialCroupier.h"

// Hears everything and does nothing; tests override what they watch.
class QuietGameListener : public Tessivar::RulesEngine::IGameListener {
 public:
  using Card = Tessivar::RulesEngine::Card;
  using Game = Tessivar::RulesEngine::Game;
  using GameSet = Tessivar::RulesEngine::GameSet;
  using GameTurn = Tessivar::RulesEngine::GameTurn;
  using Hand = Tessivar::RulesEngine::Hand;
  using PlayExpectation = Tessivar::RulesEngine::PlayExpectation;
  using Player = Tessivar::RulesEngine::Player;

  void PlayerIsExpectedToPlay(Game*, GameSet*, GameTurn*, Player*, const PlayExpectation&) override {}
  void PlayerDidPlay(Game*, GameSet*, GameTurn*, Player*, const Hand&, bool) override {}
  void PlayerDidPass(Game*, GameSet*, GameTurn*, Player*) override {}
  void PlayerIsExpectedToGiveCard(Game*, GameSet*, Player*, Player*, bool) override {}
  void PlayerDidGiveCard(Game*, GameSet*, Player*, const Card*, Player*) override {}
  void PlayerDidReceiveCard(Game*, GameSet*, Player*, const Card*) override {}
  void GameTurnDidStart(Game*, GameSet*, GameTurn*, Player*) override {}
  void GameTurnDidProgress(Game*, GameSet*, GameTurn*, Player*) override {}
  void GameTurnDidComplete(Game*, GameSet*, GameTurn*, Player*, int32_t) override {}
  void GameSetDidStart(Game*, GameSet*, GameTurn*, Player*) override {}
  void GameSetDidProgress(Game*, GameSet*, GameTurn*, Player*) override {}
  void GameSetDidComplete(Game*, GameSet*, std::span<const int32_t>, Player*, int32_t, Player*, int32_t) override {}
  void GameDidStart(Game*) override {}
  void GameDidComplete(Game*) override {}
};

// Plays a game of the rules alone: every submitted move is applied at once, then the next player is prepared. Tests
// that watch the game derive from it.
class Playout : public Tessivar::IPlayerToEngine, public QuietGameListener {
 public:
  Playout() = default;
  explicit Playout(uint32_t seed) { Start(seed); }

  // With a record, the moves are also written there.
  void Start(uint32_t seed, Tessivar::RulesEngine::Replay* record = nullptr, bool isTutorial = false) {
    using namespace Tessivar::RulesEngine;
    std::vector<std::shared_ptr<Player>> players;
    for (const char* name : {"a", "b", "c", "d"}) players.push_back(std::make_shared<Player>(this, name));
    auto generator = std::make_shared<Tessivar::LCGRandomGenerator>(seed);
    _record = record;
    // The record gets the game before any card is dealt; afterwards the three move handlers fill
    // it, one move at a time.
    if (record) record->Reset(&_game);
    std::unique_ptr<ICroupier> croupier = std::make_unique<Croupier>(_game.GameBox(), generator);
    // Replaces the ordinary croupier made just above; both take the same generator, so the seed
    // counts in either case.
    if (isTutorial) croupier = std::make_unique<TutorialCroupier>(_game.GameBox(), generator);
    _game.Start(std::move(players), std::move(croupier));
    _game.PrepareToPlay();
  }

  Game& Current() { return _game; }
  uint32_t MovesCount() const { return _movesCount; }

  // One legal move, any as likely as any other.
  void PlayRandomMove(Tessivar::RandomGenerator& random) {
    using Tessivar::RulesEngine::PlayType;
    Player* player = _game.CurrentPlayer();
    // The dereference needs a move to be due: don't call this before Start or once the game is
    // complete.
    PlayType mustPlay = *player->MustPlay();
    // Here the player picks the card itself; only GiveCard leaves the choice to chance.
    if (mustPlay == PlayType::GiveBestCard) return player->GiveBestCard(_recipient);
    if (mustPlay == PlayType::GiveCard) {
      player->HandToPlay().SetCards(player->Hand().Cards()[random.Range(0, player->Hand().Count())]);
      return player->GiveCard(_recipient);
    }
    auto& allowed = _allowed->Found().All();
    // A pass counts as one more choice after the combinations. With 5 combinations and a pass
    // there are 6 choices, and a 32-bit draw of 0x80000000 gives 6 * 2^31 >> 32 = 3, the fourth
    // combination. Choice 5 equals the size and means the pass.
    auto choices = static_cast<uint32_t>(allowed.size()) + (HasFlag(mustPlay, PlayType::Pass) ? 1 : 0);
    // The lower bits of this kind of generator hardly vary.
    uint32_t choice = static_cast<uint32_t>(uint64_t{random.Rand()} * choices >> 32);
    if (choice == allowed.size()) return player->Pass();
    player->HandToPlay().SetCards(allowed[choice].cards);
    player->PlayHand();
  }

  void Pass(Player* player) override {
    if (_record) _record->Pass(player);
    // A pass is applied as an empty hand, through the same update as a played one.
    player->UpdateWithPlayedHand(Hand());
    Prepare();
  }
  void PlayHand(Player* player, const Hand& hand) override {
    if (_record) _record->PlayHand(player, hand);
    player->UpdateWithPlayedHand(hand);
    Prepare();
  }
  void GiveCard(Player* player, const Card* card, Player* recipient) override {
    if (_record) _record->GiveCard(player, card, recipient);
    // The card leaves the giver before it reaches the recipient, and both hands are settled before
    // the next turn is prepared.
    player->UpdateWithoutGivenCard(card, recipient);
    recipient->UpdateWithReceivedCard(card);
    Prepare();
  }

  // PlayRandomMove depends on this callback and the next one. A derived test that overrides either
  // must call it too, or the choice is made from an earlier turn.
  void PlayerIsExpectedToPlay(Game*, GameSet*, GameTurn*, Player*, const PlayExpectation& expectation) override {
    _allowed = expectation.allowedCombinationsFinder;
  }
  void PlayerIsExpectedToGiveCard(Game*, GameSet*, Player*, Player* recipient, bool) override {
    _recipient = recipient;
  }

 private:
  void Prepare() {
    // Passes and given cards count as moves too.
    ++_movesCount;
    _game.PrepareToPlay();
  }

  Tessivar::RulesEngine::Replay* _record = nullptr;
  // The game and its players are given this object's address, so a Playout must stay in place
  // while they are in use.
  Game _game{this};
  // Shared, so the finder outlives the callback that delivered it.
  std::shared_ptr<Tessivar::RulesEngine::AllowedCombinationsFinder> _allowed;
  Player* _recipient = nullptr;
  uint32_t _movesCount = 0;
};
