#include "webservices/CertificateVerifier.h"

#include <fmt/format.h>
#include <openssl/x509.h>

#include <algorithm>
#include <memory>
#include <span>

namespace Tessivar {

namespace {

// Some tools write it in front of the key itself.
constexpr size_t kPrefixSize = 11;

// Upper-case hexadecimal; empty when it can't be read.
std::string PublicKeyOf(std::string_view certificateData) {
  auto* bytes = reinterpret_cast<const unsigned char*>(certificateData.data());
  std::unique_ptr<X509, decltype(&X509_free)> certificate(
      d2i_X509(nullptr, &bytes, static_cast<long>(certificateData.size())), &X509_free);
  const ASN1_BIT_STRING* key = certificate ? X509_get0_pubkey_bitstr(certificate.get()) : nullptr;
  if (!key) return {};
  std::span content(ASN1_STRING_get0_data(key), static_cast<size_t>(ASN1_STRING_length(key)));
  return fmt::format("{:02X}", fmt::join(content, ""));
}

}  // namespace

bool CertificateVerifier::ValidateCertificate(std::string_view certificateData) {
  std::string found = PublicKeyOf(certificateData);
  bool isValid = !found.empty() && std::any_of(_publicKeys.begin(), _publicKeys.end(), [&](std::string_view key) {
    return key == found || (key.size() >= kPrefixSize && key.substr(kPrefixSize) == found);
  });
  _state = isValid ? State::Valid : State::Refused;
  return isValid;
}

}  // namespace Tessivar
