/*
 * Accepts TCP clients on the loopback addresses, with TLS if an identity is given, and carries
 * framed protobuf packets both ways. An accepted socket becomes a Link, which Links keeps in _all
 * until End takes it out. Bytes read go through the link's FrameReader, and parsed packets reach
 * _onPacket; outgoing messages are packed, framed and queued in _toSend, which Write empties piece
 * by piece. The switches in faults, shared by the links, make this end misbehave on purpose.
 */
#include "tests/support/gameserver/Links.h"

#include "tests/support/SelfSigned.h"

using namespace Tessivar;

namespace {

// Looks through the payload's first oneof for the member whose type is the request's, so no caller
// has to name the field. A type that isn't in the oneof leaves the payload empty.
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

void SpoilClocks(mm::Message& message) {
  if (message.has_action_required_request()) message.mutable_action_required_request()->clear_player_clock();
  if (!message.has_game_state_updated_request()) return;
  auto& clocks = *message.mutable_game_state_updated_request()->mutable_clock();
  clocks[0].clear_clock();
  clocks[1].set_player_id(9);
}

}  // namespace

Link::Link(Links& links, Tcp::socket socket)
    : _links(links), _stream(std::move(socket), links._ssl), _limit(links._context) {
  asio::error_code ignored;
  _stream.next_layer().set_option(Tcp::no_delay(true), ignored);
}

template <class Operation>
void Link::OnStream(Operation operation) {
  _links._usesSSL ? operation(_stream) : operation(_stream.next_layer());
}

void Link::Start() {
  if (!_links._usesSSL) return Receive();
  if (_links.faults.neverShakesHands) return;
  _stream.async_handshake(asio::ssl::stream_base::server,
                          [self = shared_from_this()](auto error) { error ? self->End() : self->Receive(); });
}

// One read is pending at a time, so _received can be reused. The handler holds the link alive
// meanwhile. Content that doesn't parse is dropped, but a frame the reader rejects ends the link.
void Link::Receive() {
  auto onReceived = [self = shared_from_this()](asio::error_code error, size_t count) {
    auto take = [&](std::string_view content) {
      mm::Packet packet;
      if (packet.ParseFromArray(content.data(), static_cast<int>(content.size()))) {
        self->_links._onPacket(*self, packet);
      }
    };
    error || !self->_reader.Read({self->_received.data(), count}, take) ? self->End() : self->Receive();
  };
  OnStream([&](auto& stream) { stream.async_read_some(asio::buffer(_received), std::move(onReceived)); });
}

void Link::Send(const google::protobuf::Message& request, int64_t packetId) {
  if (_links.faults.isSilent) return;
  auto packet = Packed(request, packetId);
  if (_links.faults.hasOddClocks) SpoilClocks(*packet.mutable_payload());
  std::string frame = FrameReader::MakeFrame(packet.SerializeAsString());
  if (_links.faults.tellsMovesLate && packet.payload().has_game_state_updated_request()) {
    // The handler owns the timer too, since destroying it would cancel the wait. The update then
    // arrives twice, and a pending cutsNextFrame is left for a later frame.
    auto timer = std::make_shared<asio::steady_timer>(_links._context, std::chrono::milliseconds(200));
    return timer->async_wait([self = shared_from_this(), timer, frame](auto) { self->SendBytes(frame + frame); });
  }
  if (std::exchange(_links.faults.cutsNextFrame, false)) {
    frame.resize(frame.size() / 2);
    EndWhenSent();
  }
  SendBytes(frame);
}

// What is sent in one go travels together.
void Link::SendBytes(std::string_view bytes) {
  _toSend += bytes;
  asio::post(_links._context, [self = shared_from_this()] { self->Write(); });
}

// Writes on one stream must not overlap, so a call during a write returns and onWritten goes on
// with the rest. With bytesAWrite at 3, 8 waiting bytes leave as 3, 3 and 2.
void Link::Write() {
  if (_isWriting) return;
  if (_toSend.empty()) {
    if (_endsWhenSent) End();
    return;
  }
  size_t size = _links.faults.bytesAWrite ? _links.faults.bytesAWrite : _toSend.size();
  _written = _toSend.substr(0, size);
  _toSend.erase(0, size);
  _isWriting = true;
  auto onWritten = [self = shared_from_this()](asio::error_code error, size_t) {
    self->_isWriting = false;
    error ? self->End() : self->Write();
  };
  OnStream([&](auto& stream) { asio::async_write(stream, asio::buffer(_written), std::move(onWritten)); });
}

void Link::EndAfter(std::chrono::milliseconds time) {
  _limit.expires_after(time);
  _limit.async_wait([self = shared_from_this()](asio::error_code error) {
    if (!error) self->End();
  });
}

// Failed reads, failed writes and the time limit may all lead here; erasing from _all lets only
// the first pass, so _onEnd runs once. The local pointer keeps the link alive after the erase.
void Link::End() {
  auto self = shared_from_this();
  if (_links._all.erase(self) == 0) return;
  asio::error_code ignored;
  _limit.cancel();
  _stream.next_layer().close(ignored);
  _links._onEnd(*this);
}

Links::Links(asio::io_context& context, const SelfSigned* identity, OnPacket onPacket, OnEnd onEnd)
    : _context(context), _usesSSL(identity != nullptr), _onPacket(std::move(onPacket)), _onEnd(std::move(onEnd)) {
  if (identity) {
    SSL_CTX_use_PrivateKey(_ssl.native_handle(), identity->key);
    SSL_CTX_use_certificate(_ssl.native_handle(), identity->certificate);
  }
  // Accept keeps a reference to its acceptor, so the vector must not reallocate when the second
  // one is added.
  _acceptors.reserve(2);
  // Port 0 lets the system choose one, which IPv6 then shares.
  Listen({asio::ip::address_v4::loopback(), 0});
  try {
    Listen({asio::ip::address_v6::loopback(), static_cast<uint16_t>(_port)});
  } catch (const asio::system_error&) {
    // This machine has no IPv6.
  }
}

void Links::Listen(const Link::Tcp::endpoint& endpoint) {
  _acceptors.emplace_back(_context, endpoint);
  _port = _acceptors.back().local_endpoint().port();
  Accept(_acceptors.back());
}

void Links::Accept(Link::Tcp::acceptor& acceptor) {
  acceptor.async_accept([this, &acceptor](asio::error_code error, Link::Tcp::socket socket) {
    if (error) return;
    if (faults.connectsToRefuse > 0) {
      --faults.connectsToRefuse;
    } else {
      (*_all.insert(std::make_shared<Link>(*this, std::move(socket))).first)->Start();
    }
    Accept(acceptor);
  });
}

void Links::EndAll() {
  // Goes through a copy, because End erases from _all.
  for (auto& link : std::vector(_all.begin(), _all.end())) link->End();
}
