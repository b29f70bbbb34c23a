#pragma once

#include <concepts>
#include <cstdint>
#include <exception>
#include <initializer_list>
#include <nlohmann/json_fwd.hpp>
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

#include "engine/core/EnumNames.h"

namespace Tessivar {

// Named values, nested as needed. It keeps the order in which they were added.
using Table = nlohmann::ordered_json;

// A text, or a callable that makes it: costly texts are built only when somebody reads them. It refers to what it was
// made from, so it serves as a parameter and nowhere else.
class LazyString {
 public:
  LazyString(const char* text) : _text(text ? text : std::string_view()) {}
  LazyString(std::string_view text) : _text(text) {}
  LazyString(const std::string& text) : _text(text) {}
  template <std::invocable Make>
  LazyString(const Make& make)
      : _maker(&make), _make([](const void* maker) -> std::string { return (*static_cast<const Make*>(maker))(); }) {}

  std::string Get() const { return _make ? _make(_maker) : std::string(_text); }

 private:
  std::string_view _text;
  const void* _maker = nullptr;
  std::string (*_make)(const void*) = nullptr;
};

// One named value shown behind a log line. Making it costs nothing.
struct LogField {
  struct Named {
    long long value;
    std::string (*name)(long long);
  };

  struct Value : std::variant<std::nullptr_t, bool, long long, unsigned long long, double, std::string_view, Named,
                              std::span<const int32_t>, const Table*> {
    Value(std::nullptr_t) : variant(nullptr) {}
    Value(std::string_view text) : variant(text) {}
    Value(const char* text) : variant(text ? variant(std::string_view(text)) : variant(nullptr)) {}
    Value(const std::string& text) : variant(std::string_view(text)) {}
    Value(const Table& table) : variant(&table) {}
    Value(const std::vector<int32_t>& list) : variant(std::span<const int32_t>(list)) {}
    Value(bool value) : variant(value) {}
    template <std::floating_point T>
    Value(T value) : variant(static_cast<double>(value)) {}
    template <std::signed_integral T>
    Value(T value) : variant(static_cast<long long>(value)) {}
    template <std::unsigned_integral T>
    Value(T value) : variant(static_cast<unsigned long long>(value)) {}
    template <Engine::NamedEnum E>
    Value(E value)
        : variant(Named{static_cast<long long>(value),
                        [](long long number) { return Engine::NameOf(static_cast<E>(number)); }}) {}
  };

  std::string_view name;
  Value value;
};

// What a line says besides its message: `{{"userId", id}, {"type", type}}`, or a table.
class ExtraInfo {
 public:
  ExtraInfo() = default;
  ExtraInfo(std::initializer_list<LogField> fields) : _fields(fields) {}
  ExtraInfo(const Table& table) : _table(&table) {}

  // As one JSON object; empty when there is nothing to say.
  std::string Json() const;

 private:
  std::initializer_list<LogField> _fields;
  const Table* _table = nullptr;
};

// The application's logger: "[time][severity][module] message {extra}". Each thread has its own level, so one can be
// silenced without the others; whatever is below it costs one comparison.
class QlorLogger {
 public:
  enum class Severity : int32_t { Trace, Debug, Info, Notice, Warning, Error, Fatal };
  using LazyString = Tessivar::LazyString;
  using Text = const LazyString&;
  using Extra = const ExtraInfo&;

  static void Trace(std::string_view module, Text message, Extra extra = {}) {
    Log(Severity::Trace, module, message, extra);
  }
  static void Debug(std::string_view module, Text message, Extra extra = {}) {
    Log(Severity::Debug, module, message, extra);
  }
  static void Info(std::string_view module, Text message, Extra extra = {}) {
    Log(Severity::Info, module, message, extra);
  }
  static void Notice(std::string_view module, Text message, Extra extra = {}) {
    Log(Severity::Notice, module, message, extra);
  }
  static void Warning(std::string_view module, Text message, Extra extra = {}) {
    Log(Severity::Warning, module, message, extra);
  }
  static void Error(std::string_view module, Text message, Extra extra = {}) {
    Log(Severity::Error, module, message, extra);
  }
  static void Fatal(std::string_view module, Text message, Extra extra = {}) {
    Log(Severity::Fatal, module, message, extra);
  }
  static void Log(Severity severity, std::string_view module, Text message, Extra extra = {}) {
    if (CanLog(severity)) Write(severity, module, message, extra);
  }
  static bool CanLog(Severity severity) { return severity >= LogLevel(); }

  // The calling thread's level: Debug in debug builds, else Warning, until it is set.
  static Severity LogLevel();
  static void SetLogLevel(Severity level);

  // Whether this build may show what players must not see.
  static bool IsDebugBuild();
  static void SetIsDebugBuild(bool isDebugBuild);

  // While on, errors go to the warning channel.
  static bool EnableTestMode();
  static void SetEnableTestMode(bool enable);

  static void LogException(const std::exception_ptr& error, std::string_view module, Severity severity);

  // The exception being handled: its type, message and where it was caught.
  static std::string CurrentExceptionText();
  static std::string CallStack();

 private:
  static void Write(Severity severity, std::string_view module, Text message, Extra extra);
};

}  // namespace Tessivar

template <>
struct Engine::EnumNames<Tessivar::QlorLogger::Severity> {
  using Severity = Tessivar::QlorLogger::Severity;
  static constexpr std::pair<std::string_view, Severity> kNames[] = {
      {"Trace", Severity::Trace},   {"Debug", Severity::Debug},     {"Info", Severity::Info},
      {"Notice", Severity::Notice}, {"Warning", Severity::Warning}, {"Error", Severity::Error},
      {"Fatal", Severity::Fatal}};
};
