/*
 * Builds object trees from data files in two passes. The first creates objects and components
 * recursively, laying a used template down before the changes of the element that uses it, and
 * records ids in nested scopes. Each component element met on the way is queued, and SetFields
 * reads the queue once the tree stands, so that fields can name objects that come later. The queue
 * points into the scopes, so these must live until SetFields is done. Most errors in the data are
 * reported and building goes on with the rest.
 */
#include "engine/scene/TemplateBuilder.h"

#include <algorithm>
#include <cctype>

#include "engine/scene/ComponentRegistry.h"
#include "engine/scene/Fields.h"

namespace Engine {

namespace {

// The value passed in fixes the type to parse; the setter runs only when parsing succeeds.
template <class T, class Set>
bool Parsed(std::string_view text, T value, Set set) {
  if (!ParseField(text, value)) return false;
  set(value);
  return true;
}

// Attributes are applied in the order of the file, "rect" before what it would undo by convention.
bool SetAttribute(Object& object, std::string_view name, std::string_view text) {
  if (name == "name") return object.SetName(std::string(text)), true;
  if (name == "active") return Parsed(text, true, [&](bool active) { object.SetActive(active); });
  if (name == "layer") return Parsed(text, 0, [&](int layer) { object.SetLayer(layer); });
  // Works on a copy, so a text that fails halfway leaves the object's placement as it was.
  auto place = object.Transform().Placement();
  if (!place.Set(name, text)) return false;
  object.Transform().SetPlacement(place);
  return true;
}

// Margins count from the anchors inward: between anchors that lie together there is no room for them.
bool IsInsideOut(const Placement& place) {
  // Margins "10 0 10 0" on the anchors of "center" give a width of -20 with nothing to stretch
  // over, which counts as inside out.
  auto isAlong = [&](int axis) { return place.anchorMin[axis] == place.anchorMax[axis] && place.size[axis] < 0; };
  return isAlong(0) || isAlong(1);
}

// An upper-case first letter marks a component. The cast is needed because isupper is undefined
// for negative char values.
bool IsComponent(pugi::xml_node node) { return std::isupper(static_cast<unsigned char>(node.name()[0])); }

}  // namespace

// Each scope is allocated on its own, so the reference stays valid when the vector grows; queued
// components keep pointers to scopes.
TemplateScope& TemplateScope::Inner(std::string_view id) {
  _inner.emplace_back(id, std::make_unique<TemplateScope>());
  return *_inner.back().second;
}

TemplateScope& TemplateScope::Base() {
  _base = std::make_unique<TemplateScope>();
  return *_base;
}

// For "seat0/clock" the inner scope "seat0" is asked for "clock", and its answer is final, even if
// null. Otherwise names of this scope come before those of the base, so a derived template can
// reuse an id.
Object* TemplateScope::Find(std::string_view path) const {
  auto slash = path.find('/');
  if (slash == path.npos) {
    for (auto& [id, object] : _objects) {
      if (id == path) return object;
    }
  } else {
    for (auto& [id, scope] : _inner) {
      if (id == path.substr(0, slash)) return scope->Find(path.substr(slash + 1));
    }
  }
  return _base ? _base->Find(path) : nullptr;
}

std::unique_ptr<Object> TemplateBuilder::Build(const std::string& path) {
  auto file = DataFile::Load(path);
  if (!file) return nullptr;
  TemplateBuilder builder;
  TemplateScope scope;
  // The name starts as the root's id; a "name" attribute replaces it when the template is laid
  // down.
  std::unique_ptr<Object> object(new Object(file->Root().attribute("id").value()));
  builder.UseTemplate(*object, path, *file, file->Root(), scope);
  builder.SetFields();
  return object;
}

std::vector<std::unique_ptr<Object>> TemplateBuilder::BuildScene(const std::string& path) {
  std::vector<std::unique_ptr<Object>> roots;
  // Compared again after the fields are set, so a load that fails anywhere in between, not just
  // for the scene's own file, discards all roots.
  int failedLoads = DataFile::FailedLoads();
  auto file = DataFile::Load(path);
  if (!file) return roots;
  TemplateBuilder builder;
  TemplateScope scope;
  for (auto node : file->Root().children("object")) roots.push_back(builder.BuildObject(file, node, nullptr, scope));
  // Runs once for all roots, which share a scope, so a field in one root can name an object in
  // another.
  builder.SetFields();
  if (DataFile::FailedLoads() != failedLoads) roots.clear();
  return roots;
}

bool TemplateBuilder::Prepare(const std::string& path) {
  bool isComplete = true;
  // A work list instead of recursion: the paths already read are skipped, so templates shared by
  // many or used in a circle are loaded once and the loop ends. A failed file is noted, but the
  // others are still loaded.
  std::vector<std::string> toRead{path}, read;
  while (!toRead.empty()) {
    std::string next = std::move(toRead.back());
    toRead.pop_back();
    if (std::find(read.begin(), read.end(), next) != read.end()) continue;
    read.push_back(next);
    auto file = DataFile::Load(next);
    if (!file) {
      isComplete = false;
      continue;
    }
    for (auto found : file->Root().select_nodes("//object[@template]")) {
      toRead.push_back(std::string("templates/") + found.node().attribute("template").value());
    }
  }
  return isComplete;
}

std::unique_ptr<Object> TemplateBuilder::BuildObject(const std::shared_ptr<const DataFile>& file, pugi::xml_node node,
                                                     Object* parent, TemplateScope& scope) {
  std::string_view id = node.attribute("id").value();
  std::unique_ptr<Object> object(new Object(std::string(id)));
  // Set before filling, so components can already look up the tree when they are attached. The
  // parent's list of children gets the object only after it is filled.
  object->_parent = parent;
  if (!id.empty()) scope.Name(id, *object);
  TemplateScope* used = nullptr;
  if (auto path = node.attribute("template")) {
    used = &scope.Inner(id);
    // The template goes first and the element's own content over it: a size of "60 60" in the
    // template and "80 80" here ends as "80 80".
    UseTemplate(*object, std::string("templates/") + path.value(), *file, node, *used);
  }
  Fill(*object, file, node, scope, used);
  return object;
}

void TemplateBuilder::UseTemplate(Object& object, const std::string& path, const DataFile& by, pugi::xml_node at,
                                  TemplateScope& scope) {
  // Holds the templates being laid down at this moment, as a stack. A path is popped when done, so
  // using a template twice side by side is fine and only nesting in itself is refused.
  if (std::find(_using.begin(), _using.end(), path) != _using.end()) {
    return by.Error(at, "the template " + path + " uses itself");
  }
  auto file = DataFile::Load(path);
  if (!file) return by.Error(at, "the template " + path + " cannot be used");
  _using.push_back(path);
  auto root = file->Root();
  // The same object may thus have one id in the scope of its user and another in the template's
  // own.
  if (std::string_view id = root.attribute("id").value(); !id.empty()) scope.Name(id, object);
  TemplateScope* base = nullptr;
  if (auto made = root.attribute("template")) {
    base = &scope.Base();
    UseTemplate(object, std::string("templates/") + made.value(), *file, root, *base);
  }
  Fill(object, file, root, scope, base);
  _using.pop_back();
}

void TemplateBuilder::Fill(Object& object, const std::shared_ptr<const DataFile>& file, pugi::xml_node node,
                           TemplateScope& scope, TemplateScope* used) {
  SetAttributes(object, *file, node);
  // Components this element has already matched. If the template brought two of one name, the
  // first two such elements change them in order and a third creates a new one.
  std::vector<Component*> filled;
  for (auto child : node.children()) {
    if (child.type() != pugi::node_element) continue;
    std::string_view kind = child.name();
    if (kind == "object") {
      object._children.push_back(BuildObject(file, child, &object, scope));
    } else if (kind == "set") {
      ChangeInner(file, child, scope, used);
    } else if (!IsComponent(child)) {
      file->Error(child, "an object has no element \"" + std::string(kind) + "\"");
    } else {
      // A used template's component takes the changes; the second element of a name means the second component.
      Component* component = nullptr;
      for (auto& present : object._components) {
        bool isTaken = std::find(filled.begin(), filled.end(), present.get()) != filled.end();
        if (!isTaken && ComponentRegistry::IsNamed(*present, kind)) {
          component = present.get();
          break;
        }
      }
      if (!component) {
        auto created = ComponentRegistry::Create(kind);
        if (!created) {
          file->Error(child, "no component is named \"" + std::string(kind) + "\"");
          continue;
        }
        component = created.get();
        // The owner and the place in the list come first, so OnAttached finds the component as
        // part of its object.
        component->_owner = &object;
        object._components.push_back(std::move(created));
        component->OnAttached();
      }
      filled.push_back(component);
      // A changed component is queued again rather than merged. The template's entry was queued
      // earlier, so its fields are read first and these go over them.
      _pending.push_back({component, file, child, &scope});
    }
  }
}

void TemplateBuilder::ChangeInner(const std::shared_ptr<const DataFile>& file, pugi::xml_node node,
                                  TemplateScope& scope, TemplateScope* used) {
  std::string_view id = node.attribute("id").value();
  auto* object = used ? used->Find(id) : nullptr;
  if (!object) return file->Error(node, "the used template has no object with the id \"" + std::string(id) + "\"");
  // Objects added here get their ids in the user's scope. No used template is passed on, so a
  // "set" within a "set" is an error; a path in the id reaches deeper objects instead.
  Fill(*object, file, node, scope, nullptr);
}

void TemplateBuilder::SetAttributes(Object& object, const DataFile& file, pugi::xml_node node) {
  // Taken out of turn because it overwrites the anchors and the pivot: in pivot="0 0" rect="top"
  // the pivot would be lost otherwise.
  if (auto rect = node.attribute("rect"); rect && !SetAttribute(object, "rect", rect.value())) {
    file.Error(node, "there is no rect \"" + std::string(rect.value()) + "\"");
  }
  for (auto attribute : node.attributes()) {
    std::string_view name = attribute.name();
    if (name == "id" || name == "template" || name == "rect") continue;
    if (!SetAttribute(object, name, attribute.value())) {
      file.Error(node, "an object cannot have " + std::string(name) + "=\"" + attribute.value() + "\"");
    }
  }
  if (node.attribute("margins") && IsInsideOut(object.Transform().Placement())) {
    file.Error(node, "its anchors lie together, so there is no room for margins");
  }
}

void TemplateBuilder::SetFields() {
  for (auto& pending : _pending) {
    DataValue value(*pending.file, pending.node, {}, DataValue::Form::Element, pending.scope);
    // Caught for each component, so one with bad fields is reported and the others still get
    // theirs.
    try {
      value.ReadRecord([&](Fields& fields) {
        fields("enabled", pending.component->_enabled);
        pending.component->Describe(fields);
      });
    } catch (...) {
      pending.file->Error(pending.node, "its fields cannot be set: " + Log::CurrentException());
    }
  }
  _pending.clear();
}

}  // namespace Engine
