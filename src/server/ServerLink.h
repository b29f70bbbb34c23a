#pragma once

#include <cstdlib>  // before asio, which allocates by what it finds defined: all files must agree

#include <asio.hpp>
#include <asio/ssl.hpp>
#include <deque>
#include <functional>
#include <memory>
#include <string>
#include <thread>
#include <vector>

#include "server/FrameReader.h"

namespace Tessivar {

// One connection to the game server, from the first attempt to its end: plain, or encrypted with a server whose key is
// pinned. All of it lives on the thread that runs its context, where the listener is called, too.
class ServerLink : public std::enable_shared_from_this<ServerLink> {
 public:
  struct Target {
    std::string host;
    int port = 0;
    bool usesSSL = true;
    std::vector<std::string> pinnedKeys;
  };
  struct Listener {
    std::function<void()> onOpened;
    std::function<void(std::string_view content)> onFrame;
    std::function<void(const std::string& reason)> onClosed;  // or never opened; not after Close
    std::function<bool()> hasRoom;  // for more frames; as long as there is none, the server has to wait
  };

  ServerLink(const std::shared_ptr<asio::io_context>& context, Target target, Listener listener);

  // From any thread.
  void Open();
  void Write(std::string frame, int64_t packetId);
  // Writes it and all before it, then closes; the listener is told. A server that doesn't read is not waited for.
  void CloseAfter(std::string frame, int64_t packetId);
  void Close();

 private:
  using Tcp = asio::ip::tcp;
  using Error = asio::error_code;

  template <class Step>
  void Post(Step step);
  void Connect(const Tcp::endpoint& endpoint);
  void ShakeHands();
  void OnOpened();
  void Receive();
  void Queue(std::string frame, int64_t packetId);
  void Send();
  template <class Operation>
  void OnStream(Operation operation);
  void End(const std::string& reason);
  void CloseSocket();
  static void LogUnsent(int64_t packetId);

  Target _target;
  Listener _listener;
  std::weak_ptr<asio::io_context> _context;
  asio::steady_timer _limit, _pause;
  asio::ssl::context _ssl;
  asio::ssl::stream<Tcp::socket> _stream;
  FrameReader _reader;
  std::vector<char> _received;
  std::deque<std::pair<std::string, int64_t>> _toSend;  // the first one is on its way
  bool _isOpen = false, _isOver = false, _closesWhenSent = false;
};

}  // namespace Tessivar
