#pragma once

#include <optional>
#include <string>

namespace Tessivar {

// Texts enciphered with a pass phrase, as Base64 to be stored anywhere.
class StringCipher {
 public:
  // No two results are the same.
  static std::string Encrypt(const std::string& plainText, const std::string& passPhrase);
  // None for what was not enciphered with this pass phrase.
  static std::optional<std::string> Decrypt(const std::string& cipherText, const std::string& passPhrase);
};

}  // namespace Tessivar
