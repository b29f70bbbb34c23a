#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <typeinfo>

#include "engine/core/Log.h"
#include "engine/scene/Component.h"

namespace Engine {

// The component types that data files may name. Every room has one function that registers its own.
class ComponentRegistry {
 public:
  template <class T>
  static void Add(const std::string& name = Log::ClassName(typeid(T))) {
    Add(name, {[] { return std::unique_ptr<Component>(new T); }, &typeid(T)});
  }
  static std::unique_ptr<Component> Create(std::string_view name);  // none for an unknown name
  static bool IsNamed(const Component& component, std::string_view name);
  static std::string NameOf(const Component& component);

 private:
  struct Entry {
    std::unique_ptr<Component> (*create)();
    const std::type_info* type;
  };
  static void Add(const std::string& name, Entry entry);
};

}  // namespace Engine
