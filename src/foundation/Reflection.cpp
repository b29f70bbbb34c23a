/*
 * Turns protocol messages into tables by walking their descriptors, so no message type needs code
 * of its own. FieldsOf chooses the fields of a message and ValueOf converts each one, calling
 * FieldsOf again for a nested message. The outermost message lists unset fields with their
 * defaults, while nested ones list only what is set. The printed form is made from the same table,
 * one line for each field.
 */
#include "foundation/Reflection.h"

#include <fmt/format.h>
#include <google/protobuf/descriptor.h>
#include <google/protobuf/message.h>

#include <algorithm>

namespace Tessivar {

namespace {

using google::protobuf::FieldDescriptor;
using google::protobuf::Message;
using Access = google::protobuf::Reflection;  // to a message's fields by descriptor
using Exclusions = Reflection::Exclusions;

// Declared ahead because FieldsOf and ValueOf call each other.
Table FieldsOf(const Message& message, const Exclusions& excluded, bool withDefaults);

// One value: of a repeated field at this index, else of the field itself.
Table ValueOf(const Message& message, const FieldDescriptor* field, int index, const Exclusions& excluded) {
  auto& reflection = *message.GetReflection();
  // Picks between the two getters of a type. They are not interchangeable: the library treats the
  // plain getter on a repeated field, or the reverse, as a usage error.
  auto get = [&](auto single, auto repeated) {
    return index < 0 ? (reflection.*single)(message, field) : (reflection.*repeated)(message, field, index);
  };
  switch (field->cpp_type()) {
    case FieldDescriptor::CPPTYPE_INT32:
      return get(&Access::GetInt32, &Access::GetRepeatedInt32);
    case FieldDescriptor::CPPTYPE_INT64:
      return get(&Access::GetInt64, &Access::GetRepeatedInt64);
    case FieldDescriptor::CPPTYPE_UINT32:
      return get(&Access::GetUInt32, &Access::GetRepeatedUInt32);
    case FieldDescriptor::CPPTYPE_UINT64:
      return get(&Access::GetUInt64, &Access::GetRepeatedUInt64);
    case FieldDescriptor::CPPTYPE_DOUBLE:
      return get(&Access::GetDouble, &Access::GetRepeatedDouble);
    case FieldDescriptor::CPPTYPE_FLOAT:
      return get(&Access::GetFloat, &Access::GetRepeatedFloat);
    case FieldDescriptor::CPPTYPE_BOOL:
      return get(&Access::GetBool, &Access::GetRepeatedBool);
    case FieldDescriptor::CPPTYPE_ENUM:
      return get(&Access::GetEnum, &Access::GetRepeatedEnum)->name();
    case FieldDescriptor::CPPTYPE_STRING: {
      std::string text = get(&Access::GetString, &Access::GetRepeatedString);
      // Bytes need not be text, so only their size is shown: 16 of them read "(16 bytes)".
      return field->type() == FieldDescriptor::TYPE_BYTES ? fmt::format("({} bytes)", text.size()) : text;
    }
    case FieldDescriptor::CPPTYPE_MESSAGE:
      if (index >= 0) return FieldsOf(reflection.GetRepeatedMessage(message, field, index), excluded, false);
      // An unset message is null and not an empty table. This also ends the recursion for a
      // message type that contains itself.
      if (!reflection.HasField(message, field)) return nullptr;
      return FieldsOf(reflection.GetMessage(message, field), excluded, false);
  }
  return nullptr;
}

// Index -1 marks a field that is not repeated. An empty repeated field gives an empty list.
Table ValueOf(const Message& message, const FieldDescriptor* field, const Exclusions& excluded) {
  if (!field->is_repeated()) return ValueOf(message, field, -1, excluded);
  Table list = Table::array();
  int count = message.GetReflection()->FieldSize(message, field);
  for (int i = 0; i < count; ++i) list.push_back(ValueOf(message, field, i, excluded));
  return list;
}

Table FieldsOf(const Message& message, const Exclusions& excluded, bool withDefaults) {
  // Starts as an object, so a message with nothing to list shows as {} and stays distinct from an
  // absent one, which is null.
  Table table = Table::object();
  auto& descriptor = *message.GetDescriptor();
  for (int i = 0; i < descriptor.field_count(); ++i) {
    auto* field = descriptor.field(i);
    // HasField may not be asked about a repeated field, so its size decides. A plain number
    // without presence tracking counts as set only when it is not zero, so nested zeros of that
    // kind are left out.
    bool isSet = field->is_repeated() ? message.GetReflection()->FieldSize(message, field) > 0
                                      : message.GetReflection()->HasField(message, field);
    // Here an exclusion must equal the whole field name: "token" does not leave out "user_token".
    if (excluded.contains(field->name()) || !(isSet || withDefaults)) continue;
    table[field->name()] = ValueOf(message, field, excluded);
  }
  return table;
}

}  // namespace

// Unlike the exclusions for messages, a part of the path is enough: "token" matches
// "root.user.token" and "root.tokens" alike.
bool Reflection::PathMatchesExclusion(const std::string& path, const Exclusions& excludedFields) {
  return std::any_of(excludedFields.begin(), excludedFields.end(),
                     [&](auto& excluded) { return path.find(excluded) != std::string::npos; });
}

Table Reflection::HashtableFromMessage(const Message& message, const Exclusions& excludedFields) {
  return FieldsOf(message, excludedFields, true);
}

std::string Reflection::PrettyPrintFromMessage(const Message& message, const Exclusions& excludedFields) {
  Table fields = FieldsOf(message, excludedFields, true);
  std::string text;
  for (auto& [name, value] : fields.items()) {
    // Found for every name, since the names come from this same descriptor.
    auto* field = message.GetDescriptor()->FindFieldByName(name);
    // Texts go without the quotes that dump would add, and an unset message leaves nothing after
    // the dash. Lists and nested messages stay on the line as JSON.
    std::string shown = value.is_string() ? value.get<std::string>()
                        : value.is_null() ? ""
                                          : value.dump(-1, ' ', false, Table::error_handler_t::replace);
    text += fmt::format("#{} {} - {}\n", field->number(), name, shown);
  }
  return text;
}

}  // namespace Tessivar
