#pragma once

#include "webservices/BaseEndpoint.h"

namespace Tessivar {

// A call of the web service. Each kind is a class of its own, which says where it goes and what it takes:
//
//   struct UserBuddiesAddEndpoint : Endpoint<> {
//     explicit UserBuddiesAddEndpoint(int32_t buddyId, OAuthGate* oauthGate = nullptr)
//         : Endpoint({.scope = kPrivate,
//                     .method = "POST",
//                     .url = UrlPath("/main/v1/user/me/buddies/{}", buddyId),
//                     .logName = ".User.Buddies.Add",
//                     .parameters = Table{{"buddyId", buddyId}}},
//                    oauthGate) {}
//   };
//
//   UserBuddiesAddEndpoint(7).Execute(Guarded(&Me::OnBuddyAdded));
//
// Whoever asked may be gone when the answer comes: hence the guard.
// The result is read from the reply's "data", whose members it describes; see JsonFields.
template <class TResult = void>
class Endpoint : public BaseEndpoint {
 public:
  // Either a result or an error.
  using Result = std::shared_ptr<const TResult>;
  using Completion = std::function<void(Result, const WebError*)>;

  void Execute(Completion onCompletion = {}) {
    auto result = std::make_shared<Result>();
    EndpointCall::Execute(
        _call, [result, read = _read](const std::string& body) { *result = read(body); },
        [result, onCompletion](const WebError* error) {
          if (onCompletion) onCompletion(error ? nullptr : *result, error);
        });
  }

 protected:
  using Reader = std::function<Result(const std::string& body)>;

  explicit Endpoint(EndpointRequest request, OAuthGate* oauthGate, Reader read = &ReadData)
      : BaseEndpoint(std::move(request), oauthGate), _read(read) {}

  static Result ReadData(const std::string& body) {
    auto result = std::make_shared<TResult>();
    JsonFields::ReadData(body, *result);
    return result;
  }
  // Where "data" wraps the result in a member of that name. A missing list is empty; a missing record is no reply.
  static Reader ReadMember(std::string name) {
    return [name = std::move(name)](const std::string& body) {
      auto result = std::make_shared<TResult>();
      JsonFields::ReadMember(body, name.c_str(), *result);
      return result;
    };
  }

 private:
  Reader _read;
};

// One that only succeeds or fails.
template <>
class Endpoint<void> : public BaseEndpoint {
 public:
  void Execute(EndpointCall::Completion onCompletion = {}) {
    EndpointCall::Execute(_call, {}, std::move(onCompletion));
  }

 protected:
  using BaseEndpoint::BaseEndpoint;
};

}  // namespace Tessivar
