#include "server/ServerConnection.h"

#include <fmt/format.h>

#include <algorithm>

#include "foundation/CoreApplication.h"
#include "foundation/EventManager.h"
#include "foundation/QlorTester.h"
#include "foundation/Reflection.h"
#include "foundation/WebChecker.h"
#include "server/HeartbeatWorkflow.h"
#include "server/OstrelayHelper.h"

namespace Tessivar {

using Severity = QlorLogger::Severity;

namespace {

constexpr auto kModuleName = "ServerConnection";
constexpr int32_t kMaxReconnectionAttempt = 10;
constexpr double kDisconnectionDelay = 10, kProbeDelay = 5;
constexpr double kOpeningTime = 10;                   // and as long again for an answer to a sign-in
constexpr std::chrono::milliseconds kTimeForNews(4);  // in each frame
constexpr size_t kRoomForNews = 1 << 20;

// All that a client acts on; the other requests are only for the server.
constexpr int32_t kReceivedNumbers[] = {404, 406, 407, 409, 413, 500, 503, 504, 505, 506, 508, 512, 514, 516, 517, 519,
                                        520, 523, 525, 526, 530, 536, 537, 541, 547, 561, 563, 564, 565, 567, 568, 569,
                                        601, 603, 604, 606, 608, 609, 611, 612, 614, 616, 621, 622, 652, 777};

// Where the envelope carries a request of this kind.
const google::protobuf::FieldDescriptor& MemberOf(const google::protobuf::Message& request) {
  auto& members = *mm::Message::descriptor()->oneof_decl(0);
  for (int i = 0; i < members.field_count(); ++i) {
    if (members.field(i)->message_type() == request.GetDescriptor()) return *members.field(i);
  }
  throw std::invalid_argument(request.GetTypeName() + " is no request");
}

}  // namespace

ServerConnection::ServerConnection(const Tessivar::NetworkParameters& parameters, IServerSurroundings& surroundings)
    : _parameters(parameters),
      _surroundings(surroundings),
      _work(_context->get_executor()),
      _thread([this] { _context->run(); }) {
  surroundings.OnUserDetailsUpdated.Subscribe(this, [this] {
    int32_t userId = _surroundings.UserId();
    if (userId == 0 || (_user != 0 && userId != _user)) Leave();
  });
  surroundings.NetworkReachabilityDidChange.Subscribe(this, &ServerConnection::NetworkReachabilityDidChange);
}

ServerConnection::~ServerConnection() {
  if (_link && _state == ConnectionState::Connected && !_isClosing) {
    SayGoodbye();
  } else if (_link && !_isClosing) {
    _link->Close();
  }
  _work.reset();
  _thread.join();
}

// --- State

void ServerConnection::SetState(ConnectionState state) {
  if (_state == state) return;
  bool wasConnected = std::exchange(_state, state) == ConnectionState::Connected;
  QlorLogger::Info(kModuleName, [&] { return "ConnectionState: " + Engine::NameOf(state); });
  if (wasConnected) {  // no answer will come any more
    for (auto& call : std::exchange(_calls, {})) {
      if (auto waiting = call.lock()) waiting->handlers.End();
    }
  }
  auto* event = state == ConnectionState::FailedToConnect ? &FailedToConnectToServer
                : state == ConnectionState::Connected     ? &ConnectedToServer
                : wasConnected                            ? &DisconnectedFromServer
                                                          : nullptr;
  if (event) EventManager::QueueEvent(event->Capture());
  if (!wasConnected) return;
  _isLossUntold = true;
  EventManager::QueueEvent([self = Engine::Ref<ServerConnection>(this)] {
    if (self) self->_isLossUntold = false;
  });
}

void ServerConnection::Connect() {
  if (!QlorTester::Test(_surroundings.HasPrivateScopeToken(), Severity::Error, kModuleName,
                        "Trying to Connect without having a private scope token", 1)) {
    return;
  }
  QlorLogger::Info(kModuleName, [&] { return "Connect  ConnectionState:" + Engine::NameOf(_state); });
  _reconnectOnNetworkReached = false;
  _isNeeded = true;
  _disconnectionTimer.Stop();
  if (_isClosing) {
    _reconnectsWhenClosed = true;
  } else if (_state > ConnectionState::NotConnected) {
    QlorLogger::Warning(kModuleName, "Redundant Connect() attempt");
  } else {
    OpenLink();
  }
}

void ServerConnection::OpenLink() {
  DropLink();
  _news = std::make_shared<News>();
  ServerLink::Listener listener;
  listener.onOpened = [news = _news] { news->Add([](ServerConnection& me) { me.OnLinkOpened(); }); };
  listener.onClosed = [news = _news](const std::string& reason) {
    news->Add([reason](ServerConnection& me) { me.OnLinkClosed(reason); });
  };
  listener.hasRoom = [news = _news] { return news->HasRoom(); };
  listener.onFrame = [news = _news, isReported = false](std::string_view content) mutable {
    auto packet = std::make_shared<mm::Packet>();
    if (packet->ParseFromArray(content.data(), static_cast<int>(content.size()))) {
      news->Add([packet](ServerConnection& me) { me.DispatchPacket(*packet); }, content.size());
    } else if (!std::exchange(isReported, true)) {  // there may be many more
      QlorLogger::Error(kModuleName, [&] { return fmt::format("{} bytes are no packet", content.size()); });
    }
  };
  ServerLink::Target target{_parameters.HostName, _parameters.HostPort, _parameters.UseSSL,
                            _parameters.PinPublicKeys()};
  _link = std::make_shared<ServerLink>(_context, std::move(target), std::move(listener));
  _link->Open();
  _isSignedInElsewhere = false;
  _isUnknownReported = false;
  _wasSignedIn = false;
  _user = 0;
  _openedAt = Engine::Clock::Seconds();
  _openingTimer.Start(kOpeningTime, Alarm::Repeat::No);
  SetState(ConnectionState::Connecting);
}

void ServerConnection::DropLink() {
  if (_link) _link->Close();
  _link = nullptr;
  _news = nullptr;
  _isClosing = false;
  _openingTimer.Stop();
}

void ServerConnection::News::Add(Item item, size_t bytes) {
  std::lock_guard lock(_mutex);
  _items.emplace_back(std::move(item), bytes);
  _bytes += bytes;
}

bool ServerConnection::News::HasRoom() {
  std::lock_guard lock(_mutex);
  return _bytes < kRoomForNews;
}

ServerConnection::News::Item ServerConnection::News::Take() {
  std::lock_guard lock(_mutex);
  if (_items.empty()) return nullptr;
  Item item = std::move(_items.front().first);
  _bytes -= _items.front().second;
  _items.pop_front();
  return item;
}

// However much a server says at once, the game goes on: the rest waits for the next frames.
void ServerConnection::TakeNews() {
  auto end = std::chrono::steady_clock::now() + kTimeForNews;
  do {
    auto item = _news ? _news->Take() : nullptr;
    if (!item) return;
    item(*this);
  } while (std::chrono::steady_clock::now() < end);
}

void ServerConnection::OnLinkOpened() {
  _openingTimer.Stop();
  _reconnectionTimer.Stop();
  SetState(ConnectionState::Connected);
}

void ServerConnection::OnLinkClosed(const std::string& reason) {
  if (_isClosing) {
    CloseConnection();
    if (std::exchange(_reconnectsWhenClosed, false)) Reconnect();
    return;
  }
  if (_state == ConnectionState::Connected) {
    QlorLogger::Warning(kModuleName, reason);
    return HandleDisconnectedFromServer();
  }
  QlorLogger::Error(kModuleName, reason);
  DropLink();
  SetState(ConnectionState::FailedToConnect);
}

void ServerConnection::HandleDisconnectedFromServer() {
  DropLink();
  SetState(ConnectionState::NotConnected);
  if (!_isNeeded) return _disconnectionTimer.Stop();
  // A server that ends each link at once is no better than one that refuses them: its attempts go on counting.
  bool hasLasted = _reconnectionAttempt == 0 || Engine::Clock::Seconds() >= _openedAt + _parameters.AutoReconnectDelay;
  if (!_surroundings.IsNetworkReachable()) {
    _reconnectOnNetworkReached = true;
  } else if (_wasSignedIn && hasLasted) {
    Reconnect();
  } else {
    StartReconnecting();
  }
}

void ServerConnection::CloseConnection() {
  QlorLogger::Info(kModuleName, "Close connection");
  StopReconnecting();
  _disconnectionTimer.Stop();
  DropLink();
  SetState(ConnectionState::NotConnected);
}

// --- Upkeep

void ServerConnection::Update() {
  TakeNews();
  if (_openingTimer.HasRung()) OnLinkClosed("the server doesn't answer");
  if (_reconnectionTimer.HasRung()) TryToReconnect();
  if (_disconnectionTimer.HasRung()) Leave();
  if (_probeTimer.HasRung()) Probe();
}

void ServerConnection::Disconnect(bool disconnectedOnNetworkLoss) {
  QlorLogger::Info(kModuleName, [&] { return "Disconnect  ConnectionState:" + Engine::NameOf(_state); });
  bool isWanted = !_isClosing || _reconnectsWhenClosed;
  _reconnectOnNetworkReached = disconnectedOnNetworkLoss && isWanted;
  _reconnectsWhenClosed = false;
  StopReconnecting();
  _disconnectionTimer.Stop();
  if (_state <= ConnectionState::Connecting) return;
  if (disconnectedOnNetworkLoss) return CloseConnection();
  if (std::exchange(_isClosing, true)) return;
  SayGoodbye();
}

// Nobody is there any more to need a link, be it open, on its way or to come back.
void ServerConnection::Leave() {
  bool isAwaited = _state <= ConnectionState::Connecting && IsComingBack();
  Disconnect(false);
  if (isAwaited) GiveUp(false);
}

void ServerConnection::Reconnect() {
  QlorLogger::Info(kModuleName, [&] { return "Reconnect  ConnectionState:" + Engine::NameOf(_state); });
  if (IsReconnecting()) return;
  StartReconnecting();
  _reconnectionAttempt = 0;
  TryToReconnect();
}

void ServerConnection::StopReconnecting() {
  _reconnectionTimer.Stop();
  _reconnectionAttempt = 0;
}

void ServerConnection::StartReconnecting() {
  _reconnectOnNetworkReached = false;
  DropLink();
  SetState(ConnectionState::NotConnected);
  _reconnectionTimer.Start(_parameters.AutoReconnectDelay, Alarm::Repeat::Yes);
  _disconnectionTimer.Stop();
}

void ServerConnection::TryToReconnect() {
  if (_state == ConnectionState::Connecting) return;
  if (!QlorTester::Test(_state != ConnectionState::Connected, Severity::Error, kModuleName,
                        "Trying to reconnect while state is \"Connected\"", 3)) {
    DropLink();
    SetState(ConnectionState::NotConnected);
  }
  if (_reconnectionAttempt >= kMaxReconnectionAttempt) {
    QlorLogger::Error(kModuleName, [&] {
      return fmt::format("Can't reconnect to the server ({}/{})", _reconnectionAttempt, kMaxReconnectionAttempt);
    });
    return GiveUp(!_surroundings.IsNetworkReachable());
  }
  ++_reconnectionAttempt;
  QlorLogger::Warning(kModuleName, [&] {
    return fmt::format("Reconnection attempt ({}/{}) ConnectionState:{}", _reconnectionAttempt, kMaxReconnectionAttempt,
                       Engine::NameOf(_state));
  });
  if (_surroundings.HasPrivateScopeToken()) return Connect();
  // It has run out during a long game.
  _surroundings.RenewPrivateScopeToken(Guarded([this](bool isRenewed) {
    if (isRenewed && IsReconnecting() && _state <= ConnectionState::NotConnected) Connect();
  }));
}

// Without a network the next attempt comes with it.
void ServerConnection::GiveUp(bool waitsForNetwork) {
  StopReconnecting();
  _reconnectOnNetworkReached = waitsForNetwork;
  DropLink();
  SetState(ConnectionState::FailedToConnect);
  if (!waitsForNetwork) EventManager::QueueEvent(GaveUp.Capture());
}

bool ServerConnection::IsComingBack() const {
  return IsReconnecting() || _reconnectOnNetworkReached || _reconnectsWhenClosed || _disconnectedOnPause ||
         (_state >= ConnectionState::Connecting && !_isClosing);
}

void ServerConnection::AwaitSignIn(int32_t userId) {
  _user = userId;
  _openingTimer.Start(kOpeningTime, Alarm::Repeat::No);
}

void ServerConnection::HandleSignedInUser(int32_t userId) {
  _user = userId;
  _wasSignedIn = true;
}

void ServerConnection::HandleRefusedUser(bool isFinal) {
  if (_state != ConnectionState::Connected || _isClosing || _reconnectionAttempt == 0) return;
  isFinal ? GiveUp(false) : StartReconnecting();
}

void ServerConnection::DisconnectAfterDelay() {
  QlorLogger::Info(kModuleName, [&] { return "DisconnectAfterDelay  ConnectionState:" + Engine::NameOf(_state); });
  _isNeeded = _reconnectOnNetworkReached = false;
  StopReconnecting();
  if (!_disconnectionTimer.IsRunning()) _disconnectionTimer.Start(kDisconnectionDelay, Alarm::Repeat::No);
}

void ServerConnection::PreventFromDelayedDisconnection() {
  QlorLogger::Info(kModuleName,
                   [&] { return "PreventFromDelayedDisconnection  ConnectionState:" + Engine::NameOf(_state); });
  _isNeeded = true;
  _disconnectionTimer.Stop();
}

void ServerConnection::HandlePause(bool isPaused) {
  QlorLogger::Info(
      kModuleName, "HandlePause",
      {{"isPaused", isPaused}, {"ConnectionState", _state}, {"disconnectedOnPause", _disconnectedOnPause}});
  if (isPaused) {
    if (!_isNeeded) return Leave();
    bool isWanted = _isClosing ? _reconnectsWhenClosed : _state > ConnectionState::NotConnected;
    if (!isWanted && !IsReconnecting()) return;
    _disconnectedOnPause = true;
    return Disconnect(false);
  }
  if (!std::exchange(_disconnectedOnPause, false)) return;
  if (_isClosing) {
    _reconnectsWhenClosed = true;
  } else if (_state <= ConnectionState::Connecting) {
    Reconnect();
  }
}

void ServerConnection::NetworkReachabilityDidChange(bool isNetworkReachable) {
  QlorLogger::Info(kModuleName, [&] {
    return fmt::format(
        "NetworkReachabilityDidChange isNetworkReachable:{}  ConnectionState:{}  _disconnectedOnPause:{}  "
        "_isNetworkReachable:{}",
        isNetworkReachable, Engine::NameOf(_state), _disconnectedOnPause, _isNetworkReachable);
  });
  bool isNews = std::exchange(_isNetworkReachable, isNetworkReachable) != isNetworkReachable;
  if (isNetworkReachable) {
    // Even if it is no news: a link may have worked, and got lost, while the device saw no network.
    if (_state <= ConnectionState::Connecting && _reconnectOnNetworkReached) Reconnect();
  } else if (isNews && !_isNeeded) {
    Leave();
  } else if (isNews && (_state > ConnectionState::NotConnected || IsReconnecting())) {
    Disconnect(true);
  }
}

void ServerConnection::HeartbeatStateDidChange(HeartbeatState heartbeatState) {
  QlorLogger::Info(kModuleName, [&] {
    return fmt::format("HeartbeatStateDidChange heartbeatState:{}  ConnectionState:{}  _disconnectedOnPause:{}",
                       Engine::NameOf(heartbeatState), Engine::NameOf(_state), _disconnectedOnPause);
  });
  if (heartbeatState == HeartbeatState::Disabled) return;  // it says nothing about the network
  bool hasFailed = heartbeatState == HeartbeatState::Failure;
  if (hasFailed) {
    _probeCount = 0;
    ProbeLater();
  }
  NetworkReachabilityDidChange(!hasFailed);
}

void ServerConnection::ProbeLater() {
  ++_probeCount;
  QlorLogger::Debug(kModuleName,
                    [&] { return fmt::format("PingUntilResponse {}/{}", _probeCount, kMaxReconnectionAttempt); });
  _probeTimer.Start(kProbeDelay, Alarm::Repeat::No);
}

void ServerConnection::Probe() {
  auto goOn = Guarded([this] {
    if (_isNetworkReachable) return;
    if (_probeCount < kMaxReconnectionAttempt) return ProbeLater();
    if (_reconnectOnNetworkReached) Reconnect();  // the game server may answer though the web service doesn't
  });
  auto succeed = Guarded([this] { NetworkReachabilityDidChange(true); });
  CoreApplication::ExecuteRoutine(WebChecker::WebRequest(succeed, goOn));
}

void ServerConnection::SayGoodbye() {
  std::string frame = MakeFrame(std::make_unique<async::AsyncDisconnectRequest>());
  _link->CloseAfter(std::move(frame), _sentPacketsCount);
}

// --- Messages

std::string ServerConnection::MakeFrame(std::unique_ptr<google::protobuf::Message> request) {
  mm::Packet packet;
  packet.set_id(++_sentPacketsCount);
  auto& message = *packet.mutable_payload();
  auto& member = MemberOf(*request);
  message.set_request_number(member.number());
  message.GetReflection()->SetAllocatedMessage(&message, request.release(), &member);
  LogMessage(Severity::Info, false, message);
  return FrameReader::MakeFrame(packet.SerializeAsString());
}

// Nobody is to blame for a request in the moment in which the link is lost, or closes.
int64_t ServerConnection::SendRequest(std::unique_ptr<google::protobuf::Message> request) {
  if (CoreApplication::IsQuitting()) return -1;
  std::string frame = MakeFrame(std::move(request));
  bool isConnected = QlorTester::Test(
      _state == ConnectionState::Connected && !_isClosing,
      _isLossUntold || _isClosing ? Severity::Warning : Severity::Error, kModuleName,
      [&] { return fmt::format("::SendNextPacketToServer ({})- Not Connected", _sentPacketsCount); }, 5);
  if (isConnected) _link->Write(std::move(frame), _sentPacketsCount);
  return _sentPacketsCount;
}

void ServerConnection::DispatchPacket(const mm::Packet& packet) {
  _openingTimer.Stop();
  auto& message = packet.payload();
  bool isError = message.has_error_request() || message.has_async_connection_error_request();
  LogMessage(isError ? Severity::Error : Severity::Info, true, message);
  auto* request = OstrelayHelper::GetRequestByMessage(message);
  auto* known = std::find(std::begin(kReceivedNumbers), std::end(kReceivedNumbers), message.request_number());
  if (!request || known == std::end(kReceivedNumbers)) {
    if (std::exchange(_isUnknownReported, true)) return;  // there may be many more
    return QlorTester::ReportWarning(
        kModuleName,
        [&] { return fmt::format("Unknown Message Received (request_number:{})", message.request_number()); }, 6);
  }
  if (message.error_request().code() == async::DUPLICATE_SESSION) {
    _isSignedInElsewhere = true;
    Disconnect(false);
  }
  auto received = _received.find(request->GetTypeName());
  if (received != _received.end()) received->second->Raise(*request, packet.id());
}

// Logs travel in reports: who may sign in stays out of them.
void ServerConnection::LogMessage(Severity severity, bool isReceived, const mm::Message& message) {
  QlorLogger::Log(severity, kModuleName, [&] {
    Reflection::Exclusions excluded{"pass", "password", "partner_token", "session", "device"};
    if (!QlorLogger::IsDebugBuild()) excluded.insert("data");
    auto* request = OstrelayHelper::GetRequestByMessage(message);
    return fmt::format("{} #{} {}\n{}", isReceived ? "  <-" : "->  ", message.request_number(),
                       request ? request->GetDescriptor()->name() : "null",
                       request ? Reflection::PrettyPrintFromMessage(*request, excluded) : "");
  });
}

}  // namespace Tessivar
