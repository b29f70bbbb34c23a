#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "server/Protocol.h"

struct SelfSigned;

// A game server on a loopback port of its own, with all its state in memory. It works on its own thread; everything
// here may be called from any other. What it does is in gameserver/.
class GameServer {
 public:
  struct Account {
    int32_t id = 0;
    std::string name;
    int32_t karma = 50, rank = 0, games = 0;
    double rankScore = 1500;
    std::vector<std::string> features;
  };
  // Whose access token that is.
  using AccountOf = std::function<std::optional<Account>(const std::string& accessToken)>;

  // What goes wrong, until it is set again.
  struct Faults {
    int connectsToRefuse = 0;
    int signInsToRefuse = 0;  // for want of room
    bool isLobbyClosed = false;
    bool forgetsSessions = false;
    bool neverShakesHands = false;
    bool swallowsPings = false, isSilent = false;
    size_t bytesAWrite = 0;          // all that is sent goes in pieces of that size; 0 for as it comes
    bool cutsNextFrame = false;      // in the middle, and the link with it
    bool losesCommit = false;        // the next one; the link ends
    bool losesCommitAnswer = false;  // the next one; the commit counts, the link ends
    bool closesFirst = false;        // whoever is thrown out has no time to say goodbye
    bool tellsMovesLate = false;     // only after what follows them, and then twice
    bool hasOddClocks = false;       // some are left out, others are for seats that don't exist
    double clockSpeed = 1;
  };

  // With an identity it speaks TLS.
  explicit GameServer(AccountOf accountOf, const SelfSigned* identity = nullptr);
  ~GameServer();

  int Port() const;
  void SetFaults(const Faults& faults);
  // Ends every link without a word, or only that of an account.
  void CutLinks(int32_t accountId = 0);
  size_t LinkCount() const;
  // Gives every game that begins from now on its first state, and may say whose turn it is then. Runs on the server's
  // thread.
  void SetBeginning(std::function<std::string(Tessivar::async::GameDetails& game)> stateOf);
  // Lets the players' clocks run on for that long, at once.
  void Sleep(double seconds);

  // Knows none that has begun any more, as after a restart.
  void ForgetGames();
  // All that have begun, in their order, as they stand.
  std::vector<Tessivar::async::StatusReport> Reports() const;
  // The names of the requests that came, in their order.
  std::vector<std::string> Received() const;
  // Raw bytes, to everybody.
  void Send(const std::string& bytes);

 private:
  struct State;
  std::unique_ptr<State> _state;
};
