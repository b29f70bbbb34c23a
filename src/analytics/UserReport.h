#pragma once

#include <map>
#include <memory>
#include <string>
#include <utility>
#include <vector>

namespace Tessivar {

// A problem report on its way to the makers.
struct UserReport {
  using Pairs = std::vector<std::pair<std::string, std::string>>;
  struct Attachment {
    std::string name, fileName, contentType, bytes;
  };

  std::string projectIdentifier;
  std::vector<Attachment> attachments;
  Pairs dimensions, fields;
  std::shared_ptr<std::map<std::string, std::string>> deviceMetadata;
  std::map<std::string, float> measures;  // average milliseconds a frame
};

}  // namespace Tessivar
