/*
 * Turns a click on the label into an opened web address or an event that carries the link's id.
 */
#include "screens/reading/RichTextHyperlink.h"

#include "engine/platform/Links.h"
#include "engine/scene/Object.h"

namespace Tessivar {

void RichTextHyperlink::OnCreated() { _text = Owner().Find<Engine::RichLabel>(); }

void RichTextHyperlink::OnClicked(const Engine::Pointer& pointer) {
  std::string link(_text->LinkAt(pointer.PositionIn(Owner())));
  // An empty id counts as a click beside the links.
  if (link.empty()) return;
  if (link.starts_with("https://") || link.starts_with("http://")) {
    Engine::Links::Open(link);
  } else {
    OnHyperlinkClicked(link);
  }
}

}  // namespace Tessivar
