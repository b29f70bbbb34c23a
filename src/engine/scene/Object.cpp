/*
 * Maintains the tree of objects. A parent owns its children and a scene its root objects, so
 * moving an object means moving its unique_ptr between lists. Only a root's scene pointer counts;
 * the others find theirs by climbing up. Changes to activity, parent or components are followed by
 * a Lifecycle refresh, which makes the calls that result.
 */
#include "engine/scene/Object.h"

#include <algorithm>

#include "engine/scene/Fields.h"
#include "engine/scene/Lifecycle.h"
#include "engine/scene/Scene.h"
#include "engine/scene/World.h"

namespace Engine {

namespace {

// By each axis; where that has no answer, the other value.
Vec3 Quotient(Vec3 dividend, Vec3 divisor, Vec3 otherwise) {
  // `otherwise` doubles as the result: (6, 3, 4) by (2, 0, 4) with (1, 1, 1) gives (3, 1, 1).
  for (int axis = 0; axis < 3; ++axis) {
    if (divisor[axis] != 0) otherwise[axis] = dividend[axis] / divisor[axis];
  }
  return otherwise;
}

}  // namespace

Object& Object::Create(std::string name, Object* parent) {
  std::unique_ptr<Object> object(new Object(std::move(name)));
  return World::Current().Adopt(std::move(object), parent);
}

Object::~Object() = default;

bool Object::IsActiveInTree() const {
  for (auto* object = this; object; object = object->_parent) {
    // An ended ancestor counts as inactive, which keeps Lifecycle from creating or enabling
    // anything below it.
    if (!object->_active || object->_hasEnded) return false;
  }
  return true;
}

bool Object::HasEnded() const {
  for (auto* object = this; object; object = object->_parent) {
    if (object->_hasEnded) return true;
  }
  return false;
}

void Object::SetActive(bool active) {
  if (_active == active) return;
  _active = active;
  // Without a scene only the flag changes, and no component is called.
  if (Scene()) Lifecycle::Refresh({this});
}

void Object::Destroy() {
  // The flag lets an object be handed over for destruction only once.
  if (!_isDestroyed) World::Current().DestroyLater(*this);
  _isDestroyed = true;
}

void Object::Remove() {
  // Switching off first makes the OnDisabled calls at once, without waiting for the destruction.
  SetActive(false);
  Destroy();
}

void Object::DestroyChildren() {
  for (auto& child : _children) child->Destroy();
}

Engine::Scene* Object::Scene() const {
  auto* object = this;
  while (object->_parent) object = object->_parent;
  return object->_scene;
}

Object& Object::Root() {
  auto* object = this;
  while (object->_parent) object = object->_parent;
  return *object;
}

// Needs a parent or, for a root, a scene.
std::vector<std::unique_ptr<Object>>& Object::Siblings() const { return _parent ? _parent->_children : _scene->_roots; }

void Object::SetParent(Object* parent, bool keepWorldPose) {
  // IsInside also holds for the object itself, so this refuses both itself and its descendants as
  // parent; either would make a loop.
  if (HasEnded() || (parent && (parent->HasEnded() || parent->IsInside(*this)))) return;
  // Stays null under a parent. An object that becomes a root keeps its present scene, or else
  // joins the active one.
  auto* scene = parent ? nullptr : Scene();
  if (!parent && !scene) scene = &World::Current().ActiveScene();
  // Read before the move, since the world pose depends on the old parent.
  auto position = _transform.Position();
  auto rotation = _transform.Rotation();
  auto scale = _transform.Scale();
  MoveTo(parent ? parent->_children : scene->_roots, parent, scene);
  if (keepWorldPose) {
    _transform.SetRotation(rotation);
    // A world scale of 6 under a parent of scale 2 needs a local scale of 3. On an axis where the
    // parent's scale is 0, the local scale stays.
    _transform.SetLocalScale(parent ? Quotient(scale, parent->Transform().Scale(), _transform.LocalScale()) : scale);
    _transform.SetPosition(position);
  }
  Lifecycle::Refresh({this});
  for (auto* component : FindAllInChildren<Component>(true)) {
    Lifecycle::Call(*component, "its parent changed", [](Component& c) { c.OnParentChanged(); });
  }
}

void Object::MoveTo(std::vector<std::unique_ptr<Object>>& siblings, Object* parent, Engine::Scene* scene) {
  // Has to be looked up before `_parent` and `_scene` change, as they determine the list.
  auto& old = Siblings();
  auto place = std::find_if(old.begin(), old.end(), [this](auto& sibling) { return sibling.get() == this; });
  // Ownership is taken out first; erasing the entry would otherwise destroy this object.
  auto self = std::move(*place);
  old.erase(place);
  _parent = parent;
  _scene = scene;
  siblings.push_back(std::move(self));
}

Object* Object::FindChild(std::string_view path) const {
  auto slash = path.find('/');
  for (auto& child : _children) {
    if (child->_name != path.substr(0, slash)) continue;
    // "a/b" searches for "b" in the first child named "a" only; later children of that name are
    // not tried.
    return slash == path.npos ? child.get() : child->FindChild(path.substr(slash + 1));
  }
  return nullptr;
}

size_t Object::SiblingIndex() const {
  auto& siblings = Siblings();
  size_t index = 0;
  while (siblings[index].get() != this) ++index;
  return index;
}

void Object::SetSiblingIndex(size_t index) {
  auto& siblings = Siblings();
  size_t from = SiblingIndex(), to = std::min(index, siblings.size() - 1);
  auto at = siblings.begin();
  // Rotating keeps the others in order: in a b c d, moving a to 2 gives b c a d, and moving d to 1
  // gives a d b c.
  if (from < to) std::rotate(at + from, at + from + 1, at + to + 1);
  if (to < from) std::rotate(at + to, at + from, at + from + 1);
}

bool Object::IsInside(const Object& ancestor) const {
  for (auto* object = this; object; object = object->_parent) {
    if (object == &ancestor) return true;
  }
  return false;
}

Component& Object::Attach(std::unique_ptr<Component> component) {
  auto& added = *component;
  added._owner = this;
  _components.push_back(std::move(component));
  // Called once the owner is set and the component stored, and before the refresh that may create
  // and enable it.
  added.OnAttached();
  if (Scene()) Lifecycle::Refresh(added);
  return added;
}

bool Object::Send(std::string_view operation, const std::string& text) {
  bool isHeard = false;
  // Copied as Refs, because an operation may add or remove components during the loop.
  std::vector<Ref<Component>> components;
  for (auto& component : _components) components.push_back(component.get());
  for (auto& component : components) {
    if (!component) continue;
    FieldFinder finder(operation);
    component->Describe(finder);
    if (!finder.operation) continue;
    // Counts as heard even if the operation then throws, which Call logs.
    isHeard = true;
    Lifecycle::Call(*component, "an operation was called by name",
                    [&](Component& c) { finder.operation(c, Argument(text)); });
  }
  return isHeard;
}

}  // namespace Engine
