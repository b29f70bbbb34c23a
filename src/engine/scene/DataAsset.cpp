/*
 * Loads an asset by name: the root element of its file picks the factory, then the new object
 * reads its fields and is told that it is loaded. Users share that object until everything is
 * forgotten.
 */
#include "engine/scene/DataAsset.h"

#include "engine/scene/Fields.h"

namespace Engine {

namespace {

struct Assets {
  std::map<std::string, std::shared_ptr<DataAsset> (*)(), std::less<>> factories;
  std::map<std::string, std::shared_ptr<DataAsset>, std::less<>> loaded;
};

Assets& All() {
  static Assets assets;
  return assets;
}

}  // namespace

void DataAsset::AddFactory(const std::string& name, Factory factory) { All().factories[name] = factory; }
// Factories stay registered. Objects still in use live on through their owners, while the next
// load makes a new one.
void DataAsset::ForgetAll() { All().loaded.clear(); }

std::shared_ptr<DataAsset> DataAsset::LoadAny(std::string_view name) {
  if (auto known = All().loaded.find(name); known != All().loaded.end()) return known->second;
  auto file = DataFile::Load("data/" + std::string(name));
  if (!file) return nullptr;
  auto factory = All().factories.find(std::string_view(file->Root().name()));
  if (factory == All().factories.end()) {
    file->Error(file->Root(), "no data asset is named \"" + std::string(file->Root().name()) + "\"");
    return nullptr;
  }
  auto asset = factory->second();
  All().loaded.emplace(name, asset);  // before its fields: assets may name each other
  DataValue value(*file, file->Root(), {}, DataValue::Form::Element, nullptr);
  // May load further assets. If A names B and B names A, the inner load finds A in the map, with
  // its fields not all read yet, instead of recursing without end.
  value.ReadRecord([&](Fields& fields) { asset->Describe(fields); });
  asset->OnLoaded();
  return asset;
}

}  // namespace Engine
