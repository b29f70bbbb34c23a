#include "foundation/XliffUtility.h"

#include <pugixml.hpp>

#include "engine/platform/Files.h"
#include "foundation/LanguageHelper.h"
#include "foundation/QlorLogger.h"

namespace QuenlorNet::Foundation {

using Language = LocalizationManager::Language;

Language XliffUtility::GetXliffTargetLangFromXml(const std::string& xml) {
  pugi::xml_document document;
  auto result = document.load_buffer(xml.data(), xml.size());
  if (!result) {
    Utils::QlorLogger::Error("XliffUtility", [&] {
      return std::string("A translation table is no valid XML: ") + result.description() + ", near \"" +
             xml.substr(std::min<size_t>(result.offset, xml.size()), 40) + "\"";
    });
    return Language::unknown;
  }
  auto file = document.find_node([](auto& node) { return std::string_view(node.name()) == "file"; });
  return LanguageHelper::LanguageFromXsdLanguage(file.attribute("target-language").value());
}

Language XliffUtility::GetXliffTargetLang(const std::string& xliffFilePath) {
  return GetXliffTargetLangFromXml(Engine::Files::Read(xliffFilePath).value_or(""));
}

}  // namespace QuenlorNet::Foundation
