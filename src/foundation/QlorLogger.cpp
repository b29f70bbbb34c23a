/*
 * Turns log calls into lines of text for the engine's log. A call that passes its thread's level
 * reaches Write, which builds the message, stamps it with the time, appends the extra values as
 * JSON and picks a channel by severity. The level belongs to each thread, while the debug and test
 * switches are atomics shared by all threads. Exceptions take the same path, with their facts and
 * a call stack as the extra values.
 */
#include "foundation/QlorLogger.h"

#include <cxxabi.h>
#include <execinfo.h>
#include <fmt/chrono.h>

#include <atomic>
#include <chrono>
#include <cstdlib>
#include <memory>
#include <nlohmann/json.hpp>

#include "engine/core/Log.h"
#include "engine/platform/Device.h"

namespace Tessivar {

namespace {

constexpr auto kModuleName = "QlorLogger";

std::atomic<bool> testMode{false};
std::atomic<bool> started{false};

// The device is asked on the first call, not while the program's globals are being set up.
std::atomic<bool>& DebugBuild() {
  static std::atomic<bool> isDebugBuild{Engine::Device::Current().isDebugBuild};
  return isDebugBuild;
}

// A thread's level is chosen when that thread first asks for it. A later SetIsDebugBuild leaves
// the levels already chosen as they are.
QlorLogger::Severity& ThreadLevel() {
  thread_local auto level = DebugBuild() ? QlorLogger::Severity::Debug : QlorLogger::Severity::Warning;
  return level;
}

// UTC with seven decimals, in ticks of 100 nanoseconds. Rounding down keeps the fraction positive:
// 0.3 seconds before 1970 is second -1 plus 3000000 short of a full 10000000 ticks, shown as
// 59.7000000.
std::string TimeText() {
  using Ticks = std::chrono::duration<int64_t, std::ratio<1, 10'000'000>>;
  auto now = std::chrono::floor<Ticks>(std::chrono::system_clock::now());
  auto second = std::chrono::floor<std::chrono::seconds>(now);  // the earlier one, before 1970 too
  return fmt::format("{:%Y-%m-%dT%H:%M:%S}.{:07}Z", fmt::gmtime(second.time_since_epoch().count()),
                     (now - second).count());
}

// The fields only refer to their texts, lists and tables; here they are copied, and an enum's name
// is looked up.
Table ToJson(const LogField::Value& value) {
  struct {
    Table operator()(std::string_view text) const { return std::string(text); }
    Table operator()(const LogField::Named& named) const { return named.name(named.value); }
    Table operator()(std::span<const int32_t> list) const { return std::vector<int32_t>(list.begin(), list.end()); }
    Table operator()(const Table* table) const { return *table; }
    Table operator()(std::nullptr_t) const { return nullptr; }
    Table operator()(bool value) const { return value; }
    Table operator()(long long value) const { return value; }
    Table operator()(unsigned long long value) const { return value; }
    Table operator()(double value) const { return value; }
  } convert;
  return std::visit(convert, static_cast<const LogField::Value::variant&>(value));
}

// Notice already goes to the warning channel, together with Warning. Test mode moves Error and
// Fatal there, too.
Engine::Log::Channel ChannelOf(QlorLogger::Severity severity) {
  using Engine::Log::Channel;
  if (severity < QlorLogger::Severity::Notice) return Channel::Info;
  return severity < QlorLogger::Severity::Error || testMode ? Channel::Warning : Channel::Error;
}

struct ErrorFacts {
  Table type, message;
};

// An exception_ptr can be looked into only by throwing it again. `inner` is set only when a
// standard exception carries a nested one; otherwise it keeps its value.
ErrorFacts FactsOf(const std::exception_ptr& error, std::exception_ptr& inner) {
  try {
    std::rethrow_exception(error);
  } catch (const std::exception& thrown) {
    if (auto nested = dynamic_cast<const std::nested_exception*>(&thrown)) inner = nested->nested_ptr();
    return {Engine::Log::TypeName(typeid(thrown)), thrown.what()};
  } catch (...) {
    return {"unknown", ""};
  }
}

}  // namespace

std::string ExtraInfo::Json() const {
  Table table;
  if (_table) {
    table = *_table;
  } else {
    // A name given twice keeps its first place and its last value.
    for (auto& field : _fields) table[std::string(field.name)] = ToJson(field.value);
  }
  // Bytes that are not valid UTF-8 are replaced, as dump would otherwise throw in the middle of
  // logging.
  return table.empty() ? "" : table.dump(-1, ' ', false, Table::error_handler_t::replace);
}

QlorLogger::Severity QlorLogger::LogLevel() { return ThreadLevel(); }
void QlorLogger::SetLogLevel(Severity level) { ThreadLevel() = level; }
bool QlorLogger::IsDebugBuild() { return DebugBuild(); }
void QlorLogger::SetIsDebugBuild(bool isDebugBuild) { DebugBuild() = isDebugBuild; }
bool QlorLogger::EnableTestMode() { return testMode; }
void QlorLogger::SetEnableTestMode(bool enable) { testMode = enable; }

void QlorLogger::Write(Severity severity, std::string_view module, Text message, Extra extra) {
  // The flag is set before the call because Info comes back through Write; set afterwards, it
  // would recurse without end.
  if (!started.exchange(true)) {
    Info(kModuleName, "QlorLogger initialized", {{"IsDebugBuild", IsDebugBuild()}, {"LogLevel", LogLevel()}});
  }
  std::string line = fmt::format("[{}][{}][{}] {}", TimeText(), Engine::NameOf(severity), module, message.Get());
  if (std::string json = extra.Json(); !json.empty()) line += " " + json;
  Engine::Log::Write(ChannelOf(severity), line);
}

void QlorLogger::LogException(const std::exception_ptr& error, std::string_view module, Severity severity) {
  if (!error || !CanLog(severity)) return;
  std::exception_ptr inner, innermost;
  auto outerFacts = FactsOf(error, inner);
  // Only one nested level is reported. Without a nested exception both inner values are null.
  auto innerFacts = inner ? FactsOf(inner, innermost) : ErrorFacts{};
  Table table = {{"type", outerFacts.type},
                 {"message", outerFacts.message},
                 {"inner_type", innerFacts.type},
                 {"inner_message", innerFacts.message},
                 {"stack", CallStack()}};
  Log(severity, module, "Inner Exception", table);
}

std::string QlorLogger::CurrentExceptionText() { return Engine::Log::CurrentException() + "\n" + CallStack(); }

// The stack of the caller, not of the place that threw. Frame 0 is this function and is skipped,
// so 64 frames give at most 63 lines. The symbols come as one block, released by a single free; if
// there are none, the text is empty.
std::string QlorLogger::CallStack() {
  void* frames[64];
  int count = backtrace(frames, std::size(frames));
  std::unique_ptr<char*, void (*)(void*)> symbols(backtrace_symbols(frames, count), std::free);
  std::string text;
  for (int i = 1; symbols && i < count; ++i) text.append(symbols.get()[i]).append("\n");
  return text;
}

}  // namespace Tessivar
