#pragma once

#include <string>
#include <string_view>

namespace Engine {

// What is known about the program and the device it runs on.
struct Device {
  enum class Type { Other, Handheld, Console, Desktop };

  std::string productName, productVersion;
  std::string engineName, engineVersion;
  bool isDebugBuild;

  std::string platformName;  // part of stored keys: never changes
  std::string osFamily;
  std::string osPlatform;
  std::string osVersion;  // numbers and dots
  std::string model;
  Type type;
  std::string language;  // in English, such as "French" or "Chinese (Simplified)"; "Unknown" when the device has none

  static const Device& Current();
  // Plays another device from now on; start from a copy of the current one.
  static void Pretend(Device device);

  // Random, made at the first call and kept in the persistent folder.
  static std::string Id();

  // The language of a locale's name, such as "fr_FR.UTF-8".
  static std::string LanguageOfLocale(std::string_view locale);
};

}  // namespace Engine
