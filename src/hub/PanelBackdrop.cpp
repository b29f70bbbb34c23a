#include "hub/PanelBackdrop.h"

#include "engine/scene/Object.h"
#include "foundation/CoreApplication.h"

namespace Tessivar {

void PanelBackdrop::Reach() {
  auto mode = CoreApplication::Instance()->Preferences()->InterfaceDisplayMode();
  float share = mode == Preferences::DisplayMode::Small ? 0 : -1;
  auto& content = Owner().Parent()->Transform();
  Transform().SetOffsets(content.OffsetMin() * share, content.OffsetMax() * share);
}

}  // namespace Tessivar
