#pragma once

#include <string>

#include "engine/core/Event.h"
#include "engine/text/Label.h"
#include "engine/text/TextCaret.h"
#include "engine/widgets/Selectable.h"

namespace Engine {

// A line that the player writes. Selecting its object opens it for typing; Enter, or selecting something else, ends
// that. Positions are bytes of the text.
class InputField : public Selectable, public KeyHandler, public DragHandler {
 public:
  enum class ContentType { Standard, Password };

  Event<std::string> valueChanged;  // only when it does, by the player or by code
  Event<std::string> editEnded;     // with the text, whether or not it changed

  const std::string& Text() const { return _text; }
  void SetText(const std::string& text) { Set(text, true); }
  void SetTextSilently(const std::string& text) { Set(text, false); }

  ContentType Content() const { return _content; }
  void SetContent(ContentType content);
  void SetCharacterLimit(int limit) { _characterLimit = limit; }  // 0: none
  void SetLabel(Label* label);                                    // that shows the text
  Label* Placeholder() const { return _placeholder.Get(); }       // shown while the text is empty

  bool IsFocused() const { return _isFocused; }
  void Activate();
  void Deactivate();  // what is selected stays so
  // Selects its object and opens it for typing, also when only the typing had ended.
  void Select();

  // A handler of valueChanged may shorten the text and move the caret by the difference, in this order.
  size_t CaretPosition() const { return _caret; }
  void SetCaretPosition(size_t position) { _caret = _selectionStart = position; }
  void MoveCaretToEnd() { SetCaretPosition(_text.size()); }
  void SelectAll();
  std::string SelectedText() const;

  // Shows the text again as it is now; needed only after the label was changed from outside.
  void RefreshLabel();

  void OnPressed(const Pointer& pointer) override;
  void OnDragged(const Pointer& pointer) override;
  bool NeedsThreshold() const override { return false; }
  void OnSelected() override;
  void OnDeselected() override;
  void OnKeystroke(const Keystroke& stroke) override;
  // "text", "label", "placeholder", "content", "characterLimit", "valueChanged", "editEnded"
  void Describe(Fields& fields) override;

 protected:
  void OnEnabled() override;
  void OnDisabled() override;
  void OnLateUpdate() override;

 private:
  void Set(const std::string& text, bool tells);
  void Replace(size_t begin, size_t end, std::string_view typed);
  void Erase(size_t to);
  void MoveCaret(size_t to, bool selects);
  bool UseClipboard(Key key);
  bool IsHiddenAndSelected() const;
  void KeepCaretInText();
  void ScrollToCaret();

  size_t SelectionBegin() const { return std::min(_caret, _selectionStart); }
  size_t SelectionEnd() const { return std::max(_caret, _selectionStart); }
  size_t Neighbour(size_t position, int direction, bool byWord) const;
  size_t PositionUnder(const Pointer& pointer) const;
  // Between positions in the text and in what the label shows: dots for a password, pictures for tags.
  size_t ToShown(size_t position) const;
  size_t FromShown(size_t shown) const;

  std::string _text;
  ContentType _content = ContentType::Standard;
  int _characterLimit = 0;
  Ref<Label> _label, _placeholder;

  bool _isFocused = false, _pressMovesCaret = false;
  size_t _caret = 0, _selectionStart = 0;
  Ref<TextCaret> _caretView;
  float _scroll = 0;  // how far the label is moved to the left
};

// The kind whose label reads tags.
class RichInputField : public InputField {};

}  // namespace Engine

template <>
struct Engine::EnumNames<Engine::InputField::ContentType> {
  static constexpr std::pair<std::string_view, InputField::ContentType> kNames[] = {
      {"standard", InputField::ContentType::Standard},
      {"password", InputField::ContentType::Password},
  };
};
