#include "hub/players/PlayersListsLayout.h"

#include <algorithm>

#include "engine/scene/Fields.h"
#include "engine/scene/Object.h"
#include "foundation/CoreApplication.h"

namespace Tessivar {

namespace {

constexpr Engine::Vec2 kMargin{14, 8};
constexpr float kFoot = 14, kGap = 8, kControlsWidth = 292, kCardRim = 2;
constexpr float kLeastList = 136;                       // two rows
constexpr float kPanelWidth = 320, kLowestPanel = 250;  // that hold everything at full size

// Not on a phone held upright, however much of it a keyboard covers.
bool IsWide(Engine::Vec2 size) { return size.x > size.y && size.x > 2 * kControlsWidth; }

// From the lower left corner of the stage.
void Place(Engine::Transform& transform, Engine::Vec2 min, Engine::Vec2 max) {
  transform.SetAnchors({0, 0}, {0, 0});
  transform.SetOffsets(min, max);
}

}  // namespace

void PlayersListsLayout::Describe(Engine::Fields& fields) {
  fields("stage", _stage);
  fields("controls", _controls);
  fields("list", _list);
  fields("card", _card);
}

float PlayersListsLayout::ScaleFor(Engine::Vec2 size) {
  using Mode = Preferences::DisplayMode;
  auto mode = CoreApplication::Instance()->Preferences()->InterfaceDisplayMode();
  if (mode == Mode::Small) return 1.35f;
  float fitting = IsWide(size) ? size.y / kLowestPanel : size.x / kPanelWidth;
  return std::clamp(fitting, 0.5f, mode == Mode::Big ? 0.88f : 1.0f);
}

void PlayersListsLayout::Arrange() {
  Engine::Vec2 room = Transform().Size();
  if (!_stage || !_controls || !_list || !_card || room.x <= 0 || room.y <= 0) return;
  float scale = ScaleFor(room);
  auto& stage = _stage->Transform();
  stage.SetLocalScale(Engine::Vec3(scale));
  stage.SetSizeDelta(room / scale);

  Engine::Vec2 inside = room / scale;
  float height = Engine::Layout::WishOf(*_controls, Engine::kVertical).preferred;
  bool isWide = IsWide(inside);
  float controlsRight = isWide ? kMargin.x + kControlsWidth : inside.x - kMargin.x;
  Place(_controls->Transform(), {kMargin.x, inside.y - kMargin.y - height}, {controlsRight, inside.y - kMargin.y});
  float listLeft = isWide ? controlsRight + kGap : kMargin.x;
  float listTop = inside.y - kMargin.y - (isWide ? 0 : height + kGap);

  // The card lies over the list, or under the controls where there is room beside it. It moves up and down by itself.
  auto& card = _card->Transform();
  float cardHeight = card.SizeDelta().y;
  bool isUnderControls = isWide && inside.y - kMargin.y - height > cardHeight + kGap;
  float cardLeft = isWide && !isUnderControls ? listLeft : kMargin.x;
  float cardRight = isUnderControls ? controlsRight : inside.x - kMargin.x;
  card.SetSizeDelta({cardRight - cardLeft + 2 * kCardRim, cardHeight});
  card.SetAnchoredPosition({cardLeft - kCardRim, card.AnchoredPosition().y});

  float cardTop = _card->IsActive() && !isUnderControls ? card.AnchoredPosition().y + cardHeight : 0;
  float listFoot = std::max(cardTop, kFoot);
  if (listTop - listFoot < kLeastList) listFoot = kFoot;
  Place(_list->Transform(), {listLeft, listFoot}, {inside.x - kMargin.x, listTop});
}

}  // namespace Tessivar
