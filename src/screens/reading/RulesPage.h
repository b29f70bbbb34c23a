#pragma once

#include <optional>
#include <string>

namespace Tessivar {

// A page as it is written:
//
//   <page>
//     <link action="previous" type="textasset">chapter-aim</link>
//     <link action="next" type="textasset">chapter-deal</link>
//     <content><![CDATA[The cards have three colours: <sprite name=anchor> ...]]></content>
//   </page>
struct RulesPage {
  struct Link {
    enum class Kind { Unchanged, TextAsset, File };  // without a type the button does what it did before
    Kind kind = Kind::Unchanged;
    std::string target;
  };
  std::optional<Link> previous, next;
  std::string content;

  // None, with an error in the log, when it is no XML, has two links of one kind or not exactly one content.
  static std::optional<RulesPage> Parse(const std::string& xml, const std::string& name);
};

}  // namespace Tessivar
