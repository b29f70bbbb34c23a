#pragma once

#include "engine/scene/Template.h"

namespace Tessivar {

// A field naming the template of a popup that is open once at most. T is the component on its root; PopUp will do.
template <class T>
class PopUpSlot {
 public:
  // A new one; none while one is open, or without a template.
  T* Open() {
    if (IsOpen() || !_template) return nullptr;
    _popup = &_template.Instantiate();
    return _popup.Get();
  }
  bool IsOpen() const { return _popup && !_popup->Owner().IsDestroyed(); }
  // At once, and without a word: for when what it shows is over. PopUp::Close is for the player.
  void Close() {
    if (IsOpen()) _popup->Owner().Remove();
  }

  friend bool ParseField(std::string_view text, PopUpSlot& slot) { return ParseField(text, slot._template); }

 private:
  Engine::Template<T> _template;
  Engine::Ref<T> _popup;
};

}  // namespace Tessivar
