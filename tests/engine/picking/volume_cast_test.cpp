/*
 * Checks pointer hits on a volume against what the main camera shows, with a ground cast that
 * answers whenever the figure isn't hit.
 */
#include <gtest/gtest.h>

#include "engine/picking/volume_cast.h"
#include "engine/render/camera.h"
#include "engine/render/screen.h"
#include "engine/render/volume.h"

using namespace engine;

TEST(VolumeCast, PointersReachWhatTheMainCameraSees) {
  Engine engine;
  EventSystem events;
  const glm::vec2 middle = glm::vec2(Screen::size()) / 2.f, corner(1);
  auto cast = AddVolumeCast(events, 100);
  auto ground = events.AddFieldCast(
      1000, [&](glm::vec2) { return Hit{.object = Object::Create("ground"), .worldPosition = {0, -1, 0}}; });
  const auto at = [&](glm::vec2 point) { return events.HitAt(point)->object->name; };
  Object& figure = Object::Create("figure");
  figure.SetLocalPosition({0, 0, 10});
  figure.Add<Volume>(1.f, 4.f);
  EXPECT_EQ(at(middle), "ground") << "there is no camera";

  Camera& camera = Object::Create("eye").Add<Camera>();
  camera.isMain = true;
  EXPECT_EQ(at(middle), "figure");
  // The camera at the origin looks along +z, so the ray meets the sphere of radius 1 around z = 10
  // at 10 - 1 = 9.
  EXPECT_NEAR(events.HitAt(middle)->worldPosition.z, 9, 1e-3f);
  EXPECT_EQ(at(corner), "ground");
  camera.cullingMask = 2;
  EXPECT_EQ(at(middle), "ground") << "what isn't seen isn't touched";
  camera.cullingMask = 1;
  // Letting go of the handle ends the cast.
  cast.reset();
  EXPECT_EQ(at(middle), "ground");
}
