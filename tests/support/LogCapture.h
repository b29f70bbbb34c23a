#pragma once

#include <gmock/gmock.h>

#include <mutex>
#include <string>
#include <vector>

#include "engine/core/Jobs.h"
#include "engine/core/Log.h"
#include "foundation/QlorLogger.h"

// Collects what is logged while it lives, at every level on the thread that made it.
struct LogCapture {
  struct Line {
    Engine::Log::Channel channel;
    std::string text;
  };

  LogCapture() {
    _oldLevel = Tessivar::QlorLogger::LogLevel();
    Tessivar::QlorLogger::SetLogLevel(Tessivar::QlorLogger::Severity::Trace);
    _oldSink = Engine::Log::SetSink([this](auto channel, auto text) {
      std::lock_guard lock(_mutex);
      if (text.find("[QlorLogger]") == text.npos) lines.push_back({channel, std::string(text)});
    });
  }
  ~LogCapture() {
    Engine::Log::SetSink(_oldSink);
    Tessivar::QlorLogger::SetLogLevel(_oldLevel);
    Engine::Jobs::WaitUntilIdle(60);  // a job may be about to write here
  }

  // A line without its time: "[Warning][Module] text".
  std::string Message(size_t index) const {
    std::lock_guard lock(_mutex);
    if (index >= lines.size()) return "(no such line)";
    return lines[index].text.substr(lines[index].text.find(']') + 1);
  }

  bool Has(std::string_view part) const { return Count(part) > 0; }
  int Count(std::string_view part) const {
    std::lock_guard lock(_mutex);
    int count = 0;
    for (auto& line : lines) count += line.text.find(part) != std::string::npos;
    return count;
  }

  std::string Errors() const {  // a line each
    std::lock_guard lock(_mutex);
    std::string errors;
    for (auto& line : lines) {
      if (line.channel == Engine::Log::Channel::Error) errors += line.text + "\n";
    }
    return errors;
  }

  std::vector<Line> lines;  // for tests in which no other thread logs

 private:
  mutable std::mutex _mutex;
  Engine::Log::Sink _oldSink;
  Tessivar::QlorLogger::Severity _oldLevel;
};
