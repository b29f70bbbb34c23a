/*
 * Delivers reports of failed conditions. Each report goes to the installed handler or, when there
 * is none, to the default one, which logs it, may show an alert and throws when it is fatal.
 * Handler and presenter are held in atomic shared pointers, so either can be replaced while
 * another thread is calling it.
 */
#include "foundation/QlorTester.h"

#include <fmt/format.h>

#include <atomic>
#include <memory>
#include <stdexcept>

#include "engine/core/Jobs.h"
#include "foundation/AuthoringTool.h"

namespace Tessivar {

namespace {

// Screens replace the handler while pool threads report, so whoever reads one keeps it for the length of the call.
std::atomic<std::shared_ptr<const QlorTester::TestFailedConditionHandler>> installedHandler;
std::atomic<std::shared_ptr<const QlorTester::AlertPresenter>> alertPresenter;

// An empty function becomes a null pointer, so one check on the pointer tells whether there is
// anything to call.
template <class Function>
std::shared_ptr<const Function> Shared(Function function) {
  return function ? std::make_shared<const Function>(std::move(function)) : nullptr;
}

void ShowAlert(const std::string& title, const std::string& message) {
  if (!QlorLogger::IsDebugBuild() || IsAuthoringTool() || !Engine::Jobs::IsMainThread()) return;
  if (auto present = alertPresenter.load()) (*present)(title, message);
}

}  // namespace

// Empty while the default handler serves; passing that empty value back to the setter keeps the
// default.
QlorTester::TestFailedConditionHandler QlorTester::FailedConditionHandler() {
  auto handler = installedHandler.load();
  return handler ? *handler : nullptr;
}

void QlorTester::SetFailedConditionHandler(TestFailedConditionHandler handler) {
  installedHandler = Shared(std::move(handler));
}

void QlorTester::SetAlertPresenter(AlertPresenter presenter) { alertPresenter = Shared(std::move(presenter)); }

void QlorTester::Report(Severity severity, std::string_view module, const LazyString& message, Code code) {
  if (auto handler = installedHandler.load()) {
    (*handler)(severity, std::string(module), message.Get(), code);
  } else {
    DefaultFailedConditionHandler(severity, std::string(module), message.Get(), code);
  }
}

void QlorTester::DefaultFailedConditionHandler(Severity severity, const std::string& module, const std::string& message,
                                               Code code) {
  // Module "Board" with code 3 gives "Board-3". Code 0 is a code as well; only a missing one
  // leaves the module alone.
  std::string site = code ? fmt::format("{}-{}", module, *code) : module;
  QlorLogger::Log(severity, site, message);
  if (severity < Severity::Error) return;
  ShowAlert(site, message);
  // Comes last, since throwing first would skip the log and the alert. It does not depend on the
  // log level.
  if (severity >= Severity::Fatal) throw std::runtime_error(site + " - " + message);
}

}  // namespace Tessivar
