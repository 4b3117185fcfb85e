// walkmap: walk, and paint the map of Japan.

#include <fmt/format.h>

#include <cstdio>
#include <exception>
#include <string_view>

#include "app/flow/back_key.h"
#include "app/platform/platform.h"
#include "app/sound/cri_sound_manager.h"
#include "app/start/start.h"
#include "field/blocks/block_materials.h"
#include "field/loading/tile_block_manager.h"
#include "framework/clock/time_manager.h"
#include "framework/connection/connection_manager.h"
#include "framework/location/gps_manager.h"
#include "network/request/network_window.h"
#include "state/game/game_function.h"
#include "state/game/game_work.h"
#include "ui/roots/fade.h"
#include "ui/roots/layers.h"
#include "ui/text/localize_manager.h"

int main(int count, char** words) {
  if (count > 1 && std::string_view(words[1]) == "--help") {
    fmt::print("{}", App::kUsage);
    return 0;
  }
  try {
    const App::Options options = App::ParseOptions({words + 1, words + count});
    App::Platform platform(options);
    App::Field::Maps::AddBlockShaders(platform.renderer());
    App::Field::Maps::AddRasterShader(platform.renderer());
    App::ConnectLayers(options);
    engine::Object& managers = engine::Object::Create("Managers");
    managers.Add<Fwk::Network::ConnectionManager>();
    managers.Add<App::General::TimeManager>();
    managers.Add<App::Network::NetworkWindow>().Create();
    managers.Add<Fwk::Scene::BackKey>();
    managers.Add<Fwk::Audio::CRIAudioManager>();
    managers.Add<App::Work::GameWork>();
    managers.Add<App::Work::GameFunction>();
    auto& gps = managers.Add<Fwk::Core::GPSManager>();
    gps.SetPermission(true);
    gps.gpsUpdateEnable = true;
    App::UI::CreateLayers();
    Fwk::Graphics::Fade::instance()->In();
    managers.Add<App::GameStart>();
    platform.Run();
  } catch (const std::exception& error) {
    fmt::print(stderr, "{}\n", error.what());
    return 1;
  }
}
