#pragma once

#include <Tessivar.pb.h>

#include <string>

namespace Tessivar::RulesEngine {

// The messages of a game's record as readable text, for logs. Each dump goes on in the line of its caller and adds
// lines of its own.
class TessivarProtoExtensions {
 public:
  static std::string StringForIndentation(uint32_t indentation) { return std::string(indentation, ' '); }

  static std::string PrettyPrint(const TessivarProto::Settings* settings, uint32_t indentation);
  static std::string PrettyPrint(const TessivarProto::StateSummary* stateSummary, uint32_t indentation);
  static std::string PrettyPrint(const TessivarProto::Commit* commit, uint32_t indentation);

  // "Pass", "PlayHand", "GiveCard", or the number of an unknown type.
  static std::string NameOf(TessivarProto::Event::Type type);
};

}  // namespace Tessivar::RulesEngine
