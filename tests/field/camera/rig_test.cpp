#include "engine/scene/maths.h"
#include "field/camera/place_of_map.h"
#include "tests/field/camera/field_camera_test.h"
#include "tiles/convert.h"

using namespace field;

namespace {

class Rig : public FieldCameraTest {
 protected:
  float Yaw() { return rig.turning().GetPivotAngle().y; }
  float Pitch() { return rig.turning().GetPivotAngle().x; }
};

}  // namespace

TEST_F(Rig, ShowsWhomItLooksAt) {
  walker.SetPosition({300, 0, -200});
  LookAtWalker();
  EXPECT_TRUE(rig.target().isRootStopped());
  EXPECT_LT(glm::distance(rig.root().position(), walker.position()), .01f);
  const glm::vec3 at = OnScreen(walker.position());
  EXPECT_NEAR(at.x, 270, .5);
  EXPECT_GT(at.y, 300);
  EXPECT_LT(at.y, 480) << "the feet are a little below the middle";

  rig.gestures().groundMove = {0, 10};
  Frame();
  EXPECT_FALSE(rig.target().isLookAtMode()) << "a drag lets go";
  EXPECT_FALSE(rig.target().isRootStopped());
}

TEST_F(Rig, TurnsNorthTheShorterWay) {
  for (const auto& [yaw, north] : {std::pair{540.f, 360.f},
                                   {539.4f, 360.f},
                                   {-190.f, -360.f},
                                   {180.f, 0.f},
                                   {-180.f, 0.f},
                                   {181.f, 360.f},
                                   {30.f, 0.f}}) {
    rig.turning().SetPivotAngle({40, yaw});
    rig.turning().ResetRotation();
    Frame(90);
    EXPECT_NEAR(Yaw(), north, .01) << "from " << yaw;
    EXPECT_NEAR(Pitch(), 40, .01);
  }
}

TEST_F(Rig, LooksFromAboveBeyondTheNearView) {
  rig.zoom().SetZoomLevelIndex(9);
  rig.turning().SetPivotAngle({35, 0});
  Frame(60);
  EXPECT_NEAR(Pitch(), 35, .1);
  rig.zoom().SetZoomLevelIndex(4);
  while (rig.zoom().amountZ() > -200) Frame();
  EXPECT_EQ(rig.zoom().amountZ(), -200) << "however fast";
  EXPECT_NEAR(Pitch(), 35, .1) << "a picture is left to fade over the cut";
  Frame();
  EXPECT_EQ(Pitch(), 90);
  rig.gestures().rotation = {-100, 0};
  Frame(30);
  EXPECT_EQ(Pitch(), 90);
  rig.zoom().SetZoomLevelIndex(9);
  while (rig.zoom().amountZ() <= -200) Frame();
  EXPECT_EQ(Pitch(), 90) << "the same";
  Frame(120);
  EXPECT_NEAR(Pitch(), 35, .1) << "back there, as the player had it";
}

TEST_F(Rig, FogLiesOverFlatViews) {
  for (const auto& [pitch, fog] : {std::pair{39.f, 1.f}, {47.f, .5f}, {56.f, 0.f}}) {
    rig.turning().SetPivotAngle({pitch, 0});
    Frame(120);
    EXPECT_NEAR(engine::Ambience::Current().fog, fog, .1f);
  }
}

TEST_F(Rig, TheCompassOwnsTheYaw) {
  std::vector<float> told;
  rig.turning().AddListenerOfRotation(walker, [&](const glm::vec2& angle) { told.push_back(angle.y); });
  EXPECT_EQ(told.size(), 1);
  rig.turning().SetCompassAndGyroMode(true);
  for (const float heading : {170.f, 190.f, 350.f, 10.f}) {
    const float before = Yaw();
    rig.turning().SetViewRotation(engine::FromEuler({0, heading, 0}));
    rig.gestures().twist = 90;
    Frame(90);
    EXPECT_NEAR(engine::DeltaAngle(Yaw(), heading), 0, .1);
    EXPECT_LE(std::abs(Yaw() - before), 181);
  }
  EXPECT_EQ(told.back(), Yaw());

  LookAtWalker();
  walker.SetRotation(engine::FromEuler({0, 90, 0}));
  rig.turning().SetFollowUpMode(true);
  Frame(90);
  EXPECT_NEAR(engine::DeltaAngle(Yaw(), 90), 0, .1);

  rig.zoom().SetNearViewLock(ViewLockMode::NearViewLock, false);
  rig.gestures().twist = 30;
  Frame(90);
  EXPECT_NEAR(engine::DeltaAngle(Yaw(), 120), 0, .1) << "in other modes the fingers turn";
}

TEST_F(Rig, NorthComesUpFromAfarAndTheStreetLiesAsBefore) {
  const auto goAfar = [&](bool afar) {
    rig.zoom().SetZoomLevelIndex(afar ? 4 : 8);
    main.SetMode(MainCamera::Percent, afar);
    rig.SetMapScale(afar ? .125f : 1);
    const float before = Yaw();
    Frame();
    EXPECT_LT(std::abs(Yaw() - before), 5) << "softly";
    Frame(150);
  };
  for (const float street : {170.f, -100.f, 30.f}) {
    SCOPED_TRACE(street);
    rig.turning().SetPivotAngle({90, street});
    Frame(90);
    goAfar(true);
    EXPECT_NEAR(engine::DeltaAngle(Yaw(), 0), 0, .1);
    goAfar(false);
    EXPECT_NEAR(engine::DeltaAngle(Yaw(), street), 0, .1);

    goAfar(true);
    rig.gestures().twist = 50;
    Frame(90);
    EXPECT_NEAR(engine::DeltaAngle(Yaw(), 50), 0, .1);
    goAfar(false);
    EXPECT_NEAR(engine::DeltaAngle(Yaw(), 50), 0, .1) << "as the player has turned it since";
  }
}

TEST_F(Rig, MovesTheMapInPercentMode) {
  walker.SetPosition({300, 0, -200});
  LookAtWalker();
  rig.zoom().SetZoomLevelIndex(4);
  main.SetMode(MainCamera::Percent, true);
  rig.SetMapScale(.125f);
  Frame(90);
  EXPECT_EQ(rig.root().position(), glm::vec3(0));
  EXPECT_LT(glm::distance(rig.target().rootRelativePosition(), {300, 0, -200}), .01f);

  rig.gestures().groundMove = {100, 0};
  Frame(90);
  EXPECT_GT(rig.target().rootRelativePosition().x, 700);
  EXPECT_EQ(rig.root().position(), glm::vec3(0));

  main.SetMode(MainCamera::Percent, false);
  Frame();
  EXPECT_EQ(rig.target().rootRelativePosition(), glm::vec3(0));
}

// The map moves below the camera, both when the player walks and when a distant region is tapped.
TEST_F(Rig, FromAfarItFollowsAndGlides) {
  rig.zoom().SetZoomLevelIndex(4);
  main.SetMode(MainCamera::Percent, true);
  rig.SetMapScale(.125f);
  LookAtWalker();
  const glm::vec2 middle = OnScreen(PlaceOfMap(map) * glm::vec4(walker.position(), 1));
  for (const glm::vec3 step : {glm::vec3(2000, 0, 500), glm::vec3(-9000, 0, 3000)}) {
    walker.SetPosition(walker.position() + step);
    Frame(90);
    const glm::vec2 at = OnScreen(PlaceOfMap(map) * glm::vec4(walker.position(), 1));
    EXPECT_LT(glm::distance(at, middle), 1);
  }

  const glm::vec3 region(50'000, 0, -20'000), from = rig.target().rootRelativePosition();
  rig.target().SetRootAmount(region, true);
  Frame();
  const float gone = glm::distance(rig.target().rootRelativePosition(), from) / glm::distance(region, from);
  EXPECT_GT(gone, .1);
  EXPECT_LT(gone, .8) << "it isn't there at once";
  Frame(90);
  EXPECT_LT(glm::distance(rig.target().rootRelativePosition(), region), 1);
  main.SetMode(MainCamera::Percent, false);
  rig.SetMapScale(1);
  EXPECT_LT(glm::distance(rig.root().position(), region), 1) << "near the ground the view goes on there";
}

// The whole country is in view with north up. If it doesn't fit because the player has turned the map, drags
// lead to every part of it.
TEST_F(Rig, ShowsEachEndOfTheCountry) {
  constexpr engine::GeoPoint kEnds[] = {{45.5, 148.7}, {24.1, 122.9}, {24.8, 141.3}, {45.5, 141}};
  rig.gestures().SetTopViewMode(true);
  for (const glm::ivec2 window : {glm::ivec2(540, 960), {1280, 720}, {360, 400}}) {
    engine::Screen::SetSize(window);
    for (const float yaw : {0, 45, 90, 140, -90, -60}) {
      rig.zoom().SetZoomLevelIndex(kFarthestZoom);
      main.SetMode(MainCamera::Percent, true);
      rig.SetMapScale(1 / 2000.f);
      Frame(90);
      rig.turning().SetPivotAngle({90, yaw});
      Frame(90);
      for (const engine::GeoPoint& end : kEnds) {
        const auto place = [&] {
          const glm::vec3 world = tiles::Convert::CalculateWorldPosition(centre.centerLocation(), end);
          return glm::vec2(OnScreen(PlaceOfMap(map) * glm::vec4(world, 1))) / glm::vec2(window);
        };
        for (int drag = 0; drag < 40 && yaw != 0; ++drag) {
          const glm::vec2 way = 100.f * (glm::vec2(.5f) - place());
          rig.gestures().OnMouseDrag(way, glm::vec2(window) / 2.f, false);
          Frame();
        }
        EXPECT_LT(glm::distance(glm::clamp(place(), .01f, .99f), place()), .001f)
            << end.latitude << " " << end.longitude << " turned by " << yaw << " in " << window.x;
      }
    }
  }
}

// The camera is so high that the view extends half a degree of latitude to the south.
TEST_F(Rig, KeepsTheViewOnTheMap) {
  constexpr float kScale = 1 / 180.f;
  const auto southEdge = [&] {
    const float halfHeight =
        -rig.viewpoint().localPosition().z * std::tan(glm::radians(rig.fieldOfView() / 2));
    const glm::vec3 middle = rig.target().rootRelativePosition();
    return tiles::Convert::WorldPositionToLocation(kTokyo, middle - glm::vec3(0, 0, halfHeight / kScale))
        .latitude;
  };
  rig.zoom().SetZoomLevelIndex(3);
  Frame(90);
  main.SetMode(MainCamera::Percent, true);
  rig.SetMapScale(kScale);
  Frame(30);
  EXPECT_EQ(rig.target().rootRelativePosition(), glm::vec3(0))
      << "all that is seen round Tokyo lies on the map";

  rig.target().SetStagedMode(true);
  rig.target().SetRootAmount(tiles::Convert::CalculateWorldPosition(kTokyo, {-10, 139}), true);
  Frame(90);
  EXPECT_LT(southEdge(), -10) << "a screen may look beyond";
  rig.target().SetStagedMode(false);
  Frame(90);
  EXPECT_GT(southEdge(), -8.9);
  EXPECT_LT(southEdge(), 10);
}

TEST_F(Rig, AShiftOfTheWorldShowsTheSamePicture) {
  engine::Object& house = engine::Object::Create("house");
  walker.SetPosition({1500, 0, -1200});
  house.SetPosition({1530, 12, -1140});
  centre.SetEnabled(false);
  LookAtWalker();
  std::vector<glm::vec3> before;
  for (engine::Object* o : {&walker, &house}) before.push_back(OnScreen(o->position()));

  glm::vec3 shifted{0};
  centre.AddListenerOfReset(walker, [&](const glm::vec3& shift) {
    for (engine::Object* o : {&walker, &house}) o->SetPosition(o->position() + shift);
    shifted = shift;
  });
  centre.SetEnabled(true);
  for (int frame = 0; frame < 3; ++frame) {
    Frame();
    EXPECT_NEAR(shifted.x, -1500, .01);
    EXPECT_LT(glm::distance(OnScreen(walker.position()), before[0]), .02f);
    EXPECT_LT(glm::distance(OnScreen(house.position()), before[1]), .02f);
  }
  EXPECT_LT(glm::length(rig.root().position()), .001f);
}

// The player walks with short pauses. The figure must not jitter on the screen.
TEST_F(Rig, FollowsAWalkWithoutJitter) {
  for (const int row : {11, 10, 9}) {
    rig.zoom().SetZoomLevelIndex(row);
    LookAtWalker();
    std::vector<float> heights;
    float speed = 0;
    for (int frame = 0; frame < 300; ++frame) {
      const float wanted = frame % 150 < 110 ? 1.4f : 0;
      speed += (wanted - speed) * .1f;
      walker.SetPosition(walker.position() + glm::vec3(0, 0, speed * kFrame));
      // Real frames don't take equally long.
      engine.Step(kFrame + (frame % 3 - 1) * .002f);
      heights.push_back(OnScreen(walker.position()).y);
    }
    float worst = 0;
    for (std::size_t i = 2; i < heights.size(); ++i) {
      worst = std::max(worst, std::abs(heights[i] - 2 * heights[i - 1] + heights[i - 2]));
    }
    EXPECT_LT(worst, .3f) << "pixels, in row " << row;
  }
}

TEST_F(Rig, GoesAwayWithoutATrace) {
  LookAtWalker();
  engine::Destroy(cameras);
  Frame(2);
  EXPECT_FALSE(map.rig);
  EXPECT_FALSE(map.mainCamera);
  EXPECT_EQ(engine::Camera::Main(), nullptr);
}
