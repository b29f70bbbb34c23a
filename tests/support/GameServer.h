#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "server/Protocol.h"

struct SelfSigned;

// A game server on a loopback port of its own, with all its state in memory. It works on its own thread; everything
// here may be called from any other.
class GameServer {
 public:
  struct Account {
    int32_t id = 0;
    std::string name;
  };
  // Whose access token that is.
  using AccountOf = std::function<std::optional<Account>(const std::string& accessToken)>;

  // What goes wrong, until it is set again.
  struct Faults {
    int connectsToRefuse = 0;
    bool swallowsPings = false;
    size_t bytesAWrite = 0;  // frames are sent in pieces of that size; 0 for whole ones
  };

  // With an identity it speaks TLS.
  explicit GameServer(AccountOf accountOf, const SelfSigned* identity = nullptr);
  ~GameServer();

  int Port() const;
  void SetFaults(const Faults& faults);
  // Ends every link without a word.
  void CutLinks();
  size_t LinkCount() const;

  // The names of the requests that came, in their order.
  std::vector<std::string> Received() const;
  // Raw bytes, to everybody.
  void Send(const std::string& bytes);

  struct State;

 private:
  std::shared_ptr<State> _state;
};
