/*
 * Edits one line of text. _text is UTF-8, and _caret and _selectionStart are byte positions in it;
 * the label may show something else, dots or a text without its tags, so ToShown and FromShown
 * translate between the two. Keystrokes, the clipboard and erasing all change the text through
 * Replace, while Set serves callers from outside. Both refresh the label and can raise
 * valueChanged. OnLateUpdate then brings the visible caret and the scrolling into line.
 */
#include "engine/text/InputField.h"

#include <SDL_clipboard.h>
#include <SDL_keyboard.h>

#include <algorithm>

#include "engine/core/Utf8.h"
#include "engine/input/EventSystem.h"
#include "engine/scene/Fields.h"

namespace Engine {

namespace {

// ToShown and FromShown count with its length in bytes, which is three in UTF-8.
constexpr std::string_view kDot = "•";

// A line has no control characters; those that part words become blanks.
std::string OneLine(std::string_view text) {
  std::string line = Utf8::Clean(text);
  std::replace_if(
      line.begin(), line.end(), [](char c) { return c == '\n' || c == '\t'; }, ' ');
  // Runs after the blanks are put in, or line breaks would vanish and join words. The test for c
  // >= 0 spares the bytes of longer characters where char is signed.
  std::erase_if(line, [](char c) { return (c >= 0 && c < ' ') || c == 0x7F; });
  return line;
}

std::string_view FirstCharacters(std::string_view text, size_t count) {
  // Counts whole characters, so the cut never falls inside one.
  size_t end = 0;
  while (count-- > 0 && end < text.size()) end = Utf8::After(text, end);
  return text.substr(0, end);
}

// Who copies a whole line doesn't mean its end: behind a password's dots nobody would see the blank.
std::string Clipboard() {
  char* text = SDL_GetClipboardText();
  std::string copy = text ? text : "";
  SDL_free(text);
  // Only line breaks at the ends go; OneLine turns those inside into blanks. If there is nothing
  // else, npos + 1 is 0 and all is erased.
  copy.erase(copy.find_last_not_of("\r\n") + 1);
  copy.erase(0, copy.find_first_not_of("\r\n"));
  return copy;
}

}  // namespace

void InputField::Set(const std::string& text, bool tells) {
  auto line = OneLine(text);
  // Compared after cleaning, so a text that differs only in control characters raises no event.
  if (line == _text) return;
  _text = std::move(line);
  // While someone is typing, the caret stays; KeepCaretInText pulls it back if the text became
  // shorter.
  if (!_isFocused) MoveCaretToEnd();
  RefreshLabel();
  if (tells) valueChanged(_text);
}

void InputField::SetContent(ContentType content) {
  _content = content;
  RefreshLabel();
}

void InputField::SetLabel(Label* label) {
  _label = label;
  // The old caret sits on the old label's object; Activate adds one to the new label.
  _caretView = nullptr;
  if (_label) _label->SetWrapped(false);
  RefreshLabel();
}

void InputField::RefreshLabel() {
  if (_placeholder) _placeholder->SetShown(_text.empty());
  if (!_label) return;
  _label->SetOverflow(_isFocused ? TextOverflow::Overflow : TextOverflow::Ellipsis);  // open, it follows the caret
  if (_content == ContentType::Standard) return _label->SetText(_text);
  std::string dots;
  for (size_t i = Utf8::Count(_text); i > 0; --i) dots += kDot;
  _label->SetText(std::move(dots));
}

void InputField::Activate() {
  if (_isFocused || !IsActiveAndEnabled() || !IsInteractable()) return;
  // Set before SetSelected, because OnSelected calls Activate again and must find it done.
  _isFocused = true;
  RefreshLabel();
  KeepCaretInText();
  if (_label && !_caretView) {
    _caretView = &_label->Owner().Add<TextCaret>();
    _caretView->SetShown(false);  // so that it starts to blink when it is shown
  }
  SDL_StartTextInput();
  auto* system = EventSystem::Current();
  if (system) system->SetSelected(&Owner());
}

void InputField::Deactivate() {
  if (!_isFocused) return;
  // Cleared first, so that a handler of editEnded finds the field closed and a second call does
  // nothing.
  _isFocused = false;
  RefreshLabel();
  // Elsewhere typing goes on to reach the game's own shortcuts.
  if (SDL_HasScreenKeyboardSupport()) SDL_StopTextInput();
  editEnded(_text);
}

void InputField::Select() {
  if (auto* system = EventSystem::Current()) system->SetSelected(&Owner());
  // Needed when there is no event system; otherwise it returns at once if OnSelected has already
  // opened the field.
  Activate();
}

void InputField::SelectAll() {
  _selectionStart = 0;
  _caret = _text.size();
}

std::string InputField::SelectedText() const {
  // Set may have left the selection beyond a shorter text, where substr would throw.
  size_t begin = std::min(SelectionBegin(), _text.size());
  return _text.substr(begin, SelectionEnd() - begin);
}

void InputField::OnSelected() {
  Selectable::OnSelected();
  Activate();
}

void InputField::OnDeselected() {
  Selectable::OnDeselected();
  Deactivate();
}

void InputField::OnPressed(const Pointer& pointer) {
  Selectable::OnPressed(pointer);
  Activate();
  // Remembered for the drag that may follow: a press that left a selected password alone must not
  // change the selection by moving either.
  _pressMovesCaret = _isFocused && !IsHiddenAndSelected();
  if (_pressMovesCaret) SetCaretPosition(PositionUnder(pointer));
}

void InputField::OnDragged(const Pointer& pointer) {
  // Only the caret moves; _selectionStart stays where the press put it, and so the selection
  // grows.
  if (_isFocused && _pressMovesCaret) _caret = PositionUnder(pointer);
}

// A password that is to be written anew: a caret somewhere in its dots would add to the old one, and nobody sees it.
bool InputField::IsHiddenAndSelected() const {
  return _content == ContentType::Password && !_text.empty() && SelectedText() == _text;
}

void InputField::OnKeystroke(const Keystroke& stroke) {
  // Whoever submits in the system's place also opens and closes the field.
  bool confirms = EventSystem::Current() && EventSystem::Current()->SendsNavigation();
  bool isEnter = confirms && (stroke.key == Key::Enter || stroke.key == Key::KeypadEnter);
  bool isPasted = stroke.isCommand && stroke.key == Key::V;  // a password from its keeper, say
  if (!_isFocused) {
    if (isEnter || isPasted) Activate();
    // Enter stops here, or the same stroke would close the field again below. A paste goes on, if
    // the field did open.
    if (!isPasted || !_isFocused) return;
  }
  if (!IsInteractable() || isEnter || (confirms && stroke.key == Key::Escape)) return Deactivate();
  KeepCaretInText();
  if (!stroke.text.empty()) return Replace(SelectionBegin(), SelectionEnd(), OneLine(stroke.text));
  // Command keys that it doesn't use, such as the arrows, go on to the switch and work by word.
  if (stroke.isCommand && UseClipboard(stroke.key)) return;

  bool byWord = stroke.isCommand, hasSelection = _caret != _selectionStart;
  switch (stroke.key) {
    case Key::Left:
      // With 2 to 5 selected, Left goes to 2 and Right to 5; only without a selection, or with
      // shift, does the caret take a step.
      return MoveCaret(hasSelection && !stroke.isShifted ? SelectionBegin() : Neighbour(_caret, -1, byWord),
                       stroke.isShifted);
    case Key::Right:
      return MoveCaret(hasSelection && !stroke.isShifted ? SelectionEnd() : Neighbour(_caret, 1, byWord),
                       stroke.isShifted);
    case Key::Home:
    case Key::Up:
      return MoveCaret(0, stroke.isShifted);
    case Key::End:
    case Key::Down:
      return MoveCaret(_text.size(), stroke.isShifted);
    case Key::Backspace:
      return Erase(Neighbour(_caret, -1, byWord));
    case Key::Delete:
      return Erase(Neighbour(_caret, 1, byWord));
    default:
      return;
  }
}

// A password is never copied.
bool InputField::UseClipboard(Key key) {
  bool mayCopy = _content == ContentType::Standard && _caret != _selectionStart;
  switch (key) {
    case Key::A:
      SelectAll();
      return true;
    case Key::C:
    case Key::X:
      // Reports the key as used although nothing is copied, so it isn't handled any further.
      if (!mayCopy) return true;
      SDL_SetClipboardText(SelectedText().c_str());
      if (key == Key::X) Replace(SelectionBegin(), SelectionEnd(), "");
      return true;
    case Key::V:
      if (auto pasted = OneLine(Clipboard()); !pasted.empty()) Replace(SelectionBegin(), SelectionEnd(), pasted);
      return true;
    default:
      return false;
  }
}

void InputField::MoveCaret(size_t to, bool selects) {
  _caret = to;
  // With shift the start stays behind and the selection spans from it to the caret.
  if (!selects) _selectionStart = to;
}

// What is selected, or else from the caret to a position.
void InputField::Erase(size_t to) {
  if (_caret != _selectionStart) return Replace(SelectionBegin(), SelectionEnd(), "");
  Replace(std::min(_caret, to), std::max(_caret, to), "");
}

void InputField::Replace(size_t begin, size_t end, std::string_view typed) {
  if (_characterLimit > 0) {
    // Characters outside the replaced range count against the limit: with a limit of 5, two of
    // "hello" selected and "abc" typed, 3 are kept and "ab" goes in. The max covers a text that
    // Set made longer than the limit.
    size_t kept = Utf8::Count(_text) - Utf8::Count(std::string_view(_text).substr(begin, end - begin));
    typed = FirstCharacters(typed, std::max(_characterLimit - static_cast<int>(kept), 0));
  }
  if (begin == end && typed.empty()) return;
  std::string changed = _text;
  changed.replace(begin, end - begin, typed);
  // Comes before the comparison, so typing the same text over a selection still moves the caret,
  // though it raises no event.
  SetCaretPosition(begin + typed.size());
  if (changed == _text) return;
  _text = std::move(changed);
  RefreshLabel();
  valueChanged(_text);
}

size_t InputField::Neighbour(size_t position, int direction, bool byWord) const {
  // Tags and accents count with the character that they belong to.
  auto step = [this, direction](size_t from) {
    if (!_label || _content == ContentType::Password) {
      return direction < 0 ? Utf8::Before(_text, from) : Utf8::After(_text, from);
    }
    // The label steps through its shown text, so the position is translated there and back.
    return FromShown(_label->Layout().NextCaret(ToShown(from), direction));
  };
  auto isBlank = [this](size_t at) { return at < _text.size() && _text[at] == ' '; };
  size_t next = step(position);
  if (!byWord) return next;
  size_t limit = direction < 0 ? 0 : _text.size();
  // Looks at the character about to be crossed, which going left begins one step back. In "ab cd",
  // Right by word from 0 stops at 2, after "ab", and Left from 5 stops at 3, before "cd".
  auto before = [&](size_t at) { return direction < 0 ? step(at) : at; };
  while (next != limit && isBlank(before(next))) next = step(next);
  while (next != limit && !isBlank(before(next))) next = step(next);
  return next;
}

size_t InputField::ToShown(size_t position) const {
  position = std::min(position, _text.size());
  // One dot for each character: in "né", byte position 3 is behind two characters, so behind 6
  // bytes of dots. FromShown turns 6 back into 3.
  if (_content == ContentType::Password) return Utf8::Count(std::string_view(_text).substr(0, position)) * kDot.size();
  return _label ? _label->Layout().Text().FromSource(position) : position;
}

size_t InputField::FromShown(size_t shown) const {
  if (_content == ContentType::Password) return FirstCharacters(_text, shown / kDot.size()).size();
  return _label ? _label->Layout().Text().ToSource(shown) : shown;
}

size_t InputField::PositionUnder(const Pointer& pointer) const {
  return _label ? FromShown(_label->Layout().PositionAt(pointer.PositionIn(_label->Owner()))) : _text.size();
}

void InputField::KeepCaretInText() {
  auto keep = [this](size_t position) {
    // Before, asked from one byte further on, leaves the start of a character in place and moves a
    // position inside one back to its start.
    return position >= _text.size() ? _text.size() : Utf8::Before(_text, position + 1);
  };
  _caret = keep(_caret);
  _selectionStart = keep(_selectionStart);
}

void InputField::OnEnabled() {
  Selectable::OnEnabled();
  if (_label) _label->SetWrapped(false);
  if (!_isFocused) MoveCaretToEnd();
  RefreshLabel();
}

void InputField::OnDisabled() {
  // Ends the editing first, so editEnded is raised before the base class is disabled.
  Deactivate();
  Selectable::OnDisabled();
}

void InputField::OnLateUpdate() {
  if (!_label || !_caretView) return;
  if (_isFocused) {
    KeepCaretInText();
    _caretView->Select({ToShown(SelectionBegin()), ToShown(SelectionEnd())});
  }
  _caretView->SetShown(_isFocused);
  // Also runs without focus, when it takes the scrolling back to 0.
  ScrollToCaret();
}

// Moves a text that is too long for the field, so that the caret stays in sight.
void InputField::ScrollToCaret() {
  float scroll = 0;
  if (_isFocused) {
    auto& layout = _label->Layout();
    Rect room = _label->Transform().Rect();
    float caret = layout.CaretAt(ToShown(_caret)).x - room.x;
    float end = layout.CaretAt(layout.Text().characters.size()).x - room.x;
    float seen = room.width - TextCaret::kWidth;
    // Scrolls no further than needed: with 100 pixels seen and the caret at 130, 0 becomes 30;
    // with the caret back at 20, it becomes 20. The max keeps the bounds in order when the room is
    // narrower than the caret.
    scroll = std::clamp(_scroll, caret - seen, std::max(caret, caret - seen));
    // Leaves no empty space behind the end when text is erased, and no scrolling at all when the
    // text fits.
    scroll = std::clamp(scroll, 0.0f, std::max(end - seen, 0.0f));
  }
  if (scroll == _scroll) return;
  auto& transform = _label->Transform();
  // Moved by the difference, so the label's own position is kept and comes back when the scroll
  // returns to 0.
  transform.SetAnchoredPosition(transform.AnchoredPosition() + Vec2(_scroll - scroll, 0));
  _scroll = scroll;
}

void InputField::Describe(Fields& fields) {
  // Caret, focus and scroll are left out, as they belong to the editing and not to the field's
  // setup.
  Selectable::Describe(fields);
  fields("text", _text);
  fields("label", _label);
  fields("placeholder", _placeholder);
  fields("content", _content);
  fields("characterLimit", _characterLimit);
  fields("valueChanged", valueChanged);
  fields("editEnded", editEnded);
}

}  // namespace Engine
