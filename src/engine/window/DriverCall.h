#pragma once

// There only in builds that look for leaks.
extern "C" [[gnu::weak]] void __lsan_disable();
extern "C" [[gnu::weak]] void __lsan_enable();

namespace Engine {

// While it lives, nothing counts as leaked: graphics drivers keep a few things until the program ends, and are unloaded
// before leaks are counted.
class DriverCall {
 public:
  DriverCall() {
    if (__lsan_disable) __lsan_disable();
  }
  ~DriverCall() {
    if (__lsan_enable) __lsan_enable();
  }
  DriverCall(const DriverCall&) = delete;
};

}  // namespace Engine
