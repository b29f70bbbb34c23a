#pragma once

#include <array>
#include <cstdint>

namespace Tessivar {

// Rijndael with blocks and keys of 256 bits. AES, whose blocks have half of that, is another cipher.
class Rijndael256 {
 public:
  using Block = std::array<uint8_t, 32>;

  explicit Rijndael256(const Block& key);
  void Encrypt(Block& block) const;
  void Decrypt(Block& block) const;

 private:
  static constexpr int kRounds = 14;
  std::array<Block, kRounds + 1> _roundKeys;
};

}  // namespace Tessivar
