/*
 * Creates, fills and submits problem reports, one at a time, with all progress kept in one static
 * state. CreateUserReport only queues the work at UserReportClient; the report arrives in a
 * callback during a later Update, is filled with the error and the saved solo game, and then waits
 * in the state until it is submitted or cancelled.
 */
#include "analytics/TsvrUserReporting.h"

#include "analytics/TessivarVersionManager.h"
#include "engine/core/Log.h"
#include "engine/scene/ComponentRegistry.h"
#include "engine/scene/World.h"
#include "foundation/CoreApplication.h"
#include "foundation/SavedGamesManager.h"

namespace Tessivar {

TsvrUserReporting::Reporting& TsvrUserReporting::State() {
  static Reporting state;
  return state;
}

bool TsvrUserReporting::IsUserReportingAllowed() {
  return CoreApplication::HasInstance() && CoreApplication::IsMainThread() && !CoreApplication::IsQuitting();
}

// A finished report that still waits for submission does not block a new one, which then takes its
// place.
bool TsvrUserReporting::CanCreateANewReport() {
  return IsUserReportingAllowed() && !State().isSubmitting && !State().isCreatingUserReport;
}

// Once, when reporting is allowed for the first time.
void TsvrUserReporting::SetUp() {
  // The platform is set at the end of this method and marks it as done, so the ping goes out once
  // at most.
  if (State().platform) return;
  EnsureEventSystem();
  auto& client = UserReportClient::Current();
  if (std::string address = client.AddressOf("ping"); !address.empty()) {
    client.Platform().Post(address, "application/json", "\"Ping\"", {});
  }
  State().platform = std::make_shared<TsvrReportingPlatform>();
}

void TsvrUserReporting::EnsureEventSystem() {
  constexpr auto kEventSystem = "EventSystem";
  // An event system that already exists is kept, so no second one is added beside it.
  for (auto* component : Engine::World::Current().FindAll<Engine::Component>(true)) {
    if (Engine::ComponentRegistry::IsNamed(*component, kEventSystem)) return;
  }
  auto eventSystem = Engine::ComponentRegistry::Create(kEventSystem);
  if (!eventSystem) return;  // nobody can press anything here
  Engine::Object::Create(kEventSystem).Attach(std::move(eventSystem));
}

void TsvrUserReporting::CreateUserReport(const std::string& codeError, const std::string& message,
                                         const std::string& stackTrace, bool directlySubmit, bool takeScreenshot) {
  if (!CanCreateANewReport()) return;
  SetUp();
  auto& client = UserReportClient::Current();
  client.Configure(State().platform);
  // Requested before the report, and Update takes pictures before it makes reports, so both sizes
  // end up as attachments.
  if (takeScreenshot) {
    client.TakeScreenshot(1024, 1024);
    client.TakeScreenshot(128, 128);
  }
  State().isCreatingUserReport = true;
  int number = ++State().requestNumber;
  // Captures copies, since the callback runs after this call has returned. If report 1 is
  // cancelled and report 2 requested, the callback of 1 finds number 2 and drops its result.
  client.CreateReport([=](std::shared_ptr<UserReport> report) {
    if (number != State().requestNumber || !State().isCreatingUserReport) return;
    // Cleared before the null test, so that a report that could not be made does not block the
    // next one.
    State().isCreatingUserReport = false;
    if (!report) return;
    Fill(*report, codeError, message, stackTrace);
    State().report = report;
    if (directlySubmit) SubmitUserReport();
  });
}

void TsvrUserReporting::Fill(UserReport& report, const std::string& codeError, const std::string& message,
                             const std::string& stackTrace) {
  if (report.projectIdentifier.empty()) {
    Engine::Log::Warning("The user report has no project identifier: services.xml sets it");
  }
  if (SavedGamesManager::CanLoadGame(GameMode::Solo)) {
    std::string name = SavedGamesManager::FileNameForGameMode(GameMode::Solo);
    auto game = SavedGamesManager::GetSaveGame(GameMode::Solo);
    report.attachments.push_back({name, name, "application/octet-stream", game.value_or("")});
  }
  report.attachments.push_back({"Stacktrace.txt", "Stacktrace.txt", "text/plain", stackTrace});

  auto found = report.deviceMetadata->find("Platform");
  // With platform "Windows" and code "E7", the combined dimension reads "Windows.1.0.0485.E7".
  std::string platform = found == report.deviceMetadata->end() ? "Unknown" : found->second;
  std::string version = platform + "." + TessivarVersionManager::GetVersionForBuild();
  report.dimensions.insert(report.dimensions.end(), {{"Platform.Version", version},
                                                     {"ErrorCode", codeError},
                                                     {"Platform.Version.ErrorCode", version + "." + codeError},
                                                     {"Platform.ErrorCode", platform + "." + codeError}});
  report.fields.insert(report.fields.end(), {{"ErrorCode", codeError}, {"Message", message}});
}

void TsvrUserReporting::SubmitUserReport() {
  if (State().isSubmitting || !State().report) return;
  // Set before SendReport, which may call back at once when no address is configured; set
  // afterwards, the flag would stay on and block further reports.
  State().isSubmitting = true;
  UserReportClient::Current().SendReport(*State().report, [] {
    State().report = nullptr;
    State().isSubmitting = false;
  });
}

// A pending creation is dropped by its callback, which finds the flag cleared. A report already
// being sent is not stopped, and isSubmitting stays set until that ends.
void TsvrUserReporting::CancelUserReport() {
  State().report = nullptr;
  State().isCreatingUserReport = false;
}

}  // namespace Tessivar
