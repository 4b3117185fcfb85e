#include "field/world/seen_ground.h"

#include <gtest/gtest.h>

#include "engine/render/camera.h"
#include "engine/render/screen.h"
#include "engine/scene/maths.h"

namespace field {

namespace {

// The ground consists of squares of 100 units. The camera looks at them from above, at various angles.
class Ground : public testing::Test {
 protected:
  Ground() {
    engine::Screen::SetSize({400, 600});
    camera.isMain = true;
    camera.orthographic = true;
    camera.orthographicSize = 300;  // shows 400 by 600 units
    camera.object().SetPosition({0, 100, 0});
  }
  bool IsCovered(float pitch, float yaw, glm::ivec2 hole) {
    camera.object().SetRotation(engine::FromEuler({pitch, yaw, 0}));
    SeenGround seen(camera);
    for (int x = -5; x < 5; ++x) {
      for (int z = -5; z < 5; ++z) {
        const glm::vec2 from(x * 100, z * 100), to = from + 100.f;
        if (glm::ivec2(x, z) == hole) continue;
        seen.Cover(std::array<glm::vec2, 3>{from, {from.x, to.y}, to});
        seen.Cover(std::array<glm::vec2, 3>{from, to, {to.x, from.y}});
      }
    }
    return seen.isCovered();
  }

  engine::Engine engine;
  engine::Camera& camera = engine::Object::Create("camera").Add<engine::Camera>();
};

TEST_F(Ground, IsCoveredUnlessAHoleIsSeen) {
  constexpr glm::ivec2 kBeyond{4, 4}, kMiddle{0, 0}, kCorner{1, 2}, kRight{2, 0};
  for (const float yaw : {0.f, 30.f, 90.f, 180.f, 300.f}) {
    EXPECT_TRUE(IsCovered(90, yaw, kBeyond)) << yaw;
    EXPECT_FALSE(IsCovered(90, yaw, kMiddle)) << yaw;
  }
  EXPECT_FALSE(IsCovered(90, 0, kCorner));
  EXPECT_TRUE(IsCovered(90, 0, kRight));
  EXPECT_FALSE(IsCovered(90, 90, kRight)) << "the picture is higher than wide";
}

TEST_F(Ground, TheHorizonIsNeverCovered) {
  camera.orthographic = false;
  EXPECT_FALSE(IsCovered(5, 0, {4, 4}));
}

}  // namespace

}  // namespace field
