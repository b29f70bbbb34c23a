/*
 * Keeps a creating function and a type under each name, finding by name directly and by type
 * through a scan.
 */
#include "engine/scene/ComponentRegistry.h"

#include <map>

namespace Engine {

namespace {

// Being a template lets it work with the registry's private Entry. The map is made on first use,
// so registering during static initialisation works too.
template <class Entry>
std::map<std::string, Entry, std::less<>>& Entries() {
  static std::map<std::string, Entry, std::less<>> entries;
  return entries;
}

}  // namespace

void ComponentRegistry::Add(const std::string& name, Entry entry) { Entries<Entry>()[name] = entry; }

std::unique_ptr<Component> ComponentRegistry::Create(std::string_view name) {
  auto found = Entries<Entry>().find(name);
  return found == Entries<Entry>().end() ? nullptr : found->second.create();
}

// Compares exact types: an object of a derived class doesn't match its base's name.
bool ComponentRegistry::IsNamed(const Component& component, std::string_view name) {
  auto found = Entries<Entry>().find(name);
  return found != Entries<Entry>().end() && *found->second.type == typeid(component);
}

std::string ComponentRegistry::NameOf(const Component& component) {
  for (auto& [name, entry] : Entries<Entry>()) {
    if (*entry.type == typeid(component)) return name;
  }
  return Log::TypeName(typeid(component));
}

}  // namespace Engine
