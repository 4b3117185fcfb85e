#include "field/environment/environment.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "engine/render/mesh.h"
#include "engine/scene/maths.h"
#include "field/camera/camera_settings.h"
#include "field/camera/zoom_levels.h"
#include "field/environment/player_window.h"
#include "field/environment/sky_dome.h"
#include "field/environment/sky_painting.h"
#include "field/environment/street_lamps.h"
#include "field/loading/zoom_level_observer.h"
#include "field/meshes/mesh_plan.h"
#include "field/world/map.h"
#include "save/player_save.h"
#include "save/settings.h"
#include "tests/tiles/square_tile.h"
#include "tiles/decode_tile.h"

using namespace field;

namespace {

class EnvironmentTest : public testing::Test {
 protected:
  EnvironmentTest() {
    map.levels = engine::Object::Create("levels").Add<ZoomLevelObserver>(map);
    Environment::localHour = [this] { return hour; };
  }
  ~EnvironmentTest() override { Environment::localHour = HourOfDevice; }

  int hour = 12;
  Map map;
  save::PlayerSave save;
  engine::Engine engine;
  Environment& environment = engine::Object::Create("sun").Add<Environment>(map, save.settings);
};

}  // namespace

TEST_F(EnvironmentTest, NightLastsFromSevenToSeven) {
  for (hour = 0; hour < 24; ++hour) {
    engine.Step(.1f);
    EXPECT_EQ(environment.isNight(), hour < 7 || hour > 18) << hour;
  }
}

TEST_F(EnvironmentTest, DuskComesSlowlyAndChangesTheMusic) {
  engine.Step(.1f);
  EXPECT_EQ(environment.GetFieldBgmSoundId("BGM_FIELD_01"), "BGM_FIELD_01");
  int changes = 0;
  environment.onTypeChanged.Add([&](EnvironmentType) { ++changes; });
  hour = 19;
  engine.Step(.5f);
  EXPECT_GT(environment.lamps(), 0);
  EXPECT_LT(environment.lamps(), 1);
  for (int i = 0; i < 10; ++i) engine.Step(.5f);
  EXPECT_EQ(environment.lamps(), 1);
  EXPECT_EQ(changes, 1);
  EXPECT_EQ(environment.GetFieldBgmSoundId("BGM_FIELD_01"), "BGM_NIGHT");
  EXPECT_EQ(environment.GetFieldBgmSoundId("BGM_OF_A_COSTUME"), "BGM_OF_A_COSTUME");

  save.settings.nightMode = false;
  engine.Step(.1f);
  EXPECT_FALSE(environment.isNight()) << "players may do without nights";
}

// Beyond the edge of a block, there may be water.
TEST(StreetLamps, StandOnTheEdgesOfTheirBlocks) {
  constexpr glm::ivec3 kTile{29102, 12903, 15};
  const auto tile = tiles::DecodeTile(SquareTile(kTile.z, kTile.x, kTile.y).SerializeAsString(), kTile);
  ASSERT_FALSE(tile->blocks.empty());
  for (const auto& block : tile->blocks) {
    const auto plan = field::CreatePlan(block, false);
    const auto places = StreetLamps::PlacesAround(block);
    EXPECT_FALSE(places.empty());
    for (const glm::vec3& at : places) {
      const glm::vec2 inside =
          glm::min(glm::vec2(at.x, at.z) - plan.minVertex, plan.maxVertex - glm::vec2(at.x, at.z));
      EXPECT_GT(std::min(inside.x, inside.y), 0);
      EXPECT_LT(std::min(inside.x, inside.y), 4);
    }
  }
}

// On the street, the camera looks down at least a little, and the rank and other news cover the top of the
// picture.
TEST(Sky, TheMoonAndCloudsAreInSightOfAPlayerWhoTurnsTheView) {
  engine::Engine engine;
  auto& camera = engine::Object::Create("eye").Add<engine::Camera>();
  camera.fieldOfView = kMapFieldOfView;
  camera.aspect = 16 / 9.f;
  const auto countInSight = [&](const SkyPieces& pieces, float yaw, std::uint32_t opacity) {
    camera.object().SetRotation(engine::FromEuler({PivotSetting().angleMin, yaw, 0}));
    const float horizon = camera.WorldToViewport(engine::FromEuler({0, yaw, 0}) * glm::vec3(0, 0, 1)).y;
    int count = 0;
    for (const auto& mesh : pieces) {
      for (std::size_t i = 0; i < mesh->positions.size(); ++i) {
        const glm::vec3 at = camera.WorldToViewport(mesh->positions[i]);
        count += mesh->colours[i] >> 24 >= opacity && at.z > 0 && at.x > 0 && at.x < 1 && at.y > horizon &&
                 at.y < .85f;
      }
    }
    return count;
  };
  const SkyPieces stars = PaintStars(), clouds = PaintClouds();
  EXPECT_GT(countInSight(stars, 118, 255), 20) << "stars are nowhere as bright as the moon";
  for (int yaw = 0; yaw < 360; yaw += 45) EXPECT_GT(countInSight(clouds, yaw, 100), 20) << yaw;
}

// Otherwise, a line would separate hills and ground, or a strip of haze.
TEST(Sky, TheHillsStandWhereTheGroundEnds) {
  engine::Engine engine;
  auto& camera = engine::Object::Create("eye").Add<engine::Camera>();
  camera.fieldOfView = kMapFieldOfView;
  camera.aspect = 16 / 9.f;
  camera.farPlane = 640;
  camera.object().SetPosition({30, 70, -20});
  for (const float pitch : {5.f, 19.f, 30.f}) {
    camera.object().SetRotation(engine::FromEuler({pitch, 70, 0}));
    const glm::vec3 ahead = camera.object().rotation() * glm::vec3(0, 0, 1);
    const float way = (camera.farPlane + 70 * ahead.y) / (ahead.x * ahead.x + ahead.z * ahead.z);
    const float end = camera.WorldToViewport(glm::vec3(30 + way * ahead.x, 0, -20 + way * ahead.z)).y;
    int seen = 0;
    for (const auto& piece : PaintHills()) {
      for (std::size_t i = 0; i < piece->positions.size(); ++i) {
        if (piece->positions[i].y != 0) continue;  // not a foot
        const glm::vec4 place(piece->positions[i], 1);
        const glm::vec3 foot = camera.WorldToViewport(PlaceOfHills(camera) * place);
        if (foot.z <= 0 || foot.x < 0 || foot.x > 1) continue;
        EXPECT_NEAR(foot.y, end, .001f);
        ++seen;
      }
    }
    EXPECT_GT(seen, 30);
  }
}

TEST(PlayerWindow, LiesAroundThePlayer) {
  engine::Engine engine;
  auto& camera = engine::Object::Create("eye").Add<engine::Camera>();
  float widest = 10;
  for (const float distance : {20.f, 60.f, 140.f, 250.f, 500.f}) {
    const auto window = WindowAround(camera, {0, 0, distance});
    ASSERT_TRUE(window) << distance;
    EXPECT_NEAR(window->x, 0, .01f);
    EXPECT_LT(std::abs(window->y), window->w) << "the feet are within, too";
    EXPECT_LT(window->z, widest) << "smaller from afar";
    widest = window->z;
  }
  EXPECT_FALSE(WindowAround(camera, {0, 0, .5f}));
  EXPECT_FALSE(WindowAround(camera, {0, 0, -50}));
}
