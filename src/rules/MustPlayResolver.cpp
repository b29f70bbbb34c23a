/*
 * Reduces the flags of one expectation and the combinations found to a PlayType, worked out on the
 * first call of MustPlay and kept from then on.
 */
#include "rules/MustPlayResolver.h"

#include <fmt/format.h>

#include "foundation/QlorTester.h"
#include "rules/AllowedCombinationsFinder.h"
#include "rules/AntiCheat.h"

namespace Tessivar::RulesEngine {

using Severity = QlorLogger::Severity;

namespace {
constexpr std::string_view kModuleName = "MustPlayResolver";
}

MustPlayResolver::MustPlayResolver(std::shared_ptr<AllowedCombinationsFinder> allowedCombinationsFinder,
                                   bool mustPlayM1, bool canPass)
    : _allowedCombinationsFinder(std::move(allowedCombinationsFinder)), _mustPlayM1(mustPlayM1), _canPass(canPass) {}

PlayType MustPlayResolver::MustPlay() {
  // A resolver for a gift has its answer from the constructor, so Resolve never runs without a
  // finder there.
  if (!_mustPlay) {
    _mustPlay = Resolve();
    QlorTester::Test(
        AntiCheat::IsMustPlayValid(_mustPlay), Severity::Error, kModuleName,
        [&] { return fmt::format("_mustPlay is invalid {}", ToString()); }, 22);
  }
  return *_mustPlay;
}

PlayType MustPlayResolver::Resolve() const {
  // Goes before the right to pass and needs no look at the combinations.
  if (_mustPlayM1) return PlayType::PlayM1;
  bool canPlay = !_allowedCombinationsFinder->Found().Empty();
  if (_canPass) return canPlay ? PlayType::Pass | PlayType::PlayHand : PlayType::Pass;
  // Whoever may not pass must have something to play.
  QlorTester::Test(canPlay, Severity::Error, kModuleName, "AllowedCombinations is empty", 21);
  return PlayType::PlayHand;
}

}  // namespace Tessivar::RulesEngine
