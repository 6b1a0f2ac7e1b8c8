/*
 * Sends requests through a program's HTTP client and checks its answers. Hosts that end in
 * .invalid are answered inside the program, partly from files in the content and state folders.
 * The rest goes over a real socket to a WebServer, whose thread serves one connection and keeps
 * what the client sent.
 */
#include "platform/services/http.h"

#include <netinet/in.h>
#include <sys/socket.h>

#include "machine.h"
#include "support/json_text.h"

namespace services {
namespace {

// Takes one request on this machine and answers it as the test says. It sends no end: the client has to make one.
class WebServer {
 public:
  explicit WebServer(std::string answer) {
    // Port 0 lets the system choose a free one, which getsockname then reads back for the url.
    sockaddr_in address{.sin_family = AF_INET, .sin_port = 0, .sin_addr = {htonl(INADDR_LOOPBACK)}, .sin_zero = {}};
    socklen_t size = sizeof address;
    auto* any = reinterpret_cast<sockaddr*>(&address);
    // Listening starts before the thread does, so a client can connect as soon as the constructor
    // returns.
    EXPECT_TRUE(bind(m_socket.Number(), any, size) == 0 && listen(m_socket.Number(), 1) == 0 &&
                getsockname(m_socket.Number(), any, &size) == 0);
    url = fmt::format("http://127.0.0.1:{}/path", ntohs(address.sin_port));
    m_thread = std::jthread([this, answer] {
      base::Descriptor peer(accept(m_socket.Number(), nullptr, nullptr));
      // Without the flag, a client that hangs up early would end the whole test program with
      // SIGPIPE.
      send(peer.Number(), answer.data(), answer.size(), MSG_NOSIGNAL);
      // Reads until the client closes its side, so the connection stays open until then.
      m_request = peer.ReadAll().value_or("");
    });
  }
  // Wakes the thread from accept if no client ever came; otherwise the join that follows would
  // wait forever.
  ~WebServer() { shutdown(m_socket.Number(), SHUT_RDWR); }

  // The request is complete only when the thread has ended. A thread can be joined once, so this
  // can be called once.
  std::string Request() { return m_thread.join(), m_request; }

  std::string url;

 private:
  base::Descriptor m_socket{socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0)};
  std::string m_request;
  // Declared last, so it is joined before the socket and the text it uses are destroyed.
  std::jthread m_thread;
};

class Http : public Machine {
 protected:
  // Keeps requests to the WebServer from going to a proxy that the environment may name.
  Http() { setenv("no_proxy", "127.0.0.1", 1); }

  HttpAnswer Send(HttpMethod method, const std::string& address, std::optional<std::string> body = {},
                  int timeoutMs = 30'000) {
    return Await(program->Http().Send({method, address, headers, body, timeoutMs}));
  }
  HttpAnswer Get(const std::string& address) { return Send(HttpMethod::Get, address); }

  std::unique_ptr<Services> program = Open();
  std::vector<std::pair<std::string, std::string>> headers;
};

TEST_F(Http, InternalAddressesAreAnsweredFromFiles) {
  std::string news = *base::ReadFile(DATA_FOLDER "/content/news/en/titlenews.json");
  EXPECT_EQ(Get("https://content.invalid/news/en/titlenews.json?v=2").BodyText(), news);
  // The case of the host, a doubled slash and the encoded n make no difference, and the unknown
  // language xx gets the English file.
  EXPECT_EQ(Get("http://Content.INVALID//news/xx/title%6eews.json").BodyText(), news);

  base::WriteFile(options.stateFolder / "replays/m1", std::string("\0\1", 2));
  EXPECT_EQ(Get("https://replays.invalid/m1").BodyText(), std::string("\0\1", 2));
  EXPECT_EQ(Send(HttpMethod::Post, "https://monitor.invalid/").BodyText(), "{}");

  Value settings = Json(Send(HttpMethod::Post, "https://settings.invalid/settings", "{}").BodyText())["settings"];
  for (auto key :
       {"playfabtitleid", "photonappid", "chatappid", "deeplinkuri", "adjustapptoken", "adjustenvironment"}) {
    EXPECT_NE(settings[key].As<std::string>().value_or(""), "") << key;
  }
}

TEST_F(Http, NoPathLeavesItsFolder) {
  // This file and the next exist, so the addresses that lead near them are refused by rule and not
  // for want of a file.
  base::WriteFile(options.stateFolder / "replays/.hidden", "x");
  base::WriteFile(options.stateFolder / "replays/m1", "x");
  // Parent folders come plain, encoded and encoded twice; then an absolute path, folders instead
  // of files, a hidden file, a zero byte behind a good name and an unknown host. All get the same
  // answer.
  for (std::string address :
       {"content.invalid/../backend/live.json", "content.invalid/%2e%2e/backend/live.json",
        "content.invalid/news/..%2f..%2fbackend/live.json", "content.invalid/%252e%252e/backend/live.json",
        "content.invalid/%2fetc/passwd", "content.invalid/news", "content.invalid/", "replays.invalid/../hub.lock",
        "replays.invalid/.hidden", "replays.invalid/m1%00.txt", "nobody.invalid/README.md"}) {
    HttpAnswer answer = Get("https://" + address);
    EXPECT_EQ(answer.statusName, "NotFound") << address;
    EXPECT_EQ(answer.BodyText(), R"({"message":"Not found"})");
  }
}

TEST_F(Http, ARequestCarriesItsBodyAndARedirectIsNotFollowed) {
  WebServer server("HTTP/1.1 302 Over There\r\nLocation: /x\r\nConnection: close\r\nContent-Length: 2\r\n\r\nhi");
  headers = {{"X-Key", "1"}};
  HttpAnswer answer = Send(HttpMethod::Put, server.url, "{}");
  // The status name follows from the number, while the phrase is the one the server sent.
  EXPECT_EQ(std::tuple(answer.status, answer.statusName, answer.reasonPhrase, answer.BodyText()),
            std::tuple(302, "Found", "Over There", "hi"));
  EXPECT_THAT(server.Request(),
              AllOf(testing::StartsWith("PUT /path"), HasSubstr("X-Key: 1\r\n"), testing::EndsWith("\r\n{}"),
                    HasSubstr("Content-Type: application/json; charset=utf-8")));

  // No phrase is sent, so the usual one for 404 is filled in; and without a body no content type
  // goes out.
  WebServer terse("HTTP/1.1 404\r\nConnection: close\r\nContent-Length: 0\r\n\r\n");
  EXPECT_EQ(Send(HttpMethod::Post, terse.url).reasonPhrase, "Not Found");
  EXPECT_THAT(terse.Request(), Not(HasSubstr("Content-Type")));
}

TEST_F(Http, SlowLargeAndUnsafeExchangesEndWithoutAnAnswer) {
  const std::string head = "HTTP/1.1 200 OK\r\n\r\n";
  // The head names no length, so the body lasts until the connection ends, which the server leaves
  // to the client. The first therefore runs into its 100 ms, and the second passes the size limit
  // with 33 MiB.
  WebServer slow(head + "x"), large(head + std::string(33 << 20, 'x')), open(head);
  EXPECT_EQ(Send(HttpMethod::Get, slow.url, {}, 100).outcome, HttpOutcome::TimedOut);
  EXPECT_EQ(Get(large.url).message, "The answer is too large");
  EXPECT_EQ(Get("file:///etc/passwd").outcome, HttpOutcome::Failed);
  headers = {{"X-Key", "1\r\nHost: other"}};
  EXPECT_THAT(Get(open.url).message, HasSubstr("line break"));

  Task<HttpAnswer> unfinished = program->Http().Send({HttpMethod::Get, open.url, {}, {}, 30'000});
  // Ends the open request as failed at once instead of leaving it to its 30 seconds.
  program.reset();
  EXPECT_EQ(Await(unfinished).outcome, HttpOutcome::Failed);
}

}  // namespace
}  // namespace services
