/*
 * Supplies the settings of outside services from a data asset, with values from a file in the
 * persistent folder laid over them. The same Describe serves both sources, so a field added there
 * can be set in either.
 */
#include "foundation/OutsideServices.h"

#include "engine/platform/Files.h"
#include "engine/scene/Fields.h"

namespace Tessivar {

const OutsideServices& OutsideServices::Current() {
  // Stands in when the asset cannot be loaded, so callers get a usable reference with empty
  // addresses and keys.
  static const OutsideServices none;
  auto services = DataAsset::Load<OutsideServices>("services");
  return services ? *services : none;  // assets stay loaded
}

void OutsideServices::Describe(Engine::Fields& fields) {
  fields("web", web);
  fields("game", game);
  fields("account", account);
  fields("content", content);
  fields("upload", upload);
  fields("support", support);
  fields("analytics", analytics);
  fields("userReports", userReports);
}

void OutsideServices::Host::Describe(Engine::Fields& fields) { fields("address", address); }

void OutsideServices::Web::Describe(Engine::Fields& fields) {
  // Host's Describe is hidden by this one and not virtual, so without this call the address would
  // not be read.
  Host::Describe(fields);
  fields("clientId", clientId);
  fields("clientSecret", clientSecret);
  fields("pinPublicKeys", pinPublicKeys);
}

void OutsideServices::Game::Describe(Engine::Fields& fields) {
  Host::Describe(fields);
  fields("port", port);
  fields("UseSSL", UseSSL);
  fields("pinPublicKeys", pinPublicKeys);
  fields("makerPinPublicKeys", makerPinPublicKeys);
}

void OutsideServices::Analytics::Describe(Engine::Fields& fields) {
  Host::Describe(fields);
  fields("dev", dev);
  fields("prod", prod);
}

void OutsideServices::UserReports::Describe(Engine::Fields& fields) {
  Host::Describe(fields);
  fields("project", project);
}

void OutsideServices::OnLoaded() {
  auto path = Engine::Files::PersistentFolder() / "services.xml";
  auto text = Engine::Files::Read(path);
  auto file = text ? Engine::DataFile::Parse(path.string(), *text) : nullptr;
  // A file that is absent or cannot be parsed leaves the asset's values as they are.
  if (!file) return;
  Engine::DataValue changes(*file, file->Root(), {}, Engine::DataValue::Form::Element, nullptr);
  // Reads into this same object instead of a fresh one, so the changes land on top of what it
  // holds.
  changes.ReadRecord([this](Engine::Fields& fields) { Describe(fields); });
}

}  // namespace Tessivar
