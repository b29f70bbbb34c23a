/*
 * Parses a page with pugixml, collects its links and contents wherever they stand in the tree, and
 * checks their number before it builds the result. Every refusal goes through one helper, which
 * logs the reason and gives back none.
 */
#include "screens/reading/RulesPage.h"

#include <functional>
#include <pugixml.hpp>
#include <string_view>
#include <vector>

#include "foundation/QlorLogger.h"

namespace Tessivar {

namespace {

// Everything written inside, without its elements' own marks.
std::string TextIn(const pugi::xml_node& node) {
  // In pugixml an element has no value of its own, while text and CDATA nodes do, so the recursion
  // joins the pieces in document order.
  std::string text = node.value();
  for (auto& child : node) text += TextIn(child);
  return text;
}

std::vector<pugi::xml_node> FindAll(pugi::xml_node root, const std::function<bool(const pugi::xml_node&)>& isWanted) {
  struct Walk : pugi::xml_tree_walker {
    std::function<bool(const pugi::xml_node&)> isWanted;
    std::vector<pugi::xml_node> found;
    bool for_each(pugi::xml_node& node) override {
      if (isWanted(node)) found.push_back(node);
      // False would end the whole walk and not just skip this node's children.
      return true;
    }
  } walk;
  walk.isWanted = isWanted;
  root.traverse(walk);
  return walk.found;
}

std::vector<pugi::xml_node> FindLinks(const pugi::xml_document& document, std::string_view action) {
  return FindAll(document, [action](auto& node) {
    // A missing attribute reads as an empty string in pugixml, so a link without an action matches
    // neither direction.
    return std::string_view(node.name()) == "link" && node.attribute("action").value() == action;
  });
}

std::optional<RulesPage::Link> ReadLink(const std::vector<pugi::xml_node>& links) {
  using Kind = RulesPage::Link::Kind;
  if (links.empty()) return std::nullopt;
  auto type = links[0].attribute("type");
  // Any type other than "textasset" is taken as a file, even a misspelt one.
  auto kind = !type ? Kind::Unchanged : type.value() == std::string_view("textasset") ? Kind::TextAsset : Kind::File;
  return RulesPage::Link{kind, TextIn(links[0])};
}

}  // namespace

std::optional<RulesPage> RulesPage::Parse(const std::string& xml, const std::string& name) {
  auto refuse = [&name](const std::string& reason) {
    QlorLogger::Error("RulesDisplayerManager", "The page " + name + " can't be shown: " + reason);
    return std::nullopt;
  };
  // The nodes found below are only handles into this document, so their text is copied out before
  // it goes away.
  pugi::xml_document document;
  auto result = document.load_buffer(xml.data(), xml.size());
  if (!result) return refuse(result.description());
  auto previous = FindLinks(document, "previous"), next = FindLinks(document, "next");
  auto contents = FindAll(document, [](auto& node) { return std::string_view(node.name()) == "content"; });
  // No link at all is allowed: ReadLink turns it into none, which disables the button.
  if (previous.size() > 1 || next.size() > 1) return refuse("it has two links of one kind");
  if (contents.size() != 1) return refuse("it needs exactly one content");
  return RulesPage{ReadLink(previous), ReadLink(next), TextIn(contents[0])};
}

}  // namespace Tessivar
