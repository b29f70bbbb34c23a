// Linked into every program of the tests: a fatal failure in a helper ends the whole test, not only the helper.
#include <gtest/gtest.h>

namespace {

class StopAtFailure : public testing::EmptyTestEventListener {
  void OnTestPartResult(const testing::TestPartResult& result) override {
    if (result.fatally_failed()) throw testing::AssertionException(result);
  }
};

[[maybe_unused]] const bool kListens = (testing::UnitTest::GetInstance()->listeners().Append(new StopAtFailure), true);

}  // namespace
