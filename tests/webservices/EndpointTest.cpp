#include "webservices/Endpoint.h"

#include <gtest/gtest.h>

#include "tests/support/WebClient.h"
#include "tests/support/WebServer.h"
#include "webservices/BuddyEndpoints.h"

using namespace Tessivar;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

constexpr auto kToken = R"({"access_token": "token", "scope": "public private", "expires_in": 3600})";

struct EndpointTest : testing::Test {
  WebServer server;
  WebClient client{server.Address()};

  EndpointTest() {
    server.On("/main/v2/oauth/token", {200, kToken});
    client.GetToken();
  }
};

TEST_F(EndpointTest, SendsItsArgumentsAndTellsTheOutcome) {
  server.On("/main/v1/user/me/buddies/7", {204, ""});
  EXPECT_EQ(client.ResultOf(UserBuddiesAddEndpoint(7, client.gate.get())), "ok");
  auto request = server.Requests().back();
  EXPECT_EQ(request.method, "POST");
  EXPECT_EQ(request.body, R"({"buddyId":7})");
  EXPECT_THAT(request.headers, HasSubstr("Authorization: bearer token\r\n"));
  EXPECT_THAT(request.headers, HasSubstr("Content-Type: application/json; charset=UTF-8\r\n"));
  EXPECT_THAT(request.headers, HasSubstr("Cache-Control: no-cache\r\n"));
}

TEST_F(EndpointTest, EveryBadReplyIsOneClearError) {
  std::string records = "{}";
  for (int i = 1; i < 100'000; ++i) records += ",{}";
  std::string deep = R"({"data": )" + std::string(1'000'000, '[') + std::string(1'000'000, ']') + "}";
  struct {
    int status;
    std::string body, error, headers = "";
  } cases[] = {
      {200, R"({"data": {"total": 1, "buddies": [{"id": 7, "login_name": "ann"}]}})", "ok"},
      {200, R"({"error": false, "data": null, "more": 1.5})", "ok"},
      {200, R"({"data": {"total": "1"}})", "[200] request_failure"},
      {200, R"({"data": {"total": 3000000000}})", "[200] request_failure"},
      {200, R"({"data": {"buddies": {}}})", "[200] request_failure"},
      {200, R"({"data": {"buddies": [{"id": 7.5}]}})", "[200] request_failure"},
      {200, "{\"data\": {\"buddies\": [{\"login_name\": \"\xff\"}]}}", "[200] request_failure"},
      {200, deep, "[200] request_failure"},
      {200, R"({"data": {"buddies": [)" + records + "]}}", "ok"},
      {200, R"({"data": {"buddies": [)" + records + ",{}]}}", "[200] request_failure"},
      {200, "", "[200] request_failure"},
      {304, "{}", "[304] request_failure"},
      {400, R"({"error": "no_such_buddy", "status": 404})", "[404] no_such_buddy"},
      {400, R"({"error": "no_such_buddy"})", "[400] no_such_buddy"},
      {400, R"({"error": "no_such_buddy", "status": "404", "error_code": 7})", "[400] no_such_buddy"},
      {400, R"({"error": true, "status": 404})", "[400] request_failure"},
      {400, R"({"error": ")" + std::string(5000, 'x') + "\"}", "[400] " + std::string(297, 'x') + "..."},
      {502, "<html>Bad gateway</html>", "[502] request_failure"},
      {500, "", "[500] request_failure"},
      {200, "99\r\n{\"data\": ", "[-1] request_failure", "Transfer-Encoding: chunked\r\n"},  // cut in the middle
  };
  for (auto& [status, body, error, headers] : cases) {
    server.On("/main/v1/user/me/buddies", {status, body, headers});
    EXPECT_EQ(client.ResultOf(UserBuddiesGetListEndpoint(0, 0, client.gate.get())), error) << body.substr(0, 100);
  }
  for (auto& line : client.log.lines) EXPECT_LT(line.text.size(), 1500u);
}

TEST_F(EndpointTest, AnAnswerMayComeWhenTheGateIsGone) {
  server.On("/main/v1/user/me/buddies", {200, "{}"});
  std::string result;
  UserBuddiesGetListEndpoint(0, 0, client.gate.get()).Execute([&](auto, auto* error) {
    result = WebClient::TextOf(error);
  });
  client.gate = nullptr;
  ASSERT_TRUE(client.Await([&] { return !result.empty(); }));
  EXPECT_EQ(result, "ok");
}

TEST_F(EndpointTest, PagesLoadOthersEvenWhenTheEndpointIsGone) {
  std::string address = server.Address();
  server.On("/main/v1/user/me/buddies?limit=1", {200, R"({"data": {"total": 2, "buddies": [{"id": 1}], "_links": {
      "next": ")" + address + R"(/page2", "last": "ftp://127.0.0.1/"}}})"});
  server.On("/page2",
            {200, R"({"data": {"total": 2, "buddies": [{"id": 2}], "_links": {"prev": ")" + address + R"(/gone"}}})"});
  using Page = std::shared_ptr<const PaginatedResult<BuddyOrIgnoredData>>;
  std::vector<Page> pages;
  std::vector<std::string> results;
  auto note = [&](Page page, const WebError* error) {
    pages.push_back(page);
    results.push_back(WebClient::TextOf(error));
  };
  UserBuddiesGetListEndpoint(0, 1, client.gate.get()).Execute(note);
  ASSERT_TRUE(client.Await([&] { return pages.size() == 1; }));
  EXPECT_FALSE(pages[0]->Prev || pages[0]->First);
  pages[0]->Last(note);
  pages[0]->Next(note);
  pages[0]->Next(note);
  ASSERT_TRUE(client.Await([&] { return pages.size() == 4; }));
  EXPECT_THAT(results, ElementsAre("ok", "[-1] request_failure", "ok", "ok"));
  EXPECT_EQ(pages[3]->Elements, (std::vector<BuddyOrIgnoredData>{{2, ""}}));
  EXPECT_TRUE(pages[3]->Prev && !pages[3]->Next);
}

TEST_F(EndpointTest, AnAbortedCallFailsUnlessItStillWaitsForItsToken) {
  server.On("/main/v1/user/me/buddies", [](auto&) { return std::nullopt; });
  std::string results;
  auto note = [&](auto, const WebError* error) { results += WebClient::TextOf(error); };
  UserBuddiesGetListEndpoint sent(0, 0, client.gate.get());
  sent.Execute(note);
  sent.Abort();
  ASSERT_TRUE(client.Await([&] { return !results.empty(); }));
  EXPECT_EQ(results, "[-1] request_failure");
  EXPECT_TRUE(sent.IsFinished());

  client.Restart();
  client.gate->SetSSOHandler([](auto...) {});
  UserBuddiesGetListEndpoint waiting(0, 0, client.gate.get());
  waiting.Execute(note);
  waiting.Abort();
  EXPECT_FALSE(client.Await([&] { return results.size() > 30; }, 0.05));
}

}  // namespace
