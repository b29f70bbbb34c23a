/*
 * Finds a translation table's language by parsing the XML and reading the target-language
 * attribute of its "file" element. Text that does not parse is logged with its line and gives
 * unknown.
 */
#include "foundation/XliffUtility.h"

#include <fmt/format.h>

#include <algorithm>
#include <pugixml.hpp>

#include "engine/platform/Files.h"
#include "foundation/LanguageHelper.h"
#include "foundation/QlorLogger.h"

namespace Tessivar {

using Language = LocalizationManager::Language;

Language XliffUtility::GetXliffTargetLangFromXml(const std::string& xml, const std::string& name) {
  pugi::xml_document document;
  auto result = document.load_buffer(xml.data(), xml.size());
  if (!result) {
    QlorLogger::Error("XliffUtility", [&] {
      auto end = xml.begin() + std::clamp<ptrdiff_t>(result.offset, 0, static_cast<ptrdiff_t>(xml.size()));
      return fmt::format("The translation table {}:{} is no valid XML: {}", name,
                         1 + std::count(xml.begin(), end, '\n'), result.description());
    });
    return Language::unknown;
  }
  // Takes the first such element at any depth. If there is none, pugixml gives a null node, whose
  // attribute reads as an empty string, so no check is needed before the next line.
  auto file = document.find_node([](auto& node) { return std::string_view(node.name()) == "file"; });
  return LanguageHelper::LanguageFromXsdLanguage(file.attribute("target-language").value());
}

Language XliffUtility::GetXliffTargetLang(const std::string& xliffFilePath) {
  // A file that can't be read is handled as empty text.
  return GetXliffTargetLangFromXml(Engine::Files::Read(xliffFilePath).value_or(""), xliffFilePath);
}

}  // namespace Tessivar
