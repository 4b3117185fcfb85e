#include "devtools/walk/map_walk.h"
#include "field/camera/camera_controller.h"
#include "framework/maths/map_math.h"
#include "tests/wiring/on_the_map.h"

namespace devtools {
namespace {

using engine::GeoPoint;
using engine::KeyEvent;
using engine::MouseEvent;
using framework::MapMath::CalculateDistanceHubeny;

constexpr GeoPoint kCorner{34.5970, 133.7716};  // 111 m north of home

struct GuideTest : testing::Test {
  GeoPoint After(int seconds) {
    for (int i = 0; i < seconds; ++i) guide.At(now += 1000);
    return guide.At(now)->place;
  }
  std::int64_t now = 1714550400000;
  engine::Walker::Steering steering;
  Guide guide{std::make_unique<engine::Walker>(app::kHomeTown, [this] { return steering; })};
};

TEST_F(GuideTest, WalksThereAtItsPaceAndStays) {
  After(1);
  guide.GoTo(kCorner, 10);
  EXPECT_NEAR(CalculateDistanceHubeny(After(5), app::kHomeTown), 50, .5);
  EXPECT_TRUE(guide.isGoing());
  EXPECT_EQ(After(60), kCorner);
  EXPECT_FALSE(guide.isGoing());
}

TEST_F(GuideTest, LeapsAndWalksOnFromThereByItsSource) {
  constexpr GeoPoint kTokyo{35.6812, 139.7671};
  After(1);
  guide.GoTo(kTokyo, Guide::kLeap);
  EXPECT_EQ(After(1), kTokyo);
  steering = {{0, 1}, false};
  EXPECT_NEAR(CalculateDistanceHubeny(After(10), kTokyo), 14, .2);
}

TEST_F(GuideTest, StandsStillUntilItIsToldToGoOrToLeave) {
  After(1);
  guide.StandAt(kCorner);
  steering = {{0, 1}, false};
  EXPECT_EQ(After(10), kCorner);
  steering = {};
  guide.GoTo(app::kHomeTown, 10);
  EXPECT_NEAR(CalculateDistanceHubeny(After(5), kCorner), 50, .5);
  guide.StandAt(kCorner);
  guide.Leave();
  EXPECT_EQ(After(1), app::kHomeTown);
}

struct MapWalkTest : wiring::OnTheMap {
  static constexpr glm::vec2 kPlace{150, 600};  // where the test clicks, in pixels of the screen

  MapWalkTest() {
    engine::Object::Create("Tools").Add<MapWalk>(*game.map).metresPerSecond = 20;
    // Waits until no window covers the map: the first steps raise the player's rank, which opens one.
    int free = 0;  // frames without a window at kPlace
    game.RunUntil([&] {
      game.Press();
      free = engine::EventSystem::Current().IsOverUi(kPlace) ? 0 : free + 1;
      return free > 90;
    });
  }
  // Clicks while Shift is held. The mouse may be dragged in between.
  void Click(const glm::vec2& drag = {0, 0}) {
    game.input.Inject(KeyEvent{engine::Key::LeftShift, true});
    game.input.Inject(MouseEvent{MouseEvent::Press, kPlace});
    Step();
    for (const float share : {.5f, 1.f}) {
      game.input.Inject(MouseEvent{MouseEvent::Move, kPlace + drag * share});
      Step();
    }
    game.input.Inject(KeyEvent{engine::Key::LeftShift, false});
    game.input.Inject(MouseEvent{MouseEvent::Release, kPlace + drag});
    Step();
  }
  void Step() { game.engine.Step(WholeGame::kFrame); }
  double MetresTo(const GeoPoint& place) const {
    return CalculateDistanceHubeny(*wiring::LocationOfPlayer(*game.map).position, place);
  }
};

TEST_F(MapWalkTest, AClickOnTheMapLeadsThereThroughAReset) {
  const GeoPoint start = *wiring::LocationOfPlayer(*game.map).position;
  Click();
  ASSERT_TRUE(MapWalk::instance()->guide().isGoing());
  Step();
  // The game may move the origin of its coordinates during a walk.
  game.map->centre->ResetGameCenter({300, 200});
  game.RunUntil([] { return !MapWalk::instance()->guide().isGoing(); });
  const GeoPoint target = engine::Services::Current().location->GetData().place;
  EXPECT_GT(CalculateDistanceHubeny(start, target), 10);
  game.RunUntil([&] { return MetresTo(target) < .5; });
}

TEST_F(MapWalkTest, AClickMayLeadThereAtOnce) {
  const GeoPoint start = *wiring::LocationOfPlayer(*game.map).position;
  MapWalk::instance()->leaps = true;
  Click();
  for (float seconds = 0; seconds < .5f; seconds += WholeGame::kFrame) Step();
  EXPECT_GT(MetresTo(start), 10);
}

TEST_F(MapWalkTest, APanIsNoClick) {
  Click({80, 0});
  EXPECT_FALSE(MapWalk::instance()->guide().isGoing());
  Click();
  EXPECT_TRUE(MapWalk::instance()->guide().isGoing());
}

TEST_F(MapWalkTest, AnArrowKeyTakesOver) {
  Click();
  ASSERT_TRUE(MapWalk::instance()->guide().isGoing());
  game.input.Inject(KeyEvent{engine::Key::Up, true});
  Step();
  EXPECT_FALSE(MapWalk::instance()->guide().isGoing());
}

}  // namespace
}  // namespace devtools
