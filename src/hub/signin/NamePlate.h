#pragma once

#include "engine/scene/Fields.h"
#include "engine/text/Label.h"

namespace Tessivar {

// Whose seat it will be: bound to a field, it repeats the name as it is typed.
class NamePlate : public Engine::Component {
 public:
  void ShowName(std::string name) { _name->SetText(name.empty() ? "?" : std::move(name)); }

  void Describe(Engine::Fields& fields) override {
    fields("name", _name);
    fields("ShowName", &NamePlate::ShowName);
  }

 private:
  Engine::Ref<Engine::Label> _name;
};

}  // namespace Tessivar
