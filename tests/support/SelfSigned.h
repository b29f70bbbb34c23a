/*
 * Makes a key and a certificate signed with that same key, for servers that tests start
 * themselves. The constructor fills in and signs the certificate; Der and PublicKey then export it
 * in the forms a client compares.
 */
#pragma once

#include <openssl/rsa.h>
#include <openssl/x509.h>

#include <string>

// A server's identity that no authority knows.
struct SelfSigned {
  // Owned from construction on, even when the caller passed it in: the destructor frees it.
  EVP_PKEY* key;
  X509* certificate = X509_new();

  explicit SelfSigned(EVP_PKEY* ownKey = EVP_EC_gen("P-256")) : key(ownKey) {
    ASN1_INTEGER_set(X509_get_serialNumber(certificate), 1);
    X509_gmtime_adj(X509_getm_notBefore(certificate), 0);
    // Valid from now for 3600 seconds, one hour.
    X509_gmtime_adj(X509_getm_notAfter(certificate), 3600);
    X509_NAME* name = X509_get_subject_name(certificate);
    X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, reinterpret_cast<const unsigned char*>("me"), -1, -1, 0);
    X509_set_issuer_name(certificate, name);
    X509_set_pubkey(certificate, key);
    // Signing comes last, because the signature covers all the fields set above.
    X509_sign(certificate, key, EVP_sha256());
  }
  static EVP_PKEY* NewRsaKey() { return EVP_RSA_gen(2048); }

  SelfSigned(const SelfSigned&) = delete;
  ~SelfSigned() {
    X509_free(certificate);
    EVP_PKEY_free(key);
  }

  std::string Der() const {
    unsigned char* bytes = nullptr;
    // Given a null pointer, OpenSSL allocates the buffer itself, which is why it is released with
    // OPENSSL_free.
    int size = i2d_X509(certificate, &bytes);
    std::string der(reinterpret_cast<char*>(bytes), static_cast<size_t>(size));
    OPENSSL_free(bytes);
    return der;
  }

  // As clients pin it: upper-case hexadecimal.
  std::string PublicKey() const {
    const ASN1_BIT_STRING* content = X509_get0_pubkey_bitstr(certificate);
    // Two digits per byte and a terminating zero, which is dropped again below. An uncompressed
    // P-256 point of 65 bytes needs 131 characters and leaves 130.
    std::string hex(2 * static_cast<size_t>(content->length) + 1, '\0');
    OPENSSL_buf2hexstr_ex(hex.data(), hex.size(), nullptr, content->data, content->length, '\0');
    hex.pop_back();
    return hex;
  }
};
