#include "tests/field/camera/field_camera_test.h"

using namespace field;
using testing::ElementsAre;

namespace {

class Zoom : public FieldCameraTest {};

struct Step {
  ViewLockMode mode;
  int from, in, out;  // zoom levels: before, after zooming in, after zooming out
};
struct Entry {
  ViewLockMode mode;
  int from, to;
};
constexpr auto Normal = ViewLockMode::Normal, Near = ViewLockMode::NearViewLock,
               Note = ViewLockMode::NoteViewLock;

}  // namespace

TEST_F(Zoom, StepsWithinTheLimitsOfItsMode) {
  for (const auto& [mode, from, in, out] : {Step{Normal, 9, 10, 8},
                                            {Normal, 11, 11, 10},
                                            {Normal, 1, 2, 1},
                                            {Near, 8, 9, 7},
                                            {Near, 1, 2, 1},
                                            {Note, 8, 8, 7},
                                            {Note, 6, 7, 6}}) {
    rig.zoom().SetNearViewLock(mode, true);
    rig.zoom().SetZoomLevelIndex(from);
    rig.zoom().ChangeZoomLevel(true);
    EXPECT_EQ(rig.zoom().zoomLevelIndex(), in);
    EXPECT_EQ(rig.zoom().idealAmountZ(), kZoomLevels[in].distance);
    rig.zoom().SetZoomLevelIndex(from);
    rig.zoom().ChangeZoomLevel(false);
    EXPECT_EQ(rig.zoom().zoomLevelIndex(), out);
  }
  rig.zoom().SetZoomLevelIndex(0);
  EXPECT_EQ(rig.zoom().zoomLevelIndex(), 1);
  rig.zoom().SetZoomLevelIndex(12);
  EXPECT_EQ(rig.zoom().zoomLevelIndex(), 11);
  EXPECT_EQ(rig.zoom().dispZoomLevelIndex(), 1);
  EXPECT_THAT(rig.zoom().tiles(), ElementsAre(17, 15, 13));
}

TEST_F(Zoom, AModeBeginsWithinItsRows) {
  for (const auto& [mode, from, to] :
       {Entry{Near, 9, 8}, {Near, 7, 7}, {Note, 10, 8}, {Note, 4, 6}, {Note, 7, 7}, {Normal, 4, 4}}) {
    rig.zoom().SetNearViewLock(Normal, true);
    rig.zoom().SetZoomLevelIndex(from);
    rig.zoom().SetNearViewLock(mode, mode == Normal);
    EXPECT_EQ(rig.zoom().zoomLevelIndex(), to);
    EXPECT_EQ(rig.zoom().idealAmountZ(), kZoomLevels[to].distance);
  }
  rig.zoom().SetNearViewLock(Near, false);
  rig.zoom().SetZoomLevelIndex(10);
  rig.zoom().SetNearViewLock(Near, false);
  EXPECT_EQ(rig.zoom().zoomLevelIndex(), 10) << "it is in this mode already";
}

TEST_F(Zoom, EveryRowIsReached) {
  for (int row = rig.zoom().GetFarLimit(); row <= rig.zoom().GetNearLimit(); ++row) {
    rig.zoom().SetZoomLevelIndex(row);
    Frame(150);
    const float distance = kZoomLevels[row].distance;
    EXPECT_NEAR(rig.zoom().amountZ() / distance, 1, .01);
    EXPECT_TRUE(rig.zoom().isViewpointStopped());
    EXPECT_EQ(rig.zoom().zoomLevelIndex(), row);
    EXPECT_NEAR(rig.viewpoint().localPosition().z / std::max(distance, -1600.f), 1, .01)
        << "the camera itself stays within 1600";
  }
  EXPECT_EQ(CalculateZoomLevelIndex(-5'000'000), 1);
  EXPECT_EQ(CalculateZoomLevelIndex(0), 12);
}

TEST_F(Zoom, ADistanceHasItsRowEvenIfTheCameraIsThereAlready) {
  constexpr float kDistance = -15'000;
  for (int row : {kFirstZoom, kFarthestZoom}) {
    rig.zoom().SetZoomLevelIndex(row);
    rig.zoom().SetIdealAmountZ(kDistance);
    Frame(300);
    EXPECT_EQ(rig.zoom().zoomLevelIndex(), CalculateZoomLevelIndex(kDistance));
  }
}

TEST_F(Zoom, APinchGivesWayBeyondTheLimitsAndSpringsBack) {
  rig.zoom().SetZoomLevelIndex(6);
  rig.zoom().SetNearViewLock(Note, true);
  Frame(150);
  rig.gestures().pinch = 5;
  Frame();
  const float far = -1300, overshoot = rig.zoom().idealAmountZ() - far;
  EXPECT_LT(overshoot, -100);
  Frame();
  EXPECT_NEAR(rig.zoom().idealAmountZ() - far, overshoot * .9f, 1);
  Frame(150);
  EXPECT_NEAR(rig.zoom().idealAmountZ(), far, 1);

  // In the normal view mode, the zoom stops immediately at the far limit.
  rig.zoom().SetNearViewLock(Normal, true);
  rig.zoom().SetIdealAmountZ(-3'000'000);
  Frame();
  EXPECT_EQ(rig.zoom().idealAmountZ(), -1'600'000);
  rig.target().SetStagedMode(true);
  rig.zoom().SetIdealAmountZ(-8'000'000);
  Frame(5);
  EXPECT_EQ(rig.zoom().idealAmountZ(), -8'000'000) << "a screen may show more";
}

// The camera can still move closer after it has reached the nearest zoom level, so the player must be able to
// zoom in further.
TEST_F(Zoom, EndsWhereNothingGoesOn) {
  constexpr float kFar = -1'600'000, kNear = -25;
  for (const auto& [distance, canGoFarther, canGoCloser] : {std::tuple{kFar, false, true},
                                                            {.8f * kFar, true, true},
                                                            {1.2f * kNear, true, true},
                                                            {kNear, true, false}}) {
    rig.zoom().SetIdealAmountZ(distance);
    Frame();
    EXPECT_EQ(!rig.zoom().isZoomLevelMin(), canGoFarther) << distance;
    EXPECT_EQ(!rig.zoom().isZoomLevelMax(), canGoCloser) << distance;
  }
}

TEST_F(Zoom, QuickFingersGoAsFarInAsOut) {
  rig.zoom().SetZoomLevelIndex(9);
  Frame(150);
  const float street = rig.zoom().idealAmountZ();
  const auto pinch = [&](float centimetres) {
    for (int i = 0; i < 10; ++i) {
      rig.gestures().pinch = centimetres;
      Frame();
    }
  };
  pinch(3);
  const float afar = rig.zoom().idealAmountZ();
  EXPECT_LT(afar, street * 50);
  pinch(-1.5f);
  EXPECT_LT(rig.zoom().idealAmountZ(), street * 5) << "half the way back";
  pinch(-1.5f);
  EXPECT_NEAR(rig.zoom().idealAmountZ() / street, 1, .01);
}

TEST_F(Zoom, SpreadingFingersBringsTheGroundNearer) {
  rig.zoom().SetZoomLevelIndex(9);
  Frame(90);
  rig.gestures().UpdateTouchPhase(2);
  rig.gestures().OnMapControl({.pinch = 40, .gap = 200});
  Frame(30);
  EXPECT_GT(rig.zoom().amountZ(), -110);
  EXPECT_LT(rig.zoom().amountZ(), -80);
}
