#pragma once

#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <thread>
#include <vector>

#include "engine/core/EnumNames.h"
#include "foundation/QlorLogger.h"
#include "server/Alarm.h"
#include "server/IServerSurroundings.h"
#include "server/Protocol.h"
#include "server/ServerLink.h"
#include "webservices/NetworkParameters.h"

namespace Tessivar {

enum class HeartbeatState : int32_t;

// The application's one connection to the game server. It sends requests, hands over what comes, and keeps the link:
// a lost one is opened again, a paused or signed-out application has none.
//
// All of it is for the main thread; only the link itself works on another one. Events are raised a frame after what
// they tell of.
class ServerConnection : public Engine::Entity {
 public:
  enum class ConnectionState : int32_t { FailedToConnect = -1, NotConnected, Connecting, Connected };

  ServerConnection(const Tessivar::NetworkParameters& parameters, IServerSurroundings& surroundings);
  // Says goodbye to the server, which takes a second at most.
  ~ServerConnection() override;

  const Tessivar::NetworkParameters& NetworkParameters() const { return _parameters; }
  ConnectionState State() const { return _state; }
  bool IsClosing() const { return _isClosing; }  // still connected; who needs it again calls Connect
  Engine::Event<> ConnectedToServer, DisconnectedFromServer, FailedToConnectToServer;
  // A lost link comes back by itself, as long as that can be hoped for; the event ends the hope.
  bool IsComingBack() const;
  Engine::Event<> GaveUp;
  // Why the last link ended and doesn't come back: one device at a time is signed in with an account.
  bool IsSignedInElsewhere() const { return _isSignedInElsewhere; }

  void Connect();
  // After the network was lost the server isn't told, and the link is opened again with the network.
  void Disconnect(bool disconnectedOnNetworkLoss);
  // Ten attempts at most.
  void Reconnect();
  // When the user leaves the online screens: ten seconds later, unless somebody needs the link again. Until then a link
  // that gets lost stays so.
  void DisconnectAfterDelay();
  // Somebody needs a link, whether there is one or not.
  void PreventFromDelayedDisconnection();
  bool IsNeeded() const { return _isNeeded; }
  void HandlePause(bool isPaused);
  void NetworkReachabilityDidChange(bool isNetworkReachable);
  void HeartbeatStateDidChange(HeartbeatState heartbeatState);
  // The account that this link is for: with another one it has to be a new link.
  void AwaitSignIn(int32_t userId);
  void HandleSignedInUser(int32_t userId);
  // The server has the link, but doesn't take the user. Whoever opened it hears of that from the authentication; one
  // that was lost is opened again if it may go better next time.
  void HandleRefusedUser(bool isFinal);
  // The link is lost, or the server has signed the user out.
  void HandleDisconnectedFromServer();

  // Sends any request of the protocol. Gives its packet's id, which the answer carries, too; -1 while the application
  // quits.
  template <class Request>
  int64_t Send(Request request) {
    return SendRequest(std::make_unique<Request>(std::move(request)));
  }

  // What the server sends, by its kind, with the packet's id: that of the request that it answers, or 0.
  template <class Message>
  Engine::Event<const Message&, int64_t>& Received() {
    auto& event = _received[Message::descriptor()->full_name()];
    if (!event) event = std::make_unique<ReceivedEvent<Message>>();
    return static_cast<ReceivedEvent<Message>&>(*event).event;
  }

  // Sends a request and calls back once, with the first answer of one of these kinds or with the server's error. The
  // handler takes each of them, by overloads. It is forgotten without a call when the link ends first.
  template <class... Answers, class Request, class Handler>
  void Ask(Request request, Handler handler);

  // Once a frame.
  void Update();

 private:
  struct ReceivedBase {
    virtual ~ReceivedBase() = default;
    virtual void Raise(const google::protobuf::Message& message, int64_t packetId) const = 0;
  };
  template <class Message>
  struct ReceivedEvent : ReceivedBase {
    Engine::Event<const Message&, int64_t> event;
    void Raise(const google::protobuf::Message& message, int64_t packetId) const override {
      event(static_cast<const Message&>(message), packetId);
    }
  };
  // A request that waits for its answer.
  struct Call {
    int64_t packetId = -1;
    Engine::Subscriptions handlers;
  };
  // What a link tells on its own thread, in that order, until the main one gets to it. There is room for so much that
  // the main one always has something to do, and no server fills the memory.
  class News {
   public:
    using Item = std::function<void(ServerConnection&)>;
    void Add(Item item, size_t bytes = 0);
    Item Take();  // none when there is no more
    bool HasRoom();

   private:
    std::mutex _mutex;
    std::deque<std::pair<Item, size_t>> _items;
    size_t _bytes = 0;  // of all of them
  };
  template <class Answer, class Handler>
  void Await(const std::shared_ptr<Call>& call, const std::shared_ptr<Handler>& handler);

  void SetState(ConnectionState state);
  void TakeNews();
  void OpenLink();
  void DropLink();
  void OnLinkOpened();
  void OnLinkClosed(const std::string& reason);
  void CloseConnection();
  void Leave();
  void SayGoodbye();
  void StartReconnecting();
  void StopReconnecting();
  bool IsReconnecting() const { return _reconnectionTimer.IsRunning(); }
  void TryToReconnect();
  void GiveUp(bool waitsForNetwork);
  // While the network seems lost: asks the web service whether it is.
  void ProbeLater();
  void Probe();

  int64_t SendRequest(std::unique_ptr<google::protobuf::Message> request);
  std::string MakeFrame(std::unique_ptr<google::protobuf::Message> request);
  void DispatchPacket(const mm::Packet& packet);
  static void LogMessage(QlorLogger::Severity severity, bool isReceived, const mm::Message& message);

  const Tessivar::NetworkParameters _parameters;
  IServerSurroundings& _surroundings;
  ConnectionState _state = ConnectionState::NotConnected;
  int64_t _sentPacketsCount = 0;
  std::map<std::string, std::unique_ptr<ReceivedBase>> _received;
  std::vector<std::weak_ptr<Call>> _calls;
  int32_t _user = 0;  // whom the last link is for; nobody before he is named to the server

  Alarm _openingTimer, _reconnectionTimer, _disconnectionTimer, _probeTimer;
  int32_t _reconnectionAttempt = 0;  // 0 for a link that nobody has lost
  double _openedAt = 0;
  int32_t _probeCount = 0;
  bool _disconnectedOnPause = false, _isNetworkReachable = true, _reconnectOnNetworkReached = false;
  bool _isClosing = false, _reconnectsWhenClosed = false;
  bool _isNeeded = true;
  bool _wasSignedIn = false;   // on the last link
  bool _isLossUntold = false;  // others still believe in the link
  bool _isSignedInElsewhere = false;
  bool _isUnknownReported = false;  // a message that nobody here knows, on this link

  std::shared_ptr<asio::io_context> _context = std::make_shared<asio::io_context>();
  asio::executor_work_guard<asio::io_context::executor_type> _work;
  std::thread _thread;
  std::shared_ptr<ServerLink> _link;
  std::shared_ptr<News> _news;  // of this link: what an earlier one still tells is dropped
};

template <class... Answers, class Request, class Handler>
void ServerConnection::Ask(Request request, Handler handler) {
  auto call = std::make_shared<Call>();
  auto shared = std::make_shared<Handler>(std::move(handler));
  (Await<Answers>(call, shared), ...);
  Await<async::ErrorRequest>(call, shared);
  call->packetId = Send(std::move(request));
  if (_state == ConnectionState::Connected && call->packetId >= 0) {
    std::erase_if(_calls, [](auto& old) { return old.expired(); });
    _calls.push_back(call);
  } else {
    call->handlers.End();
  }
}

template <class Answer, class Handler>
void ServerConnection::Await(const std::shared_ptr<Call>& call, const std::shared_ptr<Handler>& handler) {
  call->handlers += Received<Answer>().Subscribe(this, [call, handler](const Answer& answer, int64_t packetId) {
    if (packetId != call->packetId) return;
    call->handlers.End();
    (*handler)(answer);
  });
}

}  // namespace Tessivar

template <>
struct Engine::EnumNames<Tessivar::ServerConnection::ConnectionState> {
  using State = Tessivar::ServerConnection::ConnectionState;
  static constexpr std::pair<std::string_view, State> kNames[] = {{"FailedToConnect", State::FailedToConnect},
                                                                  {"NotConnected", State::NotConnected},
                                                                  {"Connecting", State::Connecting},
                                                                  {"Connected", State::Connected}};
};
