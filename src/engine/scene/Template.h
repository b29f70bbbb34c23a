#pragma once

#include <map>
#include <memory>
#include <stdexcept>
#include <string>

#include "engine/scene/TemplateBuilder.h"
#include "engine/scene/World.h"

namespace Engine {

// A template that a field names, known to carry a T. Copies are made with Instantiate.
template <class T>
class Template {
 public:
  Template() = default;
  explicit Template(std::string path) : _path(std::move(path)) {}
  explicit operator bool() const { return !_path.empty(); }
  const std::string& Path() const { return _path; }

  // The T of a new copy. A template without one throws: a plain T would stand there without its parts.
  T& Instantiate(Object* parent = nullptr) const { return Of(World::Current().Instantiate(GivenPath(), parent)); }

  // The T of the template itself, as its data sets it: for sizes and fields. No call of it has run.
  T& Read() const {
    if (!_prototype) {
      _prototype = TemplateBuilder::Build("templates/" + GivenPath());
      if (!_prototype) throw std::runtime_error("there is no template " + _path);
    }
    return Of(*_prototype);
  }

  friend bool ParseField(std::string_view text, Template& value) {
    value = Template(std::string(text));
    return text.empty() || DataFile::Load("templates/" + value._path) != nullptr;
  }

 private:
  const std::string& GivenPath() const {
    if (_path.empty()) throw std::runtime_error("no template is given for the field of a " + Log::TypeName(typeid(T)));
    return _path;
  }

  T& Of(Object& object) const {
    if constexpr (std::is_same_v<T, Object>) {
      return object;
    } else {
      if (auto* found = object.FindInChildren<T>(true)) return *found;
      throw std::runtime_error("templates/" + _path + ".xml has no " + Log::TypeName(typeid(T)));
    }
  }

  std::string _path;
  mutable std::shared_ptr<Object> _prototype;
};

}  // namespace Engine
