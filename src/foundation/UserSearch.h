#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace Tessivar {

// Finds users by their account ids, page by page. The web services implement it.
class UserSearch {
 public:
  struct User {
    int32_t userId = 0;
    std::string avatar;  // the address of the picture
  };
  struct Page;
  using Completion = std::function<void(const Page*)>;  // none: the search failed
  struct Page {
    std::vector<User> elements;
    std::function<void(Completion)> next;  // fetches the next page; none on the last one
  };

  virtual ~UserSearch() = default;
  virtual void Execute(Completion onCompletion) = 0;
  virtual void Abort() = 0;

  using Factory = std::function<std::shared_ptr<UserSearch>(const std::vector<int32_t>& userIds, int32_t pageSize)>;
};

}  // namespace Tessivar
