/*
 * Hands each operation of the key-value store straight to the platform's preferences, with no
 * cache, conversion or check of its own in between.
 */
#pragma once

#include "engine/platform/PreferenceStore.h"
#include "foundation/KeyValueStore.h"

namespace Tessivar {

// Keeps the values in the device's preferences. What was not saved yet is when the store goes.
class PersistentKeyValueStore : public KeyValueStore {
 protected:
  void OnDeleteAll() override { _preferences.DeleteAll(); }
  void OnDeleteKey(const std::string& key) override { _preferences.DeleteKey(key); }
  bool OnHasKey(const std::string& key) override { return _preferences.HasKey(key); }
  void OnSave() override { _preferences.Save(); }
  // The default travels with the key, so the preferences decide when it applies.
  int32_t OnGetInt(const std::string& key, int32_t defaultValue) override {
    return _preferences.GetInt(key, defaultValue);
  }
  float OnGetFloat(const std::string& key, float defaultValue) override {
    return _preferences.GetFloat(key, defaultValue);
  }
  std::string OnGetString(const std::string& key, const std::string& defaultValue) override {
    return _preferences.GetString(key, defaultValue);
  }
  // The setters only pass the value on; asking for a save is left to OnSave.
  void OnSetInt(const std::string& key, int32_t value) override { _preferences.SetInt(key, value); }
  void OnSetFloat(const std::string& key, float value) override { _preferences.SetFloat(key, value); }
  void OnSetString(const std::string& key, const std::string& value) override { _preferences.SetString(key, value); }

 private:
  // Held by value, so it lives exactly as long as this store, which does nothing itself when it is
  // destroyed.
  Engine::PreferenceStore _preferences;
};

}  // namespace Tessivar
