/*
 * Enciphers and deciphers single blocks of 32 bytes in place. The tables for substitution and
 * column mixing are calculated at compile time from the field's multiplication. The constructor
 * spreads the key over one round key more than there are rounds; Encrypt uses them from first to
 * last and Decrypt from last to first. Chaining several blocks is left to the caller.
 */
#include "webservices/Rijndael256.h"

#include <bit>
#include <cstddef>

namespace Tessivar {

namespace {

using Block = Rijndael256::Block;
using Table = std::array<uint8_t, 256>;

// A block is a grid of four rows, stored column by column.
constexpr size_t kRows = 4, kColumns = 8;
// How many columns each row moves. These distances belong to a grid of eight columns; with four
// columns they would be 0, 1, 2, 3.
constexpr size_t kShifts[kRows] = {0, 1, 3, 4};

// In the field of 256 elements that the cipher calculates in.
constexpr uint8_t Times(uint8_t a, uint8_t b) {
  int product = 0, doubled = a;
  for (; b; b >>= 1) {
    if (b & 1) product ^= doubled;
    // Doubling that overflows eight bits is brought back by 0x11B. Times(0x80, 2) doubles 0x80 to
    // 0x100, which becomes 0x1B, and that is the product.
    doubled = doubled << 1 ^ (doubled & 0x80 ? 0x11B : 0);
  }
  return static_cast<uint8_t>(product);
}

constexpr Table MakeSubstitutes() {
  Table substitutes{};
  uint8_t power = 1, inverse = 1;  // runs through all pairs of them: 3 generates the field, 0xF6 undoes it
  do {
    auto turned = [inverse](int by) { return std::rotl(inverse, by); };
    substitutes[power] = static_cast<uint8_t>(inverse ^ turned(1) ^ turned(2) ^ turned(3) ^ turned(4) ^ 0x63);
    power = Times(power, 3);
    inverse = Times(inverse, 0xF6);
  } while (power != 1);
  // Zero has no inverse and is no power of 3, so the loop never reaches it.
  substitutes[0] = 0x63;
  return substitutes;
}

constexpr Table Reversed(const Table& table) {
  Table reversed{};
  for (size_t i = 0; i < table.size(); ++i) reversed[table[i]] = static_cast<uint8_t>(i);
  return reversed;
}

constexpr Table TimesTable(uint8_t factor) {
  Table table{};
  for (size_t i = 0; i < table.size(); ++i) table[i] = Times(static_cast<uint8_t>(i), factor);
  return table;
}

constexpr Table kSubstitutes = MakeSubstitutes(), kOriginals = Reversed(kSubstitutes);
constexpr std::array<Table, 4> kMix = {TimesTable(2), TimesTable(3), TimesTable(1), TimesTable(1)};
constexpr std::array<Table, 4> kUnmix = {TimesTable(14), TimesTable(11), TimesTable(13), TimesTable(9)};

void Substitute(Block& block, const Table& by) {
  for (auto& byte : block) byte = by[byte];
}

void AddKey(Block& block, const Block& key) {
  for (size_t i = 0; i < block.size(); ++i) block[i] ^= key[i];
}

void ShiftRows(Block& block, bool isBack) {
  Block from = block;
  for (size_t i = 0; i < block.size(); ++i) {
    // Going back means moving on by the rest of the circle: row 1 moves by 1, then by 7, together
    // all 8 columns. Row 0 gets 8 on the way back, which the remainder below turns into no move.
    size_t row = i % kRows, by = isBack ? kColumns - kShifts[row] : kShifts[row];
    block[i] = from[(i + by * kRows) % block.size()];
  }
}

void MixColumns(Block& block, const std::array<Table, 4>& factors) {
  Block from = block;
  for (size_t i = 0; i < block.size(); ++i) {
    size_t row = i % kRows, column = i - row;
    block[i] = 0;
    // Factors count from the byte's own row downwards and wrap around. With kMix, row 0 becomes
    // 2*r0 ^ 3*r1 ^ r2 ^ r3. The copy is needed since each result reads all four old bytes.
    for (size_t j = 0; j < kRows; ++j) block[i] ^= factors[j][from[column + (row + j) % kRows]];
  }
}

}  // namespace

Rijndael256::Rijndael256(const Block& key) {
  _roundKeys[0] = key;
  uint8_t roundConstant = 1;
  for (int round = 1; round <= kRounds; ++round) {
    auto& last = _roundKeys[round - 1];
    auto& next = _roundKeys[round];
    for (size_t i = 0; i < next.size(); ++i) {
      // The first column builds on the previous key's last one, turned by a byte: i = 0, 1, 2, 3
      // read bytes 29, 30, 31, 28. Later columns build on the column just made, so the order of
      // the loop matters.
      uint8_t before = i >= kRows ? next[i - kRows] : kSubstitutes[last[28 + (i + 1) % kRows]];
      if (i == 0) before ^= roundConstant;
      // True for bytes 16 to 19. Keys this long get a second substitution in the middle.
      if (i / kRows == kColumns / 2) before = kSubstitutes[before];
      next[i] = last[i] ^ before;
    }
    roundConstant = Times(roundConstant, 2);
  }
}

void Rijndael256::Encrypt(Block& block) const {
  AddKey(block, _roundKeys[0]);
  for (int round = 1; round <= kRounds; ++round) {
    Substitute(block, kSubstitutes);
    ShiftRows(block, false);
    // The last round has no mixing, and Decrypt leaves it out in the same round.
    if (round < kRounds) MixColumns(block, kMix);
    AddKey(block, _roundKeys[round]);
  }
}

// Undoes the steps of Encrypt one by one in reverse order. AddKey is its own inverse, as a second
// XOR with the same key cancels the first.
void Rijndael256::Decrypt(Block& block) const {
  for (int round = kRounds; round >= 1; --round) {
    AddKey(block, _roundKeys[round]);
    if (round < kRounds) MixColumns(block, kUnmix);
    ShiftRows(block, true);
    Substitute(block, kOriginals);
  }
  AddKey(block, _roundKeys[0]);
}

}  // namespace Tessivar
