#pragma once

#include <cstdint>
#include <memory>
#include <string>

namespace Tessivar {

// The application's small persistent values: choices, counters, the stored sign-in. The static operations go to the
// installed backend, with the platform's name in front of each key; without one, reads give the default and writes are
// dropped. A value is sure to be on disk only after Save. Main thread only.
class KeyValueStore {
 public:
  virtual ~KeyValueStore() = default;

  static std::shared_ptr<KeyValueStore> Instance();
  static void SetInstance(std::shared_ptr<KeyValueStore> backend);
  static void ResetInstance() { SetInstance(nullptr); }
  static std::string NormalizeKey(const std::string& key);

  static bool HasKey(const std::string& key);
  static int32_t GetInt(const std::string& key, int32_t defaultValue);
  static float GetFloat(const std::string& key, float defaultValue);
  static std::string GetString(const std::string& key, const std::string& defaultValue);
  static void SetInt(const std::string& key, int32_t value);
  static void SetFloat(const std::string& key, float value);
  static void SetString(const std::string& key, const std::string& value);
  static void DeleteKey(const std::string& key);
  static void DeleteAll();
  static void Save();

 protected:
  virtual void OnDeleteAll() = 0;
  virtual void OnDeleteKey(const std::string& key) = 0;
  virtual bool OnHasKey(const std::string& key) = 0;
  virtual void OnSave() = 0;
  virtual int32_t OnGetInt(const std::string& key, int32_t defaultValue) = 0;
  virtual float OnGetFloat(const std::string& key, float defaultValue) = 0;
  virtual std::string OnGetString(const std::string& key, const std::string& defaultValue) = 0;
  virtual void OnSetInt(const std::string& key, int32_t value) = 0;
  virtual void OnSetFloat(const std::string& key, float value) = 0;
  virtual void OnSetString(const std::string& key, const std::string& value) = 0;
};

}  // namespace Tessivar
