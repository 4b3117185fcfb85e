// Measures the main thread's share of a visit of 100 blocks: signing and sending the request, and reading the
// reply. The server runs on other threads of this machine.
#include <benchmark/benchmark.h>
#include <time.h>

#include <algorithm>

#include "network/services/blocks.h"
#include "tests/network/services/player.h"

namespace {

// Counts the processor time of the calling thread. Sleeping and the work of the server's threads
// don't add to it.
template <class F>
double ThreadMicroseconds(F work) {
  const auto now = [] {
    timespec time;
    ::clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) * 1e6 + static_cast<double>(time.tv_nsec) / 1e3;
  };
  const double start = now();
  work();
  return now() - start;
}

// Takes a copy because `nth_element` reorders it. Needs at least one value; for an even count it
// returns the upper of the two middle ones, index 100 of 200.
double Median(std::vector<double> values) {
  std::nth_element(values.begin(), values.begin() + values.size() / 2, values.end());
  return values[values.size() / 2];
}

void VisitOf100Blocks(benchmark::State& state) {
  Player game;
  game.SignUp();
  std::vector<std::string> blocks;
  // Collects 100 blocks for each of the 200 iterations, so every visit has its own slice. Tiles
  // are taken row by row: `i` = 31 gives column 29101 and row 12902.
  for (int i = 0; blocks.size() < 20'000; ++i) {
    constexpr int kWidth = 30;  // number of tiles in a row, from Tokyo inland
    const auto tile = town::Town().Tile(15, 29102 - i % kWidth, 12903 - i / kWidth);
    for (const auto& block : tile->blocks()) blocks.push_back(block.block_id());
  }
  std::vector<double> sending, reading;
  for (auto _ : state) {
    // `sending` grows by one per iteration and so serves as its counter: the third visit takes
    // blocks 200 to 299.
    const std::size_t first = sending.size() * 100;
    const records::Block::StateUpdating visit{{blocks.begin() + first, blocks.begin() + first + 100}, {}};
    std::size_t painted = 0;
    sending.push_back(ThreadMicroseconds([&] {
      // The callback writes to `painted` of this iteration, which the loop below waits for. The
      // step belongs to the sending time.
      std::make_shared<services::Block::StatesVisit>()->Put(
          visit, [&](const auto& c) { painted = c.blocks.size(); });
      game.engine.Step(0.001f);
    }));
    // Steps the engine until the reply has been handled. Frames without it are discarded; the one
    // in which `painted` changes is the cost of reading.
    while (painted == 0) {
      std::this_thread::sleep_for(std::chrono::microseconds(200));
      const double frame = ThreadMicroseconds([&] { game.engine.Step(0.001f); });
      if (painted > 0) reading.push_back(frame);
    }
    if (painted != 100) state.SkipWithError("not all blocks were painted");
  }
  state.counters["send_us"] = Median(sending);
  state.counters["read_us"] = Median(reading);
  state.counters["slowest_send_us"] = *std::max_element(sending.begin(), sending.end());
  state.counters["slowest_read_us"] = *std::max_element(reading.begin(), reading.end());
}
// The count is fixed to match the 20,000 blocks collected above. More iterations would need more
// blocks, or the slices would run past the end.
BENCHMARK(VisitOf100Blocks)->Iterations(200)->Unit(benchmark::kMillisecond);

}  // namespace

BENCHMARK_MAIN();
