/*
 * Drives a text field through frames of pushed input and checks its text, caret, selection and
 * events. The fixture lays a field of 100 by 30 at the origin and writes what valueChanged and
 * editEnded tell into one string, which Heard() hands out and empties. Pushed events take effect
 * when Frame() steps the world, while calls such as SetText() tell their change at once. Looks
 * that depend on the layout need a Frame() first.
 */
#include <SDL.h>
#include <gtest/gtest.h>

#include "engine/input/EventSystem.h"
#include "engine/input/Interaction.h"
#include "engine/text/InputField.h"
#include "engine/text/RichLabel.h"
#include "tests/engine_screen/FlatPicker.h"

using namespace Engine;

namespace {

class InputFieldTest : public testing::Test {
 protected:
  // For the clipboard.
  static void SetUpTestSuite() {
    // The 0 keeps a driver that the environment already names.
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    SDL_InitSubSystem(SDL_INIT_VIDEO);
  }
  static void TearDownTestSuite() { SDL_QuitSubSystem(SDL_INIT_VIDEO); }

  InputFieldTest() {
    world.AddModule(interaction);
    Object::Create("Events").Add<EventSystem>();
    Object::Create("Elsewhere").Transform().SetSize({1, 1});
    field = &Build<InputField, Label>();
    field->valueChanged.Subscribe(&listener, [this](const std::string& text) { heard += "changed " + text + "; "; });
    field->editEnded.Subscribe(&listener, [this](const std::string& text) { heard += "ended " + text + "; "; });
  }

  template <class Field, class Shown>
  Field& Build() {
    auto& object = Object::Create("Field");
    object.Transform().SetPivot({0, 0});
    object.Transform().SetAnchors({0, 0}, {0, 0});
    object.Transform().SetAnchoredPosition({0, 0});
    object.Transform().SetSize({100, 30});
    // Inactive while it is put together, so that the field first becomes active with its label in
    // place.
    object.SetActive(false);
    auto& shown = Object::Create("Text", &object);
    shown.Transform().SetAnchors({0, 0}, {1, 1});
    // The fixture's label is the one built last; a test that builds a second field leaves the
    // first one's label behind.
    label = &shown.Add<Shown>();
    auto& made = object.Add<Field>();
    made.SetLabel(label);
    object.SetActive(true);
    return made;
  }

  void Frame(std::initializer_list<InputEvent> events = {}) {
    for (auto& event : events) input.Push(event);
    world.Step(0.02f);
  }
  // Takes two frames. Modifiers go down ahead of the key in the first, so the key finds them held;
  // all come up in the second, so nothing stays held for the next call.
  void Press(Key key, std::initializer_list<Key> held = {}) {
    for (Key modifier : held) input.Push(KeyChanged{modifier, true});
    Frame({KeyChanged{key, true}});
    input.Push(KeyChanged{key, false});
    for (Key modifier : held) input.Push(KeyChanged{modifier, false});
    Frame();
  }
  void Type(std::string text) { Frame({TextTyped{std::move(text)}}); }
  void PressAt(float x) {
    Frame({MouseMoved{{x, 15}}, MouseButtonChanged{true}});
    Frame({MouseButtonChanged{false}});
  }
  std::string Heard() { return std::exchange(heard, {}); }

  World world;
  Input input;
  FlatPicker picker;
  // Built from input and picker, so it has to be declared after them.
  Interaction interaction{input, picker};
  Entity listener;
  InputField* field;
  Label* label;
  std::string heard;
};

// Enter ends the edit but leaves the field selected: text typed then is lost, yet a second Enter
// opens it again, and taking the selection away ends that edit too.
TEST_F(InputFieldTest, IsWrittenInAfterAPressUntilEnter) {
  Type("lost");
  PressAt(5);
  ASSERT_TRUE(field->IsFocused());
  Type("Zoé");
  Press(Key::Backspace);
  // The field has one line, so the typed line break becomes a blank.
  Type("ë\n");
  EXPECT_EQ(Heard(), "changed Zoé; changed Zo; changed Zoë ; ");
  EXPECT_EQ(label->Text(), "Zoë ");
  Press(Key::Enter);
  EXPECT_FALSE(field->IsFocused());
  EXPECT_EQ(Heard(), "ended Zoë ; ");
  Type("lost");
  Press(Key::Enter);
  EXPECT_TRUE(field->IsFocused());
  EventSystem::Current()->SetSelected(nullptr);
  EXPECT_EQ(Heard(), "ended Zoë ; ");
}

TEST_F(InputFieldTest, ItsCaretIsSeenAsSoonAsItOpens) {
  // 35 frames of 0.02 let 0.7 go by, so the caret has to show at once whatever time the world has
  // reached.
  for (int i = 0; i < 35; ++i) Frame();
  field->Select();
  Frame();
  DrawList drawn;
  label->Owner().Find<TextCaret>()->Draw(drawn);
  EXPECT_FALSE(drawn.Vertices().empty());
}

TEST_F(InputFieldTest, TellsOnlyOfChanges) {
  field->SetText("Bo");
  field->SetText("Bo");
  field->SetTextSilently("Juno");
  EXPECT_EQ(Heard(), "changed Bo; ");
  EXPECT_EQ(label->Text(), "Juno");
  field->Select();
  field->Deactivate();
  // Closed but still selected, so the next Select() has to open it although the selection doesn't
  // change.
  EXPECT_EQ(EventSystem::Current()->Selected(), &field->Owner());
  field->Select();
  EXPECT_TRUE(field->IsFocused());
  // Switching an open field off ends its edit: the second "ended Juno; ", after the one from
  // Deactivate().
  field->Owner().SetActive(false);
  EXPECT_EQ(Heard(), "ended Juno; ended Juno; ");
  field->Owner().SetActive(true);
  field->SetInteractable(false);
  field->Select();
  EXPECT_FALSE(field->IsFocused());
}

TEST_F(InputFieldTest, KeysMoveSelectAndReplace) {
  field->SetText("one two three");
  field->Select();
  // "three" starts at 8; the next step, with Shift, goes to 4 and selects "two " with its blank.
  Press(Key::Left, {Key::LeftControl});
  EXPECT_EQ(field->CaretPosition(), 8u);
  Press(Key::Left, {Key::LeftControl, Key::LeftShift});
  EXPECT_EQ(field->SelectedText(), "two ");
  Press(Key::X, {Key::LeftControl});
  EXPECT_EQ(field->Text(), "one three");
  Press(Key::End);
  Press(Key::V, {Key::LeftControl});
  EXPECT_EQ(field->Text(), "one threetwo ");
  // Breaks at both ends are dropped and the one inside becomes a blank, which joins the blank
  // after "four": hence two before "five".
  SDL_SetClipboardText("\r\nfour \nfive\r\n");  // whole lines
  Press(Key::V, {Key::LeftControl});
  EXPECT_EQ(field->Text(), "one threetwo four  five");
  Press(Key::A, {Key::LeftControl});
  Type("1");
  Press(Key::Home);
  Press(Key::Delete);
  EXPECT_EQ(field->Text(), "");
}

TEST_F(InputFieldTest, APasswordIsNeitherShownNorCopied) {
  field->SetContent(InputField::ContentType::Password);
  field->SetCharacterLimit(4);
  field->Select();
  // The limit counts letters, not bytes: of five letters with two bytes each, four stay.
  Type("ключи");
  EXPECT_EQ(field->Text(), "ключ");
  EXPECT_EQ(label->Text(), "••••");
  SDL_SetClipboardText("");
  field->SelectAll();
  Press(Key::C, {Key::LeftControl});
  Press(Key::V, {Key::LeftControl});
  EXPECT_EQ(field->Text(), "ключ");
  // From a selection, Left goes to its start, so Delete takes the first letter.
  Press(Key::Left);
  Press(Key::Delete);
  EXPECT_EQ(field->Text(), "люч");
  field->SetContent(InputField::ContentType::Standard);
  EXPECT_EQ(label->Text(), "люч");
}

// A press places the caret, but not where nobody sees what he would add to.
TEST_F(InputFieldTest, APressLeavesAChosenPasswordChosen) {
  struct Case {
    InputField::ContentType content;
    const char* written;
  };
  // In plain text the press puts the caret before "secret", and the x is added there. In the
  // password the selection outlasts press and drag, so the x replaces it all.
  for (auto& one : {Case{InputField::ContentType::Password, "x"}, Case{InputField::ContentType::Standard, "xsecret"}}) {
    field->SetContent(one.content);
    field->SetText("secret");
    field->Select();
    field->SelectAll();
    Frame({MouseMoved{{1, 15}}, MouseButtonChanged{true}});
    Frame({MouseMoved{{2, 15}}});
    Frame({MouseButtonChanged{false}});
    Type("x");
    EXPECT_EQ(field->Text(), one.written);
  }
}

// As a chat does that writes smileys out.
TEST_F(InputFieldTest, AHandlerMayRewriteWhatIsTyped) {
  field->Select();
  Type("Hello end");
  field->SetCaretPosition(5);
  field->valueChanged.Subscribe(&listener, [this](const std::string& text) {
    auto at = text.find("(smile)");
    // SetText() below calls this handler again; with the smiley gone, the inner call ends here.
    if (at == std::string::npos) return;
    auto rewritten = text;
    rewritten.replace(at, 7, ":)");
    field->SetText(rewritten);
    // "Hello(smile) end" shrinks from 16 to 11, so the caret goes back by 5 and "!" lands behind
    // the smiley. Added before it subtracts, the unsigned sum stays above zero.
    field->SetCaretPosition(field->CaretPosition() + rewritten.size() - text.size());
  });
  Type("(smile)");
  Type("!");
  EXPECT_EQ(field->Text(), "Hello:)! end");
}

TEST_F(InputFieldTest, ALongTextFollowsItsCaret) {
  field->SetText("A text that is much longer than its field");
  Frame();
  auto width = [this] { return label->Layout().Stretches().front().width; };
  EXPECT_LT(width(), 100);  // an ellipsis stands for the rest
  field->Select();
  Frame();
  EXPECT_GT(width(), 200);
  auto caretX = [this] {
    // The layout knows places within the label only; ToWorld() adds how far the label was shifted
    // to keep the caret in view.
    return label->Transform().ToWorld(Vec3(label->Layout().CaretAt(field->CaretPosition()).x, 0, 0)).x;
  };
  EXPECT_NEAR(caretX(), 98, 0.1f);
  // The shifted label shows the text's end, so even a press at the left edge hits a letter far
  // into it.
  Frame({MouseMoved{{2, 15}}, MouseButtonChanged{true}});
  EXPECT_GT(field->CaretPosition(), 20u);
  Frame({MouseMoved{{60, 15}}});
  Frame({MouseButtonChanged{false}});
  EXPECT_FALSE(field->SelectedText().empty());
  Press(Key::Home);
  EXPECT_NEAR(caretX(), 0, 0.1f);
}

TEST_F(InputFieldTest, TheRichKindStepsOverTags) {
  auto& rich = Build<RichInputField, RichLabel>();
  rich.SetText("a<u>b</u>");
  rich.Select();
  // Positions count the source with its tags: b stands at 4, behind the opening tag. The next step
  // passes that tag and the a together.
  Press(Key::Left);
  EXPECT_EQ(rich.CaretPosition(), 4u);
  Press(Key::Left);
  EXPECT_EQ(rich.CaretPosition(), 0u);
}

}  // namespace
