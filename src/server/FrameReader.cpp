/*
 * Gathers bytes until a frame is whole, hands its content to the callback and keeps the rest for
 * the next Read. MakeFrame builds a frame of the same form.
 */
#include "server/FrameReader.h"

#include "server/OstrelayHelper.h"

namespace Tessivar {

namespace {

constexpr size_t kLengthSize = 4;

}  // namespace

bool FrameReader::Read(std::string_view bytes, const OnFrame& onFrame) {
  _bytes += bytes;
  std::string_view rest = _bytes;
  while (rest.size() >= kLengthSize) {
    int32_t size = OstrelayHelper::ReadPayloadSize(rest).value_or(0);
    // After false the stream has to be given up: _bytes still holds the frames already handed on.
    if (size <= 0 || static_cast<size_t>(size) > kMaxFrameSize) return false;
    size_t whole = kLengthSize + static_cast<size_t>(size);
    if (rest.size() < whole) break;
    // The content points into _bytes, so onFrame must copy what it keeps and must not call Read.
    onFrame(rest.substr(kLengthSize, static_cast<size_t>(size)));
    rest.remove_prefix(whole);
  }
  _bytes.erase(0, _bytes.size() - rest.size());
  return true;
}

std::string FrameReader::MakeFrame(std::string_view content) {
  std::string frame;
  frame.reserve(kLengthSize + content.size());
  for (int shift = 24; shift >= 0; shift -= 8) frame += static_cast<char>(content.size() >> shift);
  return frame += content;
}

}  // namespace Tessivar
