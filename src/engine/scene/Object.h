#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Entity.h"
#include "engine/scene/Component.h"
#include "engine/scene/Transform.h"

namespace Engine {

class Scene;

// A named thing in a scene: a place, children, and components in the order of its data.
class Object : public Entity {
 public:
  // A new object at the end of its parent, or of the active scene's roots.
  static Object& Create(std::string name, Object* parent = nullptr);
  ~Object() override;

  const std::string& Name() const { return _name; }
  void SetName(std::string name) { _name = std::move(name); }
  int Layer() const { return _layer; }  // a number from 0 to 31, for layer masks
  void SetLayer(int layer) { _layer = layer; }

  Engine::Transform& Transform() { return _transform; }
  const Engine::Transform& Transform() const { return _transform; }

  bool IsActive() const { return _active; }
  bool IsActiveInTree() const;
  // Runs the enable or disable calls of the subtree before it returns.
  void SetActive(bool active);

  // Takes effect after the frame's updates; until then everything goes on.
  void Destroy();
  void DestroyChildren();
  // Switched off at once, and destroyed.
  void Remove();
  bool IsDestroyed() const { return _isDestroyed; }

  Engine::Scene* Scene() const;
  Object* Parent() const { return _parent; }
  Object& Root();
  // As the last child. Keeps the place in the world, or the local values. None: a root of the active scene.
  void SetParent(Object* parent, bool keepWorldPose = true);
  size_t ChildCount() const { return _children.size(); }
  Object& Child(size_t index) const { return *_children[index]; }
  Object* FindChild(std::string_view path) const;  // names joined by "/"
  size_t SiblingIndex() const;
  void SetSiblingIndex(size_t index);
  void MoveToFirst() { SetSiblingIndex(0); }
  void MoveToLast() { SetSiblingIndex(SIZE_MAX); }
  bool IsInside(const Object& ancestor) const;  // an object is inside itself

  // Created and enabled before the call returns when the object is active.
  template <class T>
  T& Add() {
    auto component = std::make_unique<T>();
    T& added = *component;
    Attach(std::move(component));
    return added;
  }
  Component& Attach(std::unique_ptr<Component> component);

  const std::vector<std::unique_ptr<Component>>& Components() const { return _components; }
  // The first component of this type, derived ones included.
  template <class T>
  T* Find() const {
    for (auto& component : _components) {
      if (auto* found = ComponentAs<T>(*component)) return found;
    }
    return nullptr;
  }
  template <class T>
  T* FindInParents() const {  // itself first
    for (auto* object = this; object; object = object->_parent) {
      if (auto* found = object->Find<T>()) return found;
    }
    return nullptr;
  }
  template <class T>
  T* FindInChildren(bool evenInactive = false) const {  // itself first, then depth first
    T* found = nullptr;
    Visit<T>(evenInactive, [&found](T& component) {
      found = &component;
      return false;
    });
    return found;
  }
  template <class T>
  std::vector<T*> FindAllInChildren(bool evenInactive = false) const {
    std::vector<T*> all;
    Visit<T>(evenInactive, [&all](T& component) {
      all.push_back(&component);
      return true;
    });
    return all;
  }

  // Calls the operation of this name on every component that has one, with a text. Returns whether any had.
  bool Send(std::string_view operation, const std::string& text);

 private:
  friend class Lifecycle;
  friend class Scene;
  friend class TemplateBuilder;
  friend class World;

  explicit Object(std::string name) : _name(std::move(name)), _transform(*this) {}

  bool HasEnded() const;  // or what it is in
  std::vector<std::unique_ptr<Object>>& Siblings() const;
  void MoveTo(std::vector<std::unique_ptr<Object>>& siblings, Object* parent, Engine::Scene* scene);

  // Calls until the visitor returns false; then returns false itself.
  template <class T, class F>
  bool Visit(bool evenInactive, F visitor) const {
    if (!evenInactive && !_active) return true;
    for (auto& component : _components) {
      auto* found = ComponentAs<T>(*component);
      if (found && !visitor(*found)) return false;
    }
    for (auto& child : _children) {
      if (!child->Visit<T>(evenInactive, visitor)) return false;
    }
    return true;
  }

  std::string _name;
  Engine::Transform _transform;
  Object* _parent = nullptr;
  Engine::Scene* _scene = nullptr;  // of roots
  std::vector<std::unique_ptr<Object>> _children;
  std::vector<std::unique_ptr<Component>> _components;
  int _layer = 0;
  Vec2 _notedSize{-1};
  bool _active = true;
  bool _isDestroyed = false;
  bool _hasEnded = false;  // its last calls run
};

}  // namespace Engine
