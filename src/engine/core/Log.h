#pragma once

#include <functional>
#include <string>
#include <string_view>

// The console: where the engine itself reports, and where the application's logger writes its lines. Safe on any
// thread.
namespace Engine::Log {

enum class Channel { Info, Warning, Error };

void Write(Channel channel, std::string_view text);
inline void Info(std::string_view text) { Write(Channel::Info, text); }
inline void Warning(std::string_view text) { Write(Channel::Warning, text); }
inline void Error(std::string_view text) { Write(Channel::Error, text); }

// Replaces where lines go (standard output and error by default); an empty sink restores that. Returns the old one.
using Sink = std::function<void(Channel, std::string_view)>;
Sink SetSink(Sink sink);

// What the exception being handled says, with its type; call it inside a catch block.
std::string CurrentException();

// A type's readable name, for messages.
std::string TypeName(const std::type_info& type);
std::string ClassName(const std::type_info& type);  // without its namespaces

}  // namespace Engine::Log
