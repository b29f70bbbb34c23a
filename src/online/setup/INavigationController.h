#pragma once

#include <string>
#include <vector>

namespace Tessivar {

// A screen with several places in it, each reached by the name of an action.
class INavigationController {
 public:
  virtual ~INavigationController() = default;
  virtual std::vector<std::string> AllowedActions() const = 0;
  virtual void PerformBackAction(bool animated) = 0;
  virtual void PerformNavigationAction(const std::string& action, bool animated) = 0;
};

}  // namespace Tessivar
