/*
 * Checks what happens to the camera's pose when the field is switched off or another screen takes
 * over. The rig and the backup keep two poses apart: one that passes from screen to screen, and
 * one that the field camera stores for itself. The tests switch the rig with SetEnabled, whose two
 * flags control the view and the touches, and compare positions afterwards.
 */
#include "tests/field/camera/field_camera_test.h"

using namespace field;

namespace {

class Backup : public FieldCameraTest {
 protected:
  CameraBackup& backup = *map.cameraBackup;
};

}  // namespace

TEST_F(Backup, TheFieldMayBeSeenWithoutTakingTouches) {
  // The first flag governs both cameras, the second the behaviours, so the view can stay while
  // touches are off.
  for (const auto& [seen, touched] : {std::pair(true, true), {true, false}, {false, false}}) {
    rig.SetEnabled(seen, touched);
    EXPECT_EQ(rig.enabled(), seen);
    EXPECT_EQ(rig.m_SubCamera->enabled(), seen);
    EXPECT_EQ(rig.m_Behaviours.front()->enabled(), touched);
  }
}

TEST_F(Backup, HandsThePoseOver) {
  engine::Object& node = engine::Object::Create("node");
  node.SetPosition({1, 2, 3});
  backup.LoadTransformTR("root", node);
  EXPECT_EQ(node.position(), glm::vec3(1, 2, 3)) << "nothing was saved yet";

  walker.SetPosition({50, 0, 60});
  LookAtWalker();
  rig.BackupCamera();
  // Taken before the rig is switched off, as the values to compare with later.
  const glm::vec3 root = rig.root().position(), viewpoint = rig.viewpoint().position();
  rig.SetEnabled(false, false);  // switching the rig off saves its pose

  // The rig of the next screen starts with the saved pose, and saves its own.
  engine::Object& otherRoot = engine::Object::Create("root");
  engine::Object& otherPivot = engine::Object::Create("pivot", &otherRoot);
  engine::Object& otherViewpoint = engine::Object::Create("viewpoint", &otherPivot);
  backup.LoadTransformTR(otherRoot, otherPivot, otherViewpoint);
  EXPECT_LT(glm::distance(otherViewpoint.position(), viewpoint), .01f);
  EXPECT_LT(glm::distance(otherViewpoint.forward(), rig.viewpoint().forward()), .001f);
  otherRoot.SetPosition({7, 0, 8});
  // Overwrites the pose that was handed over, but not the one from BackupCamera.
  backup.SaveTransformTR(otherRoot, otherPivot, otherViewpoint);

  // Takes the pose that the other screen has saved, hence (7, 0, 8) and not the rig's former
  // place.
  rig.RestoreCamera();
  EXPECT_EQ(rig.root().position(), glm::vec3(7, 0, 8));
  backup.LoadTransformTR2(otherRoot, otherPivot, otherViewpoint);
  EXPECT_EQ(otherRoot.position(), root) << "the field camera's own backup is another one";
}

TEST_F(Backup, TheMainCameraFollowsOneRigAtATime) {
  rig.SetEnabled(false, false);
  EXPECT_FALSE(main.hasListenerOfLateUpdate());
  const glm::vec3 before = main.cacheTransform().position();
  // Moved while the rig is off: the main camera must stay, and catch up once the rig is on again.
  rig.viewpoint().SetPosition({0, 500, 0});
  Frame();
  EXPECT_EQ(main.cacheTransform().position(), before);
  rig.SetEnabled(true, true);
  Frame();
  EXPECT_EQ(main.cacheTransform().position(), rig.viewpoint().position());
}
