#pragma once

#include <fmt/format.h>

#include <algorithm>
#include <cstdlib>
#include <ctime>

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

// The map as it is played, in the whole game against a server on this machine, on a picture of 540 × 960: a
// player of rank 8 walks down the street with all controls in sight.
class LiveMap {
 public:
  LiveMap() {
    RunUntilCalm();
    App::Work::GameWork::instance()->ReflectRankExp(kEverything);
    RunUntilCalm();
    // The lesson in painting from afar has begun.
    auto& home = *App::UI::UIRoot::FindRoot("Root Main")->GetInChildren<App::Sequence::Home::HomeView>();
    home.m_TutorialMessage->OnClickSkip();
    RunUntilCalm();
    home.m_WalkingPoints->onClickRemoteModeEnd();
    RunUntilCalm();
    App::Field::Maps::CameraController::instance()->SetZoomLevelIndex(kStreet);
    game.steering.direction = {0, 1};
  }

  // Every window has been answered, and no other one comes.
  void RunUntilCalm() {
    int calm = 0;
    game.RunUntil([&] {
      calm = game.IsOpen("Home") && game.InWindows<engine::Button>().empty() ? calm + 1 : 0;
      game.Press();
      return calm > 300;
    });
  }

 private:
  static constexpr int kStreet = 9;         // row of zoom
  static constexpr int kEverything = 9000;  // the experience that opens all controls

  static std::unique_ptr<engine::Renderer> MakeRenderer() {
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

  const int m_Offscreen = setenv("SDL_VIDEODRIVER", "offscreen", 0);
  engine::Window m_Window{"bench", {540, 960}};
  const server::GameServer m_Server{{.masterdata = MASTERDATA_FOLDER, .sounds = "assets/sound/packs"}};
  const engine::TempFolder m_Folder;

 public:
  WholeGame game{m_Server.address(), m_Folder.path, "1.1.1.374", MakeRenderer()};
};

// Milliseconds of the main thread, without the drawing threads of a software driver.
inline double MainTime() {
  timespec time;
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  return time.tv_sec * 1e3 + time.tv_nsec * 1e-6;
}

inline double Quantile(std::vector<double> times, double part) {
  std::ranges::sort(times);
  return times[static_cast<std::size_t>((times.size() - 1) * part)];
}
