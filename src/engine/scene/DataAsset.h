#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <typeinfo>

#include "engine/core/Entity.h"
#include "engine/core/Log.h"
#include "engine/scene/DataFile.h"

namespace Engine {

class Fields;

// A set of edited values of its own, in a file that several users share: assets/data/NAME.xml, with one element named
// after the registered type. A field of type Asset<T> names one. Copying the C++ object gives a private copy.
class DataAsset : public Entity {
 public:
  virtual void Describe(Fields& fields) = 0;
  virtual void OnLoaded() {}

  template <class T>
  static void Register(const std::string& name = Log::ClassName(typeid(T))) {
    AddFactory(name, [] { return std::shared_ptr<DataAsset>(new T); });
  }

  // None, with an error in the log, when it is missing or of another kind.
  template <class T>
  static std::shared_ptr<T> Load(std::string_view name) {
    auto asset = LoadAny(name);
    auto typed = std::dynamic_pointer_cast<T>(asset);
    if (asset && !typed) Log::Error("data/" + std::string(name) + ".xml is no " + Log::TypeName(typeid(T)));
    return typed;
  }
  static void ForgetAll();

 private:
  using Factory = std::shared_ptr<DataAsset> (*)();
  static void AddFactory(const std::string& name, Factory factory);
  static std::shared_ptr<DataAsset> LoadAny(std::string_view name);
};

template <class T>
class Asset {
 public:
  Asset() = default;
  Asset(std::shared_ptr<T> asset) : _asset(std::move(asset)) {}
  T* operator->() const { return &**this; }
  T& operator*() const {
    if (_asset) return *_asset;
    ThrowLeadsNowhere(typeid(T));
  }
  T* Get() const { return _asset.get(); }
  explicit operator bool() const { return _asset != nullptr; }

  friend bool ParseField(std::string_view text, Asset& value) {
    value._asset = text.empty() ? nullptr : DataAsset::Load<T>(text);
    if (text.empty() || value._asset) return true;
    // In place of the broken file: its users rely on having one.
    if constexpr (!std::is_abstract_v<T>) value._asset = std::make_shared<T>();
    return false;
  }

 private:
  std::shared_ptr<T> _asset;
};

}  // namespace Engine
