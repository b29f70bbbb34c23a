#pragma once

#include <functional>
#include <string>

#include "engine/core/Routine.h"

namespace Tessivar {

// Work on a pool thread that a routine of the main thread can wait for, frame by frame.
class AsyncTaskRoutine {
 public:
  using Task = std::function<void()>;

  // Ends once the task has. Its error is logged under the module's name and goes no further.
  static Engine::Routine Start(Task task, std::string moduleName);

  // Runs a routine to its end on the calling thread, without waiting for frames or seconds.
  static void RecursivelyMoveNext(Engine::Routine routine);
};

}  // namespace Tessivar
