/*
 * Sends each line to the installed sink, or else to a standard stream, and puts types and
 * exceptions into words. The sink is fetched under a mutex but called without it, so it may
 * replace itself; the shared pointer keeps it alive until it returns.
 */
#include "engine/core/Log.h"

#include <cxxabi.h>

#include <cstdio>
#include <cstdlib>
#include <exception>
#include <memory>
#include <mutex>
#include <typeinfo>
#include <utility>

namespace Engine::Log {

namespace {

struct Console {
  std::mutex mutex;
  std::shared_ptr<const Sink> sink;
};

// Never destroyed, so static objects can still log while they are being destroyed.
Console& TheConsole() {
  static auto* console = new Console;
  return *console;
}

}  // namespace

void Write(Channel channel, std::string_view text) {
  std::shared_ptr<const Sink> sink;
  {
    std::lock_guard lock(TheConsole().mutex);
    sink = TheConsole().sink;
  }
  if (sink) return (*sink)(channel, text);
  std::string line(text);
  line += '\n';
  std::fwrite(line.data(), 1, line.size(), channel == Channel::Info ? stdout : stderr);
}

Sink SetSink(Sink sink) {
  std::lock_guard lock(TheConsole().mutex);
  auto old = std::exchange(TheConsole().sink, sink ? std::make_shared<const Sink>(std::move(sink)) : nullptr);
  return old ? *old : Sink();
}

std::string CurrentException() {
  try {
    throw;
  } catch (const std::exception& error) {
    return TypeName(typeid(error)) + ": " + error.what();
  } catch (...) {
    return "an error of an unknown type";
  }
}

std::string TypeName(const std::type_info& type) {
  int status = 0;
  std::unique_ptr<char, void (*)(void*)> name(abi::__cxa_demangle(type.name(), nullptr, nullptr, &status), std::free);
  return name ? name.get() : type.name();
}

std::string ClassName(const std::type_info& type) {
  auto name = TypeName(type);
  // Without a colon rfind gives npos, and npos + 1 is 0: the whole name stays.
  return name.substr(name.rfind(':') + 1);
}

}  // namespace Engine::Log
