#include "screens/kit/close_up_camera.h"

#include "engine/scene/maths.h"
#include "tests/field/camera/field_camera_test.h"

namespace screens {
namespace {

using field::CameraBackup;

class CloseUpTest : public field::FieldCameraTest {
 protected:
  CloseUpCamera& Make(bool fromField = true) {
    rig.SetEnabled(false, false);
    object = engine::Instantiate("close-up", nullptr, [&](engine::Object& o) {
      AddCloseUpCamera(o, map, {.height = 1, .angle = {10, 0}, .distance = 4}).m_FromField = fromField;
    });
    return *object->Get<CloseUpCamera>();
  }
  // Returns pitch and yaw of the camera after it has come to rest.
  glm::vec2 Angle() {
    Frame(150);
    return glm::vec2(engine::ToEuler(main.cacheTransform().rotation()));
  }
  void Drag(CloseUpCamera& camera, glm::vec2 delta, float y) {
    engine::PointerEvent drag;
    drag.delta = delta;
    drag.position = {270, y};
    camera.OnDragToPivotRotation(drag);
  }
  engine::Ref<engine::Object> object;
};

TEST_F(CloseUpTest, GlidesFromTheMapAndHandsItsPoseBack) {
  LookAtWalker();
  const glm::vec3 before = main.cacheTransform().position();
  CloseUpCamera& camera = Make();
  Frame(1);
  EXPECT_LT(glm::distance(main.cacheTransform().position(), before), glm::length(before) / 2);
  EXPECT_FLOAT_EQ(main.cacheCamera().fieldOfView, 60);
  Frame(150);
  const glm::vec3 near = main.cacheTransform().position();
  EXPECT_LT(glm::distance(near, camera.m_PivotTransform->position()), 4.1f);
  EXPECT_EQ(engine::Ambience::Current().fog, 1);

  Destroy(*object);
  Frame();
  engine::Object& next = engine::Object::Create("next");
  map.cameraBackup->LoadTransformTR("viewpoint", next);
  EXPECT_LT(glm::distance(next.position(), near), .01f);
}

TEST_F(CloseUpTest, TurnsToAnotherPlaceWithoutAJump) {
  LookAtWalker();
  CloseUpCamera& camera = Make();
  Frame(150);
  const glm::vec3 before = main.cacheTransform().position(), place(300, 0, 40);
  camera.TurnTo(place);
  Frame(1);
  EXPECT_LT(glm::distance(main.cacheTransform().position(), before), glm::distance(place, before) / 2);
  Frame(200);
  EXPECT_LT(glm::distance(main.cacheTransform().position(), place), 5);
}

TEST_F(CloseUpTest, DragsTurnItWithinItsLimits) {
  CloseUpCamera& camera = Make(false);
  const struct {
    glm::vec2 drag;
    float y;
    glm::vec2 turn;
  } cases[] = {
      {{10, 0}, 700, {0, -3}},       {{10, 0}, 100, {0, 3}},     {{0, -10}, 700, {1.2f, 0}},
      {{0, -9999}, 700, {58.8f, 0}}, {{0, 9999}, 700, {-80, 0}},
  };
  for (const auto& c : cases) {
    const glm::vec2 before = Angle();
    Drag(camera, {500, 500}, c.y);  // has no effect, as another drag follows in the same frame
    Drag(camera, c.drag, c.y);
    const glm::vec2 turned = Angle() - before;
    EXPECT_NEAR(engine::DeltaAngle(c.turn.x, turned.x), 0, .1f);
    EXPECT_NEAR(engine::DeltaAngle(c.turn.y, turned.y), 0, .1f);
  }
}

}  // namespace
}  // namespace screens
