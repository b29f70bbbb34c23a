/*
 * Makes a row for every option under the content object, then sizes the board and puts it against
 * the opener. A press on a row's button raises chosen with the row's index but leaves the list
 * open; Dismiss removes the whole object.
 */
#include "engine/widgets/DropdownList.h"

#include <algorithm>

#include "engine/layout/Layout.h"
#include "engine/scene/Fields.h"

namespace Engine {

void DropdownOption::Describe(Fields& fields) {
  fields("text", text);
  fields("image", image);
}

void DropdownItem::Show(const DropdownOption& option, bool isSelected) {
  if (_label) _label->SetText(option.text);
  if (_image) {
    _image->SetSprite(option.image);
    _image->Owner().SetActive(static_cast<bool>(option.image));
  }
  if (_mark) _mark->SetActive(isSelected);
}

void DropdownItem::Describe(Fields& fields) {
  fields("label", _label);
  fields("image", _image);
  fields("mark", _mark);
}

void DropdownList::Show(const Object& opener, const std::vector<DropdownOption>& options, int selected) {
  if (!_board || !_content) return;
  for (int i = 0; i < static_cast<int>(options.size()); ++i) {
    auto& item = _item.Instantiate(_content.Get());
    item.Show(options[i], i == selected);
    auto* button = item.Owner().Find<Button>();
    if (button) button->clicked.Subscribe(this, [this, i] { chosen(i); });
  }
  Place(opener);
}

void DropdownList::Place(const Object& opener) {
  auto& board = _board->Transform();
  auto& screen = Transform();
  auto openerRect = opener.Transform().Rect(), room = screen.Rect();
  // The opener's corners go by way of world space into the list's own, where they can be compared
  // with its room.
  Vec2 low(screen.ToLocal(opener.Transform().ToWorld({openerRect.x, openerRect.y, 0})));
  Vec2 high(screen.ToLocal(opener.Transform().ToWorld({openerRect.Right(), openerRect.Top(), 0})));

  Layout::Arrange(Owner(), kHorizontal);
  // The height the board needs around the content's parent: 120 around 100 adds 20.
  float frame = board.Size().y - _content->Parent()->Transform().Size().y;
  float wanted = Layout::WishOf(*_content, kVertical).preferred + frame;
  float below = low.y - room.y, above = room.Top() - high.y;
  // With 200 wanted, 150 below and 300 above, it opens upwards. With only 100 above it opens down
  // and is cut to 150.
  bool opensDown = below >= wanted || below >= above;

  board.SetAnchors(Vec2(0.5f), Vec2(0.5f));
  // The pivot lies on the edge that touches the opener, so the board's height extends away from
  // it.
  board.SetPivot({0, opensDown ? 1 : 0});
  board.SetSize({high.x - low.x, std::min(wanted, opensDown ? below : above)});
  board.SetLocalPosition({low.x, opensDown ? low.y : high.y, 0});
}

void DropdownList::Dismiss() { Owner().Remove(); }

void DropdownList::Describe(Fields& fields) {
  fields("board", _board);
  fields("content", _content);
  fields("item", _item);
  fields("Dismiss", &DropdownList::Dismiss);
}

}  // namespace Engine
