/*
 * Turns the values of a data file into fields. A record is read by running its Describe function
 * with a reader that looks up each field in the element and passes it on, through the field's
 * type, as a new DataValue, so nested records and lists recurse. References and event bindings
 * look up their ids in the template's scope. Mistakes are logged and reading goes on with the
 * rest. A value only points into its file, which has to outlive it.
 */
#include "engine/scene/DataValue.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/scene/DataFile.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Object.h"
#include "engine/scene/TemplateBuilder.h"

namespace Engine {

namespace {

// Hands each described field its attribute or element, if the file has one.
class FieldReader : public Fields {
 public:
  FieldReader(const DataFile& file, pugi::xml_node node, const TemplateScope* scope)
      : _file(file), _node(node), _scope(scope) {}
  int taken = 0;

 protected:
  // An attribute is looked up first and wins over a child element of the same name.
  void OnField(const char* name, void* value, const FieldType& type) override {
    if (auto attribute = _node.attribute(name)) {
      ++taken;
      type.read({_file, _node, attribute.value(), DataValue::Form::Attribute, _scope}, value);
    } else if (auto element = _node.child(name)) {
      ++taken;
      type.read({_file, element, element.text().get(), DataValue::Form::Element, _scope}, value);
    }
  }

 private:
  const DataFile& _file;
  pugi::xml_node _node;
  const TemplateScope* _scope;
};

// Operations are not collected, so an attribute that bears an operation's name is reported as
// unknown.
class FieldNames : public Fields {
 public:
  std::vector<std::string_view> names;

 protected:
  void OnField(const char* name, void*, const FieldType&) override { names.push_back(name); }
};

// Trims spaces and drops empty parts: "a.B; ;c.D" cut at ';' gives "a.B" and "c.D". The parts are
// views into `text`.
std::vector<std::string_view> Split(std::string_view text, char separator) {
  std::vector<std::string_view> parts;
  while (!text.empty()) {
    auto end = std::min(text.find(separator), text.size());
    auto part = text.substr(0, end);
    while (!part.empty() && part.front() == ' ') part.remove_prefix(1);
    while (!part.empty() && part.back() == ' ') part.remove_suffix(1);
    if (!part.empty()) parts.push_back(part);
    // No separator follows the last part, so there `end + 1` would lie beyond the text.
    text.remove_prefix(std::min(end + 1, text.size()));
  }
  return parts;
}

}  // namespace

void DataValue::Error(const std::string& message) const { _file->Error(_node, message); }

void DataValue::Refuse(const std::type_info& wanted) const {
  Error("\"" + std::string(_text) + "\" is no " + Log::TypeName(wanted));
}

void DataValue::ReadRecord(const std::function<void(Fields&)>& describe) const {
  if (_form == Form::Attribute) return Error("\"" + std::string(_text) + "\" should be an element with fields");
  int given = 0;
  for ([[maybe_unused]] auto attribute : _node.attributes()) ++given;
  for (auto child : _node.children()) given += child.type() == pugi::node_element;
  if (given == 0) return;
  FieldReader reader(*_file, _node, _scope);
  describe(reader);
  if (reader.taken == given) return;

  // When the counts differ, a second run gathers the names to find what is unknown. With x="1"
  // y="2" and only a field x, 2 are given, 1 is taken, and y is reported.
  FieldNames known;
  describe(known);
  auto report = [&](pugi::xml_node at, std::string_view name) {
    if (std::count(known.names.begin(), known.names.end(), name)) return;
    _file->Error(at, std::string(_node.name()) + " has no field \"" + std::string(name) + "\"");
  };
  for (auto attribute : _node.attributes()) report(_node, attribute.name());
  for (auto child : _node.children()) {
    if (child.type() == pugi::node_element) report(child, child.name());
  }
}

std::vector<DataValue> DataValue::Items() const {
  std::vector<DataValue> items;
  // An attribute's node is the element that carries it, whose children belong to other fields, so
  // only the Element form may look at them.
  if (_form == Form::Element) {
    for (auto child : _node.children()) {
      if (child.type() == pugi::node_element)
        items.emplace_back(*_file, child, child.text().get(), Form::Element, _scope);
    }
  }
  if (items.empty()) {
    // Words count as attributes, so ReadRecord refuses them in a list of records; the node is kept
    // for error messages.
    for (auto word : Split(_text, ' ')) items.emplace_back(*_file, _node, word, Form::Attribute, _scope);
  }
  return items;
}

// `accept` both tests a candidate and stores it, so the search has to stop at the first match.
void DataValue::FindReference(const std::function<bool(Entity&)>& accept, const std::type_info& wanted) const {
  auto* object = _scope ? _scope->Find(_text) : nullptr;
  if (!object) return Error("nothing here has the id \"" + std::string(_text) + "\"");
  if (accept(*object)) return;
  for (auto& component : object->Components()) {
    if (accept(*component)) return;
  }
  Error("\"" + std::string(_text) + "\" has no " + Log::TypeName(wanted));
}

std::vector<BoundOperation> DataValue::Operations() const {
  std::vector<BoundOperation> operations;
  // "menu.OnSelect(2)" is cut into the id "menu", the operation "OnSelect" and the argument "2".
  // Semicolons are split first, so an argument cannot contain one.
  for (auto part : Split(_text, ';')) {
    auto open = part.find('(');
    auto call = part.substr(0, open);
    auto dot = call.rfind('.');
    if (dot == call.npos) {
      Error("\"" + std::string(part) + "\" is not of the form id.Operation");
      continue;
    }
    auto* object = _scope ? _scope->Find(call.substr(0, dot)) : nullptr;
    if (!object) {
      Error("nothing here has the id \"" + std::string(call.substr(0, dot)) + "\"");
      continue;
    }
    BoundOperation bound;
    bound.binding.operation = call.substr(dot + 1);
    if (open != part.npos) {
      auto close = part.rfind(')');
      bound.binding.argument = part.substr(open + 1, close == part.npos ? close : close - open - 1);
      // Empty parentheses leave the fixed argument unset, just like none at all; then the event
      // passes its own first value.
      if (close != open + 1) bound.fixedArgument = bound.binding.argument;
    }
    for (auto& component : object->Components()) {
      FieldFinder finder(bound.binding.operation);
      component->Describe(finder);
      if (!finder.operation) continue;
      // The first component found stays bound; the second match is only reported.
      if (bound.operation) {
        Error("\"" + std::string(call) + "\" is an operation of two components");
        break;
      }
      bound.operation = finder.operation;
      bound.binding.target = component.get();
    }
    if (bound.operation) {
      operations.push_back(std::move(bound));
    } else {
      Error("\"" + std::string(call.substr(0, dot)) + "\" has no operation \"" + bound.binding.operation + "\"");
    }
  }
  return operations;
}

}  // namespace Engine
