#pragma once

#include <cstring>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeinfo>
#include <variant>
#include <vector>

#include "engine/core/EnumNames.h"
#include "engine/core/Event.h"
#include "engine/core/Geometry.h"
#include "engine/scene/DataValue.h"

// Edited fields: what a component, record or data asset shows to data files and clips. Each class writes one function:
//
//   void CardController::Describe(Fields& fields) {
//     fields("cornerRadius", _cornerRadius);          // a number, text, colour, enumeration, record, list, asset...
//     fields("root", _root);                          // a Ref: an id of the same file
//     fields("OnTap", &CardController::OnTap);        // an operation that data may bind to an event
//   }
//
// A new type becomes readable by a function beside it: `bool ParseField(std::string_view text, T& value)`.
namespace Engine {

// The value that an event passes to an operation bound to it in data, or that the binding itself gives.
using Argument = std::variant<std::monostate, bool, int, float, std::string, Ref<Entity>>;

struct FieldType {
  void (*read)(const DataValue& from, void* value);
  bool (*parse)(std::string_view text, void* value);  // none for records, lists, references and events
  int floats;                                         // how many consecutive floats a clip may write
  const std::type_info* type;
};

template <class T>
const FieldType& FieldTypeOf();

// An operation of a described class, callable with an argument.
class Operation {
 public:
  using Call = void (*)(Entity& self, const void* method, const Argument& argument);
  Operation() = default;
  template <class M>
  Operation(Call call, M method) : _call(call) {
    static_assert(sizeof method <= sizeof _method);
    std::memcpy(_method, &method, sizeof method);
  }
  explicit operator bool() const { return _call != nullptr; }
  void operator()(Entity& self, const Argument& argument) const { _call(self, _method, argument); }

 private:
  Call _call = nullptr;
  alignas(void*) char _method[2 * sizeof(void*)] = {};
};

// "menu.OnSelect(2)" in a data file: a target, its operation, and the argument if the file gives one.
struct BoundOperation {
  Binding binding;
  Operation operation;
  Argument fixedArgument;
};

class Fields {
 public:
  virtual ~Fields() = default;

  template <class T>
  requires(!std::is_member_function_pointer_v<T>) void operator()(const char* name, T& value) {
    OnField(name, &value, FieldTypeOf<T>());
  }
  template <class C, class R, class... Params>
  void operator()(const char* name, R (C::*method)(Params...)) {
    OnOperation(name, Operation(&Invoke<C, R, Params...>, method));
  }

 protected:
  virtual void OnField(const char* name, void* value, const FieldType& type) = 0;
  virtual void OnOperation(const char* /*name*/, const Operation& /*operation*/) {}

 private:
  template <class C, class R, class... Params>
  static void Invoke(Entity& self, const void* bytes, const Argument& argument);
};

// Looks for one field or operation by name.
class FieldFinder : public Fields {
 public:
  explicit FieldFinder(std::string_view name) : _name(name) {}
  void* value = nullptr;
  const FieldType* type = nullptr;
  Operation operation;

 protected:
  void OnField(const char* name, void* found, const FieldType& fieldType) override {
    if (_name != name) return;
    value = found;
    type = &fieldType;
  }
  void OnOperation(const char* name, const Operation& found) override {
    if (_name == name) operation = found;
  }

 private:
  std::string_view _name;
};

// --- From text

bool ParseField(std::string_view text, bool& value);
bool ParseField(std::string_view text, int& value);
bool ParseField(std::string_view text, unsigned& value);
bool ParseField(std::string_view text, float& value);
bool ParseField(std::string_view text, double& value);
bool ParseField(std::string_view text, std::string& value);
bool ParseField(std::string_view text, Vec2& value);
bool ParseField(std::string_view text, Vec3& value);  // the third number may be left out: it stays
bool ParseField(std::string_view text, Vec4& value);
bool ParseField(std::string_view text, Color& value);

template <class T>
concept ParsedField = requires(std::string_view text, T& value) {
  { ParseField(text, value) } -> std::same_as<bool>;
};
template <class T>
concept DescribedField = requires(T& value, Fields& fields) {
  value.Describe(fields);
};

// --- Arguments

template <class T>
Argument ToArgument(const T& value) {
  if constexpr (std::is_same_v<T, bool> || std::is_same_v<T, int> || std::is_same_v<T, float> ||
                std::is_same_v<T, std::string>) {
    return value;
  } else if constexpr (std::is_enum_v<T>) {
    return static_cast<int>(value);
  } else if constexpr (std::is_arithmetic_v<T>) {
    return static_cast<float>(value);
  } else if constexpr (std::is_pointer_v<T> && std::is_convertible_v<T, Entity*>) {
    return Ref<Entity>(value);
  } else if constexpr (std::is_pointer_v<T> && std::is_polymorphic_v<std::remove_pointer_t<T>>) {
    return Ref<Entity>(dynamic_cast<Entity*>(value));
  } else if constexpr (std::is_convertible_v<const T&, Ref<Entity>>) {
    return Ref<Entity>(value);
  } else {
    return std::monostate();
  }
}

// The argument as what an operation takes; an argument of another kind is read from its text or number.
template <class T>
T FromArgument(const Argument& argument) {
  if (auto* same = std::get_if<T>(&argument)) return *same;
  T value{};
  if (auto* text = std::get_if<std::string>(&argument)) {
    ParseField(*text, value);
  } else if constexpr (std::is_arithmetic_v<T>) {
    if (auto* boolean = std::get_if<bool>(&argument)) value = static_cast<T>(*boolean);
    if (auto* integer = std::get_if<int>(&argument)) value = static_cast<T>(*integer);
    if (auto* number = std::get_if<float>(&argument)) value = static_cast<T>(*number);
  }
  return value;
}

template <class C, class R, class... Params>
void Fields::Invoke(Entity& self, const void* bytes, const Argument& argument) {
  static_assert(sizeof...(Params) <= 1, "data passes one argument at most");
  R (C::*method)(Params...);
  std::memcpy(&method, bytes, sizeof method);
  auto& target = static_cast<C&>(self);
  if constexpr (sizeof...(Params) == 0) {
    (target.*method)();
  } else {
    using Param = std::remove_cvref_t<std::tuple_element_t<0, std::tuple<Params...>>>;
    if constexpr (std::is_pointer_v<Param>) {
      auto* entity = std::get_if<Ref<Entity>>(&argument);
      (target.*method)(entity ? dynamic_cast<Param>(entity->Get()) : nullptr);
    } else if constexpr (std::is_enum_v<Param>) {
      (target.*method)(static_cast<Param>(FromArgument<int>(argument)));
    } else {
      (target.*method)(FromArgument<Param>(argument));
    }
  }
}

// --- Reading a value of any type

template <class T>
struct ReadsField {
  static void Read(const DataValue& from, T& value) {
    if constexpr (NamedEnum<T>) {
      auto named = EnumFromName<T>(from.Text());
      named ? void(value = *named) : from.Refuse(typeid(T));
    } else if constexpr (ParsedField<T>) {
      if (!ParseField(from.Text(), value)) from.Refuse(typeid(T));
    } else {
      static_assert(DescribedField<T>, "give this type a ParseField or a Describe function");
      from.ReadRecord([&value](Fields& fields) { value.Describe(fields); });
    }
  }
};

template <class T>
struct ReadsField<Ref<T>> {
  static void Read(const DataValue& from, Ref<T>& value) {
    value = nullptr;
    if (from.Text().empty()) return;
    auto accept = [&value](Entity& candidate) {
      auto* found = dynamic_cast<T*>(&candidate);
      if (found) value = found;
      return found != nullptr;
    };
    from.FindReference(accept, typeid(T));
  }
};

// Words for plain values, an element each for records and for texts with blanks: <names><name>Captain Bo</name></names>
// Records that have to agree with each other have a function `static void Check(const DataValue&, const List&)`.
template <class T>
struct ReadsField<std::vector<T>> {
  static void Read(const DataValue& from, std::vector<T>& list) {
    list.clear();
    for (auto& item : from.Items()) {
      T value{};
      ReadsField<T>::Read(item, value);
      list.push_back(std::move(value));
    }
    if constexpr (requires { T::Check(from, list); }) T::Check(from, list);
  }
};

template <class... Args>
struct ReadsField<Event<Args...>> {
  static void Read(const DataValue& from, Event<Args...>& event) {
    event = {};
    for (auto& bound : from.Operations()) {
      event.Bind(bound.binding, [bound](Args... args) {
        if (!bound.binding.target) return;
        Argument argument = bound.fixedArgument;
        if constexpr (sizeof...(Args) > 0) {
          if (argument.index() == 0) argument = First(args...);
        }
        bound.operation(*bound.binding.target, argument);
      });
    }
  }
  template <class T, class... Rest>
  static Argument First(const T& first, const Rest&...) {
    return ToArgument(first);
  }
};

template <class T>
constexpr int FloatsIn() {
  if constexpr (std::is_same_v<T, float>) return 1;
  if constexpr (std::is_same_v<T, Vec2>) return 2;
  if constexpr (std::is_same_v<T, Vec3>) return 3;
  if constexpr (std::is_same_v<T, Vec4> || std::is_same_v<T, Color>) return 4;
  return 0;
}

template <class T>
bool ParseAny(std::string_view text, void* value) {
  if constexpr (NamedEnum<T>) {
    auto named = EnumFromName<T>(text);
    if (named) *static_cast<T*>(value) = *named;
    return named.has_value();
  } else {
    return ParseField(text, *static_cast<T*>(value));
  }
}

template <class T>
const FieldType& FieldTypeOf() {
  constexpr bool isParsed = NamedEnum<T> || ParsedField<T>;
  static const FieldType type = [] {
    FieldType made{[](const DataValue& from, void* value) { ReadsField<T>::Read(from, *static_cast<T*>(value)); },
                   nullptr, FloatsIn<T>(), &typeid(T)};
    if constexpr (isParsed) made.parse = &ParseAny<T>;
    return made;
  }();
  return type;
}

}  // namespace Engine
