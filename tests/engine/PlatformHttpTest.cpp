/*
 * Runs the HTTP client against a server on the loopback address, so no test needs an outside
 * network. LoopbackServer handles one connection at a time on its own thread and lets the test's
 * function turn the request text into the raw reply, usually built by Reply. Fetch sends a request
 * and blocks until it is over, while callbacks given to Http::Send are held until the test calls
 * DeliverCompletions. The system's name look-up is replaced for the whole program, but only names
 * in one made-up domain are treated differently.
 */
#include <arpa/inet.h>
#include <dlfcn.h>
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <netdb.h>
#include <openssl/ssl.h>
#include <sys/socket.h>
#include <unistd.h>

#include <functional>
#include <thread>

#include "engine/core/Jobs.h"
#include "engine/platform/Http.h"
#include "tests/support/SelfSigned.h"

using namespace Engine;
using testing::HasSubstr;

namespace {

constexpr auto kSlowDomain = ".slow.example";
// Written by the thread that does the look-up and read by the test's, hence atomic.
std::atomic<int> lastSlowNameFound{0};  // its names are numbers

}  // namespace

// In place of the system's: a network that takes its time.
extern "C" int getaddrinfo(const char* name, const char* service, const addrinfo* hints, addrinfo** found) {
  if (std::string wanted = name ? name : ""; wanted.ends_with(kSlowDomain)) {
    std::this_thread::sleep_for(std::chrono::seconds(3));
    // stoi stops at the first character that is no digit, so "3.slow.example" gives 3. This is
    // stored only after the sleep, which lets a test see whether the look-up has ended.
    lastSlowNameFound = std::stoi(wanted);
    return EAI_AGAIN;
  }
  // RTLD_NEXT finds the definition after this one, the system's; calling getaddrinfo by name would
  // come back here.
  static auto* find = reinterpret_cast<decltype(&getaddrinfo)>(dlsym(RTLD_NEXT, "getaddrinfo"));
  return find(name, service, hints, found);
}

namespace {

// Answers one request a connection with what `answer` makes of it; an empty answer leaves the client waiting.
class LoopbackServer {
 public:
  using Answer = std::function<std::string(const std::string& request)>;

  // Without an identity the server speaks plain HTTP, with one TLS. The socket is listening before
  // the constructor returns, so a client may connect at once without waiting for the thread.
  explicit LoopbackServer(Answer answer, const SelfSigned* identity = nullptr) : _answer(std::move(answer)) {
    if (identity) {
      _tls = SSL_CTX_new(TLS_server_method());
      SSL_CTX_use_certificate(_tls, identity->certificate);
      SSL_CTX_use_PrivateKey(_tls, identity->key);
    }
    _socket = socket(AF_INET, SOCK_STREAM, 0);
    // Port 0 lets the system choose a free one; getsockname then tells which.
    sockaddr_in address{.sin_family = AF_INET, .sin_port = 0, .sin_addr = {htonl(INADDR_LOOPBACK)}, .sin_zero = {}};
    socklen_t size = sizeof address;
    bind(_socket, reinterpret_cast<sockaddr*>(&address), size);
    getsockname(_socket, reinterpret_cast<sockaddr*>(&address), &size);
    listen(_socket, 8);
    port = ntohs(address.sin_port);
    _thread = std::thread([this] { Serve(); });
  }
  ~LoopbackServer() {
    // Makes the blocked accept fail, which ends the loop in Serve. The thread is joined before
    // anything it uses is closed or freed.
    shutdown(_socket, SHUT_RDWR);
    _thread.join();
    close(_socket);
    for (int client : _waiting) close(client);
    SSL_CTX_free(_tls);
  }

  std::string Url(const std::string& path) const {
    return (_tls ? "https" : "http") + ("://127.0.0.1:" + std::to_string(port)) + path;
  }

  int port = 0;

 private:
  void Serve() {
    for (int client; (client = accept(_socket, nullptr, nullptr)) >= 0;) {
      SSL* ssl = _tls ? SSL_new(_tls) : nullptr;
      if (ssl) SSL_set_fd(ssl, client);
      std::string answer;
      if (!ssl || SSL_accept(ssl) == 1) answer = _answer(ReadRequest(client, ssl));
      if (ssl) {
        SSL_write(ssl, answer.data(), static_cast<int>(answer.size()));
        SSL_shutdown(ssl);
        // SSL_set_fd leaves the descriptor with the caller, so the client still has to be closed
        // below.
        SSL_free(ssl);
      } else if (answer.empty()) {
        // Kept open, since closing would tell the client that the reply is over; the destructor
        // closes these.
        _waiting.push_back(client);
        continue;
      } else {
        // If the client has already gone, the flag turns the signal that would end the program
        // into a mere error.
        send(client, answer.data(), answer.size(), MSG_NOSIGNAL);
      }
      close(client);
    }
  }

  // A request may come in pieces, so after each read the text is searched again. It is complete
  // once it holds the blank line and as many bytes after it as Content-Length says: with the blank
  // line at 100 and a length of 5, that is 109 bytes. If the client closes early, what came so far
  // is returned.
  static std::string ReadRequest(int client, SSL* ssl) {
    std::string request;
    char buffer[65536];
    while (true) {
      size_t end = request.find("\r\n\r\n");
      size_t length = request.find("Content-Length: ");
      // 16 is the length of "Content-Length: " itself.
      size_t body = length == request.npos ? 0 : std::stoul(request.substr(length + 16));
      if (end != request.npos && request.size() >= end + 4 + body) return request;
      auto count = ssl ? SSL_read(ssl, buffer, sizeof buffer) : recv(client, buffer, sizeof buffer, 0);
      if (count <= 0) return request;
      request.append(buffer, static_cast<size_t>(count));
    }
  }

  Answer _answer;
  SSL_CTX* _tls = nullptr;
  int _socket;
  std::vector<int> _waiting;
  std::thread _thread;
};

// Each extra header must bring its own line end. The reply announces the close because the server
// serves one request a connection.
std::string Reply(const std::string& status, const std::string& body, const std::string& headers = "") {
  return "HTTP/1.1 " + status + "\r\nConnection: close\r\n" + headers +
         "Content-Length: " + std::to_string(body.size()) + "\r\n\r\n" + body;
}

HttpResponse Fetch(HttpRequest request) {
  auto transfer = Http::Send(std::move(request));
  transfer->Wait();
  return transfer->Response();
}

TEST(PlatformHttpTest, SendsEveryKindOfRequest) {
  // The reply's body is the request as it arrived, so the checks below see what was really sent.
  LoopbackServer server([](const std::string& request) { return Reply("200 OK", request, "X-Kind: echo\r\n"); });
  HttpRequest form{.method = "POST", .url = server.Url("/form")};
  form.SetForm({{"a", "1 & 2"}, {"é", ""}});
  // The length is given because the first byte is zero and would end a plain literal.
  std::string bytes("\0\xff", 2);
  struct {
    HttpRequest request;
    std::string start, body;
  } cases[] = {
      {{.url = server.Url("/a?b=c"), .headers = {{"X-Key", "v\r\nX-Evil: 1"}}}, "GET /a?b=c HTTP/1.1", ""},
      {form, "POST /form HTTP/1.1", "a=1%20%26%202&%C3%A9="},
      {{.method = "POST", .url = server.Url("/raw"), .body = bytes}, "POST /raw HTTP/1.1", bytes},
      {{.method = "PUT", .url = server.Url("/x"), .body = "{}"}, "PUT /x HTTP/1.1", "{}"},
      {{.method = "DELETE", .url = server.Url("/x")}, "DELETE /x HTTP/1.1", ""},
  };
  for (auto& [request, start, body] : cases) {
    HttpResponse response = Fetch(request);
    EXPECT_TRUE(response.Succeeded()) << response.error;
    // The server wrote "X-Kind": names of headers are found whatever their case.
    EXPECT_EQ(response.Header("x-kind"), "echo");
    EXPECT_THAT(response.body, testing::StartsWith(start));
    EXPECT_EQ(response.body.substr(response.body.find("\r\n\r\n") + 4), body);
    // The line break inside the X-Key value must not start a header of its own.
    EXPECT_THAT(response.body, testing::Not(HasSubstr("\nX-Evil")));
  }
}

TEST(PlatformHttpTest, TellsHttpErrorsFromNetworkErrors) {
  LoopbackServer server([](const std::string& request) {
    // The redirect is followed, so the response tells of the 404 at its end and not of the 302.
    if (request.starts_with("GET /away")) return Reply("302 Found", "", "Location: /missing\r\n");
    if (request.starts_with("GET /file")) return Reply("302 Found", "", "Location: file:///etc/hostname\r\n");
    if (request.starts_with("GET /slow")) return std::string();
    return Reply("404 Not Found", "nothing");
  });
  HttpResponse missing = Fetch({.url = server.Url("/away")});
  EXPECT_EQ(missing.result, HttpResponse::Result::HttpError);
  EXPECT_EQ(missing.status, 404);
  EXPECT_EQ(missing.body, "nothing");
  EXPECT_THAT(missing.error, HasSubstr("404"));

  // In turn: no answer within 0.1 seconds, a redirect to a local file, a local file asked for
  // directly, no address, and a port where nothing is expected to listen. In none of them does a
  // status remain, not even the 302 of the redirect.
  for (std::string url : {server.Url("/slow"), server.Url("/file"), std::string("file:///etc/hostname"), std::string(),
                          std::string("http://127.0.0.1:1/")}) {
    HttpResponse failed = Fetch({.url = url, .timeOut = 0.1});
    EXPECT_EQ(failed.result, HttpResponse::Result::NetworkError) << url;
    EXPECT_EQ(failed.status, 0) << url;
    EXPECT_FALSE(failed.error.empty()) << url;
  }
}

TEST(PlatformHttpTest, ARepliesSizeHasALimit) {
  LoopbackServer server([](const std::string& request) {
    // The limit is 16 MiB, 16777216 bytes. "/more" gets one byte above it, other paths 1000 below.
    return Reply("200 OK", std::string((16 << 20) + (request.starts_with("GET /more") ? 1 : -1000), 'x'));
  });
  EXPECT_TRUE(Fetch({.url = server.Url("/")}).Succeeded());
  HttpResponse tooLarge = Fetch({.url = server.Url("/more")});
  EXPECT_EQ(tooLarge.result, HttpResponse::Result::NetworkError);
  EXPECT_EQ(tooLarge.error, "the reply is too large");
  EXPECT_TRUE(tooLarge.body.empty());
}

TEST(PlatformHttpTest, CompletesOnTheMainThreadOnceEvenWhenAborted) {
  LoopbackServer server([](const std::string& request) {
    return request.starts_with("GET /slow") ? std::string() : Reply("200 OK", std::string(100000, 'x'));
  });
  std::vector<HttpResponse::Result> results;
  auto note = [&](const HttpResponse& response) {
    EXPECT_TRUE(Jobs::IsMainThread());
    results.push_back(response.result);
  };
  auto slow = Http::Send({.url = server.Url("/slow")}, note);
  slow->Abort();
  auto quick = Http::Send({.url = server.Url("/")}, note);
  // Wait ends the transfer but does not run the callback, and the Abort after it no longer changes
  // the result.
  quick->Wait();
  quick->Abort();
  EXPECT_TRUE(results.empty());
  Http::DeliverCompletions();
  // The second call shows that nothing is delivered twice.
  Http::DeliverCompletions();
  EXPECT_THAT(results, testing::ElementsAre(HttpResponse::Result::Aborted, HttpResponse::Result::Success));
}

TEST(PlatformHttpTest, ANameThatIsBeingLookedUpKeepsNobodyWaiting) {
  static int slowName = 0;  // a new one each time: the last one may be found only now
  LoopbackServer server([](const std::string&) { return Reply("200 OK", "hello"); });
  Http::Send({.url = "http://" + std::to_string(++slowName) + kSlowDomain, .timeOut = 0.05f})->Wait();
  Http::Send({.url = server.Url("/")})->Wait();
  // The look-up takes three seconds. That it has not ended yet proves that neither its own
  // request, which gave up after 0.05, nor the next one waited for it.
  EXPECT_LT(lastSlowNameFound, slowName);
}

Routine FetchInRoutine(HttpRequest request, std::string* body) {
  auto transfer = Http::Send(std::move(request));
  // The transfer is a local of the routine, so it stays alive over the wait and its response can
  // be read afterwards.
  co_await HttpDone(transfer);
  *body = transfer->Response().body;
}

TEST(PlatformHttpTest, RoutineRunByHandWaitsForTheAnswer) {
  LoopbackServer server([](const std::string&) { return Reply("200 OK", "hello"); });
  std::string body;
  std::make_shared<RoutineRun>(FetchInRoutine({.url = server.Url("/")}, &body))->RunToEnd();
  EXPECT_EQ(body, "hello");
}

TEST(PlatformHttpTest, ARequestMayDecideWhomToTrust) {
  SelfSigned identity;
  LoopbackServer server([](const std::string&) { return Reply("200 OK", "secret"); }, &identity);
  std::string seen;
  auto ask = [&](bool trust) {
    return Fetch({.url = server.Url("/"), .isTrusted = [&seen, trust](std::string_view certificate) {
                    // The view is copied into a string, so the comparison after the request does
                    // not depend on the client's memory.
                    seen = certificate;
                    return trust;
                  }});
  };
  // Without a function to decide, a self-signed certificate is refused; with one, its answer
  // settles the matter either way.
  EXPECT_EQ(Fetch({.url = server.Url("/")}).result, HttpResponse::Result::NetworkError);
  HttpResponse trusted = ask(true);
  EXPECT_EQ(trusted.body, "secret") << trusted.error;
  EXPECT_EQ(seen, identity.Der());
  EXPECT_EQ(ask(false).result, HttpResponse::Result::NetworkError);
}

}  // namespace
