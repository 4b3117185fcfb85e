#include "tests/framework/connection/live_connection.h"

#include <fmt/format.h>
#include <gmock/gmock.h>
#include <httplib.h>
#include <sys/resource.h>

#include "tests/framework/cache/temp_cache.h"
#include "tests/framework/http/gzip.h"
#include "tests/framework/http/raw_server.h"

namespace {

using namespace framework;
using framework::FileCache;

TEST(LiveConnection, TenThousandRequestsGetOneAnswerEach) {
  constexpr int kRequests = 10000;
  httplib::Server server;
  server.set_tcp_nodelay(true);
  server.set_keep_alive_timeout(60);  // longer than any pause of a busy machine
  server.set_read_timeout(60);
  server.new_task_queue = [] { return new httplib::ThreadPool(80); };
  const auto echo = [](const httplib::Request& request, httplib::Response& response) {
    response.set_content(request.path + request.body, "text/plain");
  };
  server.Get("/\\d+", echo);
  server.Post("/\\d+", echo);
  int listener = -1;
  server.set_socket_options([&](int handle) { listener = handle; });
  const int port = server.bind_to_any_port("127.0.0.1");
  listen(listener, 1024);  // the library queues only five connections, and a busy machine drops others
  std::thread thread([&] { server.listen_after_bind(); });

  LiveConnection live;
  std::vector<int> answers(kRequests);
  int answered = 0, wrong = 0;
  for (int i = 0; i < kRequests; ++i) {
    const bool post = i % 10 == 0;
    ConnectionManager::Request request{.url = fmt::format("http://127.0.0.1:{}/{}", port, i)};
    request.timeout = 150;  // long enough for a busy machine
    request.onFinish = [&, i, post](Connector* connector) {
      ++answers[i];
      ++answered;
      wrong += connector->body() != fmt::format("/{}{}", i, post ? "body" : "");
    };
    request.onError = [&, i](Connector*) {
      ++answers[i];
      ++answered;
      ++wrong;
    };
    if (post) {
      request.method = Method::Post;
      request.body = "body";
      live.manager.Send(request, i % 20 == 0 ? Parallels::None : Parallels::P0);
    } else {
      constexpr Parallels kQueues[] = {Parallels::None, Parallels::P0, Parallels::P1, Parallels::P1,
                                       Parallels::Immediate};
      live.manager.Send(request, kQueues[i % 5]);
    }
  }
  live.RunUntil([&] { return answered >= kRequests; }, Patience(std::chrono::seconds(200)));
  for (int frame = 0; frame < 100; ++frame) live.engine.Step(0.03f);
  Client::Use(nullptr);  // closes the connections, which the server would wait for
  server.stop();
  thread.join();
  EXPECT_EQ(answers, std::vector<int>(kRequests, 1));
  EXPECT_EQ(wrong, 0);
}

long PeakMegabytes() {
  rusage usage;
  ::getrusage(RUSAGE_SELF, &usage);
  return usage.ru_maxrss / 1024;
}

// Each case has the reply of a faulty server and the error that the request gets. Stalled replies end by the
// timeout.
TEST(LiveConnection, MisbehavingServersEndInTheirErrorWithinTheTimeout) {
  const std::string part = Gzip(std::string(64 << 20, '\0'), Z_FULL_FLUSH);
  std::string bomb = part;
  while (bomb.size() < 5'000'000) bomb += part.substr(kGzipHeader);  // unpacks to 5 GB
  const struct {
    const char* name;
    Connector::Error error;
    std::function<void(RawServer::Connection&)> answer;
  } cases[] = {
      {"resets", Connector::Error::Network, [](auto& client) { client.Reset(); }},
      {"truncates", Connector::Error::Network,
       [](auto& client) { client.Send("HTTP/1.1 200 OK\r\nContent-Length: 9\r\n\r\nhalf"); }},
      {"unpacks to gigabytes", Connector::Error::Network,
       [&](auto& client) {
         client.Send(fmt::format("HTTP/1.1 200 OK\r\nContent-Encoding: gzip\r\nContent-Length: {}\r\n\r\n",
                                 bomb.size()));
         client.Send(bomb);
       }},
      {"stalls", Connector::Error::Timeout, [](auto& client) { client.Read(); }},
      {"sends a byte a second", Connector::Error::Timeout,
       [](auto& client) {
         client.Send("HTTP/1.1 200 OK\r\nContent-Length: 1000\r\n\r\n");
         while (!client.stopping() && client.Send("x")) std::this_thread::sleep_for(std::chrono::seconds(1));
       }},
  };
  TempCache cache;
  const long before = PeakMegabytes();
  for (const auto& c : cases) {
    std::atomic<int> asked = 0;
    RawServer server([&](auto& client) {
      client.Read();
      ++asked;
      c.answer(client);
    });
    LiveConnection live;
    std::vector<Connector::Error> ends;
    const auto end = [&](Connector* connector) { ends.push_back(connector->error()); };
    live.manager.Send({.url = server.Url("/a"), .onFinish = end, .onError = end}, Parallels::P0);
    live.manager.Send({.url = server.Url("/b"), .onFinish = end, .onError = end}, Parallels::Immediate);
    if (c.error == Connector::Error::Timeout) {
      live.RunUntil([&] { return asked == 2; });
      live.engine.Step(29);
      EXPECT_EQ(ends.size(), 0u) << c.name;
      live.engine.Step(1);
    } else {
      live.RunUntil([&] { return ends.size() == 2; });
    }
    EXPECT_EQ(ends, (std::vector{c.error, c.error})) << c.name;
  }
  EXPECT_LT(PeakMegabytes() - before, 300);
}

TEST(LiveConnection, AnErrorPageInPlaceOfAFileIsLoadedAgainOnceItsReaderRejectsIt) {
  std::atomic<int> asked = 0;
  RawServer server([&](auto& client) {
    while (!client.Read().empty()) {
      const std::string body = ++asked == 1 ? "<html>" : "tile..";
      client.Send("HTTP/1.1 200 OK\r\nContent-Length: 6\r\n\r\n" + body);
    }
  });
  TempCache cache;
  LiveConnection live;
  std::vector<std::string> bodies;
  const auto read = [&](Connector* connector) {
    bodies.push_back(connector->body());
    if (bodies.back() == "<html>") connector->RejectCachedFile();
  };
  for (std::size_t i = 1; i <= 3; ++i) {
    live.manager.Send({.url = server.Url("/tile"), .cached = true, .onFinish = read});
    live.RunUntil([&] { return bodies.size() == i; });
  }
  EXPECT_THAT(bodies, testing::ElementsAre("<html>", "tile..", "tile.."));
  EXPECT_EQ(asked, 2);
}

}  // namespace
