#pragma once

#include <functional>
#include <memory>
#include <pugixml.hpp>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

#include "engine/core/Event.h"

namespace Engine {

class DataFile;
class Fields;
class TemplateScope;
struct BoundOperation;

// A value in a data file, on its way into a field: an attribute's text, or an element for records and lists.
class DataValue {
 public:
  enum class Form { Attribute, Element };
  DataValue(const DataFile& file, pugi::xml_node node, std::string_view text, Form form, const TemplateScope* scope)
      : _file(&file), _node(node), _text(text), _form(form), _scope(scope) {}

  std::string_view Text() const { return _text; }

  // Reports the value with file and line.
  void Error(const std::string& message) const;
  void Refuse(const std::type_info& wanted) const;

  // Sets the described fields from this element; reports what no field took.
  void ReadRecord(const std::function<void(Fields&)>& describe) const;
  std::vector<DataValue> Items() const;

  // Offers the object that the text names, then its components, until one is accepted; reports when none is.
  void FindReference(const std::function<bool(Entity&)>& accept, const std::type_info& wanted) const;
  std::vector<BoundOperation> Operations() const;

 private:
  const DataFile* _file;
  pugi::xml_node _node;
  std::string_view _text;
  Form _form;
  const TemplateScope* _scope;  // none in data assets
};

}  // namespace Engine
