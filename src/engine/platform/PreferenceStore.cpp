#include "engine/platform/PreferenceStore.h"

#include <nlohmann/json.hpp>

#include "engine/core/Log.h"

namespace Engine {

using nlohmann::json;

PreferenceStore::PreferenceStore(Files::Path file) : _file(std::move(file)) { Load(); }

void PreferenceStore::Load() {
  std::error_code error;
  if (!std::filesystem::exists(_file, error)) return;
  auto text = Files::Read(_file);
  if (text && Parse(*text)) return;
  _values.clear();
  Files::Path aside = Files::SetAside(_file);
  Log::Error("The preferences in " + _file.string() + " can't be read; starting with defaults. " +
             (aside.empty() ? "The file couldn't be renamed." : "The file is kept as " + aside.string()));
}

bool PreferenceStore::Parse(const std::string& text) {
  json root = json::parse(text, nullptr, false);
  if (!root.is_object()) return false;
  for (auto& [key, value] : root.items()) {
    if (value.is_number_float()) {
      _values[key] = value.get<float>();
    } else if (value.is_number_integer()) {
      _values[key] = value.get<int32_t>();
    } else if (value.is_string()) {
      _values[key] = value.get<std::string>();
    } else if (!value.is_null()) {  // JSON's word for a float that is infinite or no number
      return false;
    }
  }
  return true;
}

void PreferenceStore::Set(const std::string& key, Value value) {
  auto [entry, isNew] = _values.try_emplace(key, value);
  if (!isNew && entry->second == value) return;
  entry->second = std::move(value);
  _changed = true;
}

void PreferenceStore::DeleteAll() {
  _changed |= !_values.empty();
  _values.clear();
}

bool PreferenceStore::Save() {
  if (!_changed) return true;
  json root = json::object();
  for (auto& [key, value] : _values) {
    std::visit([&](auto& held) { root[key] = held; }, value);
  }
  // Bytes that are no UTF-8 are replaced: one bad text must not keep all others from being saved.
  std::string text = root.dump(2, ' ', false, json::error_handler_t::replace);
  if (auto error = Files::Replace(_file, text, Files::Access::OwnerOnly)) {
    // Who saves in every frame need not tell in every frame.
    if (!std::exchange(_hasFailed, true)) {
      Log::Error("Can't save the preferences in " + _file.string() + ": " + error.message());
    }
    return false;
  }
  _hasFailed = false;
  _changed = false;
  return true;
}

}  // namespace Engine
