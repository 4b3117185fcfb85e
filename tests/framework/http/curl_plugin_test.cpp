#include "framework/http/curl_plugin.h"

#include <fmt/format.h>
#include <gmock/gmock.h>
#include <httplib.h>

#include "tests/framework/cache/temp_cache.h"
#include "tests/framework/http/gzip.h"
#include "tests/framework/http/raw_server.h"
#include "tests/support/full_disk.h"
#include "tests/support/patience.h"

namespace {

using namespace std::chrono_literals;
using framework::CurlPlugin;
using framework::Headers;
using framework::Method;
using framework::Transfer;
using testing::HasSubstr;
using testing::Not;
using testing::StartsWith;
namespace fs = std::filesystem;

constexpr int kNeverConnected = Transfer::kNeverConnected, kBroken = Transfer::kConnectionBroken;

std::string Reply(const std::string& body, const std::string& headers = "",
                  const std::string& status = "200 OK") {
  return fmt::format("HTTP/1.1 {}\r\nContent-Length: {}\r\n{}\r\n{}", status, body.size(), headers, body);
}

struct CurlPluginTest : testing::Test {
  struct Result {
    int code;
    std::string body;
  };
  // Runs a transfer until it has ended.
  Result Run(const std::string& url, const fs::path& to = {}, Method method = Method::Get,
             const Headers& headers = {}, std::optional<std::string> body = std::nullopt) {
    return Run({method, url, headers, std::move(body), {}, to});
  }
  Result Run(const framework::Request& request) {
    const auto transfer = plugin.Send(request);
    for (Patience patience; !transfer->isDone(); std::this_thread::sleep_for(1ms))
      if (patience.isOver()) throw std::runtime_error("no end of " + request.url);
    EXPECT_EQ(transfer->error.empty(), transfer->code >= 0);
    return {transfer->code, transfer->body};
  }

  engine::TempFolder directory;
  fs::path file = directory.path / "new/folder/file";
  CurlPlugin plugin{{.memory = 1 << 20, .file = 2 << 20}};
};

TEST_F(CurlPluginTest, RequestsGoOutExactlyAsGiven) {
  std::string request;
  RawServer server([&](auto& client) {
    request = client.Read();
    client.Send(Reply(""));
  });
  for (const std::string target : {"/my/spots/?ids[]=1&ids[]=2&_limit=20", "/a/../b/./c//d",
                                   "/%5b%2F%zz/{x}|\"<>", "/player/名前?q=a+b%20c'", "/?"}) {
    EXPECT_EQ(Run(server.Url(target)).code, 200);
    EXPECT_THAT(request, StartsWith("GET " + target + " HTTP/1.1\r\n"));
  }

  EXPECT_EQ(Run(server.Url("") + "?a=1#top").code, 200);
  EXPECT_THAT(request, StartsWith("GET /?a=1 HTTP/1.1\r\n"));

  const std::string body("a\0b\r\n\r\nc", 8);
  Run(server.Url(), {}, Method::Put, {{"Content-Type", "application/json"}, {"X-Player-Id", ""}}, body);
  EXPECT_THAT(request, StartsWith("PUT / HTTP/1.1\r\n"));
  EXPECT_THAT(request, HasSubstr("\r\nContent-Type: application/json\r\n"));
  EXPECT_THAT(request, HasSubstr("\r\nX-Player-Id:\r\n"));
  EXPECT_THAT(request, testing::EndsWith("\r\n\r\n" + body));

  Run(server.Url(), {}, Method::Post, {}, std::string(2 << 20, 'x'));
  EXPECT_THAT(request.substr(0, 500), Not(HasSubstr("Content-Type")));
  EXPECT_THAT(request.substr(0, 500), Not(HasSubstr("Expect")));
  EXPECT_GT(request.size(), std::size_t{2 << 20});
}

TEST_F(CurlPluginTest, HeadersCannotSmuggleInLines) {
  EXPECT_EQ(plugin.Send({.url = "http://127.0.0.1/", .headers = {{"X", "a\r\nCookie: b"}}}), nullptr);
  EXPECT_EQ(plugin.Send({.url = "http://127.0.0.1/ HTTP/1.1\r\nX: b"}), nullptr);
}

TEST_F(CurlPluginTest, AFormCarriesItsFiles) {
  std::string request;
  RawServer server([&](auto& client) {
    request = client.Read();
    client.Send(Reply(""));
  });
  const std::string bytes("\0\r\n--", 5);
  Run({.method = Method::Post,
       .url = server.Url(),
       .headers = {{"Content-Type", "multipart/form-data"}},
       .form = {{"image", bytes, "a.jpg", "image/jpeg"}, {"other", "x", "a\"\r\nX: b.jpg", "image/png"}}});
  const auto boundary = request.find("boundary=") + 9;
  const std::string line =
      "--" + request.substr(boundary, request.find("\r\n", boundary) - boundary) + "\r\n";
  EXPECT_THAT(request, HasSubstr("\r\nContent-Type: multipart/form-data; boundary="));
  EXPECT_THAT(request, HasSubstr("\r\n\r\n" + line +
                                 "Content-Disposition: form-data; name=\"image\"; filename=\"a.jpg\"\r\n"
                                 "Content-Type: image/jpeg\r\n\r\n" +
                                 bytes + "\r\n" + line));
  EXPECT_THAT(request, HasSubstr("filename=\"a%22%0D%0AX: b.jpg\"\r\n")) << "a name can't end its header";
}

TEST_F(CurlPluginTest, RepliesArriveUnpacked) {
  const std::string text(300000, 'x');
  RawServer server([&](auto& client) {
    const std::string request = client.Read(), target = request.substr(4, 5);
    EXPECT_THAT(request, HasSubstr("\r\nAccept-Encoding: gzip\r\n"));
    const std::string gzip = "Content-Encoding: gzip\r\n";
    if (target == "/gzip") client.Send(Reply(Gzip(text), gzip));
    if (target == "/gone") client.Send(Reply(Gzip("no such tile"), gzip, "404 Not Found"));
    if (target == "/none") client.Send(Reply(""));
  });

  EXPECT_EQ(Run(server.Url("/gzip")).body, text);
  EXPECT_EQ(Run(server.Url("/gzip"), file).code, 200);
  EXPECT_EQ(ReadFile(file), text);

  const Result result = Run(server.Url("/gone"), file);  // a failed download keeps the old file
  EXPECT_EQ(result.code, 404);
  EXPECT_EQ(result.body, "no such tile");
  EXPECT_EQ(ReadFile(file), text);

  EXPECT_EQ(Run(server.Url("/none"), file).code, 200);
  EXPECT_EQ(ReadFile(file), "");
  EXPECT_EQ(Run(server.Url("/none")).body, "");
}

TEST_F(CurlPluginTest, MisbehavingServersEndInAnErrorAndLeaveNoFile) {
  const std::string packed = Gzip(std::string(64 << 20, '\0'));  // 64 KiB that unpack to 64 MiB
  const std::string gzip = "Content-Encoding: gzip\r\n";
  struct Case {
    const char* name;
    RawServer::Script answer;
  };
  const Case cases[] = {
      {"closes without an answer", [](auto&) {}},
      {"resets", [](auto& client) { client.Reset(); }},
      {"resets within the body",
       [](auto& client) {
         client.Send("HTTP/1.1 200 OK\r\nContent-Length: 100\r\n\r\nhalf");
         client.Reset();
       }},
      {"truncates", [](auto& client) { client.Send("HTTP/1.1 200 OK\r\nContent-Length: 100\r\n\r\nhalf"); }},
      {"truncates a chunked body",
       [](auto& client) {
         client.Send("HTTP/1.1 200 OK\r\nTransfer-Encoding: chunked\r\n\r\n4\r\nhalf\r\n");
       }},
      {"isn't a web server", [](auto& client) { client.Send("220 ready\r\n"); }},
      {"sends headers without end",
       [](auto& client) {
         client.Send("HTTP/1.1 200 OK\r\n");
         while (client.Send("X-Header: " + std::string(1000, 'x') + "\r\n")) {
         }
       }},
      {"sends a body without end",
       [](auto& client) {
         client.Send("HTTP/1.1 200 OK\r\n\r\n");
         while (client.Send(std::string(1 << 16, 'x'))) {
         }
       }},
      {"sends a body that unpacks to too much", [&](auto& client) { client.Send(Reply(packed, gzip)); }},
      {"says it packed what it didn't", [&](auto& client) { client.Send(Reply("<html>", gzip)); }},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(c.name);
    RawServer server([&](auto& client) {
      client.Read();
      c.answer(client);
    });
    EXPECT_EQ(Run(server.Url(), file).code, kBroken);
    const Result result = Run(server.Url());
    EXPECT_EQ(result.code, kBroken);
    EXPECT_EQ(result.body, "");
    EXPECT_TRUE(!fs::exists(file.parent_path()) || fs::is_empty(file.parent_path()));
  }
}

TEST_F(CurlPluginTest, ARequestThatNeverLeftIsToldFromOneThatMayHaveArrived) {
  std::string closed;
  {
    RawServer server([](auto&) {});
    closed = server.Url();
  }
  EXPECT_EQ(Run(closed).code, kNeverConnected);
  EXPECT_EQ(Run("ftp://127.0.0.1/").code, kNeverConnected);
  EXPECT_EQ(Run("file:///etc/hostname").code, kNeverConnected);
}

TEST_F(CurlPluginTest, TlsCertificatesAreChecked) {
  const std::string certificate = directory / "self_signed.pem";
  const std::string make = "openssl req -x509 -noenc -subj /CN=127.0.0.1 -addext subjectAltName=IP:127.0.0.1";
  ASSERT_EQ(std::system(fmt::format("{0} -keyout {1} -out {1}", make, certificate).c_str()), 0);
  httplib::SSLServer server(certificate.c_str(), certificate.c_str());
  ASSERT_TRUE(server.is_valid());
  bool reached = false;
  server.Get("/", [&](const auto&, auto&) { reached = true; });
  const int port = server.bind_to_any_port("127.0.0.1");
  std::thread thread([&] { server.listen_after_bind(); });
  EXPECT_EQ(Run(fmt::format("https://127.0.0.1:{}/", port)).code, kNeverConnected);
  server.stop();
  thread.join();
  EXPECT_FALSE(reached);
}

// If the server has closed a kept connection, an HTTP client normally sends the request again by itself.
TEST_F(CurlPluginTest, APostIsNeverSentTwice) {
  std::atomic<int> posts = 0;
  RawServer server([&](auto& client) {
    for (std::string request; !(request = client.Read()).empty();) {
      if (request.starts_with("POST")) {
        ++posts;
        return;
      }
      client.Send(Reply("ok"));
    }
  });
  EXPECT_EQ(Run(server.Url()).code, 200);
  EXPECT_EQ(Run(server.Url(), {}, Method::Post, {}, "purchase").code, kBroken);
  EXPECT_EQ(posts, 1);
}

// Nobody can write to /sys, not even root.
TEST_F(CurlPluginTest, ALockedDiskIsToldFromABrokenConnection) {
  RawServer server([&](auto& client) {
    client.Read();
    client.Send(Reply("x"));
  });
  EXPECT_EQ(Run(server.Url(), "/sys/file").code, Transfer::kDiskFull);
}

TEST_F(CurlPluginTest, AFullDiskIsToldFromABrokenConnection) {
  RawServer server([&](auto& client) {
    client.Read();
    client.Send(Reply(std::string(100000, 'x')));
  });
  {
    const FullDisk full(50000);
    EXPECT_EQ(Run(server.Url(), file).code, Transfer::kDiskFull);
  }
  EXPECT_EQ(Run(server.Url(), file).code, 200);
}

TEST_F(CurlPluginTest, ATransferEndsWhenNobodyHoldsItAnyMore) {
  std::atomic<int> state = 0;
  RawServer server([&](auto& client) {
    client.Read();
    state = 1;
    client.Read();
    state = 2;
  });
  auto transfer = plugin.Send({.url = server.Url(), .file = file});
  while (state != 1) std::this_thread::sleep_for(1ms);
  transfer = nullptr;
  for (Patience patience; state != 2 && !patience.isOver();) std::this_thread::sleep_for(1ms);
  EXPECT_EQ(state, 2);
}

}  // namespace
