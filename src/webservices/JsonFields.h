#pragma once

#include <cmath>
#include <limits>
#include <map>
#include <nlohmann/json.hpp>
#include <optional>
#include <ranges>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/core/EnumNames.h"
#include "webservices/WebTime.h"

namespace Tessivar {

struct UnreadableReply : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// Reads a reply into a record, which lists its members once:
//
//   void Describe(JsonFields& fields) {
//     fields("login_name", LoginName);  // bool, number, text, time, named enumeration, record, and optional, vector or
//   }                                   // map of these
//
// A missing or null member leaves what the field holds. A value of another type, or out of the field's range, throws
// UnreadableReply: such a reply says nothing that can be relied on.
class JsonFields {
 public:
  using Json = nlohmann::ordered_json;

  explicit JsonFields(const Json& object) : _object(object) { Require(object.is_object(), "an object"); }

  // Throws also for what is no JSON at all, or is so deep or long that only an attack would be: a few packed bytes may
  // hold millions of records.
  static Json Parse(std::string_view text);

  template <class T>
  static T ReadText(std::string_view text) {
    T value;
    Read(Parse(text), value);
    return value;
  }

  // From the "data" of a reply, where the service puts what was asked for.
  template <class T>
  static void ReadData(std::string_view text, T& value) {
    Json reply = Parse(text);
    JsonFields fields(reply);
    fields("data", value);
  }
  // From a member of it: a missing list is empty, a missing record makes the reply unreadable.
  template <class T>
  static void ReadMember(std::string_view text, const char* name, T& value) {
    Json reply = Parse(text);
    JsonFields fields(reply);
    if constexpr (std::ranges::range<T>) {
      fields.Inside("data", [&](JsonFields& data) { data(name, value); });
    } else {
      Reads<T>::Read(JsonFields(fields.At("data")).At(name), value);
    }
  }

  template <class T>
  void operator()(const char* name, T& value) {
    if (auto found = _object.find(name); found != _object.end()) Read(*found, value);
  }
  // For a text that isn't worth the whole reply: a date or name that means nothing leaves none.
  template <class T>
  void IfReadable(const char* name, std::optional<T>& value) {
    std::string text;
    (*this)(name, text);
    if constexpr (Engine::NamedEnum<T>) {
      value = Engine::EnumFromName<T>(text);
    } else {
      value = WebTime::Parse(text);
    }
  }
  // The same for anything else, which then stays as it is.
  template <class T>
  void IfReadable(const char* name, T& value) try {
    T read = value;
    (*this)(name, read);
    value = std::move(read);
  } catch (const UnreadableReply&) {
    return;
  }
  // The members of a member, where a reply wraps what is wanted.
  template <class F>
  void Inside(const char* name, F describe) {
    auto found = _object.find(name);
    if (found == _object.end() || found->is_null()) return;
    JsonFields inner(*found);
    describe(inner);
  }
  // Every member of an object whose members have no fixed names, in the reply's order.
  template <class F>
  void EachMember(F read) const {
    for (auto& [name, member] : _object.items()) read(name, member);
  }
  // A member that must be there, whatever it holds.
  const Json& At(const char* name) const {
    auto found = _object.find(name);
    Require(found != _object.end(), name);
    return *found;
  }
  static std::optional<std::string> TextOrNone(const Json& json) {
    return json.is_string() ? std::optional(json.get<std::string>()) : std::nullopt;
  }
  bool IsBoolean(const char* name) const { return _object.contains(name) && _object[name].is_boolean(); }

  template <class T>
  static void Read(const Json& json, T& value) {
    if (!json.is_null()) Reads<T>::Read(json, value);
  }

 private:
  static void Require(bool isRight, const char* expected) {
    if (!isRight) throw UnreadableReply(std::string("The reply holds something else than ") + expected);
  }

  template <class T>
  struct Reads {
    static void Read(const Json& json, T& value) {
      if constexpr (std::is_same_v<T, bool>) {
        Require(json.is_boolean(), "a boolean");
        value = json.get<bool>();
      } else if constexpr (std::is_integral_v<T>) {
        Require(json.is_number_integer(), "a whole number");
        bool fits =
            json.is_number_unsigned() ? std::in_range<T>(json.get<uint64_t>()) : std::in_range<T>(json.get<int64_t>());
        Require(fits, "a number in range");
        value = json.get<T>();
      } else if constexpr (std::is_floating_point_v<T>) {
        Require(json.is_number(), "a number");
        Require(std::abs(json.get<double>()) <= std::numeric_limits<T>::max(), "a number in range");
        value = json.get<T>();
      } else {
        ReadOther(json, value);
      }
    }
    static void ReadOther(const Json& json, T& value) {
      if constexpr (Engine::NamedEnum<T>) {
        auto named = Engine::EnumFromName<T>(TextOf(json));
        Require(named.has_value(), "a known name");
        value = *named;
      } else if constexpr (std::is_same_v<T, std::string>) {
        value = TextOf(json);
      } else if constexpr (std::is_same_v<T, Engine::UtcTime>) {
        auto time = WebTime::Parse(TextOf(json));
        Require(time.has_value(), "a date");
        value = *time;
      } else {
        JsonFields fields(json);
        value.Describe(fields);
      }
    }
  };

  template <class T>
  struct Reads<std::optional<T>> {
    static void Read(const Json& json, std::optional<T>& value) {
      bool isNoTime = std::is_same_v<T, Engine::UtcTime> && json == "";
      if (!isNoTime) JsonFields::Read(json, value.emplace());
    }
  };
  template <class T>
  struct Reads<std::vector<T>> {
    static void Read(const Json& json, std::vector<T>& list) {
      Require(json.is_array(), "a list");
      list.resize(json.size());
      for (size_t i = 0; i < json.size(); ++i) JsonFields::Read(json[i], list[i]);
    }
  };
  template <class T>
  struct Reads<std::map<std::string, T>> {
    static void Read(const Json& json, std::map<std::string, T>& entries) {
      Require(json.is_object(), "an object");
      for (auto& [name, entry] : json.items()) JsonFields::Read(entry, entries[name]);
    }
  };

  static const std::string& TextOf(const Json& json) {
    Require(json.is_string(), "a text");
    return json.get_ref<const std::string&>();
  }

  const Json& _object;
};

}  // namespace Tessivar
