// Measures the main thread's share of a request, from queueing it to its callback, with a server on this
// machine.
#include <benchmark/benchmark.h>
#include <time.h>

#include <thread>

#include "framework/connection/connection_manager.h"
#include "tests/framework/http/raw_server.h"

namespace {

using framework::ConnectionManager;
using framework::Connector;
using framework::Headers;
using framework::Parallels;

// This clock stands still while the thread sleeps and ignores other threads, so neither the
// server's work nor the pauses between frames count.
double ThreadMicroseconds() {
  timespec time;
  ::clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  return static_cast<double>(time.tv_sec) * 1e6 + static_cast<double>(time.tv_nsec) / 1e3;
}

void Requests(benchmark::State& state) {
  constexpr int kRequests = 10000;
  const std::string reply(2000, 'x');
  RawServer server([&](auto& client) {
    // Built once per connection, then sent for each read until an empty one ends the loop.
    const std::string answer =
        "HTTP/1.1 200 OK\r\nContent-Length: " + std::to_string(reply.size()) + "\r\n\r\n" + reply;
    while (!client.Read().empty()) client.Send(answer);
  });
  const auto headers = [](const std::string&) {
    return Headers{{"Accept-Language", "ja"}, {"X-UUID", std::string(36, '0')}};
  };
  engine::Engine engine;
  auto& manager = engine::Object::Create("connection").Add<ConnectionManager>();
  engine.Step(0);

  int answered = 0, failed = 0;
  // These add up over all rounds, whereas answered starts again from 0 in each.
  double busy = 0, slowestFrame = 0;
  for (auto _ : state) {
    answered = 0;
    const auto finish = [&](Connector* connector) {
      ++answered;
      // A reply of the wrong length counts as failed, though the request itself succeeded.
      failed += connector->body().size() != reply.size();
    };
    // Errors count as answered too; otherwise the loop that waits for kRequests answers would
    // never end.
    const auto fail = [&](Connector*) { ++answered, ++failed; };
    double start = ThreadMicroseconds();
    for (int i = 0; i < kRequests; ++i) {
      // The requests take turns, so each of the four queues gets 2,500 of the 10,000.
      constexpr Parallels kQueues[] = {Parallels::None, Parallels::P0, Parallels::P1, Parallels::Immediate};
      manager.Send({.url = server.Url("/my/player/?_limit=20"),
                    .headers = headers,
                    .onFinish = finish,
                    .onError = fail},
                   kQueues[i % 4]);
    }
    busy += ThreadMicroseconds() - start;
    // The callbacks hold references to this round's variables, so the round lasts until each
    // request has reported back.
    while (answered < kRequests) {
      start = ThreadMicroseconds();
      engine.Step(0.001f);
      const double frame = ThreadMicroseconds() - start;
      busy += frame;
      // Taken before the pause, over all rounds; queueing isn't part of any frame.
      slowestFrame = std::max(slowestFrame, frame);
      std::this_thread::sleep_for(std::chrono::microseconds(100));
    }
  }
  // With 3 rounds this is 30,000, the divisor for the time of queueing and frames together.
  const double requests = kRequests * static_cast<double>(state.iterations());
  state.counters["main_thread_us_per_request"] = busy / requests;
  state.counters["slowest_frame_us"] = slowestFrame;
  state.counters["failed"] = failed;
}
BENCHMARK(Requests)->Iterations(3)->Unit(benchmark::kMillisecond);

}  // namespace

BENCHMARK_MAIN();
