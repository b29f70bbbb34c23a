/*
 * Registers the text and widget component types with the ComponentRegistry, one call for each
 * type; Application does this once in its constructor, before any frame runs.
 */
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

// A new widget needs its own line here. Slider, Scrollbar, RichInputField and the drop-down's
// parts get their declarations through the headers of other widgets.
void RegisterWidgets() {
  ComponentRegistry::Add<Label>();
  ComponentRegistry::Add<RichLabel>();
  ComponentRegistry::Add<InputField>();
  ComponentRegistry::Add<RichInputField>();
  ComponentRegistry::Add<Selectable>();
  ComponentRegistry::Add<PressedContent>();
  ComponentRegistry::Add<Button>();
  ComponentRegistry::Add<Toggle>();
  ComponentRegistry::Add<ToggleGroup>();
  ComponentRegistry::Add<Slider>();
  ComponentRegistry::Add<Scrollbar>();
  ComponentRegistry::Add<ScrollView>();
  ComponentRegistry::Add<Dropdown>();
  ComponentRegistry::Add<DropdownList>();
  ComponentRegistry::Add<DropdownItem>();
}

}  // namespace Engine
