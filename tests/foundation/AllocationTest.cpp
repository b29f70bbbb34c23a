/*
 * Replaces the global allocation operators of the whole test program with counting ones, then
 * checks that looking up a text, posting a notification and logging below the set level allocate
 * nothing.
 */
#include <gtest/gtest.h>

#include <cstdlib>
#include <new>

#include "foundation/FPSController.h"
#include "foundation/KeyValueStore.h"
#include "foundation/LocalizationManager.h"
#include "tests/support/LogCapture.h"

using namespace Tessivar;

namespace {

thread_local int allocations = 0;

}  // namespace

// The throwing form calls this one, so an allocation is counted once, and memory from malloc is
// given back by free.
void* operator new(size_t size, const std::nothrow_t&) noexcept {
  ++allocations;
  return std::malloc(size);
}
void* operator new(size_t size) {
  if (void* memory = operator new(size, std::nothrow)) return memory;
  throw std::bad_alloc();
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, size_t) noexcept { std::free(memory); }

// These are done all the time, mostly for nobody.
TEST(Allocation, IsNotNeededForTextsNotificationsAndUnwrittenLines) {
  LogCapture log;
  Tessivar::LocalizationManager texts({});
  texts.Init();
  Tessivar::NotificationCenter center;
  Engine::Entity source;
  std::vector<int32_t> ids{1, 2, 3};
  std::string name = "a name that is too long to be kept in place";
  // Error lines are now dropped, so the lambda must not run: joining the long name would allocate.
  Tessivar::QlorLogger::SetLogLevel(Tessivar::QlorLogger::Severity::Fatal);

  int before = allocations;
  EXPECT_NE(texts.GetLocalizedText("ErrorAlert.Quit.Button"), "ErrorAlert.Quit.Button");
  center.PostNotification(Tessivar::FpsModifierNotification(&source, 60));
  Tessivar::QlorLogger::Error("A module", [&] { return "It is " + name; }, {{"ids", ids}, {"name", name}, {"n", 1.5}});
  EXPECT_EQ(allocations, before);
}
