#include "engine/audio/AudioClip.h"

#include <cstring>
#include <map>

#include "engine/core/Log.h"
#include "engine/platform/Files.h"
#include "engine/scene/DataFile.h"

namespace Engine {

struct AudioClip::File {
  std::string name;
  std::filesystem::path path;
  double length = 0;
  bool isReported = false;
};

namespace {

// Both are written with the lowest byte first, as on all the devices we run on.
template <class T>
T NumberAt(std::string_view bytes, size_t at) {
  T number{};
  if (at + sizeof number <= bytes.size()) std::memcpy(&number, bytes.data() + at, sizeof number);
  return number;
}

// The last page of the file tells how many samples there are, so nothing need be decoded, nor a sound card be there.
double LengthOf(std::string_view ogg) {
  constexpr std::string_view kHeader = "\x01vorbis";
  constexpr size_t kRateInHeader = 12, kSamplesInPage = 6;
  size_t header = ogg.find(kHeader), lastPage = ogg.rfind("OggS");
  if (!ogg.starts_with("OggS") || header == ogg.npos) return 0;
  auto rate = NumberAt<uint32_t>(ogg, header + kRateInHeader);
  auto samples = NumberAt<int64_t>(ogg, lastPage + kSamplesInPage);
  return rate > 0 && samples > 0 ? static_cast<double>(samples) / rate : 0;
}

}  // namespace

std::shared_ptr<AudioClip::File> AudioClip::Find(std::string_view name) {
  static std::map<std::filesystem::path, std::shared_ptr<File>> files;
  auto path = AssetFolder() / "sounds" / (std::string(name) + ".ogg");
  auto& file = files[path];
  if (!file) file = std::make_shared<File>(File{std::string(name), path, LengthOf(Files::Read(path).value_or(""))});
  return file;
}

AudioClip::AudioClip(std::string name) : _file(Find(name)) {
  if (_file->length > 0 || _file->isReported) return;
  _file->isReported = true;
  Log::Error("sounds/" + name + ".ogg is missing or broken: it will be silent");
}

const std::string& AudioClip::Name() const {
  static const std::string none;
  return _file ? _file->name : none;
}

double AudioClip::Length() const { return _file ? _file->length : 0; }

const std::filesystem::path& AudioClip::Path() const {
  static const std::filesystem::path none;
  return _file ? _file->path : none;
}

bool ParseField(std::string_view text, AudioClip& value) {
  value._file = text.empty() ? nullptr : AudioClip::Find(text);
  return text.empty() || value.Length() > 0;
}

}  // namespace Engine
