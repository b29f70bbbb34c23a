#pragma once

#include <string_view>

namespace Tessivar {

class EmailFormatValidator {
 public:
  // Takes common addresses, quoted names and [1.2.3.4]; every part of a host's name has two characters at least.
  static bool IsValidEmail(std::string_view emailCandidate);
};

}  // namespace Tessivar
