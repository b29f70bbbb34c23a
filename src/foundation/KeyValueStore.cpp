/*
 * Passes reads and writes on to the one installed backend. Calls that take a key go through
 * NormalizeKey first, so a value is read under the same stored name it was written to. The backend
 * is looked up anew in each call, so a replaced one takes effect at once.
 */
#include "foundation/KeyValueStore.h"

#include "engine/platform/Device.h"
#include "foundation/QlorLogger.h"

namespace Tessivar {

namespace {

// Shared ownership: the backend lives at least until another one, or null, is installed.
std::shared_ptr<KeyValueStore> installed;

// The installed backend, or none with a trace in the log.
KeyValueStore* Backend() {
  if (!installed) QlorLogger::Trace("KeyValueStore", "KeyValueStore is not set");
  return installed.get();
}

}  // namespace

std::shared_ptr<KeyValueStore> KeyValueStore::Instance() { return installed; }
void KeyValueStore::SetInstance(std::shared_ptr<KeyValueStore> backend) { installed = std::move(backend); }

// There is no separator: a platform name "Linux" and the key "volume" give "Linuxvolume". The
// backend gets the key in this form and must not normalize it again.
std::string KeyValueStore::NormalizeKey(const std::string& key) { return Engine::Device::Current().platformName + key; }

bool KeyValueStore::HasKey(const std::string& key) {
  auto* backend = Backend();
  return backend && backend->OnHasKey(NormalizeKey(key));
}

int32_t KeyValueStore::GetInt(const std::string& key, int32_t defaultValue) {
  auto* backend = Backend();
  return backend ? backend->OnGetInt(NormalizeKey(key), defaultValue) : defaultValue;
}

float KeyValueStore::GetFloat(const std::string& key, float defaultValue) {
  auto* backend = Backend();
  return backend ? backend->OnGetFloat(NormalizeKey(key), defaultValue) : defaultValue;
}

std::string KeyValueStore::GetString(const std::string& key, const std::string& defaultValue) {
  auto* backend = Backend();
  return backend ? backend->OnGetString(NormalizeKey(key), defaultValue) : defaultValue;
}

void KeyValueStore::SetInt(const std::string& key, int32_t value) {
  if (auto* backend = Backend()) backend->OnSetInt(NormalizeKey(key), value);
}

void KeyValueStore::SetFloat(const std::string& key, float value) {
  if (auto* backend = Backend()) backend->OnSetFloat(NormalizeKey(key), value);
}

void KeyValueStore::SetString(const std::string& key, const std::string& value) {
  if (auto* backend = Backend()) backend->OnSetString(NormalizeKey(key), value);
}

void KeyValueStore::DeleteKey(const std::string& key) {
  if (auto* backend = Backend()) backend->OnDeleteKey(NormalizeKey(key));
}

// No key is involved, so the platform prefix does not narrow what the backend is asked to delete.
void KeyValueStore::DeleteAll() {
  if (auto* backend = Backend()) backend->OnDeleteAll();
}

void KeyValueStore::Save() {
  if (auto* backend = Backend()) backend->OnSave();
}

}  // namespace Tessivar
