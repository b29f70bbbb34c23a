#pragma once

#include <atomic>
#include <string>
#include <string_view>
#include <vector>

namespace Tessivar {

// Trusts a server by the public key of its certificate alone. One for each request: it remembers what it found.
class CertificateVerifier {
 public:
  explicit CertificateVerifier(std::vector<std::string> publicKeys) : _publicKeys(std::move(publicKeys)) {}

  // Called during the handshake, on another thread.
  bool ValidateCertificate(std::string_view certificateData);

  bool IsValid() const { return _state == State::Valid; }
  // Not while no certificate was seen: whoever is offline met no forged server.
  bool HasRefused() const { return _state == State::Refused; }

 private:
  enum class State { Unasked, Valid, Refused };

  std::vector<std::string> _publicKeys;
  std::atomic<State> _state{State::Unasked};
};

}  // namespace Tessivar
