// Measures what the things on the map add to a frame: 500 models around the walking player, and 2,000 icons
// on the flat map, over the local server's town. Frames with and without them alternate, so that other load
// on the machine affects both equally. "main" is the processor time of the main thread alone. The optional
// argument is a file for the last picture of each view.

#include <epoxy/gl.h>
#include <fmt/format.h>

#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <ctime>
#include <random>

#include "bench/bench_window.h"
#include "bench/length.h"
#include "devtools/painted_town/painted_town.h"
#include "engine/canvas/ui.h"
#include "engine/render/picture.h"
#include "engine/render/scene_drawer.h"
#include "field/blocks/block_materials.h"
#include "field/entities/things/field_things.h"
#include "field/entities/things/ground_ring.h"
#include "field/entities/things/spot_object_manager.h"
#include "field/entities/things/thing_icons.h"
#include "field/entities/things/thing_names.h"
#include "field/entities/things/thing_view.h"
#include "field/entities/works/city_block_spot_manager.h"
#include "field/labels/taken_places.h"
#include "field/world/map.h"
#include "framework/clock/time_manager.h"
#include "save/player_save.h"
#include "state/game/game.h"
#include "tiles/convert.h"

using namespace field;
using devtools::PaintedTown;

namespace {

const int kTurn = Length(50, 2), kFrames = 12 * kTurn;

double MainTime() {  // milliseconds
  timespec time;
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  return time.tv_sec * 1e3 + time.tv_nsec * 1e-6;
}

double At(std::vector<double>& times, double part) {
  std::ranges::sort(times);
  return times[static_cast<std::size_t>((times.size() - 1) * part)];
}

template <class T, class... Parts>
T& Add(Parts&&... parts) {
  return engine::Object::Create("manager").Add<T>(std::forward<Parts>(parts)...);
}

struct Crowd {
  const char* name;
  PaintedTown::View view;
  DisplayMode mode;
  int wanted;   // number of things in view
  float reach;  // radius of the area with the things
};

void Measure(const Crowd& crowd, const std::string& picturePath) {
  Map map;
  engine::Engine engine;
  const auto renderer = engine::MakeGlRenderer();
  AddBlockShaders(*renderer);
  AddIconShader(*renderer);
  AddRingShader(*renderer);
  AddDistantShader(*renderer);
  PaintedTown town(crowd.view);
  engine::SceneDrawer drawer(*renderer);
  engine::Ui ui;
  Add<framework::TimeManager>();
  map.centre = Add<MapLocationObserver>();
  const engine::GeoPoint centre = map.centre->centerLocation();
  map.levels = Add<ZoomLevelObserver>(map);
  map.takenPlaces = Add<TakenPlaces>();
  map.icons = Add<ThingIcons>(map);
  map.thingNames = Add<ThingNames>(map);
  masterdata::FolderSource tables{MASTERDATA_FOLDER};
  save::PlayerSave save;
  auto& game = Add<state::Game>(save, masterdata::DatabaseSources{tables, tables, nullptr});
  game.tables.LoadMasterData();
  game.work.InitializeWork();
  auto& registry = Add<CityBlockSpotManager>(map, game);
  map.spots = registry;
  auto& spots = Add<SpotObjectManager>(map);
  Add<FieldThings>(map);
  town.FinishProps();
  town.Advance();

  std::minstd_rand random(1);
  std::uniform_real_distribution<float> place(-crowd.reach, crowd.reach);
  const engine::Camera& camera = *engine::Camera::Main();
  int count = 0;
  for (int inView = 0; inView < crowd.wanted;) {
    const glm::vec3 at(place(random), 0, place(random)), seen = camera.WorldToViewport(at);
    const bool isSeen = seen.z > 0 && std::abs(seen.x - .5f) < .5f && std::abs(seen.y - .5f) < .5f;
    // Limits the number of things outside the view.
    if (!isSeen && count > 2 * inView) continue;
    inView += isSeen;
    const engine::GeoPoint location = tiles::Convert::WorldPositionToLocation(centre, at);
    network::records::SpotsResponse spot;
    spot.id = fmt::to_string(++count);
    spot.displayName = fmt::format("Spot {}", count);
    spot.fixtureId = count % 6 + 1;
    spot.circleRadius = 50;
    spot.visibleCircle = true;
    spot.location = {.latitude = fmt::to_string(location.latitude),
                     .longitude = fmt::to_string(location.longitude)};
    registry.UpdateSpotWork(spot);
  }

  std::vector<double> with, without, wholeWith, wholeWithout;
  double switching = 0;
  engine::Renderer::Count bare;
  for (int frame = 0; frame < kFrames; ++frame) {
    const bool shown = frame / kTurn % 2 == 1;
    const double before = MainTime();
    spots.SetDisplayMode(shown ? crowd.mode : DisplayMode::Off);
    switching = std::max(switching, MainTime() - before);
    const double begin = MainTime();
    const auto wall = std::chrono::steady_clock::now();
    town.Advance();
    engine.Step(1 / 30.f);
    glFinish();
    if (!shown) bare = renderer->lastFrame();
    if (frame < 2 * kTurn) continue;
    (shown ? with : without).push_back(MainTime() - begin);
    const std::chrono::duration<double, std::milli> whole = std::chrono::steady_clock::now() - wall;
    (shown ? wholeWith : wholeWithout).push_back(whole.count());
  }
  fmt::print(
      "{}: {} things, {} in view; main p50 {:.2f} ms without, {:.2f} with; p95 {:.2f} without, {:.2f} with\n",
      crowd.name, count, crowd.wanted, At(without, .5), At(with, .5), At(without, .95), At(with, .95));
  fmt::print("  whole frames: p50 {:.2f} ms without, {:.2f} with; p95 {:.2f} without, {:.2f} with\n",
             At(wholeWithout, .5), At(wholeWith, .5), At(wholeWithout, .95), At(wholeWith, .95));
  const auto& drawn = renderer->lastFrame();
  fmt::print("  switching them takes up to {:.2f} ms\n", switching);
  fmt::print("  they add {} triangles to {}, and {} draws to {}\n", drawn.triangles - bare.triangles,
             bare.triangles, drawn.draws - bare.draws, bare.draws);
  if (!picturePath.empty()) engine::WritePng(picturePath, *renderer->Read());
}

}  // namespace

int main(int count, char** words) {
  const engine::Window window = OpenBenchWindow();
  const Crowd crowds[] = {{"street", PaintedTown::kViews[0], DisplayMode::Display3D, 500, 650},
                          {"flat", {"flat", 1100, 90, false}, DisplayMode::Display2D, 2000, 500}};
  for (const Crowd& crowd : crowds)
    Measure(crowd, count > 1 ? fmt::format("{}-{}.png", words[1], crowd.name) : "");
}
