#pragma once

#include <map>
#include <variant>

#include "foundation/KeyValueStore.h"

namespace Tessivar {

// Keeps the values in memory, for runs that must leave the device's own untouched. A value read under another type
// than it was written with reads as the default.
class NonPersistentKeyValueStore : public KeyValueStore {
 protected:
  void OnDeleteAll() override { _values.clear(); }
  void OnDeleteKey(const std::string& key) override { _values.erase(key); }
  bool OnHasKey(const std::string& key) override { return _values.contains(key); }
  void OnSave() override {}
  int32_t OnGetInt(const std::string& key, int32_t defaultValue) override { return Get(key, defaultValue); }
  float OnGetFloat(const std::string& key, float defaultValue) override { return Get(key, defaultValue); }
  std::string OnGetString(const std::string& key, const std::string& defaultValue) override {
    return Get(key, defaultValue);
  }
  void OnSetInt(const std::string& key, int32_t value) override { _values[key] = value; }
  void OnSetFloat(const std::string& key, float value) override { _values[key] = value; }
  void OnSetString(const std::string& key, const std::string& value) override { _values[key] = value; }

 private:
  template <class T>
  T Get(const std::string& key, const T& defaultValue) const {
    auto found = _values.find(key);
    auto* value = found == _values.end() ? nullptr : std::get_if<T>(&found->second);
    return value ? *value : defaultValue;
  }

  std::map<std::string, std::variant<int32_t, float, std::string>> _values;
};

}  // namespace Tessivar
