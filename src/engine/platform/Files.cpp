/*
 * Chooses the persistent folder and reads and replaces whole files in it or elsewhere. Replace
 * writes to a temporary file beside the target, syncs it and renames it over the old one. If the
 * program is killed in between, the temporary file stays, and RemoveUnfinished knows it by the
 * mark in its name. Failures come back as error codes, empty values or log lines.
 */
#include "engine/platform/Files.h"

#include <fcntl.h>
#include <pwd.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <chrono>
#include <cstdlib>
#include <fstream>
#include <iterator>
#include <mutex>

#include "engine/core/Log.h"
#include "engine/platform/Device.h"

namespace Engine::Files {
namespace {

constexpr const char* kUnfinished = ".unfinished-";

// Guards chosenFolder, which is empty until the first use or after a reset.
std::mutex folderMutex;
Path chosenFolder;

std::error_code LastError() { return {errno, std::generic_category()}; }

Path UserDataFolder() {
  // A relative path there must be ignored.
  if (const char* data = std::getenv("XDG_DATA_HOME"); data && *data == '/') return data;
  const char* home = std::getenv("HOME");
  if (!home || !*home) {
    const passwd* user = getpwuid(getuid());
    home = user ? user->pw_dir : "/tmp";
  }
  return Path(home) / ".local" / "share";
}

// write may take just a part or be interrupted by a signal, so it goes on with what is left. The
// sync comes before the rename in Replace; otherwise a power cut could leave the new name with
// missing contents.
std::error_code WriteAll(int file, std::string_view bytes) {
  while (!bytes.empty()) {
    ssize_t written = write(file, bytes.data(), bytes.size());
    if (written < 0 && errno != EINTR) return LastError();
    if (written > 0) bytes.remove_prefix(static_cast<size_t>(written));
  }
  return fsync(file) == 0 ? std::error_code() : LastError();
}

mode_t PermissionsFor(Access access) {
  if (access == Access::OwnerOnly) return 0600;
  // The mask can be read only by setting it, for the whole process, so this is done once. A mask
  // of 022 gives 0644.
  static const mode_t mask = [] {
    mode_t current = umask(022);
    umask(current);
    return current;
  }();
  return 0666 & ~mask;
}

// Makes the rename itself last through a power cut. Failures are ignored, since the new file is in
// place by then.
void SyncFolder(const Path& folder) {
  int descriptor = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
  if (descriptor < 0) return;
  fsync(descriptor);
  close(descriptor);
}

}  // namespace

Path PersistentFolder() {
  std::lock_guard lock(folderMutex);
  // Detecting the device calls Read, which must therefore never take this lock.
  if (chosenFolder.empty()) chosenFolder = UserDataFolder() / Device::Current().productName;
  std::error_code error;
  std::filesystem::create_directories(chosenFolder, error);
  if (error) Log::Error("Can't create the folder " + chosenFolder.string() + ": " + error.message());
  return chosenFolder;
}

void SetPersistentFolder(Path folder) {
  std::lock_guard lock(folderMutex);
  chosenFolder = std::move(folder);
}

std::optional<std::string> Read(const Path& file) {
  std::error_code error;
  // Opening a folder or a pipe as a stream could seem to work, or block.
  if (!std::filesystem::is_regular_file(file, error)) return std::nullopt;
  std::ifstream stream(file, std::ios::binary);
  if (!stream) return std::nullopt;
  std::string bytes{std::istreambuf_iterator<char>(stream), {}};
  if (stream.bad()) return std::nullopt;
  return bytes;
}

std::error_code Replace(const Path& file, std::string_view bytes, Access access) {
  // In the same folder, because rename can't cross file systems. mkostemp writes the final name
  // over the X's.
  std::string temporary = file.string() + kUnfinished + "XXXXXX";
  int descriptor = mkostemp(temporary.data(), O_CLOEXEC);
  if (descriptor < 0) return LastError();

  std::error_code error = WriteAll(descriptor, bytes);
  // mkostemp creates the file for its owner alone; wider access is given once the contents are
  // complete.
  if (!error && fchmod(descriptor, PermissionsFor(access)) != 0) error = LastError();
  // Closed whether or not something failed, and the first error is the one that is reported.
  if (close(descriptor) != 0 && !error) error = LastError();
  if (!error && rename(temporary.c_str(), file.c_str()) != 0) error = LastError();
  if (error) {
    unlink(temporary.c_str());
  } else {
    SyncFolder(file.parent_path());
  }
  return error;
}

void RemoveUnfinished(const Path& folder) {
  constexpr std::chrono::minutes kLongestWrite(1);  // another game may be at it
  auto oldest = std::filesystem::file_time_type::clock::now() - kLongestWrite;
  std::error_code error;
  for (std::filesystem::directory_iterator entry(folder, error), end; !error && entry != end; entry.increment(error)) {
    if (entry->path().filename().string().find(kUnfinished) == std::string::npos) continue;
    std::error_code failure;
    // On failure the time is the earliest there is, which would pass for old; hence the second
    // check.
    if (entry->last_write_time(failure) < oldest && !failure) std::filesystem::remove(entry->path(), failure);
  }
}

Path SetAside(const Path& file) {
  std::error_code error;
  // Counts up to the first free name: with "save.broken-1" there, "save" becomes "save.broken-2".
  // Any error ends the loop.
  for (int number = 1; !error; ++number) {
    Path aside = file.string() + ".broken-" + std::to_string(number);
    if (std::filesystem::exists(aside, error)) continue;
    if (!error) std::filesystem::rename(file, aside, error);
    if (!error) return aside;
  }
  return {};
}

}  // namespace Engine::Files
