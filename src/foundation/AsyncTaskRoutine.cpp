/*
 * Bridges pool jobs and routines: Start runs a task as a job and suspends its routine until that
 * is done, while RecursivelyMoveNext drives a routine without frames.
 */
#include "foundation/AsyncTaskRoutine.h"

#include "engine/core/Jobs.h"
#include "foundation/QlorLogger.h"

namespace Tessivar {

namespace {

class JobDone : public Engine::Waits {
 public:
  explicit JobDone(std::shared_ptr<Engine::Job> job) : _job(std::move(job)) {}
  bool await_ready() const { return _job->IsDone(); }
  // Never resumes at the end of a frame, even if the job is done by then.
  bool IsOver(const Engine::FrameMoment& now) override { return !now.isEndOfFrame && _job->IsDone(); }
  void Finish() override { _job->Wait(); }

 private:
  std::shared_ptr<Engine::Job> _job;
};

}  // namespace

Engine::Routine AsyncTaskRoutine::Start(Task task, std::string moduleName) {
  // Holds copies, since the job runs on another thread.
  auto work = [task, moduleName] {
    try {
      task();
    } catch (...) {
      QlorLogger::LogException(std::current_exception(), moduleName, QlorLogger::Severity::Fatal);
    }
  };
  JobDone done(Engine::Jobs::Run(work));
  co_await done;
}

void AsyncTaskRoutine::RecursivelyMoveNext(Engine::Routine routine) {
  auto run = std::make_shared<Engine::RoutineRun>(std::move(routine));
  run->RunToEnd();
  // Errors kept by the run reach the caller here.
  if (auto error = run->TakeError()) std::rethrow_exception(error);
}

}  // namespace Tessivar
