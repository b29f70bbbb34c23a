#pragma once

#include <map>
#include <string>

namespace Tessivar {

// What a report of a crash should say about the user and the build. Nothing reports crashes yet: whatever will do so
// finds it here.
class CrashReporter {
 public:
  static void SetUserMetadata(const std::string& key, const std::string& value) { All()[key] = value; }
  static const std::map<std::string, std::string>& UserMetadata() { return All(); }

 private:
  static std::map<std::string, std::string>& All() {
    static std::map<std::string, std::string> metadata;
    return metadata;
  }
};

}  // namespace Tessivar
