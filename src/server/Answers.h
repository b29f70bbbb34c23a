#pragma once

#include <fmt/format.h>

#include <string_view>

#include "foundation/QlorTester.h"

namespace Tessivar {

// A completion may be none.
template <class Completion, class... Args>
void Complete(const Completion& completion, const Args&... args) {
  if (completion) completion(args...);
}

// An answer that isn't about what was asked for is reported, and still taken as an answer.
template <class Received, class Wanted>
void Compare(const char* module, const Received& received, const Wanted& wanted, std::string_view format,
             int32_t code) {
  QlorTester::Test(
      received == wanted, QlorTester::Severity::Error, module,
      [&] { return fmt::format(fmt::runtime(format), received, wanted); }, code);
}

}  // namespace Tessivar
