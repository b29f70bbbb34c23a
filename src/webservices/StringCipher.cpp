/*
 * Enciphers texts of any length with a pass phrase by chaining blocks of Rijndael256, and reads
 * them back. Encrypt draws a new salt and first block for each text and puts them in front of the
 * result, so Decrypt needs only the pass phrase besides. Both derive the key in KeyOf, and have to
 * agree on the layout and the filling.
 */
#include "webservices/StringCipher.h"

#include <openssl/evp.h>
#include <openssl/rand.h>

#include <algorithm>
#include <stdexcept>

#include "engine/core/Base64.h"
#include "webservices/Rijndael256.h"

// Enciphered are: 32 bytes of salt for the key, 32 bytes that the first block is mixed with, and the blocks, each mixed
// with the one before. The last one is filled up with bytes that tell how many they are.
namespace Tessivar {

namespace {

using Block = Rijndael256::Block;
constexpr size_t kBlockSize = sizeof(Block);

Block Generate256BitsOfRandomEntropy() {
  Block bytes;
  // Stops here on failure, as the block would otherwise hold undefined bytes.
  if (RAND_bytes(bytes.data(), kBlockSize) != 1) throw std::runtime_error("There are no random numbers");
  return bytes;
}

// The caller must make sure that 32 bytes follow the position; nothing is checked here.
Block BlockAt(const std::string& bytes, size_t position) {
  Block block;
  std::copy_n(bytes.begin() + static_cast<ptrdiff_t>(position), kBlockSize, block.begin());
  return block;
}

Block KeyOf(const std::string& passPhrase, const Block& salt) {
  // Part of the format: with another count the same pass phrase and salt give another key, and
  // texts stored earlier couldn't be read.
  constexpr int kIterations = 1000;
  Block key;
  PKCS5_PBKDF2_HMAC_SHA1(passPhrase.data(), static_cast<int>(passPhrase.size()), salt.data(), kBlockSize, kIterations,
                         kBlockSize, key.data());
  return key;
}

void Mix(Block& block, const Block& with) {
  for (size_t i = 0; i < kBlockSize; ++i) block[i] ^= with[i];
}

}  // namespace

std::string StringCipher::Encrypt(const std::string& plainText, const std::string& passPhrase) {
  Block salt = Generate256BitsOfRandomEntropy(), last = Generate256BitsOfRandomEntropy();
  Rijndael256 cipher(KeyOf(passPhrase, salt));
  // Between 1 and 32, never 0: 5 bytes of text get 27 more, and 32 get a whole block of 32. So
  // there is always a last byte to tell the length, even for an empty text.
  size_t filling = kBlockSize - plainText.size() % kBlockSize;
  std::string filled = plainText + std::string(filling, static_cast<char>(filling));

  std::string bytes(salt.begin(), salt.end());
  bytes.append(last.begin(), last.end());
  for (size_t position = 0; position < filled.size(); position += kBlockSize) {
    // `last` holds the random block at first and the previous enciphered block from then on, which
    // is what each piece of text is mixed with.
    Mix(last, BlockAt(filled, position));
    cipher.Encrypt(last);
    bytes.append(last.begin(), last.end());
  }
  return Engine::Base64::Encode(bytes);
}

std::optional<std::string> StringCipher::Decrypt(const std::string& cipherText, const std::string& passPhrase) {
  auto bytes = Engine::Base64::Decode(cipherText);
  // At least 96 bytes: salt, first block and one block of text. That also guarantees that
  // plainText isn't empty when its last byte is read below.
  if (!bytes || bytes->size() < 3 * kBlockSize || bytes->size() % kBlockSize != 0) return {};
  Rijndael256 cipher(KeyOf(passPhrase, BlockAt(*bytes, 0)));
  std::string plainText;
  for (size_t position = 2 * kBlockSize; position < bytes->size(); position += kBlockSize) {
    Block block = BlockAt(*bytes, position);
    cipher.Decrypt(block);
    // Mixed with the enciphered block before it, taken from the input; for the first one, at 64,
    // that is the random block at 32.
    Mix(block, BlockAt(*bytes, position - kBlockSize));
    plainText.append(block.begin(), block.end());
  }
  auto filling = static_cast<uint8_t>(plainText.back());
  bool isFilling =
      filling >= 1 && filling <= kBlockSize && plainText.ends_with(std::string(filling, static_cast<char>(filling)));
  // A wrong pass phrase yields other bytes, which seldom end in a proper filling.
  if (!isFilling) return {};
  plainText.resize(plainText.size() - filling);
  return plainText;
}

}  // namespace Tessivar
