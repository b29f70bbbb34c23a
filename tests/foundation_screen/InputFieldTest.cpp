/*
 * Drives a small form scene through taps and keys and checks two screen components: the input
 * field's end-of-edit behaviour and the button with a spinner. The fixture registers the component
 * types, points the asset folder at a temporary one and writes the scene there before it loads it,
 * in that order. The scene connects the field's editEnded to Chat, which collects what it is sent.
 */
#include <gtest/gtest.h>

#include "engine/scene/ComponentRegistry.h"
#include "engine/scene/DataFile.h"
#include "engine/scene/Fields.h"
#include "foundation/screen/ActivityIndicatorButton.h"
#include "foundation/screen/FoundationScreen.h"
#include "foundation/screen/ModifyInputFieldOnEndEditBehaviour.h"
#include "tests/support/AppDriver.h"
#include "tests/support/TestFolder.h"

using namespace Tessivar;

namespace {

class Chat : public Engine::Component {
 public:
  std::string heard;
  void OnSend(std::string text) { heard += text + ";"; }
  // Gives the method the name by which editEnded="chat.OnSend" in the scene finds it.
  void Describe(Engine::Fields& fields) override { fields("OnSend", &Chat::OnSend); }
};

struct FormTest : testing::Test {
  // Taken before the constructor body changes the folder, so the destructor can put it back.
  std::filesystem::path assets = Engine::AssetFolder();
  AppDriver driver{{}};
  TestFolder folder;

  FormTest() {
    Tessivar::RegisterFoundationScreen();
    Engine::ComponentRegistry::Add<Chat>();
    Engine::SetAssetFolder(folder.path);
    Engine::DataFile::ForgetAll();
    folder.Write("scenes/Form.xml", R"(<scene>
      <object name="Events"><EventSystem/></object>
      <object name="Canvas"><Canvas/>
        <object name="Chat" id="chat"><Chat/></object>
        <object name="Field" size="200 40"><Image/><InputField label="label" editEnded="chat.OnSend"/>
          <object name="Label" id="label" rect="stretch"><Label/></object>
        </object>
        <object name="Other" size="200 40" position="0 200"><Image/><Button/></object>
        <object name="Send"><ActivityIndicatorButton text="sendText" spinner="spinner"/>
          <object name="Text" id="sendText"/><object name="Spinner" id="spinner" active="false"/>
        </object>
      </object></scene>)");
    driver.Load("Form");
  }
  ~FormTest() override {
    Engine::SetAssetFolder(assets);
    Engine::DataFile::ForgetAll();
  }
};

TEST_F(FormTest, SendsAFieldsTextOnlyWhenThePlayerConfirmsIt) {
  auto& field = driver.Get<Engine::InputField>("Field");
  ModifyInputFieldOnEndEditBehaviour::ModifyBehaviour(field);
  // Modifying the same field twice must not send a text twice: the test ends with "sent;" and not
  // "sent;sent;".
  ModifyInputFieldOnEndEditBehaviour::ModifyBehaviour(field);
  driver.Tap("Field");
  driver.Type("left");
  // Ends the editing by a tap elsewhere, which isn't a confirmation, so "left" never gets to the
  // chat.
  driver.Tap("Other");
  auto& chat = *driver.World().Find<Chat>();
  EXPECT_EQ(chat.heard, "");
  field.SetText("sent");
  driver.Tap("Field");
  driver.Press("Enter");
  EXPECT_EQ(chat.heard, "sent;");
}

TEST_F(FormTest, ShowsThatAButtonsWorkIsUnderWay) {
  auto& button = *driver.World().Find<ActivityIndicatorButton>();
  // Waiting comes first because the spinner starts out inactive in the scene; the second round
  // then checks a real change back.
  for (bool isWaiting : {true, false}) {
    button.SetWaiting(isWaiting);
    EXPECT_EQ(button.Owner().FindChild("Spinner")->IsActive(), isWaiting);
    EXPECT_EQ(button.Owner().FindChild("Text")->IsActive(), !isWaiting);
  }
}

}  // namespace
