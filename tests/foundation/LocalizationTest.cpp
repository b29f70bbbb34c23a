/*
 * Checks the translation tables and the manager that chooses a language and looks texts up in
 * them. Tables are small XLIFF documents, written to a test folder or passed as strings; the saved
 * language and the device's are set before Init, which decides between them. Other tests parse,
 * edit, save, export and merge tables without a manager, and the last one compares the texts that
 * ship with the program. The store, the asset folder and the device are shared by the whole
 * process, so the fixture replaces and restores them.
 */
#include <gtest/gtest.h>

#include <map>
#include <set>

#include "engine/platform/Device.h"
#include "engine/scene/DataFile.h"
#include "foundation/AuthoringTool.h"
#include "foundation/KeyValueStore.h"
#include "foundation/LanguageHelper.h"
#include "foundation/LocalizationDataModel.h"
#include "foundation/NonPersistentKeyValueStore.h"
#include "foundation/XliffUtility.h"
#include "tests/support/LogCapture.h"
#include "tests/support/TestFolder.h"

using namespace Tessivar;
using Language = LocalizationManager::Language;
using testing::ElementsAre;
using testing::Pair;

namespace {

// Nothing is escaped, so the units have to be well-formed XML already.
std::string Table(const std::string& language, const std::string& units) {
  return R"(<?xml version="1.0"?><xliff xmlns="urn:x" version="1.2"><file target-language=")" + language +
         R"("><body>)" + units + "</body></file></xliff>";
}

// With a language tag, and more attributes after it if need be.
std::string Unit(const std::string& key, const std::string& text, const std::string& language) {
  // The language argument brings its own closing quote, which is what lets a caller put a state
  // attribute behind it.
  return "<trans-unit id=\"1\"><source>" + key + "</source><target xml:lang=\"" + language + ">" + text +
         "</target></trans-unit>";
}
std::string French(const std::string& key, const std::string& text) { return Unit(key, text, "fr-FR\""); }

struct Listener : Engine::Entity {
  std::string heard;
  void OnInitialized() { heard += "initialized "; }
  // Records what the manager says during the call, so the new language must be in place before
  // anybody is told.
  void OnLanguage(LocalizationManager& manager) { heard += Engine::NameOf(manager.CurrentLanguage()) + " "; }
};

struct LocalizationTest : testing::Test {
  LogCapture log;
  TestFolder folder;
  std::filesystem::path assets = Engine::AssetFolder();
  Engine::Device device = Engine::Device::Current();

  LocalizationTest() {
    // A new store for each test, so that no saved language carries over.
    KeyValueStore::SetInstance(std::make_shared<NonPersistentKeyValueStore>());
    Engine::SetAssetFolder(folder.path);
  }
  ~LocalizationTest() override {
    KeyValueStore::ResetInstance();
    Engine::SetAssetFolder(assets);
    Engine::Device::Pretend(device);
  }

  // The file name does not decide the language; the target-language inside does, which is why two
  // French tables can lie side by side.
  void Write(const std::string& name, const std::string& text) const {
    folder.Write("texts/Localization/" + name + ".xliff", text);
  }
  void SpeakOnDevice(const std::string& language) const {
    auto other = device;
    other.language = language;
    Engine::Device::Pretend(other);
  }
};

TEST_F(LocalizationTest, StartsInTheSavedLanguageElseTheDevicesElseEnglish) {
  // An empty saved language counts as none, and the device decides. A saved one that cannot be
  // read leads to English, not to the device's French.
  struct {
    const char *saved, *device;
    Language expected;
  } cases[] = {{"", "French", Language::fr_FR},  // whatever the application supports
               {"", "Polish", Language::en_US},  //
               {"de_DE", "French", Language::de_DE},
               {"xx_YY", "French", Language::en_US}};
  for (auto& test : cases) {
    KeyValueStore::SetString("CurrentLanguage", test.saved);
    SpeakOnDevice(test.device);
    LocalizationManager manager({Language::en_US});
    EXPECT_EQ(manager.CurrentLanguage(), Language::en_US);
    manager.Init();
    EXPECT_EQ(manager.CurrentLanguage(), test.expected) << test.saved << test.device;
  }
}

TEST_F(LocalizationTest, ChangesLanguageAndTellsEverybody) {
  Write("en", Table("en-US", Unit("Hello", "Hello!", "en-US\"")));
  Write("fr", Table("fr-FR", French("Hello", "Bonjour !") + French("Empty", "")));
  // Never closed, so it cannot be parsed; the tables beside it must load all the same.
  Write("broken", "<xliff><file target-language=\"fr-FR\">");
  Listener listener;
  LocalizationManager manager({Language::fr_FR});
  manager.LocalizationManagerInitializedEvent.Subscribe(&listener, &Listener::OnInitialized);
  manager.OnLanguageChanged.Subscribe(&listener, &Listener::OnLanguage);
  // Before Init no table is in use, so the key itself comes back.
  EXPECT_EQ(manager.GetLocalizedText("Hello"), "Hello");
  SpeakOnDevice("English");
  manager.Init();
  EXPECT_EQ(manager.GetLocalizedText("Hello"), "Hello!");
  manager.SetCurrentLanguage(Language::fr_FR);
  EXPECT_EQ(manager.GetLocalizedText("Hello"), "Bonjour !");
  // An empty translation is still a translation and gives an empty text, whereas a missing one
  // gives the key and a log line.
  EXPECT_EQ(manager.GetLocalizedText("Empty"), "");
  EXPECT_EQ(manager.GetLocalizedText("Missing"), "Missing");
  EXPECT_TRUE(log.Has("The key: \"Missing\" is not defined in the .xliff file"));
  EXPECT_EQ(KeyValueStore::GetString("CurrentLanguage", ""), "fr_FR");
  // German is neither among the supported languages nor in a table, so the manager goes to English
  // and tells that.
  manager.SetCurrentLanguage(Language::de_DE);
  EXPECT_EQ(manager.CurrentLanguageCode(), "en");
  EXPECT_EQ(listener.heard, "initialized en_US fr_FR en_US ");
}

TEST_F(LocalizationTest, LetsEnglishStandInForALanguageWithoutTables) {
  KeyValueStore::SetString("CurrentLanguage", "fr_FR");
  Write("en", Table("en-US", Unit("Hello", "Hello!", "en-US\"")));
  LocalizationManager manager({});
  manager.Init();
  EXPECT_EQ(manager.GetLocalizedText("Hello"), "Hello!");
  // French stays the current language although the texts are English, and the check below lets
  // callers notice the difference.
  EXPECT_EQ(manager.CurrentLanguageCode(), "fr");
  EXPECT_FALSE(manager.HasTranslationInCurrentLanguage("Hello"));
}

TEST_F(LocalizationTest, PrefersTheFirstOfSeveralTables) {
  KeyValueStore::SetString("CurrentLanguage", "fr_FR");
  // Both tables have k: the first keeps its text, the repeat is logged, and keys found only in the
  // second are still added.
  Write("a", Table("fr-FR", French("k", "first") + French("a", "a")));
  Write("b", Table("fr-FR", French("k", "second") + French("b", "b")));
  LocalizationManager manager({});
  manager.Init();
  EXPECT_EQ(manager.GetLocalizedText("k"), "first");
  EXPECT_TRUE(manager.HasTranslationInCurrentLanguage("b"));
  EXPECT_TRUE(log.Has("[Warning][LocalizationManager] k"));
}

TEST_F(LocalizationTest, UnderstandsLanguageCodesFromOutside) {
  // Two letters or the form with an underscore are understood here; the hyphen and three letters
  // fall back to English.
  std::pair<const char*, Language> cases[] = {{"zh", Language::zh_CN},    {"fr_FR", Language::fr_FR},
                                              {"fr-FR", Language::en_US}, {"fra", Language::en_US},
                                              {"un", Language::unknown},  {"", Language::en_US}};
  for (auto& [code, language] : cases) EXPECT_EQ(LocalizationManager::GetLanguageFromString(code), language) << code;
  EXPECT_EQ(LanguageHelper::LanguageFromXsdLanguage("zh-CHS"), Language::zh_CHS);
  // This helper reads the hyphenated form and answers unknown, where the manager would fall back
  // to English.
  EXPECT_EQ(LanguageHelper::LanguageFromXsdLanguage("pt-BR"), Language::unknown);
  // The older code for Hebrew, not "he".
  EXPECT_EQ(Utils::LanguageHelper::Get2LetterISOCodeFromSystemLanguage("Hebrew"), "iw");
  EXPECT_EQ(Utils::LanguageHelper::Get2LetterISOCodeFromSystemLanguage("Chinese (Simplified)"), "en");
}

TEST_F(LocalizationTest, LeavesOutUnitsThatCannotBeUsed) {
  // Nine units give four keys. Left out are the two marked as English, the one without a target,
  // the one without a language and the first "twice", whose text is replaced by the later one.
  // "review" stays, because its target is in the table's language.
  std::string units = French("good", "a <g>b</g><![CDATA[ <c>]]>") +
                      Unit("review", "r", "fr-FR\" state=\"needs-translation\"") +
                      Unit("waiting", "w", "en-US\" state=\"needs-translation\"") + Unit("other", "o", "en-US\"") +
                      "<trans-unit><source>untranslated</source></trans-unit>" +
                      "<trans-unit><source>no language</source><target>x</target></trans-unit>" + French("twice", "1") +
                      French("last", "l") + French("twice", "2");
  auto model = LocalizationDataModel::CreateModelFromString(Table("fr-FR", units));
  // The text joins what is inside nested tags and CDATA: "a ", "b" and " <c>".
  EXPECT_THAT(model->KeyToTranslation(),
              ElementsAre(Pair("good", "a b <c>"), Pair("last", "l"), Pair("review", "r"), Pair("twice", "2")));
  EXPECT_EQ(log.Count("[Warning]"), 5);
  EXPECT_EQ(LocalizationDataModel::CreateModelFromString(Table("pt-BR", "")), nullptr);
  EXPECT_TRUE(log.Has("target-language pt-BR is not supported. Unable to use this file: "));

  // For an authoring tool a parse gives five entries instead of four, and "waiting" is listed as
  // needing a translation. The flag is global, so it is switched back at the end.
  Tessivar::SetIsAuthoringTool(true);
  EXPECT_EQ(model->Parse().size(), 5u);
  EXPECT_THAT(model->KeyNeedingTranslation(), ElementsAre("waiting"));
  Tessivar::SetIsAuthoringTool(false);
}

TEST_F(LocalizationTest, EditsTables) {
  auto path = folder
                  .Write("t.xliff", Table("fr-FR", French("b", "B") + French("c", "C") + French("a", "A") +
                                                       "<trans-unit><source>new</source></trans-unit>"))
                  .string();
  auto model = LocalizationDataModel::CreateModelFromTextFile(path);
  // The unit has a source but no target, so it can be filled in once. A second attempt is refused,
  // as is a language other than the table's.
  EXPECT_TRUE(model->AddTranslation(Language::fr_FR, "new", "N"));
  EXPECT_FALSE(model->AddTranslation(Language::fr_FR, "new", "N"));
  EXPECT_FALSE(model->AddTranslation(Language::en_US, "x", "N"));
  EXPECT_TRUE(model->UpdateTargetLangTranslation(Language::fr_FR, "a", "A2"));
  EXPECT_FALSE(model->UpdateKey("a", "b"));  // both texts would have one key
  EXPECT_TRUE(model->UpdateKey("a", "d"));
  EXPECT_TRUE(model->RemoveTranslation("c"));
  EXPECT_FALSE(model->RemoveTranslation("c"));
  // After the edits the order is b, d, new; this makes it d, b, new.
  model->MoveKeyDown("b");
  model->SaveModification();
  auto saved = LocalizationDataModel::CreateModelFromTextFile(path);
  EXPECT_EQ(saved->KeyToTranslation(), model->KeyToTranslation());
  std::string text = *Engine::Files::Read(path);
  // Comparing the maps says nothing about order, so the places of the keys are looked up in the
  // saved text.
  EXPECT_LT(text.find(">d<"), text.find(">b<"));
  model->SortKeys();
  // Sorted, b is at index 0 of three, so there is no place above it; the move is logged and
  // changes nothing.
  model->MoveKeyUp("b");
  EXPECT_TRUE(log.Has("Index out of bounds sourceIdx: 0 destinationIdx: -1 [0..2]"));
  model->SaveModification();
  text = *Engine::Files::Read(path);
  EXPECT_LT(text.find(">b<"), text.find(">d<"));

  auto exported = (folder.path / "de.xliff").string();
  model->ExportFile(exported, Language::de_DE, {{"b", "Be"}});
  EXPECT_THAT(LocalizationDataModel::CreateModelFromTextFile(exported)->KeyToTranslation(),
              testing::Contains(Pair("b", "Be")));
  // Tables of two different languages cannot be merged.
  EXPECT_EQ(LocalizationDataModel::CreateModelByMerging2Files(path, exported), nullptr);
  auto older = folder.Write("old.xliff", Table("fr-FR", French("b", "old") + French("gone", "G"))).string();
  // The first file wins where both have a key, so b stays "B", while "gone" is taken over from the
  // second.
  EXPECT_THAT(LocalizationDataModel::CreateModelByMerging2Files(path, older)->KeyToTranslation(),
              testing::IsSupersetOf({Pair("b", "B"), Pair("gone", "G")}));
}

// Every text in both languages, with the same places for values.
TEST(ShippedTexts, AreCompleteInEnglishAndFrench) {
  LogCapture log;
  // For each language, every key with the values its text asks for.
  std::map<Language, std::map<std::string, std::string>> places;
  for (auto& asset : TextAsset::LoadAll("Localization")) {
    auto model = LocalizationDataModel::CreateModelFromTextAsset(asset);
    ASSERT_TRUE(model) << asset.name;
    for (auto& [key, text] : model->KeyToTranslation()) {
      std::set<std::string> found;
      // Cuts out each part in braces: in "Hi {0}" the brace opens at 3 and closes at 5, which
      // gives three characters. A set ignores order and repeats, so a translation may move its
      // values about.
      for (size_t open = text.find('{'); open != text.npos; open = text.find('{', open + 1)) {
        found.insert(text.substr(open, text.find('}', open) + 1 - open));
      }
      // Fails when a key comes up twice in one language, even in different tables.
      EXPECT_TRUE(places[model->TargetLanguage()].emplace(key, testing::PrintToString(found)).second) << key;
    }
  }
  EXPECT_EQ(places.size(), 2u);
  // Equal maps mean the same keys in both languages and the same values for each key.
  EXPECT_EQ(places[Language::en_US], places[Language::fr_FR]);
  EXPECT_FALSE(log.Has("[Warning]") || log.Has("[Error]"));
}

}  // namespace
