#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <variant>

#include "engine/platform/Files.h"

namespace Engine {

// The player's choices and other small values that outlive the game, by key. Reading a key under another type than it
// was written with gives the default. Main thread only.
class PreferenceStore {
 public:
  explicit PreferenceStore(Files::Path file = Files::PersistentFolder() / "preferences.json");
  ~PreferenceStore() { Save(); }
  PreferenceStore(const PreferenceStore&) = delete;
  PreferenceStore& operator=(const PreferenceStore&) = delete;

  int32_t GetInt(const std::string& key, int32_t fallback = 0) const { return Get(key, fallback); }
  float GetFloat(const std::string& key, float fallback = 0) const { return Get(key, fallback); }
  std::string GetString(const std::string& key, const std::string& fallback = {}) const { return Get(key, fallback); }

  void SetInt(const std::string& key, int32_t value) { Set(key, value); }
  void SetFloat(const std::string& key, float value) { Set(key, value); }
  void SetString(const std::string& key, const std::string& value) { Set(key, value); }

  bool HasKey(const std::string& key) const { return _values.contains(key); }
  void DeleteKey(const std::string& key) { _changed |= _values.erase(key) > 0; }
  void DeleteAll();

  // Values are sure to be on disk only after this, or once the store is gone. A failure keeps the old file
  // and is logged, once until it works again.
  bool Save();

 private:
  using Value = std::variant<int32_t, float, std::string>;

  template <class T>
  T Get(const std::string& key, const T& fallback) const {
    auto found = _values.find(key);
    const T* value = found == _values.end() ? nullptr : std::get_if<T>(&found->second);
    return value ? *value : fallback;
  }
  void Set(const std::string& key, Value value);
  void Load();
  bool Parse(const std::string& text);

  Files::Path _file;
  std::map<std::string, Value> _values;
  bool _changed = false, _hasFailed = false;
};

}  // namespace Engine
