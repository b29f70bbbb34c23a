#pragma once

#include <memory>
#include <optional>
#include <string>

#include "rules/PlayType.h"

namespace Tessivar::RulesEngine {

class AllowedCombinationsFinder;

// Sums up what one expectation asks of a player. Found when first asked for, it stays.
class MustPlayResolver {
 public:
  MustPlayResolver(std::shared_ptr<AllowedCombinationsFinder> allowedCombinationsFinder, bool mustPlayM1, bool canPass);
  explicit MustPlayResolver(bool giveBestCard)
      : _mustPlay(giveBestCard ? PlayType::GiveBestCard : PlayType::GiveCard) {}

  PlayType MustPlay();
  // What was found so far.
  std::optional<PlayType> Resolved() const { return _mustPlay; }
  std::string ToString() const { return _mustPlay ? RulesEngine::ToString(*_mustPlay) : ""; }

 private:
  PlayType Resolve() const;

  std::shared_ptr<AllowedCombinationsFinder> _allowedCombinationsFinder;
  bool _mustPlayM1 = false;
  bool _canPass = false;
  std::optional<PlayType> _mustPlay;
};

}  // namespace Tessivar::RulesEngine
