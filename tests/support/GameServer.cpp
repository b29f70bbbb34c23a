#include "tests/support/GameServer.h"

#include <asio.hpp>
#include <asio/ssl.hpp>
#include <deque>
#include <mutex>
#include <set>
#include <thread>

#include "server/FrameReader.h"
#include "server/OstrelayHelper.h"
#include "tests/support/SelfSigned.h"

using namespace Tessivar;
using Tcp = asio::ip::tcp;

namespace {

// Puts a request into its envelope.
mm::Packet Packed(const google::protobuf::Message& request, int64_t id) {
  mm::Packet packet;
  packet.set_id(id);
  auto& message = *packet.mutable_payload();
  auto& members = *mm::Message::descriptor()->oneof_decl(0);
  for (int i = 0; i < members.field_count(); ++i) {
    auto* member = members.field(i);
    if (member->message_type() != request.GetDescriptor()) continue;
    message.set_request_number(member->number());
    message.GetReflection()->MutableMessage(&message, member)->CopyFrom(request);
  }
  return packet;
}

struct Client;

}  // namespace

// All but what the lock protects belongs to the thread.
struct GameServer::State {
  asio::io_context context;
  asio::ssl::context ssl{asio::ssl::context::tls_server};
  std::vector<Tcp::acceptor> acceptors;  // IPv4 and IPv6
  int port = 0;
  bool usesSSL = false;
  AccountOf accountOf;
  std::set<std::shared_ptr<Client>> clients;
  int64_t lastSession = 0;
  std::thread thread;

  std::mutex lock;
  Faults faults;
  std::vector<std::string> received;

  Faults CurrentFaults() {
    std::lock_guard guard(lock);
    return faults;
  }
  void Listen(const Tcp::endpoint& endpoint);
  void Accept(Tcp::acceptor& acceptor);
  void Answer(Client& client, const mm::Packet& packet);
  void SignIn(Client& client, const async::AsyncAuthRequest& request, int64_t id);

  // Runs on the thread and waits for it.
  template <class F>
  auto Do(F work) {
    return asio::post(context, asio::use_future(std::move(work))).get();
  }
};

namespace {

struct Client : std::enable_shared_from_this<Client> {
  GameServer::State& server;
  asio::ssl::stream<Tcp::socket> stream;
  FrameReader reader;
  std::array<char, 4096> bytes;
  std::deque<std::string> toSend;
  std::optional<GameServer::Account> account;
  int64_t session = 0;

  Client(GameServer::State& owner, Tcp::socket socket) : server(owner), stream(std::move(socket), owner.ssl) {}

  template <class F>
  void OnStream(F operation) {
    server.usesSSL ? operation(stream) : operation(stream.next_layer());
  }

  void Start() {
    if (!server.usesSSL) return Receive();
    stream.async_handshake(asio::ssl::stream_base::server,
                           [self = shared_from_this()](auto error) { error ? self->End() : self->Receive(); });
  }

  void Receive() {
    auto onReceived = [self = shared_from_this()](asio::error_code error, size_t count) {
      auto take = [&](std::string_view content) {
        mm::Packet packet;
        if (packet.ParseFromArray(content.data(), static_cast<int>(content.size()))) {
          self->server.Answer(*self, packet);
        }
      };
      error || !self->reader.Read({self->bytes.data(), count}, take) ? self->End() : self->Receive();
    };
    OnStream([&](auto& link) { link.async_read_some(asio::buffer(bytes), std::move(onReceived)); });
  }

  void Send(const google::protobuf::Message& request, int64_t id = 0) {
    SendBytes(FrameReader::MakeFrame(Packed(request, id).SerializeAsString()));
  }

  void SendBytes(std::string frame) {
    size_t piece = server.CurrentFaults().bytesAWrite;
    bool isIdle = toSend.empty();
    for (size_t at = 0; at < frame.size(); at += piece ? piece : frame.size()) {
      toSend.push_back(frame.substr(at, piece ? piece : frame.size()));
    }
    if (isIdle) Write();
  }

  void Write() {
    if (toSend.empty()) return;
    auto onWritten = [self = shared_from_this()](asio::error_code error, size_t) {
      if (error) return self->End();
      self->toSend.pop_front();
      self->Write();
    };
    OnStream([&](auto& link) { asio::async_write(link, asio::buffer(toSend.front()), std::move(onWritten)); });
  }

  void End() {
    asio::error_code ignored;
    stream.next_layer().close(ignored);
    server.clients.erase(shared_from_this());
  }
};

}  // namespace

GameServer::GameServer(AccountOf accountOf, const SelfSigned* identity) : _state(std::make_shared<State>()) {
  _state->accountOf = std::move(accountOf);
  _state->usesSSL = identity != nullptr;
  if (identity) {
    SSL_CTX_use_PrivateKey(_state->ssl.native_handle(), identity->key);
    SSL_CTX_use_certificate(_state->ssl.native_handle(), identity->certificate);
  }
  _state->acceptors.reserve(2);
  _state->Listen({asio::ip::address_v4::loopback(), 0});
  try {
    _state->Listen({asio::ip::address_v6::loopback(), static_cast<uint16_t>(_state->port)});
  } catch (const asio::system_error&) {
    // This machine has no IPv6.
  }
  _state->thread = std::thread([state = _state.get()] { state->context.run(); });
}

GameServer::~GameServer() {
  _state->context.stop();
  _state->thread.join();
  _state->clients.clear();
}

void GameServer::State::Listen(const Tcp::endpoint& endpoint) {
  acceptors.emplace_back(context, endpoint);
  port = acceptors.back().local_endpoint().port();
  Accept(acceptors.back());
}

void GameServer::State::Accept(Tcp::acceptor& acceptor) {
  acceptor.async_accept([this, &acceptor](asio::error_code error, Tcp::socket socket) {
    if (error) return;
    bool isRefused = false;
    {
      std::lock_guard guard(lock);
      if (faults.connectsToRefuse > 0) isRefused = true, --faults.connectsToRefuse;
    }
    if (!isRefused) (*clients.insert(std::make_shared<Client>(*this, std::move(socket))).first)->Start();
    Accept(acceptor);
  });
}

void GameServer::State::Answer(Client& client, const mm::Packet& packet) {
  auto& message = packet.payload();
  auto* request = OstrelayHelper::GetRequestByMessage(message);
  {
    std::lock_guard guard(lock);
    received.push_back(request ? request->GetDescriptor()->name() : "nothing");
  }
  if (message.has_ping_request()) {
    if (!CurrentFaults().swallowsPings) client.Send(message.ping_request(), packet.id());
  } else if (message.has_async_auth_request()) {
    SignIn(client, message.async_auth_request(), packet.id());
  } else if (message.has_async_disconnect_request()) {
    client.End();
  } else {
    async::ErrorRequest error;
    error.set_code(client.account ? async::BAD_REQUEST : async::UNKNOWN_PLAYER);
    client.Send(error, packet.id());
  }
}

void GameServer::State::SignIn(Client& client, const async::AsyncAuthRequest& request, int64_t id) {
  client.account = accountOf(request.partner_token().sessiontoken());
  if (!client.account) {
    async::AsyncConnectionErrorRequest refusal;
    refusal.set_code(async::AsyncConnectionErrorRequest::ACCESS_DENIED);
    return client.Send(refusal, id);
  }
  client.session = request.has_session() ? request.session().id() : ++lastSession;
  async::AsyncConnectedRequest answer;
  answer.mutable_session()->set_id(client.session);
  answer.mutable_player()->set_name(client.account->name);
  answer.mutable_player()->set_w_w_w_id(client.account->id);
  client.Send(answer, id);
}

int GameServer::Port() const { return _state->port; }

void GameServer::SetFaults(const Faults& faults) {
  std::lock_guard guard(_state->lock);
  _state->faults = faults;
}

void GameServer::CutLinks() {
  _state->Do([this] {
    for (auto& client : std::vector(_state->clients.begin(), _state->clients.end())) client->End();
  });
}

size_t GameServer::LinkCount() const {
  return _state->Do([this] { return _state->clients.size(); });
}

std::vector<std::string> GameServer::Received() const {
  std::lock_guard guard(_state->lock);
  return _state->received;
}

void GameServer::Send(const std::string& bytes) {
  _state->Do([&] {
    for (auto& client : _state->clients) client->SendBytes(bytes);
  });
}
