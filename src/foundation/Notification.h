#pragma once

#include <string_view>

#include "engine/core/Entity.h"

namespace Tessivar {

// Something that happened, announced by name to whoever cares. Derived ones carry more; their name is their class's.
class Notification {
 public:
  // The name must outlive the notification: use a constant.
  explicit Notification(std::string_view name, Engine::Entity* subject = nullptr) : _name(name), _subject(subject) {}
  virtual ~Notification() = default;

  std::string_view Name() const { return _name; }
  // What it is about; may be none.
  const Engine::Ref<Engine::Entity>& Subject() const { return _subject; }

 private:
  std::string_view _name;
  Engine::Ref<Engine::Entity> _subject;
};

}  // namespace Tessivar
