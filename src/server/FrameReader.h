#pragma once

#include <functional>
#include <string>
#include <string_view>

namespace Tessivar {

// Cuts the stream of the game server into frames: a length of 4 bytes, the highest first, then the content.
class FrameReader {
 public:
  static constexpr size_t kMaxFrameSize = 16 << 20;
  using OnFrame = std::function<void(std::string_view content)>;

  // False when the stream can't be read any further: no frame is that long, or empty.
  bool Read(std::string_view bytes, const OnFrame& onFrame);

  static std::string MakeFrame(std::string_view content);

 private:
  std::string _bytes;  // of a frame that isn't whole yet
};

}  // namespace Tessivar
