/*
 * Extends the device metadata of a report with the game's version and the signed-in account, which
 * may be filled in later if nobody is signed in yet, and maps sampler names to report names.
 */
#include "analytics/TsvrReportingPlatform.h"

#include "analytics/SignedInAccount.h"
#include "analytics/TessivarVersionManager.h"

namespace Tessivar {

std::shared_ptr<TsvrReportingPlatform::Metadata> TsvrReportingPlatform::GetDeviceMetadata() {
  constexpr auto kAccount = "QuenlorID";
  auto metadata = UserReportPlatform::GetDeviceMetadata();
  auto& account = SignedInAccount::Current();
  if (account.UserId()) {
    (*metadata)[kAccount] = std::to_string(*account.UserId());
  } else {
    // A report on its way still learns of the first sign-in.
    auto subscription = std::make_shared<Engine::Subscription>();
    // Held weakly, so that waiting for a sign-in does not keep the metadata of a finished report
    // alive.
    std::weak_ptr<Metadata> waiting = metadata;
    *subscription = account.didChange.Subscribe(&account, [waiting, subscription, &account] {
      // A change without a user id is passed over, and the subscription goes on waiting.
      if (!account.UserId()) return;
      if (auto reported = waiting.lock()) (*reported)[kAccount] = std::to_string(*account.UserId());
      subscription->End();
    });
  }
  (*metadata)["Version"] = TessivarVersionManager::GetVersionForBuild();
  return metadata;
}

// The keys must match the sample names in UserReportClient::TakeSamples, or the measure is left
// out of the report.
TsvrReportingPlatform::Metadata TsvrReportingPlatform::GetSamplerNames() {
  return {{"LateBehaviourUpdate", "Behaviors.LateUpdateInMilliseconds"},
          {"BehaviourUpdate", "Behaviors.UpdateInMilliseconds"},
          {"Camera.Render", "Camera.RenderInMilliseconds"},
          {"Overhead", "Engine.OverheadInMilliseconds"},
          {"WaitForRenderJobs", "Engine.WaitForRenderJobsInMilliseconds"},
          {"WaitForTargetFPS", "Engine.WaitForTargetFPSInMilliseconds"}};
}

}  // namespace Tessivar
