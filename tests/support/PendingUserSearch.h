/*
 * Replaces the application's factory for user searches with one that hands out a single shared
 * search, which just keeps its completion. A test waits for IsAsked and then calls FindNobody,
 * which needs that completion.
 */
#pragma once

#include "foundation/CoreApplication.h"
#include "foundation/UserSearch.h"

// While it lives, searches for users get no answer until the test gives one.
struct PendingUserSearch {
  struct Search : Tessivar::UserSearch {
    Completion onCompletion;
    void Execute(Completion completion) override { onCompletion = std::move(completion); }
    void Abort() override {}
  };
  std::shared_ptr<Search> search = std::make_shared<Search>();

  PendingUserSearch() {
    // The lambda holds a share of the search, not a pointer to this object.
    _old = std::exchange(Factory(), [search = search](auto&, int32_t) { return search; });
  }
  ~PendingUserSearch() { Factory() = _old; }
  bool IsAsked() const { return search->onCompletion != nullptr; }
  void FindNobody() { search->onCompletion(nullptr); }

 private:
  static auto Factory() -> decltype(Tessivar::CoreApplication::Factories().userSearch)& {
    return Tessivar::CoreApplication::Factories().userSearch;
  }
  std::remove_reference_t<decltype(Tessivar::CoreApplication::Factories().userSearch)> _old;
};
