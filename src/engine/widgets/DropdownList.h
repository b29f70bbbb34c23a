#pragma once

#include <string>
#include <vector>

#include "engine/core/Event.h"
#include "engine/drawing/Image.h"
#include "engine/scene/Template.h"
#include "engine/text/Label.h"
#include "engine/widgets/Button.h"

namespace Engine {

struct DropdownOption {
  std::string text;
  Sprite image;
  void Describe(Fields& fields);
};

// One row of an open list. Its object also has the button.
class DropdownItem : public Component {
 public:
  void Show(const DropdownOption& option, bool isSelected);
  void Describe(Fields& fields) override;

 private:
  Ref<Label> _label;
  Ref<Image> _image;
  Ref<Object> _mark;  // on the selected option only
};

// The open list of a drop-down. Its own rectangle covers the canvas; a press outside the board dismisses it.
class DropdownList : public Component {
 public:
  Event<int> chosen;

  // Puts the board under the opener, or above it where there is more room.
  void Show(const Object& opener, const std::vector<DropdownOption>& options, int selected);
  void Dismiss();
  void Describe(Fields& fields) override;

 private:
  void Place(const Object& opener);

  Ref<Object> _board, _content;
  Template<DropdownItem> _item;
};

}  // namespace Engine
