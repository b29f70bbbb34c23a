#pragma once

#include <vector>

#include "webservices/BaseEndpoint.h"

namespace Tessivar {

// The complete addresses of a reply's other pages; empty where there is none.
struct Links {
  std::string first, last, next, prev;

  void Describe(JsonFields& fields) {
    fields("first", first);
    fields("last", last);
    fields("next", next);
    fields("prev", prev);
  }
};

// One page of a long list, and how to load others; there may be none.
template <class T>
struct PaginatedResult {
  using Completion = std::function<void(std::shared_ptr<const PaginatedResult>, const WebError*)>;
  using PageAction = std::function<void(Completion)>;

  int32_t TotalElement = 0;  // on all pages
  std::vector<T> Elements;
  PageAction Next, Prev, First, Last;

  void Describe(JsonFields& fields, const char* listName, Links& links) {
    fields("total", TotalElement);
    fields("_links", links);
    fields(listName, Elements);
  }
};

// A call whose reply is one page of a list of T: `listName` is what "data" calls it. A TPage may read more than that.
template <class T, class TPage = PaginatedResult<T>>
class EndpointWithPaginatedResponse : public BaseEndpoint {
 public:
  using Page = TPage;
  using Completion = std::function<void(std::shared_ptr<const Page>, const WebError*)>;

  void Execute(Completion onCompletion = {}) { Load(_call, _listName, "", std::move(onCompletion)); }

 protected:
  EndpointWithPaginatedResponse(EndpointRequest request, const char* listName, OAuthGate* oauthGate)
      : BaseEndpoint(std::move(request), oauthGate), _listName(listName) {}

 private:
  using Call = std::shared_ptr<EndpointCall>;

  struct Reply {
    const char* listName;
    Page& page;
    Links links;

    void Describe(JsonFields& fields) { page.Describe(fields, listName, links); }
  };

  static void Load(Call call, const char* listName, std::string link, Completion onCompletion) {
    auto page = std::make_shared<Page>();
    auto read = [page, call, listName](const std::string& body) {
      Reply reply{listName, *page, {}};
      JsonFields::ReadData(body, reply);
      page->Next = ActionFor(call, listName, reply.links.next);
      page->Prev = ActionFor(call, listName, reply.links.prev);
      page->First = ActionFor(call, listName, reply.links.first);
      page->Last = ActionFor(call, listName, reply.links.last);
    };
    auto complete = [page, onCompletion](const WebError* error) {
      if (onCompletion) onCompletion(error ? nullptr : page, error);
    };
    if (link.empty()) return EndpointCall::Execute(call, read, complete);
    EndpointCall::Follow(call, link, read, complete);
  }

  static typename Page::PageAction ActionFor(Call call, const char* listName, const std::string& link) {
    if (link.empty()) return {};
    return [call, listName, link](Completion onCompletion) { Load(call, listName, link, std::move(onCompletion)); };
  }

  const char* _listName;
};

}  // namespace Tessivar
