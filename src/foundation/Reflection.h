/*
 * Turns C++ objects into tables for the log, choosing the conversion by type at compile time.
 * ParseObject is the hub: it follows pointers, copies plain values through ToTable, and sends
 * other collections and objects to functions that call it again for their elements and members.
 * The path and the depth travel down with the calls; the path decides what is excluded, and the
 * depth ends the recursion, even for objects that refer back to each other.
 */
#pragma once

#include <concepts>
#include <functional>
#include <iterator>
#include <nlohmann/json.hpp>
#include <set>
#include <string>
#include <type_traits>

#include "foundation/QlorLogger.h"

namespace google::protobuf {
class Message;
}

namespace Tessivar {

// Shows objects and protocol messages in the log. An object takes part by listing its members, a property as a
// callable:
//
//   template <class Visit> void VisitMembers(Visit&& member) const {
//     member("status", status);
//     member("Message", [this] { return Message(); });
//   }
class Reflection {
 public:
  using Exclusions = std::set<std::string, std::less<>>;

  // Nested tables of the object's members, down to so many levels; deeper ones are null. A member is left out when its
  // path, such as "root.user.token", holds one of the excluded texts.
  template <class T>
  static Table HashtableFromObject(const T& obj, const Exclusions& excludedFields, unsigned maxDepth) {
    // The root has depth 1, so a maxDepth of 0 gives null. Whatever is neither null nor an object
    // is wrapped to make the result one: a list of 1 and 2 becomes {"array": [1, 2]}, and a lone
    // number is wrapped likewise.
    Table dump = ParseObject(obj, "root", excludedFields, 1, maxDepth);
    return dump.is_null() || dump.is_object() ? dump : Table{{"array", dump}};
  }

  // A message's fields by name; excluded ones are left out of nested messages, too.
  static Table HashtableFromMessage(const google::protobuf::Message& message, const Exclusions& excludedFields);
  // The same, as one line each: "#1 game_id - 7".
  static std::string PrettyPrintFromMessage(const google::protobuf::Message& message, const Exclusions& excludedFields);

 private:
  // A string meets this test too, so the code that uses it asks for text first.
  template <class T>
  static constexpr bool kIsCollection = requires(const T& value) {
    std::begin(value);
    std::end(value);
  };
  template <class T>
  static constexpr bool kIsMap = kIsCollection<T>&& requires {
    typename T::mapped_type;
  };
  template <class T>
  static constexpr bool kIsText = std::is_convertible_v<const T&, std::string_view>;
  // Pointers, smart pointers and optionals. Text is ruled out because a const char* can be
  // dereferenced too and would show only its first character.
  template <class T>
  static constexpr bool kMayBeNone = !kIsText<T> && requires(const T& value) {
    *value;
    static_cast<bool>(value);
  };

  // Whether a value of this type is shown as it is.
  template <class T>
  static constexpr bool CanLogType() {
    // Collections are judged by what they hold, at any nesting: a vector of vectors of int passes,
    // a vector of objects does not. Type tests alone decide, so an empty collection is treated
    // like a full one.
    if constexpr (std::is_arithmetic_v<T> || std::is_enum_v<T> || kIsText<T>) {
      return true;
    } else if constexpr (kIsMap<T>) {
      return CanLogType<typename T::key_type>() && CanLogType<typename T::mapped_type>();
    } else if constexpr (kIsCollection<T>) {
      return CanLogType<std::remove_cvref_t<decltype(*std::begin(std::declval<const T&>()))>>();
    } else {
      return false;
    }
  }

  template <class T>
  static Table ParseObject(const T& obj, const std::string& varPath, const Exclusions& excludedFields, unsigned depth,
                           unsigned maxDepth) {
    // Checked before anything else, so plain values below the limit are null as well.
    if (depth > maxDepth) return nullptr;
    if constexpr (kMayBeNone<T>) {
      // Following a pointer costs no depth and adds nothing to the path.
      return obj ? ParseObject(*obj, varPath, excludedFields, depth, maxDepth) : Table();
    } else if constexpr (CanLogType<T>()) {
      // The value is copied whole. Depth and exclusions are not applied inside it, so a map from
      // names to numbers keeps all its entries.
      return ToTable(obj);
    } else if constexpr (kIsCollection<T>) {
      return ParseCollection(obj, varPath, excludedFields, depth, maxDepth);
    } else {
      return ParseUnknownObject(obj, varPath, excludedFields, depth, maxDepth);
    }
  }

  template <class T>
  static Table ToTable(const T& value) {
    // The order of these tests matters. A char is also arithmetic and would show as a number, a
    // string is also a collection of chars, and a map is also a collection, of pairs.
    if constexpr (std::is_same_v<T, char>) {
      return std::string(1, value);
    } else if constexpr (Engine::NamedEnum<T>) {
      return Engine::NameOf(value);
    } else if constexpr (std::is_enum_v<T>) {
      return static_cast<std::underlying_type_t<T>>(value);
    } else if constexpr (kIsText<T>) {
      return std::string(std::string_view(value));
    } else if constexpr (kIsMap<T>) {
      Table table = Table::object();
      // Names in a table must be text, so the key 7 becomes "7". When keys repeat, as in a
      // multimap, the last item stays.
      for (auto& [key, item] : value) table[TextOf(ToTable(key))] = ToTable(item);
      return table;
    } else if constexpr (kIsCollection<T>) {
      Table list = Table::array();
      for (auto& item : value) list.push_back(ToTable(item));
      return list;
    } else {
      return value;
    }
  }
  static std::string TextOf(const Table& value) { return value.is_string() ? value.get<std::string>() : value.dump(); }

  // Elements become members named "0", "1" and so on. Each adds exactly one, even if it is null,
  // so the size of the table is the next index.
  template <class T>
  static Table ParseCollection(const T& collection, const std::string& varPath, const Exclusions& excludedFields,
                               unsigned depth, unsigned maxDepth) {
    Table table = Table::object();
    for (auto& element : collection) {
      std::string index = std::to_string(table.size());
      std::string path = varPath + "." + index;
      if constexpr (kIsMap<T>) {
        auto member = [&](const char* name, auto& value) {
          // An entry takes one level and its key and value the next. With maxDepth 3, a map at
          // depth 2 shows its entries with both parts null, and a map at depth 3 shows null for
          // each entry.
          return ParseObject(value, path + "." + name, excludedFields, depth + 2, maxDepth);
        };
        bool isTooDeep = depth + 1 > maxDepth;
        table[index] = isTooDeep
                           ? Table()
                           : Table{{"Key", member("Key", element.first)}, {"Value", member("Value", element.second)}};
      } else {
        table[index] = ParseObject(element, path, excludedFields, depth + 1, maxDepth);
      }
    }
    return table;
  }

  template <class T>
  static Table ParseUnknownObject(const T& obj, const std::string& varPath, const Exclusions& excludedFields,
                                  unsigned depth, unsigned maxDepth) {
    Table table = Table::object();
    obj.VisitMembers([&](const char* name, const auto& member) {
      std::string path = varPath + "." + name;
      // Tested before the member is touched, so an excluded property is never called.
      if (PathMatchesExclusion(path, excludedFields)) return;
      if constexpr (std::invocable<decltype(member)>) {
        try {
          // Calling a property runs the object's own code. If that or parsing its result throws,
          // only this member is lost and the others are still listed.
          table[name] = ParseObject(member(), path, excludedFields, depth + 1, maxDepth);
        } catch (...) {
          table[name] = "failed to parse";
        }
      } else {
        // Nothing is caught here: an exception from deeper down passes to the nearest property
        // around it, or to the caller.
        table[name] = ParseObject(member, path, excludedFields, depth + 1, maxDepth);
      }
    });
    return table;
  }

  static bool PathMatchesExclusion(const std::string& path, const Exclusions& excludedFields);
};

}  // namespace Tessivar
