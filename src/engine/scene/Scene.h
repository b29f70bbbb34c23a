/*
 * Owns the trees of one scene through their roots and searches them for components; since each
 * object owns its children, dropping a root frees its whole tree.
 */
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/core/Entity.h"
#include "engine/scene/Object.h"

namespace Engine {

// The objects that were loaded together, under a name.
class Scene : public Entity {
 public:
  explicit Scene(std::string name) : _name(std::move(name)) {}

  const std::string& Name() const { return _name; }
  bool IsLoaded() const { return _isLoaded; }  // false until its objects stand
  const std::vector<std::unique_ptr<Object>>& Roots() const { return _roots; }

  template <class T>
  T* Find(bool evenInactive = false) const {
    // Roots are tried in order, each one to its full depth, before the next. A match deep in the
    // first root wins over one on the second.
    for (auto& root : _roots) {
      if (auto* found = root->FindInChildren<T>(evenInactive)) return found;
    }
    return nullptr;
  }

 private:
  friend class Object;
  friend class TemplateBuilder;
  friend class World;

  std::string _name;
  std::vector<std::unique_ptr<Object>> _roots;
  bool _isLoaded = false, _isUnloading = false;
};

}  // namespace Engine
