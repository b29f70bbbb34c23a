/*
 * Loads the assets through the engine's own readers and fails on what is broken, missing or left
 * untranslated. The helpers at the top list files, gather the translations by language and search
 * a built tree for labels, keys and literal texts; the tests combine them. Sounds are checked byte
 * by byte and the rules book by following its links, while scenes and templates are really built.
 * That last check needs the application composed first, and it reads the captured log at its end,
 * as some faults show up there and not in a return value.
 */
#include <gtest/gtest.h>

#include <cstring>
#include <regex>
#include <set>

#include "app/Compose.h"
#include "engine/drawing/SpriteLibrary.h"
#include "engine/platform/Files.h"
#include "engine/scene/DataAsset.h"
#include "engine/scene/TemplateBuilder.h"
#include "engine/text/InputField.h"
#include "engine/text/Label.h"
#include "engine/text/TaggedText.h"
#include "engine/widgets/Dropdown.h"
#include "engine/window/Application.h"
#include "foundation/LocalizationDataModel.h"
#include "foundation/screen/LocalizedText.h"
#include "rules/PlayerDescriptor.h"
#include "screens/reading/RulesPage.h"
#include "tests/support/LogCapture.h"
#include "tests/support/TestFolder.h"

using namespace Engine;
using namespace Tessivar;

namespace {

// Names of the data files below a folder of the assets, as the engine names them.
std::vector<std::string> FilesIn(const char* folder) {
  std::vector<std::string> names;
  auto root = AssetFolder() / folder;
  // The iterator would throw on a folder that isn't there, so a missing one counts as empty.
  if (!std::filesystem::exists(root)) return names;
  for (auto& entry : std::filesystem::recursive_directory_iterator(root)) {
    if (entry.path().extension() != ".xml") continue;
    // With "scenes" as the root, scenes/a/B.xml becomes "a/B", with forward slashes on every
    // platform.
    names.push_back(entry.path().lexically_relative(root).replace_extension().generic_string());
  }
  return names;
}

// Fonts are looked for only when a label is drawn.
void FindFonts(const Object& root) {
  // The result is dropped, for the lookup itself is what counts: a font that can't be found is
  // left to the log.
  for (auto* label : root.FindAllInChildren<Label>(true)) Font::Named(label->FontName());
}

using Texts = std::map<LocalizationManager::Language, LocalizationDataModel::Translations>;

// Merges the tables of all files into one per language. A key that is already there keeps its
// first translation, so the order of loading decides between duplicates.
Texts AllTexts() {
  Texts texts;
  for (auto& file : TextAsset::LoadAll("Localization/")) {
    auto table = LocalizationDataModel::CreateModelFromTextAsset(file);
    EXPECT_TRUE(table) << file.name;
    // A file that can't be read has failed the test by now; skipping it lets the others still be
    // checked.
    if (table) texts[table->TargetLanguage()].merge(table->KeyToTranslation());
  }
  EXPECT_EQ(texts.size(), 2u);  // English and French
  return texts;
}

// Each key has to be in the table of each language, so one that was translated only once fails for
// the other. An empty key passes.
void FindTexts(const Object& root, const Texts& texts, const std::string& name) {
  for (auto* text : root.FindAllInChildren<LocalizedText>(true)) {
    for (auto& [language, translations] : texts) {
      EXPECT_TRUE(text->Key().empty() || translations.contains(text->Key()))
          << name << ": " << text->Key() << " " << NameOf(language);
    }
  }
}

// What a tree shows as it stands in its files.
std::vector<std::string> FindLiterals(const Object& root) {
  // Labels, input fields and the options of dropdowns are gathered alike, so the caller needs no
  // case for each kind.
  std::vector<std::string> literals;
  for (auto* label : root.FindAllInChildren<Label>(true)) literals.push_back(label->Text());
  for (auto* field : root.FindAllInChildren<InputField>(true)) literals.push_back(field->Text());
  for (auto* dropdown : root.FindAllInChildren<Dropdown>(true)) {
    for (auto& option : dropdown->Options()) literals.push_back(option.text);
  }
  return literals;
}

// Words belong into the tables of texts, where each language has its own. The gallery and the sandbox are for us.
void ExpectTranslated(const Object& root, const std::string& name) {
  if (name == "Gallery" || name.ends_with("Test")) return;
  // Tags go first, so that their own letters don't count: "<b>12</b>" leaves "12" and passes,
  // "<b>Go</b>" leaves "Go" and fails.
  const std::regex tag("<[^>]*>"), letter("[A-Za-z]");
  for (auto& literal : FindLiterals(root)) {
    EXPECT_FALSE(std::regex_search(std::regex_replace(literal, tag, ""), letter))
        << name << ": \"" << literal << "\" needs a key, in a LocalizedText";
  }
  for (auto* text : root.FindAllInChildren<LocalizedText>(true)) {
    auto* label = text->Owner().Find<Label>();
    // The assertion leaves this helper alone, before the label is used below; the calling test
    // goes on with its next tree.
    ASSERT_TRUE(label) << name << ": a LocalizedText without a label on " << text->Owner().Name();
    EXPECT_TRUE(text->Key().empty() || label->Text().empty())
        << name << ": \"" << label->Text() << "\" is never seen, for " << text->Key() << " takes its place";
  }
}

// The check sum of an Ogg page, counted with its own place for it empty.
uint32_t OggSum(std::string page) {
  // The page came by value, so the caller's bytes stay as they are. It must have at least 22
  // bytes, or replace throws; IsWholeSound makes sure of that.
  page.replace(22, 4, 4, '\0');
  uint32_t sum = 0;
  for (unsigned char byte : page) {
    // Bits enter from the top, without any inversion at the start or end. A lone byte 1 becomes
    // 0x01000000, reaches 0x80000000 after seven shifts, and the eighth pushes that bit out and
    // leaves 0x04c11db7.
    sum ^= uint32_t{byte} << 24;
    for (int bit = 0; bit < 8; ++bit) sum = sum << 1 ^ (sum >> 31 ? 0x04c11db7 : 0);
  }
  return sum;
}

// From its first page to the one that is marked as the last.
bool IsWholeSound(const std::string& file) {
  constexpr size_t kHead = 27;
  // Stays false for an empty file, which therefore isn't whole.
  bool isLast = false;
  for (size_t at = 0; at < file.size();) {
    // Anything after the last page fails, too. The check of the length comes before bytes 22 to 26
    // of the head are read.
    if (isLast || file.compare(at, 4, "OggS") != 0 || at + kHead > file.size()) return false;
    // Byte 26 tells how many length bytes follow the head, and their sum is the size of the body.
    // Two of them, 255 and 10, give 27 + 2 + 255 + 10 = 294. The end of the loop is fixed before
    // size grows, and stays within a file that was cut short.
    size_t size = kHead + static_cast<uint8_t>(file[at + 26]);
    for (size_t i = at + kHead, end = std::min(at + size, file.size()); i < end; ++i)
      size += static_cast<uint8_t>(file[i]);
    uint32_t sum = 0;
    std::memcpy(&sum, &file[at + 22], sizeof sum);
    // The size is compared first, since substr would quietly return a shorter page.
    if (at + size > file.size() || OggSum(file.substr(at, size)) != sum) return false;
    isLast = file[at + 5] & 4;
    at += size;
  }
  // A file cut exactly between two pages has only good sums, but no page marked as the last.
  return isLast;
}

TEST(AssetsTest, EverySoundIsWhole) {
  for (auto& entry : std::filesystem::directory_iterator(AssetFolder() / "sounds")) {
    // A file that can't be read turns into an empty one and fails.
    EXPECT_TRUE(IsWholeSound(Files::Read(entry.path()).value_or(""))) << entry.path();
  }
}

// Code puts the keys of their names together.
TEST(AssetsTest, EveryKindOfPlayerHasNames) {
  using Type = RulesEngine::PlayerDescriptor::PlayerType;
  for (auto& [language, translations] : AllTexts()) {
    for (auto type : {Type::Unknown, Type::Human, Type::PublicRandom, Type::HiddenRandom, Type::Buffalo, Type::Rabbit,
                      Type::Tiger, Type::Tutorial}) {
      // The tutorial has no name for seat 0, so each language needs 7 * 4 + 3 = 31 keys.
      for (int seat = type == Type::Tutorial ? 1 : 0; seat < 4; ++seat) {
        auto key = "Nickname." + NameOf(type) + "." + std::to_string(seat);
        EXPECT_TRUE(translations.contains(key)) << key << " " << NameOf(language);
      }
    }
  }
}

// A misspelt tag, or one for a picture that isn't there, is shown as it stands.
TaggedText ReadTags(const std::string& text, const std::string& name) {
  // Tags that were understood are gone from the characters, so whatever still looks like one
  // wasn't. "a < b" passes, as no letter follows the bracket.
  auto read = TaggedText::Read(text, [](std::string_view sprite) { return SpriteLibrary::Shared().Find(sprite); });
  EXPECT_FALSE(std::regex_search(read.characters, std::regex("</?[a-z]"))) << name << ": " << read.characters;
  return read;
}

// Everything that a reader gets to from the summary, in one language.
std::set<std::string> ReadRulesBook(const std::string& language) {
  std::set<std::string> found{"summary"};
  // Names are put into found when they are queued, not when they are read. Pages that link back to
  // each other are thus read once, and the loop ends.
  for (std::vector<std::string> toRead{"summary"}; !toRead.empty();) {
    auto name = toRead.back() + "-" + language;
    toRead.pop_back();
    auto file = TextAsset::Load("Rules/" + name);
    EXPECT_TRUE(file) << name;
    auto page = RulesPage::Parse(file ? file->text : "", name);
    if (!page) continue;
    auto links = ReadTags(page->content, name).links;
    // The neighbours count as links, so a page that is reached just by turning pages is found as
    // well.
    for (auto& link : {page->previous, page->next}) {
      if (link) links.push_back(link->target);
    }
    for (auto& link : links) {
      if (!link.starts_with("https://") && found.insert(link).second) toRead.push_back(link);
    }
  }
  return found;
}

TEST(AssetsTest, TheRulesBookIsWholeInBothLanguages) {
  auto pages = ReadRulesBook("en_US");
  // Without this, two books that both stop at the summary would count as equal.
  EXPECT_GT(pages.size(), 5u);
  // The names carry no language, so the sets differ as soon as one book links to a page that the
  // other doesn't.
  EXPECT_EQ(pages, ReadRulesBook("fr_FR"));
}

TEST(AssetsTest, CreditsAndTermsAreThereInBothLanguages) {
  for (auto* name : {"Credit-en_US", "Credit-fr_FR", "TermsOfService-en_US", "TermsOfService-fr_FR"}) {
    auto text = TextAsset::Load(std::string("Credits/") + name);
    ASSERT_TRUE(text) << name;
    ReadTags(text->text, name);
  }
}

// Whatever is misspelt or missing in them is reported with its file and line.
TEST(AssetsTest, EveryFileNamesOnlyWhatThereIs) {
  TestFolder folder;
  Application application;
  Tessivar::Compose();
  // Listens from here on, after the setup and before the first asset is loaded.
  LogCapture log;
  auto texts = AllTexts();
  for (auto& name : FilesIn("scenes")) {
    auto roots = TemplateBuilder::BuildScene("scenes/" + name);
    EXPECT_FALSE(roots.empty()) << name;
    for (auto& root : roots) {
      FindFonts(*root);
      FindTexts(*root, texts, name);
      ExpectTranslated(*root, name);
    }
  }
  for (auto& name : FilesIn("templates")) {
    auto root = TemplateBuilder::Build("templates/" + name);
    EXPECT_TRUE(root) << name;
    if (!root) continue;
    FindFonts(*root);
    FindTexts(*root, texts, name);
    ExpectTranslated(*root, name);
  }
  for (auto& name : FilesIn("data")) EXPECT_TRUE(DataAsset::Load<DataAsset>(name)) << name;

  // Comparing the text itself, not just whether there is any, prints the messages when it fails.
  EXPECT_EQ(log.Errors(), "");
}

}  // namespace
