// The map as it is played, in the whole game against a server on this machine, on a picture of 540 × 960: a
// player of rank 8 walks down the street with all controls in sight. How long does a frame take until its
// pixels have been read back, and what do the controls add? Frames with and without them take turns, so that
// whatever else the machine does burdens both alike. "main" is the processor time of the main thread alone.
// With a file name it saves the last picture there. Where others work too, `chrt -r 5` in front of it keeps
// their load out of the figures.

#include <fmt/format.h>

#include <algorithm>
#include <cstdlib>
#include <ctime>

#include "engine/render/picture.h"
#include "engine/render/window.h"
#include "field/blocks/block_materials.h"
#include "field/camera/camera_controller.h"
#include "field/entities/things/ground_ring.h"
#include "field/entities/things/thing_icons.h"
#include "field/labels/poi_manager.h"
#include "field/loading/tile_block_manager.h"
#include "field/regions/region_block_manager.h"
#include "screens/home/view/home_view.h"
#include "server/game_server.h"
#include "state/game/game_work.h"
#include "tests/engine/services/temp_folder.h"
#include "tests/wiring/whole_game.h"

namespace {

constexpr int kFrames = 1200, kTurn = 20, kStreet = 9;  // row of zoom
constexpr int kEverything = 9000;                       // the experience that opens all controls

double MainTime() {  // milliseconds
  timespec time;
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  return time.tv_sec * 1e3 + time.tv_nsec * 1e-6;
}

struct Times {
  std::vector<double> clock, main;
  engine::Renderer::Count drawn;

  static double At(std::vector<double> times, double part) {
    std::ranges::sort(times);
    return times[static_cast<std::size_t>((times.size() - 1) * part)];
  }
  void Print(const char* name) const {
    fmt::print("{}: p50 {:.1f} ms (main {:.1f}), p95 {:.1f} ms (main {:.1f}); {} draws, {} triangles\n", name,
               At(clock, .5), At(main, .5), At(clock, .95), At(main, .95), drawn.draws, drawn.triangles);
  }
};

// Every window has been answered, and no other one comes.
void RunUntilCalm(WholeGame& game) {
  int calm = 0;
  game.RunUntil([&] {
    calm = game.IsOpen("Home") && game.InWindows<engine::Button>().empty() ? calm + 1 : 0;
    game.Press();
    return calm > 300;
  });
}

std::unique_ptr<engine::Renderer> MakeRenderer() {
  using namespace App::Field::Maps;
  auto renderer = engine::MakeGlRenderer();
  AddBlockShaders(*renderer);
  AddRasterShader(*renderer);
  AddRegionShaders(*renderer);
  AddPoiShader(*renderer);
  AddIconShader(*renderer);
  AddRingShader(*renderer);
  return renderer;
}

}  // namespace

int main(int count, char** words) {
  setenv("SDL_VIDEODRIVER", "offscreen", 0);
  engine::Window window("home_bench", {540, 960});
  const server::GameServer server({.masterdata = MASTERDATA_FOLDER, .sounds = "assets/sound/packs"});
  const engine::TempFolder folder;
  WholeGame game(server.address(), folder.path, "1.1.1.374", MakeRenderer());
  RunUntilCalm(game);
  App::Work::GameWork::instance()->ReflectRankExp(kEverything);
  RunUntilCalm(game);
  // The lesson in painting from afar has begun.
  auto& home = *App::UI::UIRoot::FindRoot("Root Main")->GetInChildren<App::Sequence::Home::HomeView>();
  home.m_TutorialMessage->OnClickSkip();
  RunUntilCalm(game);
  home.m_WalkingPoints->onClickRemoteModeEnd();
  RunUntilCalm(game);
  App::Field::Maps::CameraController::instance()->SetZoomLevelIndex(kStreet);
  engine::Object& controls = *App::UI::UIRoot::FindRoot("Root Main");
  game.steering.direction = {0, 1};

  Times with, without;
  for (int frame = 0; frame < kFrames; ++frame) {
    const bool shown = frame / kTurn % 2 == 1;
    controls.SetActive(shown);
    const auto begin = WholeGame::Clock::now();
    const double main = MainTime();
    game.engine.Step(WholeGame::kFrame);
    game.renderer->Read();
    Times& times = shown ? with : without;
    if (frame % kTurn > 1) {  // coming and going is no part of it
      times.clock.push_back(
          std::chrono::duration<double, std::milli>(WholeGame::Clock::now() - begin).count());
      times.main.push_back(MainTime() - main);
    }
    times.drawn = game.renderer->lastFrame();
    std::this_thread::sleep_until(begin + std::chrono::microseconds(33'333));
  }
  without.Print("the street alone");
  with.Print("with the controls of Home");
  if (count > 1) engine::WritePng(words[1], *game.renderer->Read());
}
