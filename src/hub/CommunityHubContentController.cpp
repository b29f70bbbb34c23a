/*
 * Switches a tab between two backgrounds and two content positions by the shape of its container,
 * on enabling and on each update.
 */
#include "hub/CommunityHubContentController.h"

#include "engine/scene/Fields.h"
#include "engine/scene/Object.h"

namespace Tessivar {

void CommunityHubContentController::Describe(Engine::Fields& fields) {
  fields("container", _container);
  fields("content", _content);
  fields("horizontalBackground", _horizontalBackground);
  fields("verticalBackground", _verticalBackground);
  fields("horizontalContentPosition", _horizontalContentPosition);
  fields("verticalContentPosition", _verticalContentPosition);
}

void CommunityHubContentController::Arrange() {
  auto size = _container->Transform().Size();
  // A container of 600 by 200 gives 3 and counts as horizontal, as does a square; 200 by 600 gives
  // about 0.33 and is vertical.
  bool isHorizontal = size.x / size.y >= 1;
  _horizontalBackground->SetActive(isHorizontal);
  _verticalBackground->SetActive(!isHorizontal);
  if (!_content) return;
  auto& position = (isHorizontal ? _horizontalContentPosition : _verticalContentPosition)->Transform();
  _content->Transform().SetOffsets(position.OffsetMin(), position.OffsetMax());
}

}  // namespace Tessivar
