#pragma once

#include "analytics/UserReportClient.h"
#include "engine/scene/Component.h"

namespace Tessivar {

// Lets the client of the user-report service do its work, frame by frame.
class TsvrReporter : public Engine::Component {
 protected:
  void OnLateUpdate() override { UserReportClient::Current().Update(); }
};

}  // namespace Tessivar
