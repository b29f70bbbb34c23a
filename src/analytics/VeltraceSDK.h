#pragma once

#include "analytics/VeltraceHttp.h"

namespace Tessivar {

// The sender in use. The vendor has no client of its own for this platform.
class VeltraceSDK : public VeltraceHttp {
 public:
  using VeltraceHttp::VeltraceHttp;
};

}  // namespace Tessivar
