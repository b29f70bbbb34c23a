/*
 * Carries frames to and from the server over one TCP or TLS connection. Open looks up the host on
 * a separate thread; then Connect, ShakeHands if TLS is used, and OnOpened follow on the context,
 * and OnOpened starts the loops of Receive and Send. Calls from outside are posted there too, so
 * the queue and the flags need no lock as long as one thread runs the context. Handlers hold a
 * shared_ptr to the link, so a shared_ptr has to own it.
 */
#include "server/ServerLink.h"

#include <fmt/format.h>
#include <openssl/x509_vfy.h>

#include "foundation/QlorTester.h"
#include "webservices/CertificateVerifier.h"

namespace Tessivar {

namespace {

constexpr auto kModuleName = "ServerConnection";
constexpr size_t kReadSize = 16 << 10;
constexpr std::chrono::seconds kTimeToClose(1);
constexpr std::chrono::milliseconds kPause(10);

// Only the key counts: neither names nor dates nor who signed the certificate.
int VerifyServer(X509_STORE_CTX* store, void* keys) {
  auto& pinnedKeys = *static_cast<const std::vector<std::string>*>(keys);
  X509* certificate = X509_STORE_CTX_get0_cert(store);
  if (!certificate) return 0;
  unsigned char* bytes = nullptr;
  // Given a null pointer, i2d_X509 allocates the buffer itself, so OPENSSL_free has to follow. On
  // failure it returns a negative number, which as a size_t would be a huge length: it counts as
  // 0.
  int size = i2d_X509(certificate, &bytes);
  std::string data(reinterpret_cast<char*>(bytes), static_cast<size_t>(std::max(size, 0)));
  OPENSSL_free(bytes);
  if (CertificateVerifier(pinnedKeys).ValidateCertificate(data)) return 1;
  QlorTester::ReportError(kModuleName, "The public key does not correspond to the key received from the server", 2);
  X509_STORE_CTX_set_error(store, X509_V_ERR_CERT_REJECTED);
  return 0;
}

}  // namespace

ServerLink::ServerLink(const std::shared_ptr<asio::io_context>& context, Target target, Listener listener)
    : _target(std::move(target)),
      _listener(std::move(listener)),
      _context(context),
      _limit(*context),
      _pause(*context),
      _ssl(asio::ssl::context::tls_client),
      _stream(*context, _ssl),
      _received(kReadSize) {
  _stream.set_verify_mode(asio::ssl::verify_peer);
  // Replaces OpenSSL's own check of the chain. The callback gets a bare pointer to the keys, which
  // stays valid because _target is declared before _ssl and so destroyed after it. Without
  // verify_peer a client would go on whatever the callback returns.
  SSL_CTX_set_cert_verify_callback(_ssl.native_handle(), &VerifyServer, &_target.pinnedKeys);
}

template <class Step>
void ServerLink::Post(Step step) {
  asio::post(_limit.get_executor(), [self = shared_from_this(), step = std::move(step)]() mutable {
    if (!self->_isOver) step(*self);
  });
}

// Plain or encrypted.
template <class Operation>
void ServerLink::OnStream(Operation operation) {
  _target.usesSSL ? operation(_stream) : operation(_stream.next_layer());
}

// Finding the host can take long and can't be stopped: it has a thread of its own, which nobody waits for.
void ServerLink::Open() {
  // Weak pointers, so that a lookup that hangs keeps neither the link nor its context alive. The
  // resolver gets its own context because the other may be gone before the lookup returns.
  auto find = [context = _context, link = weak_from_this(), host = _target.host, port = _target.port] {
    asio::io_context own;
    Error error;
    auto found = Tcp::resolver(own).resolve(host, std::to_string(port), error);
    auto stillThere = context.lock();  // the link must go before it
    auto self = stillThere ? link.lock() : nullptr;
    if (!self) return;
    self->Post([=](ServerLink& me) { error ? me.End(error.message()) : me.Connect(found.begin()->endpoint()); });
  };
  std::thread(find).detach();
}

void ServerLink::Connect(const Tcp::endpoint& endpoint) {
  // The access token travels on this link.
  if (!_target.usesSSL && !endpoint.address().is_loopback()) return End("only this device is reached without TLS");
  QlorLogger::Info(kModuleName, "Connecting to Ostrelay",
                   {{"internet protocol", endpoint.address().is_v6() ? "IPv6" : "IPv4"},
                    {"host name", _target.host},
                    {"host port", _target.port}});
  _stream.next_layer().async_connect(endpoint, [self = shared_from_this()](Error error) {
    if (error) return self->End(error.message());
    self->_target.usesSSL ? self->ShakeHands() : self->OnOpened();
  });
}

void ServerLink::ShakeHands() {
  if (_isOver) return;
  SSL_set_tlsext_host_name(_stream.native_handle(), _target.host.c_str());
  _stream.async_handshake(asio::ssl::stream_base::client, [self = shared_from_this()](Error error) {
    error ? self->End(error.message()) : self->OnOpened();
  });
}

void ServerLink::OnOpened() {
  if (_isOver) return;
  Error ignored;
  _stream.next_layer().set_option(Tcp::no_delay(true), ignored);
  _isOpen = true;
  _listener.onOpened();
  Receive();
  // Frames written before the link was open have gathered in the queue, as Queue starts nothing
  // until _isOpen is set.
  Send();
}

void ServerLink::Receive() {
  // With no read under way the system's receive buffer fills up, and TCP holds the server back.
  // Room is asked for again after 10 ms.
  if (!_listener.hasRoom()) {
    _pause.expires_after(kPause);
    return _pause.async_wait([self = shared_from_this()](Error) {
      if (!self->_isOver) self->Receive();
    });
  }
  auto onReceived = [self = shared_from_this()](Error error, size_t count) {
    if (self->_isOver) return;
    if (error) return self->End(error == asio::error::eof ? "End of stream" : error.message());
    bool isReadable = self->_reader.Read({self->_received.data(), count}, self->_listener.onFrame);
    isReadable ? self->Receive() : self->End("a frame's length makes no sense");
  };
  OnStream([&](auto& stream) { stream.async_read_some(asio::buffer(_received), std::move(onReceived)); });
}

void ServerLink::Write(std::string frame, int64_t packetId) {
  // Not through Post, which would drop the frame silently once the link is over: here its packet
  // is logged.
  asio::post(_limit.get_executor(), [self = shared_from_this(), frame = std::move(frame), packetId]() mutable {
    self->_isOver ? LogUnsent(packetId) : self->Queue(std::move(frame), packetId);
  });
}

void ServerLink::CloseAfter(std::string frame, int64_t packetId) {
  Post([frame = std::move(frame), packetId](ServerLink& link) mutable {
    link._closesWhenSent = true;
    // The second counts from here for the whole queue, even if the link isn't open yet.
    // CloseSocket cancels the timer; the wait then ends with an error and does nothing.
    link._limit.expires_after(kTimeToClose);
    link._limit.async_wait([self = link.shared_from_this()](Error error) {
      if (!error) self->End("the server doesn't read");
    });
    link.Queue(std::move(frame), packetId);
  });
}

void ServerLink::Queue(std::string frame, int64_t packetId) {
  _toSend.emplace_back(std::move(frame), packetId);
  if (_isOpen && _toSend.size() == 1) Send();
}

// One frame at a time, in their order.
void ServerLink::Send() {
  if (_toSend.empty()) {
    if (_closesWhenSent) End("closed");
    return;
  }
  auto onSent = [self = shared_from_this()](Error error, size_t) {
    if (self->_isOver) return;
    if (error) return self->End(error.message());
    // The write reads straight from the string at the front, so it must stay until the write is
    // done. Frames added at the back meanwhile don't move it: a deque keeps references to its
    // elements valid.
    self->_toSend.pop_front();
    self->Send();
  };
  OnStream([&](auto& stream) { asio::async_write(stream, asio::buffer(_toSend.front().first), std::move(onSent)); });
}

void ServerLink::Close() {
  Post([](ServerLink& link) { link.CloseSocket(); });
}

void ServerLink::End(const std::string& reason) {
  // Reading and writing can both fail when the connection breaks: the first gives the reason, and
  // onClosed is called once.
  if (_isOver) return;
  CloseSocket();
  _listener.onClosed(reason);
}

void ServerLink::CloseSocket() {
  _isOver = true;
  _limit.cancel();
  Error ignored;
  _stream.next_layer().shutdown(Tcp::socket::shutdown_both, ignored);
  _stream.next_layer().close(ignored);
  for (size_t i = 1; i < _toSend.size(); ++i) LogUnsent(_toSend[i].second);
}

// Links get lost; who asked for something asks again, or is told that he has to wait.
void ServerLink::LogUnsent(int64_t packetId) {
  QlorLogger::Warning(kModuleName,
                      [&] { return fmt::format("::SendNextPacketToServer ({})- Not Connected", packetId); });
}

}  // namespace Tessivar
