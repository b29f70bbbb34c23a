#pragma once

#include <filesystem>
#include <memory>
#include <string>
#include <string_view>

namespace Engine {

// A sound by name: an Ogg Vorbis file in assets/sounds. It is decoded when it is first played.
class AudioClip {
 public:
  AudioClip() = default;
  explicit AudioClip(std::string name);

  explicit operator bool() const { return _file != nullptr; }
  const std::string& Name() const;
  // In seconds. A missing or broken sound takes none; it is logged once.
  double Length() const;
  const std::filesystem::path& Path() const;

  friend bool ParseField(std::string_view text, AudioClip& value);

 private:
  struct File;
  static std::shared_ptr<File> Find(std::string_view name);
  std::shared_ptr<File> _file;
};

bool ParseField(std::string_view text, AudioClip& value);

}  // namespace Engine
