/*
 * Gathers what the system's files, uname and the environment tell about the device, once, at the
 * first call of Current. The result lives in one static object, which Pretend overwrites. The
 * device's id is apart from it: a file in the persistent folder, whose name in turn comes from the
 * product name here.
 */
#include "engine/platform/Device.h"

#include <sys/utsname.h>

#include <algorithm>
#include <cstdlib>
#include <random>
#include <utility>

#include "engine/core/Log.h"
#include "engine/platform/Files.h"

namespace Engine {
namespace {

// Several codes may share a name: "iw" and "he" are both Hebrew. A code must match whole.
constexpr std::pair<std::string_view, std::string_view> kLanguages[] = {
    {"af", "Afrikaans"},      {"ar", "Arabic"},         {"be", "Belarusian"},     {"bg", "Bulgarian"},
    {"bs", "Serbo-Croatian"}, {"ca", "Catalan"},        {"cs", "Czech"},          {"da", "Danish"},
    {"de", "German"},         {"el", "Greek"},          {"en", "English"},        {"es", "Spanish"},
    {"et", "Estonian"},       {"eu", "Basque"},         {"fi", "Finnish"},        {"fo", "Faroese"},
    {"fr", "French"},         {"he", "Hebrew"},         {"hr", "Serbo-Croatian"}, {"hu", "Hungarian"},
    {"id", "Indonesian"},     {"in", "Indonesian"},     {"is", "Icelandic"},      {"it", "Italian"},
    {"iw", "Hebrew"},         {"ja", "Japanese"},       {"ko", "Korean"},         {"lt", "Lithuanian"},
    {"lv", "Latvian"},        {"nb", "Norwegian"},      {"nl", "Dutch"},          {"nn", "Norwegian"},
    {"no", "Norwegian"},      {"pl", "Polish"},         {"pt", "Portuguese"},     {"ro", "Romanian"},
    {"ru", "Russian"},        {"sh", "Serbo-Croatian"}, {"sk", "Slovak"},         {"sl", "Slovenian"},
    {"sr", "Serbo-Croatian"}, {"sv", "Swedish"},        {"th", "Thai"},           {"tr", "Turkish"},
    {"uk", "Ukrainian"},      {"vi", "Vietnamese"}};

// A file that can't be read gives an empty line; one without a line break is taken whole.
std::string FirstLine(const char* file) {
  std::string text = Files::Read(file).value_or("");
  return text.substr(0, text.find('\n'));
}

// The numbers of the firmware's table of enclosures.
Device::Type DeviceType() {
  std::string chassis = FirstLine("/sys/class/dmi/id/chassis_type");
  return chassis == "11" || chassis == "30" ? Device::Type::Handheld : Device::Type::Desktop;
}

std::string DeviceModel(const utsname& system) {
  // The first file with a name in it wins; with neither, it is the machine's architecture from
  // uname.
  for (const char* file : {"/sys/class/dmi/id/product_name", "/sys/firmware/devicetree/base/model"}) {
    std::string name = FirstLine(file);
    // Texts of the device tree end in a zero byte, which would otherwise stay in the name.
    std::erase(name, '\0');
    if (!name.empty()) return name;
  }
  return system.machine;
}

// As the environment names it; Engine::UserLocale is what the C library makes of it.
std::string LocaleName() {
  // In the C library's order of precedence. A variable that is set but empty counts as not set.
  for (const char* variable : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
    if (const char* value = std::getenv(variable); value && *value) return value;
  }
  return {};
}

Device Detect() {
  utsname system{};
  uname(&system);
  // The version ends before the first character that is neither digit nor dot: "6.1.0-13-amd64"
  // gives "6.1.0".
  std::string_view release = system.release;
  return {
      .productName = PRODUCT_NAME,
      .productVersion = PRODUCT_VERSION,
      .engineName = "TableEngine",
      .engineVersion = PRODUCT_VERSION,
      .isDebugBuild = IS_DEBUG_BUILD,
      .platformName = "Linux",
      .osFamily = "Linux",
      .osPlatform = "Unix",
      .osVersion = std::string(release.substr(0, release.find_first_not_of("0123456789."))),
      .model = DeviceModel(system),
      .type = DeviceType(),
      .language = Device::LanguageOfLocale(LocaleName()),
  };
}

Device& Stored() {
  static Device device = Detect();
  return device;
}

}  // namespace

const Device& Device::Current() { return Stored(); }

// Overwrites the object in place, so references that Current gave out show the new values too. A
// persistent folder that has been chosen already stays, whatever the new product name.
void Device::Pretend(Device device) { Stored() = std::move(device); }

std::string Device::Id() {
  Files::Path file = Files::PersistentFolder() / "device-id";
  std::string id = Files::Read(file).value_or("");
  // The length is all that is checked; a file of another length is replaced by a new id.
  if (id.size() == 32) return id;
  std::random_device random;
  id.clear();
  while (id.size() < 32) id += "0123456789abcdef"[random() % 16];
  // When this fails, the id is still returned, but the next call finds no file and makes another.
  if (auto error = Files::Replace(file, id, Files::Access::OwnerOnly)) {
    Log::Error("Can't keep the device's id in " + file.string() + ": " + error.message());
  }
  return id;
}

std::string Device::LanguageOfLocale(std::string_view locale) {
  // "fr_FR.UTF-8", "fr-CA" and "fr@euro" all give "fr"; a name without these signs is the code
  // itself.
  std::string_view code = locale.substr(0, locale.find_first_of("_.@-"));
  if (code == "zh") {
    // For Chinese the code isn't enough, so the country or script is looked for in the whole name:
    // "zh_TW.UTF-8" is Traditional, "zh_CN" Simplified, a bare "zh" neither.
    auto names = [&](std::string_view part) { return locale.find(part) != locale.npos; };
    if (names("TW") || names("HK") || names("MO") || names("Hant")) return "Chinese (Traditional)";
    return names("CN") || names("SG") || names("Hans") ? "Chinese (Simplified)" : "Chinese";
  }
  auto* found =
      std::find_if(std::begin(kLanguages), std::end(kLanguages), [&](auto& row) { return row.first == code; });
  // "C", "POSIX" and an empty name end up as unknown.
  return found == std::end(kLanguages) ? "Unknown" : std::string(found->second);
}

}  // namespace Engine
