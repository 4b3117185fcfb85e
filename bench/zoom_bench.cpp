// The map from afar, in the whole game against a server on this machine, on a picture of 540 × 960. How long
// do frames take while each of its layers moves? Does the way from the street to the whole country and back
// run evenly, and is everything there soon after? Does the memory stay the same after many such trips?
//
// Frames are measured until their pixels have been read back. Where other programs keep the machine busy,
// processor time says more than the clock: that of the main thread and that of all threads are printed too.

#include <fmt/format.h>
#include <malloc.h>

#include <algorithm>
#include <cstdlib>
#include <ctime>
#include <numeric>

#include "engine/render/picture.h"
#include "engine/render/window.h"
#include "field/blocks/block_materials.h"
#include "field/camera/camera_controller.h"
#include "field/entities/things/ground_ring.h"
#include "field/entities/things/thing_icons.h"
#include "field/labels/poi_manager.h"
#include "field/loading/map_manager.h"
#include "field/loading/tile_block_manager.h"
#include "field/regions/region_block_manager.h"
#include "server/game_server.h"
#include "tests/engine/services/temp_folder.h"
#include "tests/wiring/whole_game.h"

using namespace App::Field::Maps;

namespace {

using Milliseconds = std::chrono::duration<double, std::milli>;
constexpr int kStreet = 9, kCountry = 1;  // rows of zoom

double ProcessorTime(clockid_t of) {
  timespec time;
  clock_gettime(of, &time);
  return time.tv_sec * 1e3 + time.tv_nsec * 1e-6;
}

struct Times {
  std::vector<double> clock, thread, all;
  static double Share(std::vector<double> times, double share) {
    std::ranges::sort(times);
    return times[static_cast<std::size_t>((times.size() - 1) * share)];
  }
  std::string Words() const {
    return fmt::format(
        "p50 {:.1f} ms, p95 {:.1f} ms, longest {:.1f} ms (main thread: {:.1f}, {:.1f}, {:.1f}; all threads "
        "together: {:.1f})",
        Share(clock, .5), Share(clock, .95), Share(clock, 1), Share(thread, .5), Share(thread, .95),
        Share(thread, 1), Share(all, .5));
  }
};

class ZoomBench {
 public:
  ZoomBench(const server::GameServer& server, const std::filesystem::path& folder)
      : game_(server.address(), folder, "1.1.1.374", MakeRenderer()) {
    int calm = 0;  // frames without a window
    game_.RunUntil([&] {
      calm = game_.IsOpen("Home") && game_.InWindows<engine::Button>().empty() ? calm + 1 : 0;
      game_.Press();
      return calm > 300;
    });
    Rest(3);
  }

  void MoveOverLayers(const std::string& pictures) {
    constexpr struct {
      const char* name;
      float distance;
    } kLayers[] = {{"city blocks", 800},
                   {"sections", 2300},
                   {"municipalities", 25'600},
                   {"prefectures", 120'000},
                   {"whole country", 1'600'000}};
    for (const auto& [name, distance] : kLayers) {
      rig().SetIdealAmountZ(-distance);
      Rest(4);
      Times times;
      for (int frame = 0; frame < 300; ++frame) {
        const float turn = frame * .03f;
        rig().gestures().groundMove = glm::vec2(std::cos(turn), std::sin(turn)) * 6.f;
        Frame(&times);
      }
      fmt::print("{}: {}; {} draws, {} triangles\n", name, times.Words(), game_.renderer->lastFrame().draws,
                 game_.renderer->lastFrame().triangles);
      if (!pictures.empty())
        engine::WritePng(fmt::format("{}-{}.png", pictures, name), *game_.renderer->Read());
    }
  }

  // Out and back at once. The picture half a second after each end has to be that of some seconds later.
  void Travel(const char* name, bool checksPicture) {
    Times times;
    double missing = 0;
    for (const int row : {kCountry, kStreet}) {
      rig().SetZoomLevelIndex(row);
      do Frame(&times);
      while (!rig().isViewpointStopped());
      if (!checksPicture) continue;
      for (int i = 0; i < 15; ++i) Frame(&times);
      const auto soon = game_.renderer->Read();
      Rest(4);
      missing = std::max(missing, Difference(*soon, *game_.renderer->Read()));
    }
    if (name != nullptr) fmt::print("{}: {}", name, times.Words());
    if (checksPicture) fmt::print("; {:.2f} % of the picture came late", 100 * missing);
    if (name != nullptr) fmt::print("\n");
  }

  void CountMemory() {
    for (int trip = 0; trip <= 50; ++trip) {
      if (trip % 10 == 0) {
        Rest(1);
        std::size_t tiles = 0;
        for (int level = 2; level <= 5; ++level) tiles += RegionBlockManager::Of(level)->tileCount();
        fmt::print("after {} trips: {:.1f} MB in use, {} tiles of regions\n", trip,
                   static_cast<double>(mallinfo2().uordblks + mallinfo2().hblkhd) / (1 << 20), tiles);
      }
      Travel(nullptr, false);
    }
  }

 private:
  static std::unique_ptr<engine::Renderer> MakeRenderer() {
    auto renderer = engine::MakeGlRenderer();
    AddBlockShaders(*renderer);
    AddRasterShader(*renderer);
    AddRegionShaders(*renderer);
    AddPoiShader(*renderer);
    AddIconShader(*renderer);
    AddRingShader(*renderer);
    return renderer;
  }
  static CameraController& rig() { return *CameraController::instance(); }

  // Thirty a second, as in the game.
  void Frame(Times* times = nullptr) {
    const auto begin = WholeGame::Clock::now();
    const double thread = ProcessorTime(CLOCK_THREAD_CPUTIME_ID),
                 all = ProcessorTime(CLOCK_PROCESS_CPUTIME_ID);
    game_.engine.Step(WholeGame::kFrame);
    game_.renderer->Read();
    if (times != nullptr) {
      times->clock.push_back(Milliseconds(WholeGame::Clock::now() - begin).count());
      times->thread.push_back(ProcessorTime(CLOCK_THREAD_CPUTIME_ID) - thread);
      times->all.push_back(ProcessorTime(CLOCK_PROCESS_CPUTIME_ID) - all);
    }
    std::this_thread::sleep_until(begin + std::chrono::microseconds(33'333));
  }
  void Rest(double seconds) {
    for (int i = 0; i < seconds * 30; ++i) Frame();
  }

  // The share of pixels that differ visibly. The player in the middle moves by itself.
  static double Difference(const engine::Texture& a, const engine::Texture& b) {
    std::size_t different = 0;
    for (int y = 0; y < a.height; ++y) {
      for (int x = 0; x < a.width; ++x) {
        if (std::abs(x - a.width / 2) < 60 && std::abs(y - a.height / 2) < 60) continue;
        const std::size_t at = (static_cast<std::size_t>(y) * a.width + x) * 4;
        different +=
            std::abs(a.pixels[at] - b.pixels[at]) > 8 || std::abs(a.pixels[at + 2] - b.pixels[at + 2]) > 8;
      }
    }
    return static_cast<double>(different) / (a.width * a.height);
  }

  WholeGame game_;
};

}  // namespace

// With a name it saves a picture of each layer there.
int main(int count, char** words) {
  setenv("SDL_VIDEODRIVER", "offscreen", 0);
  engine::Window window("zoom_bench", {540, 960});
  const server::GameServer server({.masterdata = MASTERDATA_FOLDER, .sounds = "assets/sound/packs"});
  const engine::TempFolder folder;
  ZoomBench bench(server, folder.path);
  bench.MoveOverLayers(count > 1 ? words[1] : "");
  bench.Travel("from the street to the country and back, first time", true);
  bench.Travel("the same again", true);
  bench.CountMemory();
}
