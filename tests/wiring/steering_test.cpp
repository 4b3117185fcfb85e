#include "field/blocks/city_block.h"
#include "field/camera/camera_controller.h"
#include "field/city/city_block_manager.h"
#include "screens/home/home_camera.h"
#include "screens/home/home_screen.h"
#include "tests/wiring/on_the_map.h"

// Tests walking with the keys.
namespace wiring {
namespace {

struct SteeringTest : OnTheMap {
  SteeringTest() { Pass(3); }

  void Pass(float seconds) {
    for (; seconds > 0; seconds -= WholeGame::kFrame) game.engine.Step(WholeGame::kFrame);
  }
  glm::vec3 figure() const { return field::PlayerFigure(*game.map)->position(); }
  field::CameraController& rig() const { return *game.map->rig; }
};

// The frames are as uneven as on a busy machine.
TEST_F(SteeringTest, AKeyMovesTheFigureAtOnceAndEvenlyAndTheViewSoftly) {
  constexpr float kFrames[] = {.016f, .033f, .05f, .033f, .016f, .016f, .5f, .05f};
  game.steering = {.direction = {0, 1}};
  float view = 0, pace = 0;  // units a second
  const auto step = [&](float seconds) {
    const glm::vec3 from = figure(), seen = rig().root().position();
    game.engine.Step(seconds);
    view = (rig().root().position().z - seen.z) / seconds;
    return (figure().z - from.z) / seconds;
  };
  for (float time = 0; time < 4;) {
    const float before = view;
    for (const float seconds : kFrames) {
      const float speed = step(seconds);
      if (pace == 0) pace = speed;
      EXPECT_NEAR(speed, engine::Walker::kPace, .1f);
      EXPECT_NEAR(speed, pace, pace * .08f) << "after " << time << " s";  // inexact, as times are rounded
      EXPECT_GT(view, 0);
      if (time > 2) EXPECT_NEAR(view, pace, pace * .08f) << "after " << time << " s";
      time += seconds;
    }
    EXPECT_GE(view, before * .95f);
  }
  game.steering = {};
  for (int frame = 0; frame < 30; ++frame) {
    EXPECT_EQ(step(WholeGame::kFrame), 0);
    EXPECT_GE(view, 0) << "slides back";
  }
}

TEST_F(SteeringTest, TheBlocksOnTheWayAreVisited) {
  const auto place = [&] { return engine::Services::Current().location->GetData().place; };
  std::vector<engine::GeoPoint> way;
  game.steering = {.direction = {1, 1}, .fast = true};
  for (int part = 0; part < 4; ++part) {
    Pass(10);
    way.push_back(place());
  }
  game.steering = {};
  game.RunUntil([&] {
    game.Press();
    return std::ranges::all_of(way, [&](const engine::GeoPoint& at) {
      const glm::vec3 here = tiles::Convert::CalculateWorldPosition(game.map->centre->centerLocation(), at);
      float nearest = INFINITY;
      bool isVisited = false;
      game.map->city->ForEachBlock([&](const field::CityBlock& block) {
        const float distance = glm::distance(block.position(), here);
        if (distance >= nearest) return;
        nearest = distance;
        isVisited = block.visited();
      });
      return isVisited;
    });
  });
}

// When a receiver is found, it takes over from the keys, and the player walks on from the same place.
TEST_F(SteeringTest, WhoPutsTheKeysAwayWalksOnFromThere) {
  game.steering = {.direction = {0, 1}, .fast = true};
  Pass(60);
  game.steering = {};
  struct OnFoot : engine::FixSource {
    std::optional<engine::Fix> At(std::int64_t now) override {
      if (begin == 0) begin = now;
      const auto seconds = static_cast<double>((now - begin) / 1000);
      return engine::Fix{now / 1000 * 1000, start + engine::GeoPoint{seconds * 1.2e-5, 0}};
    }
    engine::GeoPoint start;
    std::int64_t begin = 0;
  };
  auto walk = std::make_unique<OnFoot>();
  walk->start = engine::Services::Current().location->GetData().place;
  engine::Services::Current().location->ExchangeSource(std::move(walk));
  const glm::vec3 from = figure();
  for (int frame = 0; frame < 30 * 10; ++frame) {
    const glm::vec3 last = figure();
    game.engine.Step(WholeGame::kFrame);
    EXPECT_LT(glm::distance(figure(), last), .3f);
  }
  EXPECT_GT(figure().z - from.z, 8);
}

TEST_F(SteeringTest, SettingOffBringsTheMapBackToThePlayer) {
  const struct {
    const char* name;
    screens::FieldMode mode;
    int zoomLevel;
    bool isWalking, comesBack;
  } cases[] = {{"in the street", screens::FieldMode::Normal, field::kFirstZoom, false, true},
               {"from afar", screens::FieldMode::Normal, 4, false, true},
               {"on the way", screens::FieldMode::Normal, field::kFirstZoom, true, false},
               {"for a block to paint", screens::FieldMode::Remote, 8, false, false}};
  auto& home = *game.flow().object().GetInChildren<screens::HomeScreen>();
  const auto whenCalm = [&] {  // waits for the end of messages, such as that about a new rank
    int calm = 0;              // frames
    game.RunUntil([&] {
      game.Press();
      calm = home.isBusy() || home.camera().isTravelling() ? 0 : calm + 1;
      return calm > 30;
    });
  };
  for (const auto& c : cases) {
    game.steering = {};
    whenCalm();
    home.SetFieldMode(c.mode);
    rig().zoom().SetZoomLevelIndex(c.zoomLevel);
    game.steering.direction = {c.isWalking ? 1 : 0, 0};
    Pass(1);
    whenCalm();
    rig().target().SetRootAmount(figure() + glm::vec3(400, 0, 0), false);
    Pass(.5f);
    game.steering.direction = {1, 0};
    Pass(.2f);
    EXPECT_EQ(rig().target().isLookAtMode(), c.comesBack) << c.name;
    home.SetFieldMode(screens::FieldMode::Normal);
  }
}

// Far from the map's centre, positions are rounded, so that a figure that rests moves by some centimetres.
TEST_F(SteeringTest, AMapThatWasMovedToAFarCityStaysThere) {
  constexpr engine::GeoPoint kCities[] = {{35.17, 136.9}, {35.68, 139.76}, {38.27, 140.87}, {43.06, 141.35}};
  for (const engine::GeoPoint& city : kCities) {
    const engine::GeoPoint centre = game.map->centre->centerLocation();
    rig().target().SetRootAmount(tiles::Convert::CalculateWorldPosition(centre, city), false);
    Pass(5);
    EXPECT_FALSE(rig().target().isLookAtMode()) << city.latitude;
  }
}

}  // namespace
}  // namespace wiring
