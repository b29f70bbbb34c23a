/*
 * Gives typed access to values in the key-value store, with a default for what was never stored.
 * The template compares, saves and raises the event; the small classes at the end only translate
 * one type to and from what the store can hold. Nothing is cached, so each read asks the store.
 */
#pragma once

#include <fmt/format.h>

#include <cmath>
#include <string>

#include "engine/core/Event.h"
#include "engine/scene/Fields.h"
#include "foundation/KeyValueStore.h"
#include "foundation/PlayerColor.h"

namespace Tessivar {

// A setting of whatever type.
class IBaseSetting {
 public:
  virtual ~IBaseSetting() = default;
  virtual void Clear() = 0;
  virtual std::string ToString() const = 0;
};

// A value that the user may change. It lives in the key-value store, not here: two settings of one name are one.
template <class T>
class BaseSetting : public IBaseSetting {
 public:
  explicit BaseSetting(std::string name) : _name(std::move(name)) {}

  const std::string& Name() const { return _name; }
  // Changes the key as well: a value stored under the old name stays there and is no longer read.
  void SetName(std::string name) { _name = std::move(name); }
  const T& DefaultValue() const { return _defaultValue; }

  T Value() const { return KeyValueStore::HasKey(FullPath()) ? ReadValue(FullPath()) : _defaultValue; }
  void SetValue(const T& value) { Set(value, true); }
  // For what changes many times a second: whoever changes it calls KeyValueStore::Save now and then.
  void SetValueUnsaved(const T& value) { Set(value, false); }

  // Forgets the stored value.
  void Clear() override {
    // Read before the key goes, as the event needs it. Listeners hear of it only if the value
    // differed from the default.
    T old = Value();
    KeyValueStore::DeleteKey(FullPath());
    KeyValueStore::Save();
    if (!AreEqual(old, _defaultValue)) OnValueChanged(old, _defaultValue);
  }

  std::string ToString() const override {
    return fmt::format("{}={} (default:{})", _name, TextOf(Value()), TextOf(_defaultValue));
  }

  // The old value and the new one.
  Engine::Event<T, T> OnValueChanged;

  // Reads name and default only; the current value is not part of the data file.
  void Describe(Engine::Fields& fields) {
    fields("name", _name);
    fields("default", _defaultValue);
  }

 protected:
  virtual T ReadValue(const std::string& key) const = 0;
  virtual void WriteValue(const std::string& key, const T& value) = 0;

 private:
  void Set(const T& value, bool saves) {
    T old = Value();
    // Setting the default while nothing is stored writes nothing, so the setting goes on following
    // its default.
    if (AreEqual(value, old)) return;
    WriteValue(FullPath(), value);
    if (saves) KeyValueStore::Save();
    // Comes after the write, so a listener that calls Value() gets the new value.
    OnValueChanged(old, value);
  }

  std::string FullPath() const { return "Settings." + _name; }

  static bool AreEqual(const T& a, const T& b) {
    // NaN is unequal to itself; without this, setting it again would write and raise the event
    // each time.
    if constexpr (std::is_floating_point_v<T>) return a == b || (std::isnan(a) && std::isnan(b));
    return a == b;
  }

  static std::string TextOf(const T& value) {
    if constexpr (std::is_same_v<T, bool>) {
      return value ? "True" : "False";
    } else if constexpr (std::is_enum_v<T>) {
      return Engine::NameOf(value);
    } else {
      return fmt::format("{}", value);
    }
  }

  std::string _name;
  // Zero, false or empty unless the data file gives another.
  T _defaultValue{};
};

class BoolSetting : public BaseSetting<bool> {
  using BaseSetting::BaseSetting;
  // The store has no bool here: true is written as 1 and false as 0, and any number above 0 reads
  // as true.
  bool ReadValue(const std::string& key) const override { return KeyValueStore::GetInt(key, DefaultValue()) > 0; }
  void WriteValue(const std::string& key, const bool& value) override { KeyValueStore::SetInt(key, value); }
};

class IntSetting : public BaseSetting<int32_t> {
  using BaseSetting::BaseSetting;
  int32_t ReadValue(const std::string& key) const override { return KeyValueStore::GetInt(key, DefaultValue()); }
  void WriteValue(const std::string& key, const int32_t& value) override { KeyValueStore::SetInt(key, value); }
};

class FloatSetting : public BaseSetting<float> {
  using BaseSetting::BaseSetting;
  float ReadValue(const std::string& key) const override { return KeyValueStore::GetFloat(key, DefaultValue()); }
  void WriteValue(const std::string& key, const float& value) override { KeyValueStore::SetFloat(key, value); }
};

class StringSetting : public BaseSetting<std::string> {
  using BaseSetting::BaseSetting;
  std::string ReadValue(const std::string& key) const override { return KeyValueStore::GetString(key, DefaultValue()); }
  void WriteValue(const std::string& key, const std::string& value) override { KeyValueStore::SetString(key, value); }
};

class PlayerColorSetting : public BaseSetting<PlayerColor::ColorType> {
  using BaseSetting::BaseSetting;
  PlayerColor::ColorType ReadValue(const std::string& key) const override {
    auto name = KeyValueStore::GetString(key, Engine::NameOf(DefaultValue()));
    // A stored name that matches no colour gives the default.
    return Engine::EnumFromName<PlayerColor::ColorType>(name).value_or(DefaultValue());
  }
  void WriteValue(const std::string& key, const PlayerColor::ColorType& value) override {
    // Kept by name, so the stored text does not depend on the order of the enum.
    KeyValueStore::SetString(key, Engine::NameOf(value));
  }
};

}  // namespace Tessivar
