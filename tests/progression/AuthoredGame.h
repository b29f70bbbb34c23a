#pragma once

#include <array>
#include <string>

#include "controller/IOnlineGames.h"
#include "rules/CardTarget.h"
#include "rules/Deck.h"
#include "screens/table/GameControllerNotificationDispatcher.h"
#include "tests/support/GameSetup.h"

// A game whose cards, scores and moves a test writes down, announced like the one on the table. Anna sits on seat 0 and
// begins. In an online game nobody else plays by himself.
class AuthoredGame {
 public:
  using GameMode = Tessivar::GameMode;
  using Hand = Tessivar::RulesEngine::Hand;
  using Player = Tessivar::RulesEngine::Player;

  explicit AuthoredGame(GameMode mode = GameMode::Online) {
    using PlayerType = Tessivar::RulesEngine::PlayerDescriptor::PlayerType;
    if (mode == GameMode::Online) {
      Tessivar::RulesEngine::IOnlineGames::SetCurrent(std::make_shared<AnnasAccount>());
      _controller->sendLastEventToServerHandler.Subscribe(_controller.get(), [] {});
    }
    auto other = mode == GameMode::PassAndPlay ? PlayerType::Human : PlayerType::Rabbit;
    constexpr uint32_t kAnnaBegins = 1;
    _controller->StartGame(GameBetween({PlayerType::Human, other, other, other}, kAnnaBegins));
    _dispatcher.SetGameController(_controller);
    RunAll(*_controller);
  }
  ~AuthoredGame() { Tessivar::RulesEngine::IOnlineGames::SetCurrent(nullptr); }

  Player& Seat(int seat) { return *_controller->Game()->Players()[seat]; }
  // As its events have it.
  Tessivar::GameController::Context Context() const {
    return {_controller.get(), _controller->GameSettings(), _controller->LocalHumanPlayer(), _controller->Game()};
  }
  Player& Current() { return *_controller->CurrentPlayer(); }

  // What each seat holds from now on: cards such as "5G2, 10R", or a number of others.
  void Deal(const std::array<std::string, 4>& hands) {
    Tessivar::RulesEngine::Deck box(Tessivar::RulesEngine::GameBox().Cards());
    std::array<Hand, 4> dealt;
    auto isNumber = [](const std::string& text) { return text.find_first_not_of("0123456789") == text.npos; };
    for (size_t seat = 0; seat < hands.size(); ++seat) {
      if (!isNumber(hands[seat])) dealt[seat] = TakeFrom(box, hands[seat]);
    }
    for (size_t seat = 0; seat < hands.size(); ++seat) {
      if (!isNumber(hands[seat])) continue;
      for (int count = std::stoi(hands[seat]); count > 0; --count) {
        auto* card = box.Set().Lowest();
        box.RemoveCard(card);
        dealt[seat].AddCard(card);
      }
    }
    for (int seat = 0; seat < 4; ++seat) Seat(seat).Hand() = dealt[seat];
    _controller->Game()->PrepareToPlay();
    RunAll(*_controller);
  }

  void SetScores(const std::array<uint32_t, 4>& scores) {
    for (int seat = 0; seat < 4; ++seat) Seat(seat).SetScore(scores[seat]);
  }

  // Between two sets: the loser gives his best card, and Anna, who won, that one or another.
  void ExchangeCards(bool givesBack) {
    auto& loser = Current();
    auto* best = loser.BestCard();
    loser.GiveBestCard(&Seat(0));
    RunAll(*_controller);
    auto* other = Seat(0).Hand().Cards().front();
    Seat(0).HandToPlay() = Hand(Tessivar::RulesEngine::CardSet(givesBack ? best : other));
    Seat(0).GiveCard(&loser);
    RunAll(*_controller);
  }

  // What those whose turn it is play, one after another; nothing is a pass.
  void Play(const std::vector<std::string>& moves) {
    for (auto& move : moves) {
      auto& player = Current();
      Hand held = player.Hand();
      player.HandToPlay() = move.empty() ? Hand() : TakeFrom(held, move);
      move.empty() ? player.Pass() : player.PlayHand();
      RunAll(*_controller);
    }
  }

 private:
  struct AnnasAccount : Tessivar::RulesEngine::IOnlineGames {
    std::optional<int32_t> AuthenticatedPlayerGlobalId() const override { return 0; }
    void LeaveGame(int64_t) override {}
  };

  static Hand TakeFrom(Hand& cards, const std::string& script) {
    Hand taken;
    auto targets = Tessivar::RulesEngine::CardTarget::FromString(script);
    for (auto& target : *targets) {
      for (int i = 0; i < target.Count; ++i) {
        auto* card = cards.GetCard(target.Value, target.Color);
        cards.RemoveCard(card);
        taken.AddCard(card);
      }
    }
    return taken;
  }

  std::shared_ptr<Tessivar::RulesEngine::GameController> _controller =
      std::make_shared<Tessivar::RulesEngine::GameController>();
  Tessivar::GameControllerNotificationDispatcher _dispatcher;
};
