#pragma once

#include <cstdlib>  // before asio, which allocates by what it finds defined: all files must agree

#include <asio.hpp>
#include <asio/ssl.hpp>
#include <set>

#include "server/FrameReader.h"
#include "tests/support/GameServer.h"

class Links;
struct Person;

// The wire to one client.
class Link : public std::enable_shared_from_this<Link> {
 public:
  using Tcp = asio::ip::tcp;

  Link(Links& links, Tcp::socket socket);

  Person* person = nullptr;  // who signed in here, until he does elsewhere

  void Start();
  // An answer carries the id of its request's packet.
  void Send(const google::protobuf::Message& request, int64_t packetId = 0);
  void SendBytes(std::string_view bytes);
  void End();
  void EndWhenSent() { _endsWhenSent = true; }
  void EndAfter(std::chrono::milliseconds time);

 private:
  template <class Operation>
  void OnStream(Operation operation);
  void Receive();
  void Write();

  Links& _links;
  asio::ssl::stream<Tcp::socket> _stream;
  asio::steady_timer _limit;
  Tessivar::FrameReader _reader;
  std::array<char, 16 << 10> _received;
  std::string _toSend, _written;
  bool _isWriting = false, _endsWhenSent = false;
};

// Takes clients in, on IPv4 and IPv6, plain or with TLS.
class Links {
 public:
  using OnPacket = std::function<void(Link&, const Tessivar::mm::Packet&)>;
  using OnEnd = std::function<void(Link&)>;

  Links(asio::io_context& context, const SelfSigned* identity, OnPacket onPacket, OnEnd onEnd);

  GameServer::Faults faults;
  int Port() const { return _port; }
  const std::set<std::shared_ptr<Link>>& All() const { return _all; }
  void EndAll();

 private:
  friend Link;
  void Listen(const Link::Tcp::endpoint& endpoint);
  void Accept(Link::Tcp::acceptor& acceptor);

  asio::io_context& _context;
  asio::ssl::context _ssl{asio::ssl::context::tls_server};
  bool _usesSSL;
  OnPacket _onPacket;
  OnEnd _onEnd;
  std::vector<Link::Tcp::acceptor> _acceptors;
  int _port = 0;
  std::set<std::shared_ptr<Link>> _all;
};
