/*
 * Gives the version text as a compile-time constant, readable without an instance.
 */
#pragma once

namespace Tessivar {

class SDKVersionManager {
 public:
  static constexpr const char* Version() { return "5.0.0"; }
};

}  // namespace Tessivar
