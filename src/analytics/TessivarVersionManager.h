/*
 * Holds the version constants and joins version and build number without a separator, which gives
 * "1.0.0485".
 */
#pragma once

#include <string>

namespace Tessivar {

class TessivarVersionManager {
 public:
  static constexpr auto version = "1.0.0";
  static constexpr auto fullVersion = "1.0.0-485-d2a702f1";
  static constexpr auto buildNumber = "485";

  static std::string GetVersionForBuild() { return std::string(version) + buildNumber; }
};

}  // namespace Tessivar
