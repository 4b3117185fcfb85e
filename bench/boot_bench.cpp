// Measures the time from the start of the program to the street, at thirty frames a second, with a server on
// this machine.
#include <benchmark/benchmark.h>

#include <algorithm>

#include "server/game_server.h"
#include "tests/engine/services/temp_folder.h"
#include "tests/wiring/whole_game.h"

namespace {

using Seconds = std::chrono::duration<double>;

// Whether the screen is open and the cover over it has begun to fade.
bool IsSeen(const std::string& screen) {
  return WholeGame::flow().sequenceName() == screen && WholeGame::Cover() < 1;
}

// Runs until a new player sees the street, first from above. The counters are in milliseconds: until the
// title is visible, from the tap on the title to the end, and the longest frame.
void Boot(benchmark::State& state, const server::GameServer& server, const std::filesystem::path& folder) {
  const auto begin = std::chrono::steady_clock::now();
  WholeGame game(server.address(), folder);
  Seconds longest{0}, title{0}, tap{0};
  for (int frame = 1; !IsSeen("Home") && !IsSeen("Prologue"); ++frame) {
    const auto frameBegin = std::chrono::steady_clock::now();
    WholeGame::Press();
    game.engine.Step(WholeGame::kFrame);
    longest = std::max<Seconds>(longest, std::chrono::steady_clock::now() - frameBegin);
    if (title.count() == 0 && IsSeen("Title")) title = std::chrono::steady_clock::now() - begin;
    if (WholeGame::IsOpen("Title")) tap = std::chrono::steady_clock::now() - begin;
    std::this_thread::sleep_until(begin + frame * std::chrono::microseconds(33333));
  }
  const Seconds all = std::chrono::steady_clock::now() - begin;
  state.SetIterationTime(all.count());
  const auto add = [&state](const char* name, Seconds seconds) {
    state.counters[name] = benchmark::Counter(state.counters[name].value + seconds.count() * 1000,
                                              benchmark::Counter::kAvgIterations);
  };
  add("title", title);
  add("from the tap", all - tap);
  state.counters["longest frame"] = std::max(state.counters["longest frame"].value, longest.count() * 1000);
}

void BM_FirstStart(benchmark::State& state) {
  for (auto _ : state) {
    const server::GameServer server({.masterdata = MASTERDATA_FOLDER, .sounds = "assets/sound/packs"});
    const engine::TempFolder folder;
    Boot(state, server, folder.path);
  }
}
BENCHMARK(BM_FirstStart)->UseManualTime()->Iterations(10)->Unit(benchmark::kMillisecond);

void BM_LaterStart(benchmark::State& state) {
  const server::GameServer server({.masterdata = MASTERDATA_FOLDER, .sounds = "assets/sound/packs"});
  const engine::TempFolder folder;
  WholeGame(server.address(), folder.path).RunUntilScreen("Home");
  for (auto _ : state) Boot(state, server, folder.path);
}
BENCHMARK(BM_LaterStart)->UseManualTime()->Iterations(10)->Unit(benchmark::kMillisecond);

}  // namespace

BENCHMARK_MAIN();
