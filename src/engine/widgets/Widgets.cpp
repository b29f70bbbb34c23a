#include "engine/widgets/Widgets.h"

#include "engine/scene/ComponentRegistry.h"
#include "engine/text/InputField.h"
#include "engine/text/RichLabel.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Dropdown.h"
#include "engine/widgets/PressedContent.h"
#include "engine/widgets/ScrollView.h"
#include "engine/widgets/Toggle.h"
#include "engine/widgets/ToggleGroup.h"

namespace Engine {

void RegisterWidgets() {
  ComponentRegistry::Add<Label>("Label");
  ComponentRegistry::Add<RichLabel>("RichLabel");
  ComponentRegistry::Add<InputField>("InputField");
  ComponentRegistry::Add<RichInputField>("RichInputField");
  ComponentRegistry::Add<Selectable>("Selectable");
  ComponentRegistry::Add<PressedContent>("PressedContent");
  ComponentRegistry::Add<Button>("Button");
  ComponentRegistry::Add<Toggle>("Toggle");
  ComponentRegistry::Add<ToggleGroup>("ToggleGroup");
  ComponentRegistry::Add<Slider>("Slider");
  ComponentRegistry::Add<Scrollbar>("Scrollbar");
  ComponentRegistry::Add<ScrollView>("ScrollView");
  ComponentRegistry::Add<Dropdown>("Dropdown");
  ComponentRegistry::Add<DropdownList>("DropdownList");
  ComponentRegistry::Add<DropdownItem>("DropdownItem");
}

}  // namespace Engine
