/*
 * Lets an address through by its prefix, then gives it to the chosen opener or, when none is set,
 * to a child process running xdg-open.
 */
#include "engine/platform/Links.h"

#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <thread>

#include "engine/core/Log.h"

namespace Engine::Links {
namespace {

Opener chosenOpener;

bool OpenWithSystem(const std::string& address) {
  std::string program = "xdg-open", argument = address;
  char* arguments[] = {program.data(), argument.data(), nullptr};
  pid_t process = 0;
  if (posix_spawnp(&process, program.c_str(), nullptr, nullptr, arguments, environ) != 0) return false;
  // A child that has ended stays a zombie until somebody waits for it. The detached thread does
  // that, so the caller isn't held up; the exit status is dropped, and true means no more than
  // that the program was started.
  std::thread([process] { waitpid(process, nullptr, 0); }).detach();
  return true;
}

}  // namespace

bool Open(const std::string& address) {
  bool isSafe = address.starts_with("https://") || address.starts_with("http://") || address.starts_with("mailto:");
  bool isOpened = isSafe && (chosenOpener ? chosenOpener(address) : OpenWithSystem(address));
  if (!isOpened) Log::Warning("Can't open the address " + address);
  return isOpened;
}

void SetOpener(Opener opener) { chosenOpener = std::move(opener); }

}  // namespace Engine::Links
