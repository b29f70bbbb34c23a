/*
 * Seeds from the clock in whole seconds: generators made within the same second draw the same
 * numbers.
 */
#include "foundation/RandomGenerator.h"

#include <chrono>

namespace Tessivar {

LCGRandomGenerator::LCGRandomGenerator() {
  auto sinceEpoch = std::chrono::system_clock::now().time_since_epoch();
  _seed = static_cast<uint32_t>(std::chrono::duration_cast<std::chrono::seconds>(sinceEpoch).count());
}

}  // namespace Tessivar
