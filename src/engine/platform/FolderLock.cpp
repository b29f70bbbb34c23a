/*
 * Locks a file in the folder and leaves its descriptor open, as closing it would release the lock.
 */
#include "engine/platform/FolderLock.h"

#include <fcntl.h>
#include <sys/file.h>

#include <cerrno>

namespace Engine::Files {

bool Reserve(const Path& folder) {
  int descriptor = open((folder / "lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
  return descriptor < 0 || flock(descriptor, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK;
}

}  // namespace Engine::Files
