#pragma once

#include <epoxy/gl.h>
#include <fmt/format.h>

#include <algorithm>
#include <ctime>

#include "bench/bench_window.h"
#include "bench/length.h"
#include "server/game_server.h"
#include "tests/engine/services/temp_folder.h"
#include "tests/wiring/whole_game.h"
#include "wiring/wiring.h"

// Returns the main thread's processor time in milliseconds, without the drawing threads of a software driver;
// or the time of another processor clock.
inline double MainTime(clockid_t clock = CLOCK_THREAD_CPUTIME_ID) {
  timespec time;
  clock_gettime(clock, &time);
  return time.tv_sec * 1e3 + time.tv_nsec * 1e-6;
}

inline double Quantile(std::vector<double> times, double part) {
  std::ranges::sort(times);
  return times[static_cast<std::size_t>((times.size() - 1) * part)];
}

// Runs the whole game on a picture of 540 × 960, with a server on this machine, and measures its frames: the
// time until each is drawn, and the processor time of the main thread.
class DrawnGame {
 public:
  struct Times {
    std::vector<double> clock, main, all;  // milliseconds: elapsed, of the main thread, of all threads

    std::string At(double part) const {
      return fmt::format("{:.1f} ms (main {:.1f})", Quantile(clock, part), Quantile(main, part));
    }
  };

  // Answers all message windows until no new one opens.
  void RunUntilCalm() {
    int calm = 0;
    game.RunUntil([&] {
      calm = game.IsOpen("Home") && game.InWindows<engine::Button>().empty() ? calm + 1 : 0;
      game.Press();
      return calm > Length(300, 30);
    });
  }
  // Runs one frame at the game's normal rate, so that other threads get their usual time.
  void Frame(Times* times = nullptr) {
    const auto begin = std::chrono::steady_clock::now();
    const double main = MainTime(), all = MainTime(CLOCK_PROCESS_CPUTIME_ID);
    game.engine.Step(WholeGame::kFrame);
    glFinish();
    if (times != nullptr) {
      times->clock.push_back(
          std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - begin).count());
      times->main.push_back(MainTime() - main);
      times->all.push_back(MainTime(CLOCK_PROCESS_CPUTIME_ID) - all);
    }
    std::this_thread::sleep_until(begin + std::chrono::microseconds(33'333));
  }

 private:
  static std::unique_ptr<engine::Renderer> MakeRenderer() {
    auto renderer = engine::MakeGlRenderer();
    wiring::AddMapShaders(*renderer);
    return renderer;
  }

  const engine::Window window_ = OpenBenchWindow();
  const server::GameServer server_{{.masterdata = MASTERDATA_FOLDER, .sounds = "assets/sound/packs"}};
  const engine::TempFolder folder_;

 public:
  WholeGame game{server_.address(), folder_.path, "1.1.1.374", MakeRenderer()};
};
