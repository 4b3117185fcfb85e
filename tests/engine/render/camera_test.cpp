/*
 * Checks how a camera turns world positions into screen positions and back, what it sees, and
 * which camera is the main one. The fixture fixes the screen at 400 by 800 pixels, and the
 * expected numbers follow from that shape. Most tests set a field of view or a pose and compare
 * the results with values worked out by hand. The last test needs no camera, as it only meets a
 * ray with the ground.
 */
#include <gtest/gtest.h>

#include <glm/geometric.hpp>

#include "engine/render/camera.h"
#include "engine/render/mesh.h"
#include "engine/render/screen.h"
#include "engine/scene/maths.h"

using namespace engine;

namespace {

class CameraTest : public testing::Test {
 protected:
  CameraTest() { Screen::SetSize({400, 800}); }
  // The screen size is shared by the whole program, so the next tests must get theirs back.
  ~CameraTest() override { Screen::SetSize({540, 960}); }

  Engine engine;
  Camera& camera = Object::Create("eye").Add<Camera>();
};

void ExpectNear(const glm::vec3& a, const glm::vec3& b, float error = 1e-3f) {
  EXPECT_LT(glm::distance(a, b), error)
      << a.x << " " << a.y << " " << a.z << ", not " << b.x << " " << b.y << " " << b.z;
}

TEST_F(CameraTest, EastIsRightAndUpIsUpWhenItLooksNorth) {
  // At 90 degrees half the height equals the distance. At distance 10 the view reaches 10 up and 5
  // sideways, so x = 5 lands on the right edge, pixel 400.
  camera.fieldOfView = 90;
  struct Case {
    glm::vec3 world, screen;  // `screen`: pixels from the lower left corner, and distance
  };
  const Case cases[] = {
      {{0, 0, 10}, {200, 400, 10}},
      {{5, 0, 10}, {400, 400, 10}},  // the view is half as wide as high
      {{0, 10, 10}, {200, 800, 10}},
      {{0, 0, -10}, {200, 400, -10}},  // behind the camera
  };
  for (const auto& [world, screen] : cases) ExpectNear(camera.WorldToScreen(world), screen);
  ExpectNear(camera.WorldToViewport({5, 0, 10}), {1, .5f, 10});
}

// The direction on the ground must also be right if the camera looks straight down.
TEST_F(CameraTest, TellsWhereOnTheGroundAWayInThePictureLeads) {
  for (const float pitch : {0.f, 40.f, 90.f}) {
    for (const auto& [yaw, ahead] : {std::pair(0.f, glm::vec2(0, 1)), {90.f, {1, 0}}, {180.f, {0, -1}}}) {
      camera.object().SetRotation(FromEuler({pitch, yaw, 0}));
      ExpectNear(glm::vec3(camera.WayOnGround({0, 1}), 0), glm::vec3(ahead, 0));
      // Right is ahead turned clockwise by a quarter: at yaw 90, ahead is (1, 0) and right is (0,
      // -1).
      ExpectNear(glm::vec3(camera.WayOnGround({1, 0}), 0), {ahead.y, -ahead.x, 0});
    }
  }
}

TEST_F(CameraTest, PointsOfTheScreenLeadBackIntoTheWorld) {
  camera.object().SetLocalPosition({30, 100, -50});
  camera.object().SetLocalRotation(FromEuler({50, 120, 0}));
  camera.object().SetLocalScale({2, 2, 2});
  for (const bool orthographic : {false, true}) {
    camera.orthographic = orthographic;
    // The second viewport covers pixels 100 to 300 across and 400 to 800 upwards, so the point
    // (130, 610) lies inside both.
    for (const glm::vec4 viewport : {glm::vec4(0, 0, 1, 1), glm::vec4(.25f, .5f, .5f, .5f)}) {
      camera.viewport = viewport;
      const glm::vec3 screen(130, 610, 42);
      const glm::vec3 world = camera.ScreenToWorld(screen);
      ExpectNear(camera.WorldToScreen(world), screen, .02f);
      const Ray ray = camera.ScreenRay({130, 610});
      // The ray's direction has length 1, so this product is the distance at which the ray passes
      // the point.
      const float along = glm::dot(world - ray.origin, ray.direction);
      ExpectNear(ray.At(along), world, .01f);
      EXPECT_NEAR(glm::length(ray.direction), 1, 1e-5f);
    }
  }
}

TEST_F(CameraTest, CornersOfTheViewGoClockwiseFromTheLowerLeft) {
  camera.fieldOfView = 90;
  const auto corners = camera.FrustumCorners(4);
  ExpectNear(corners[0], {-2, -4, 4});
  ExpectNear(corners[1], {-2, 4, 4});
  ExpectNear(corners[2], {2, 4, 4});
  ExpectNear(corners[3], {2, -4, 4});
}

TEST_F(CameraTest, SeesWhatTouchesItsView) {
  camera.fieldOfView = 90;
  camera.farPlane = 100;
  struct Case {
    glm::vec3 centre;
    bool seen;
  };
  // Each box reaches 1 to all sides of its centre. The one at x = 5.5 begins at 4.5, inside the
  // half width of 5 at distance 10; the one at x = 8 begins at 7, beyond even the 5.5 at its far
  // side.
  const Case cases[] = {{{0, 0, 10}, true},   {{0, 0, -10}, false}, {{5.5f, 0, 10}, true},
                        {{8, 0, 10}, false},  {{0, 14, 10}, false}, {{0, 0, 100.5f}, true},
                        {{0, 0, 102}, false}, {{0, 0, 0}, true}};
  for (const auto& [centre, seen] : cases)
    EXPECT_EQ(camera.Sees({centre - 1.f, centre + 1.f}), seen)
        << centre.x << " " << centre.y << " " << centre.z;
}

TEST_F(CameraTest, MainIsTheFirstEnabledOneThatClaimsIt) {
  EXPECT_EQ(Camera::Main(), nullptr);
  Camera& second = Object::Create("second").Add<Camera>();
  camera.isMain = second.isMain = true;
  EXPECT_EQ(Camera::Main(), &camera);
  camera.SetEnabled(false);
  EXPECT_EQ(Camera::Main(), &second);
  camera.SetEnabled(true);
  camera.drawOrder = -1;
  EXPECT_EQ(Camera::All(), (std::vector{&camera, &second}));
  DestroyNow(second.object());
  EXPECT_EQ(Camera::Main(), &camera);
}

TEST(GroundPoint, OnlyWhereTheRayGoesDown) {
  // The ray falls 20 while it goes 20 east, from x = 10 to 30.
  const auto hit = GroundPoint({{10, 20, 30}, glm::normalize(glm::vec3(1, -1, 0))});
  ASSERT_TRUE(hit);
  ExpectNear(*hit, {30, 0, 30});
  EXPECT_FALSE(GroundPoint({{0, 20, 0}, {1, 0, 0}})) << "level";
  EXPECT_FALSE(GroundPoint({{0, 20, 0}, {0, 1, 0}})) << "upwards";
  EXPECT_FALSE(GroundPoint({{0, -1, 0}, {0, -1, 0}})) << "from below";
}

}  // namespace
