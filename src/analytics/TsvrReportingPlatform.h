#pragma once

#include "analytics/UserReportClient.h"

namespace Tessivar {

// Adds the game's version and the signed-in account to each report, and names what is measured.
class TsvrReportingPlatform : public UserReportPlatform {
 public:
  std::shared_ptr<Metadata> GetDeviceMetadata() override;
  Metadata GetSamplerNames() override;
};

}  // namespace Tessivar
