#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>

#include "engine/core/Event.h"

namespace Tessivar {

// The device's push-messaging service. All of it is for the main thread.
class IPushService : public Engine::Entity {
 public:
  using MessageData = std::map<std::string, std::string>;

  // Calls back with "available", or with what the device lacks.
  virtual void CheckDependencies(std::function<void(const std::string& status)> onChecked) = 0;
  // Asks the user whether notifications may be shown.
  virtual void RequestPermission() = 0;

  Engine::Event<std::string> TokenReceived;                   // where messages reach this device from now on
  Engine::Event<std::optional<MessageData>> MessageReceived;  // some have no data

  // None where there is no such service. To be set before the application stands.
  static std::shared_ptr<IPushService>& Current() {
    static std::shared_ptr<IPushService> service;
    return service;
  }
};

}  // namespace Tessivar
