/*
 * Runs the registration of each module, then ties together two pairs that do not know each other
 * here: bots get a way to file user reports, and the report client gets a way to take pictures of
 * the application.
 */
#include "app/Compose.h"

#include "analytics/Analytics.h"
#include "analytics/TsvrUserReporting.h"
#include "analytics/UserReportClient.h"
#include "bots/Bot.h"
#include "engine/window/Application.h"
#include "foundation/Foundation.h"
#include "foundation/screen/FoundationScreen.h"
#include "hub/Hub.h"
#include "online/Online.h"
#include "progression/Progression.h"
#include "sandbox/Sandbox.h"
#include "screens/Screens.h"
#include "server/Server.h"
#include "ui/UserInterface.h"
#include "webservices/WebServices.h"

namespace Tessivar {

void Compose() {
  RegisterFoundation();
  RegisterFoundationScreen();
  RegisterWebServices();
  RegisterAnalytics();
  RegisterServer();
  RegisterUserInterface();
  RegisterHub();
  RegisterScreens();
  RegisterOnline();
  RegisterProgression();
  RegisterSandbox();

  // The bots keep only this function, so their code needs no knowledge of analytics.
  RulesEngine::Bot::SetUserReporter([](const std::string& code, const std::string& message, const std::string& stack) {
    TsvrUserReporting::CreateUserReport(code, message, stack, true, false);
  });
  // The string is a container for the PNG's raw bytes, not text.
  UserReportClient::Current().SetScreenshot([](int32_t width, int32_t height) {
    auto png = Engine::EncodePng(Engine::Shrunk(Engine::Application::Current().TakePicture(), width, height));
    return std::string(png.begin(), png.end());
  });
}

}  // namespace Tessivar
