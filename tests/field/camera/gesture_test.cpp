/*
 * Checks how fingers, mouse, wheel and zoom buttons move the field's camera. Some tests inject
 * events into the input and let frames pass, so the whole path from the event to the rig is
 * covered; others call the gesture object directly and read the requests it has noted for the rig.
 * Distances are in pixels, with y counting upwards, and frames last a thirtieth of a second unless
 * a test steps the engine itself. Many tests run extra frames first, because a glide or a zoom
 * still under way would spoil the next measurement.
 */
#include "engine/canvas/canvas.h"
#include "engine/canvas/image.h"
#include "engine/canvas/ui.h"
#include "field/camera/place_of_map.h"
#include "tests/field/camera/field_camera_test.h"

using namespace field;
using testing::ElementsAre;
using ui::MapControlGesture;

namespace {

// Has to equal the pixelsPerCentimetre that the fixture gives to the input.
constexpr float kCentimetre = 40;

class Gestures : public FieldCameraTest {
 protected:
  Gestures() {
    fingers.onDragUpdate.Add(walker, [this](bool, bool isDrag, bool isStart) {
      // Neither flag set means that the drag is over.
      drags.push_back(isStart ? "start" : isDrag ? "drag" : "end");
    });
    rig.zoom().SetNearViewLock(ViewLockMode::Normal, true);
  }

  using Phase = engine::TouchEvent;
  // Every event gets a frame of its own, so none is merged with the next.
  void Touch(Phase::Kind kind, glm::vec2 at) {
    input.Inject(engine::TouchEvent{kind, 1, at});
    Frame();
  }
  // Moves one finger in steps, and lifts it after the last one.
  void Drag(glm::vec2 from, std::initializer_list<glm::vec2> steps) {
    Touch(Phase::Press, from);
    // Steps are relative to the place before, and the finger is lifted where the last one ended.
    // Without steps this is a tap.
    for (const glm::vec2& step : steps) Touch(Phase::Move, from += step);
    Touch(Phase::Release, from);
    Frame();
  }
  // Goes past the input, so a gesture has exactly the given numbers.
  void TwoFingers(const MapControlGesture& gesture) {
    fingers.UpdateTouchPhase(2);
    fingers.OnMapControl(gesture);
  }
  // Returns the movements that the fingers have requested from the rig, and clears them.
  std::string Wish() {
    std::string wish;
    // Reading a request also clears it. Otherwise the next case would find it again, or the next
    // frame would carry it out.
    if (std::exchange(fingers.groundMove, {})) wish += "pan ";
    if (std::exchange(fingers.rotation, {})) wish += "rotate ";
    if (std::exchange(fingers.twist, {})) wish += "twist ";
    if (std::exchange(fingers.pinch, {})) wish += "pinch ";
    return wish.empty() ? "nothing" : wish.substr(0, wish.size() - 1);
  }

  GestureInput& fingers = rig.gestures();
  std::vector<std::string> drags;
};

}  // namespace

TEST_F(Gestures, PanOrRotateAsThePlayerChose) {
  // The top view has a setting of its own. In the tilted view a double tap swaps the two roles,
  // and two fingers do what one doesn't; from above, two fingers pan in every case here and a
  // double tap changes nothing.
  const struct {
    bool topView, rotate2D, rotate3D, doubleTap;
    const char *one, *two;
  } cases[] = {
      {false, false, true, false, "rotate", "pan"}, {false, false, false, false, "pan", "rotate"},
      {false, false, true, true, "pan", "rotate"},  {false, false, false, true, "rotate", "pan"},
      {true, false, true, false, "pan", "pan"},     {true, true, false, false, "rotate", "pan"},
      {true, false, false, true, "pan", "pan"},
  };
  for (const auto& c : cases) {
    settings.singleSwipeRotate2D = c.rotate2D;
    settings.singleSwipeRotate3D = c.rotate3D;
    rig.gestures().SetTopViewMode(c.topView);
    // What a gesture does is settled as it begins, so the fingers have to be lifted before the
    // settings of the next case count.
    fingers.UpdateTouchPhase(0);
    if (c.doubleTap) fingers.OnDoubleClick();
    fingers.UpdateTouchPhase(1);
    fingers.OnDragToFinger1({0, 2 * kCentimetre}, {270, 300});
    EXPECT_EQ(Wish(), c.one);
    fingers.UpdateTouchPhase(0);
    // A double tap holds for one gesture, so the second needs its own.
    if (c.doubleTap) fingers.OnDoubleClick();
    TwoFingers({.drag = {0, kCentimetre}});
    EXPECT_EQ(Wish(), c.two);
  }
}

TEST_F(Gestures, TheGroundFollowsAFingerThatMeansIt) {
  settings.singleSwipeRotate3D = false;
  rig.turning().SetPivotAngle({70, 0});
  Frame(60);
  // This is 36 pixels. A finger has to go about a centimetre, 40 pixels, before the ground moves.
  Drag({270, 480}, {{0, -.9f * kCentimetre}});
  EXPECT_EQ(rig.root().position(), glm::vec3(0)) << "too short";
  EXPECT_THAT(drags, ElementsAre());

  const glm::vec3 mark{0, 0, 20};
  const glm::vec2 from = OnScreen(mark);
  // The steps add up to 30 to the right and 44 + 50 + 50 = 144 down, which is the way the mark has
  // to go as well.
  Drag(from, {{0, -1.1f * kCentimetre}, {0, -50}, {30, -50}});
  EXPECT_THAT(drags, ElementsAre("start", "drag", "drag", "end"));
  Frame(60);
  const glm::vec2 way = glm::vec2(OnScreen(mark)) - from;
  EXPECT_NEAR(way.x, 30, 10);
  EXPECT_NEAR(way.y, -144, 25);
}

TEST_F(Gestures, ADragTurnsTheViewLikeAPlate) {
  // A finger that goes right turns the view one way below the middle of the screen and the other
  // way above it, as if it pushed the rim of a plate.
  const struct {
    const char* what;
    float y;
    glm::vec2 way;
    int yaw, pitch;
    bool isVerticalReverse = false, isHorizontalReverse = false;
  } cases[] = {
      {"below the middle", 200, {50, 0}, 1, 0},
      {"above it", 700, {50, 0}, -1, 0},
      {"downwards", 500, {0, -50}, 0, 1},
      {"upwards, reversed", 500, {0, 50}, 0, 1, true},
      {"sidewards, reversed", 200, {50, 0}, -1, 0, false, true},
  };
  // Gives 1, -1 or 0, with changes of up to one degree counting as none: .4 is 0, -3 is -1.
  const auto sign = [](float value) { return (value > 1) - (value < -1); };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    settings.isVerticalCameraReverse = c.isVerticalReverse;
    settings.isHorizontalCameraReverse = c.isHorizontalReverse;
    // A pitch of 40 is set anew for each case, and the result is compared with it.
    rig.turning().SetPivotAngle({40, 0});
    Frame(60);
    Drag({270, c.y}, {c.way});
    Frame(60);
    EXPECT_EQ(sign(rig.turning().GetPivotAngle().y), c.yaw);
    EXPECT_EQ(sign(rig.turning().GetPivotAngle().x - 40), c.pitch);
  }
  // With the compass on, a drag must not request a yaw of its own.
  rig.turning().SetCompassAndGyroMode(true);
  fingers.UpdateTouchPhase(1);
  fingers.OnDragToFinger1({50, 50}, {270, 200});
  ASSERT_TRUE(fingers.rotation);
  EXPECT_EQ(fingers.rotation->y, 0) << "the compass turns";
}

TEST_F(Gestures, TwoFingersKeepToWhatTheyBeganWith) {
  // The first clear movement decides what two fingers do until they are lifted. At a gap of 100 a
  // twist of 3 wins over a pinch of 5, but 1.9 is too little, and at a gap of 4 even 5 doesn't
  // count.
  const struct {
    const char* what;
    std::vector<MapControlGesture> gestures;
    const char* wish;
  } cases[] = {
      {"a drag first", {{.drag = {10, 0}, .gap = 100}, {.pinch = 30, .gap = 100, .twist = 9}}, "nothing"},
      {"a twist", {{.pinch = 5, .gap = 100, .twist = 3}}, "twist"},
      {"a twist, then a pinch", {{.gap = 100, .twist = 3}, {.pinch = 30, .gap = 100}}, "nothing"},
      {"a small twist", {{.pinch = 5, .gap = 100, .twist = 1.9f}}, "pinch"},
      {"fingers too near to twist", {{.pinch = 1, .gap = 4, .twist = 5}}, "pinch"},
      {"a pinch, then a drag",
       {{.pinch = 5, .gap = 100}, {.drag = {90, 0}, .pinch = 5, .gap = 100}},
       "pinch"},
      {"hardly a drag", {{.drag = {7, 0}, .gap = 100}}, "nothing"},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    fingers.UpdateTouchPhase(0);
    std::string wish;
    for (const MapControlGesture& gesture : c.gestures) {
      TwoFingers(gesture);
      // Keeps the answer to the last gesture, while the earlier ones are read to clear their
      // requests.
      wish = Wish();
    }
    EXPECT_EQ(wish, c.wish);
  }

  fingers.UpdateTouchPhase(0);
  fingers.UpdateTouchPhase(2);
  // The count goes from two to one without passing zero, so the finger that remains must not start
  // a drag.
  fingers.UpdateTouchPhase(1);
  fingers.OnDragToFinger1({90, 0}, {270, 300});
  EXPECT_EQ(Wish(), "nothing") << "one of two was lifted";
}

TEST_F(Gestures, AMousePansWithItsRightButton) {
  constexpr int kRight = 3;
  for (const bool topView : {false, true}) {
    rig.gestures().SetTopViewMode(topView);
    input.Inject(engine::MouseEvent{engine::MouseEvent::Press, {270, 480}, kRight});
    Frame();
    // Five moves of 20 pixels: the first one starts the drag and four continue it. A mouse thus
    // needs less than the centimetre of a finger.
    for (int y = 460; y >= 380; y -= 20) {
      input.Inject(engine::MouseEvent{engine::MouseEvent::Move, {270, y}});
      Frame();
    }
    input.Inject(engine::MouseEvent{engine::MouseEvent::Release, {270, 380}, kRight});
    Frame(2);
    EXPECT_THAT(std::exchange(drags, {}), ElementsAre("start", "drag", "drag", "drag", "drag", "end"));
  }
  Frame(30);
  // The pointer went down, so the view has moved forward over the map.
  EXPECT_GT(rig.root().position().z, 5);
}

TEST_F(Gestures, TheFlatMapStaysBelowThePointer) {
  constexpr int kRight = 3;
  rig.gestures().SetTopViewMode(true);
  // Gives the place under the pointer in the map's own coordinates, which stay the same while the
  // map is moved or scaled.
  const auto underPointer = [&](glm::vec2 at) {
    const auto ground = engine::GroundPoint(main.cacheCamera().ScreenRay(at));
    return glm::vec3(glm::inverse(PlaceOfMap(map)) * glm::vec4(ground.value(), 1));
  };
  const struct {
    int height;
    float distance, scale;
  } cases[] = {{960, 400, 1}, {640, 1500, 1}, {960, 6400, .125f}, {1024, 800'000, 1 / 1024.f}};
  for (const auto& c : cases) {
    SCOPED_TRACE(c.distance);
    engine::Screen::SetSize({540, c.height});
    main.SetMode(MainCamera::Percent, c.scale < 1);
    rig.zoom().SetIdealAmountZ(-c.distance);
    // The zoom has to settle before the scale is set, and the scale gets two frames to take
    // effect.
    Frame(120);
    rig.SetMapScale(c.scale);
    Frame(2);
    for (const int button : {1, kRight}) {
      const glm::vec2 from(270, 400), to(350, 250);
      const glm::vec3 held = underPointer(from);
      const auto distanceTo = [&](glm::vec2 pointer) {
        // Projects the place that was grabbed back onto the screen and tells how many pixels it is
        // away from the pointer.
        return glm::distance(glm::vec2(OnScreen(PlaceOfMap(map) * glm::vec4(held, 1))), pointer);
      };
      input.Inject(engine::MouseEvent{engine::MouseEvent::Press, from, button});
      Frame();
      for (int step = 1; step <= 10; ++step) {
        // A step is 8 pixels right and 15 down, 17 in all. The tolerance of 10 is smaller, so the
        // map can't lag a whole frame behind.
        const glm::vec2 pointer = glm::mix(from, to, step / 10.f);
        input.Inject(engine::MouseEvent{engine::MouseEvent::Move, pointer});
        Frame();
        EXPECT_LT(distanceTo(pointer), 10) << "step " << step;
      }
      // The pointer rests for half a second before the button is released, so that the map has no
      // speed left to glide with.
      Frame(15);
      input.Inject(engine::MouseEvent{engine::MouseEvent::Release, to, button});
      Frame(60);
      EXPECT_LT(distanceTo(to), 10) << "it was held still";
    }
  }
}

TEST_F(Gestures, TheMapGlidesOnAsAMouseLetsGoOfIt) {
  constexpr int kRight = 3;
  rig.gestures().SetTopViewMode(true);
  rig.zoom().SetIdealAmountZ(-400);
  Frame(120);
  const auto flick = [&](int button) {
    input.Inject(engine::MouseEvent{engine::MouseEvent::Press, {270, 480}, button});
    Frame();
    for (int step = 1; step <= 5; ++step) {
      input.Inject(engine::MouseEvent{engine::MouseEvent::Move, {270, 480 - 20 * step}});
      // The last move has no frame of its own and arrives together with the release, so the mouse
      // lets go at full speed.
      if (step < 5) Frame();
    }
    input.Inject(engine::MouseEvent{engine::MouseEvent::Release, {270, 380}, button});
    Frame();
  };
  const auto groundAt = [&](float y) {
    return engine::GroundPoint(main.cacheCamera().ScreenRay({270, y})).value().z;
  };
  // The depth of ground that one pixel covers at this height of the screen. It turns the movement
  // of the rig into pixels per frame, to be compared with the 20 of the mouse.
  const float pixel = groundAt(481) - groundAt(480);
  const auto step = [&] {
    const float before = rig.root().position().z;
    Frame();
    return (rig.root().position().z - before) / pixel;
  };
  for (const int button : {1, kRight}) {
    flick(button);
    const float first = step();
    EXPECT_NEAR(first, 18, 3) << "nearly as fast as the mouse";
    float way = first, last = first;
    for (int frame = 0; frame < 60; ++frame) {
      const float now = step();
      EXPECT_LT(now, last);
      EXPECT_GT(now, .9f * last) << "slower and slower, without a jolt";
      way += last = now;
    }
    // If each step were .9 of the one before, the sum would stay just below ten times the first.
    // The glide has to fade more gently than that.
    EXPECT_GT(way, 10 * first);
    Frame(120);
    // Exactly zero: the glide ends, instead of creeping on by tiny amounts.
    EXPECT_EQ(step(), 0) << "it comes to rest";
  }

  const struct {
    const char* what;
    std::function<void()> stop;
  } cases[] = {
      {"a press", [&] { Drag({270, 480}, {}); }},
      {"the wheel", [&] { input.Inject(engine::WheelEvent{.01f}); }},
      {"a window",
       [&] {
         rig.SetEnabled(true, false);
         Frame();
         rig.SetEnabled(true, true);
       }},
      {"the way back to the player", [&] { rig.target().LookAt(walker, nullptr, nullptr); }},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    flick(1);
    // Makes sure that the map still glides when the cause to stop arrives; otherwise the check
    // below would prove nothing.
    EXPECT_GT(step(), 1);
    c.stop();
    Frame(90);
    EXPECT_NEAR(step(), 0, .001f);
  }
  // Depends on the last case, which sent the view back to the walker. The stopped glide must not
  // have ended that.
  EXPECT_TRUE(rig.target().isLookAtMode());
}

// A press on the gliding map only stops it. Once the map seems to rest, a press is a click.
TEST_F(Gestures, APressOnTheMapIsNoClickWhileThatGlides) {
  constexpr int kRight = 3;
  constexpr float kGlides = 1.5f, kStands = .3f;  // pixels per frame at which it glides, or seems to rest
  engine::Ui ui(input);
  engine::Object& ground = engine::Object::Create("ground");
  int clicks = 0;
  ground.Add<engine::PointerTrigger>().Add(engine::PointerTrigger::Click, [&](auto&) { ++clicks; });
  // The field is hit wherever the pointer is, so a click that fails to come was held back because
  // of the glide.
  const auto cast = ui.events.AddFieldCast(0, [&](glm::vec2) { return engine::Hit{.object = ground}; });
  rig.gestures().SetTopViewMode(true);
  rig.zoom().SetIdealAmountZ(-400);

  const glm::vec2 from(270, 480), way(0, -20);
  const auto flick = [&](int button) {
    input.Inject(engine::MouseEvent{engine::MouseEvent::Press, from, button});
    for (int step = 1; step <= 5; ++step) {
      Frame();
      input.Inject(engine::MouseEvent{engine::MouseEvent::Move, from + way * float(step)});
    }
    input.Inject(engine::MouseEvent{engine::MouseEvent::Release, from + way * 5.f, button});
    Frame();
  };
  // The finger begins with 60 pixels at once to pass its centimetre. The last case moves the map
  // without a drag, by a glide to a place 100 units ahead.
  const struct {
    const char* what;
    std::function<void()> send;
  } cases[] = {{"a mouse", [&] { flick(1); }},
               {"its right button", [&] { flick(kRight); }},
               {"a finger", [&] { Drag(from, {way * 3.f, way, way, way}); }},
               {"a tap", [&] { rig.target().GlideTo(rig.root().position() + glm::vec3(0, 0, 100)); }}};
  for (const auto& c : cases) {
    int glides = 0, stands = 0;
    // Presses after 0 to 59 frames, each time on a new glide, so that the whole range from fast to
    // resting is tried.
    for (int wait = 0; wait < 60; ++wait) {
      SCOPED_TRACE(c.what + (" has sent it " + std::to_string(wait)) + " frames ago");
      Frame(120);
      c.send();
      Frame(wait);
      // A fixed place in the world, projected before and after one frame: its shift on the screen
      // is the pace of the glide.
      const glm::vec3 mark = rig.root().position();
      const glm::vec2 before(OnScreen(mark));
      Frame();
      const float pace = glm::distance(glm::vec2(OnScreen(mark)), before);
      clicks = 0;
      input.Inject(engine::MouseEvent{engine::MouseEvent::Press, from});
      input.Inject(engine::MouseEvent{engine::MouseEvent::Release, from});
      Frame(2);
      // Between the two limits either answer is accepted.
      if (pace > kGlides) EXPECT_EQ(clicks, 0);
      if (pace < kStands) EXPECT_EQ(clicks, 1);
      glides += pace > kGlides;
      stands += pace < kStands;
    }
    // The checks in the loop depend on the pace and could all be skipped. The counts prove that
    // both sides were met more than once.
    EXPECT_GT(glides, 1) << c.what;
    EXPECT_GT(stands, 1) << c.what;
  }
}

TEST_F(Gestures, AButtonLeadsToTheNextRowHoweverSlowTheClick) {
  for (const bool closer : {true, false}) {
    // Leaves out both ends of the table, as the row before and the one after are needed.
    for (int row = kFarthestZoom + 1; row < kNearestZoom; ++row) {
      SCOPED_TRACE(row);
      const float next = kZoomLevels[row + (closer ? 1 : -1)].distance;
      for (const int frames : {1, 3, 8}) {
        rig.zoom().SetZoomLevelIndex(row);
        Frame(120);
        for (int frame = 0; frame < frames; ++frame) {
          // Set again before each frame, the way a button acts while it is held. Up to 8 frames,
          // about a quarter of a second, still lead just one row further.
          fingers.zoomButton = closer;
          Frame();
        }
        Frame(120);
        EXPECT_NEAR(rig.zoom().amountZ() / next, 1, .01f) << frames;
      }
    }
  }
  rig.zoom().SetZoomLevelIndex(9);
  for (int click = 0; click < 3; ++click) {
    fingers.zoomButton = false;
    Frame(2);
  }
  // Three clicks, two frames apart, lead from 9 to 6 although the zoom hasn't reached a row in
  // between.
  EXPECT_EQ(rig.zoom().zoomLevelIndex(), 6) << "quick ones count, too";
}

TEST_F(Gestures, AHeldButtonZoomsEvenlyUpToTheEnd) {
  for (const float frame : {1 / 60.f, 1 / 15.f}) {
    SCOPED_TRACE(frame);
    rig.zoom().SetIdealAmountZ(-400);
    Frame(120);
    const auto hold = [&](float seconds) {
      const float before = rig.zoom().amountZ();
      // Half a frame is taken off so that rounding adds no step: a third of a second is 20 steps
      // of 1/60 or 5 of 1/15.
      for (float gone = 0; gone < seconds - frame / 2; gone += frame) {
        fingers.zoomButton = false;
        engine.Step(frame);
      }
      return rig.zoom().amountZ() / before;
    };
    // Time to get up to speed, so that the two measurements that follow compare an even movement.
    hold(1);
    const float third = hold(1 / 3.f);
    EXPECT_GT(third, 1.5f);
    // Equal times have to multiply the distance by equal factors, at both frame lengths.
    EXPECT_NEAR(hold(1 / 3.f) / third, 1, .05f);
    const float distance = -rig.zoom().amountZ();
    Frame(60);
    EXPECT_LT(-rig.zoom().amountZ() / distance, 1.5f) << "let go, it comes to rest";
  }
}

TEST_F(Gestures, AMouseZoomsByItsWheelAndTurnsWithCtrl) {
  input.Inject(engine::MouseEvent{engine::MouseEvent::Move, {270, 480}, 0});
  Frame(60);
  const float distance = -rig.zoom().amountZ();
  input.Inject(engine::WheelEvent{1});
  Frame(60);
  const float nearer = -rig.zoom().amountZ();
  // One notch brings the camera to between .7 and .9 of its distance, and a notch back undoes
  // that.
  EXPECT_GT(nearer / distance, .7f);
  EXPECT_LT(nearer / distance, .9f);
  input.Inject(engine::WheelEvent{-1});
  Frame(60);
  EXPECT_NEAR(-rig.zoom().amountZ() / distance, 1, .1);

  const glm::vec2 angle = rig.turning().GetPivotAngle();
  input.Inject(engine::KeyEvent{engine::Key::LeftCtrl, true});
  input.Inject(engine::MouseEvent{engine::MouseEvent::Press, {270, 480}});
  Frame(3);
  for (int x = 290; x <= 390; x += 20) {
    input.Inject(engine::MouseEvent{engine::MouseEvent::Move, {x, 480}});
    Frame();
  }
  input.Inject(engine::MouseEvent{engine::MouseEvent::Release, {390, 480}});
  Frame(60);
  // The pointer went 120 pixels right at the same height, so the yaw changes and the pitch
  // doesn't.
  EXPECT_GT(rig.turning().GetPivotAngle().y - angle.y, 20);
  EXPECT_NEAR(rig.turning().GetPivotAngle().x, angle.x, .01);
}

TEST_F(Gestures, TheWheelZoomsAsFarOnASlowMachine) {
  input.Inject(engine::MouseEvent{engine::MouseEvent::Move, {270, 480}, 0});
  for (const float frame : {1 / 60.f, 1 / 5.f}) {
    const float distance = -rig.zoom().amountZ();
    input.Inject(engine::WheelEvent{-1});
    // Three seconds are about 180 frames in the first round and 15 in the second. Either way the
    // notch makes the distance 1.2 times as long.
    for (float seconds = 0; seconds < 3; seconds += frame) engine.Step(frame);
    EXPECT_NEAR(-rig.zoom().amountZ() / distance, 1.2f, .05f) << frame;
  }
}

TEST_F(Gestures, ADoubleTapLetsTheNextDragPan) {
  Drag({270, 480}, {});
  Touch(Phase::Press, {270, 480});
  for (int i = 1; i < 6; ++i) Touch(Phase::Move, {270, 480 - 20 * i});
  Touch(Phase::Release, {270, 380});
  // With 20 pixels a move, the first two stay within the centimetre, the third starts the drag and
  // two continue it. The end is told a frame later.
  EXPECT_THAT(drags, ElementsAre("start", "drag", "drag"));
  Frame(30);
  EXPECT_GT(rig.root().position().z, 5);
  Drag({270, 480}, {{0, -100}});
  // The fourth entry is the end of the drag above. This one adds none because it turns the view.
  EXPECT_EQ(drags.size(), 4) << "only the end: it turns again";

  Frame(30);
  Drag({270, 480}, {});
  Touch(Phase::Press, {270, 480});
  // Taking the touches away during the second tap cancels its effect, so the drag below turns the
  // view instead of panning.
  rig.SetEnabled(true, false);  // as when a window opens over the map
  Touch(Phase::Release, {270, 480});
  rig.SetEnabled(true, true);
  Drag({270, 480}, {{0, -100}});
  EXPECT_EQ(drags.size(), 4) << "no drag has followed in time";
}

TEST_F(Gestures, ADragIsNoTap) {
  EXPECT_TRUE(rig.gestures().MayClick());
  Touch(Phase::Press, {100, 100});
  // Nine pixels are still a tap; ten, a quarter of a centimetre, are not.
  Touch(Phase::Move, {109, 100});
  EXPECT_TRUE(rig.gestures().MayClick()) << "a hand trembles";
  EXPECT_NEAR(rig.turning().GetPivotAngle().y, 0, .01);
  Touch(Phase::Move, {110, 100});
  EXPECT_FALSE(rig.gestures().MayClick());
  // The finger is back near its start, but having been further away is enough to rule out a click.
  Touch(Phase::Release, {101, 100});
  EXPECT_FALSE(rig.gestures().MayClick()) << "while the tap is told";
  Frame();
  EXPECT_TRUE(rig.gestures().MayClick());

  Touch(Phase::Press, {100, 100});
  Touch(Phase::Move, {200, 100});
  Touch(Phase::Release, {200, 100});
  // No frame lies between the release and this press but the release's own. The new touch clears
  // the old drag itself.
  Touch(Phase::Press, {100, 100});
  EXPECT_TRUE(rig.gestures().MayClick()) << "a new touch, in the very next frame";
}

TEST_F(Gestures, ThatBeginOnTheCanvasBelongToIt) {
  engine::Ui ui(input);
  engine::Object& canvas = engine::Object::Create("canvas");
  canvas.Add<engine::Canvas>();
  engine::Object& button = engine::Object::Create("button", &canvas);
  button.Add<engine::Rect>().Place({0, 0}, {50, 50}, {100, 100});
  button.Add<engine::Image>();
  Frame();
  // Begins on the button and leaves it, yet remains the canvas's until the finger is lifted.
  Drag({50, 50}, {{0, 100}, {100, 0}});
  Frame(30);
  EXPECT_NEAR(rig.turning().GetPivotAngle().y, 0, .01);
  // Two taps on the button must not count as a double tap on the field, or the next drag would pan
  // instead of turning.
  for (int click = 0; click < 2; ++click) Drag({50, 50}, {});
  Drag({300, 50}, {{100, 0}});
  Frame(30);
  EXPECT_GT(rig.turning().GetPivotAngle().y, 10);
}

TEST_F(Gestures, OfAMouseBeginWhereItsPointerStands) {
  engine::Ui ui(input);
  engine::Object& canvas = engine::Object::Create("canvas");
  canvas.Add<engine::Canvas>();
  engine::Object& button = engine::Object::Create("button", &canvas);
  button.Add<engine::Rect>().Place({0, 0}, {270, 480}, {100, 100});
  button.Add<engine::Image>();
  input.Inject(engine::KeyEvent{engine::Key::LeftCtrl, true});
  for (int x = 30; x <= 510; x += 20) {
    SCOPED_TRACE(x);
    // The button reaches from 220 to 320. The places tried are 20 apart and miss both edges: 210
    // is free, 230 is not.
    const bool isFree = std::abs(x - 270) > 50;
    const glm::vec2 at(x, 480);
    input.Inject(engine::MouseEvent{engine::MouseEvent::Move, at, 0});
    Frame(30);
    const float distance = rig.zoom().amountZ(), yaw = rig.turning().GetPivotAngle().y;
    // The direction alternates from place to place, so the zoom doesn't run into an end where a
    // notch would change nothing.
    input.Inject(engine::WheelEvent{x % 40 == 30 ? 1.f : -1.f});
    Frame(60);
    EXPECT_EQ(std::abs(rig.zoom().amountZ() / distance - 1) > .05f, isFree);
    input.Inject(engine::MouseEvent{engine::MouseEvent::Press, at});
    Frame(3);
    for (int step = 1; step <= 3; ++step) {
      // Only the start decides: from 210 the drag crosses the button and still turns the view,
      // from 310 it leaves the button and doesn't.
      input.Inject(engine::MouseEvent{engine::MouseEvent::Move, at + glm::vec2(20 * step, 0)});
      Frame();
    }
    input.Inject(engine::MouseEvent{engine::MouseEvent::Release, at + glm::vec2(60, 0)});
    Frame(30);
    EXPECT_EQ(std::abs(rig.turning().GetPivotAngle().y - yaw) > 5, isFree);
  }
}

TEST_F(Gestures, AreOffWhereTheFieldTakesNoTouches) {
  rig.SetEnabled(true, false);
  Drag({270, 200}, {{100, 0}});
  Frame(30);
  EXPECT_NEAR(rig.turning().GetPivotAngle().y, 0, .01);
  rig.SetEnabled(false, false);
  // With the rig switched off, even a direct call must leave no request behind.
  fingers.UpdateTouchPhase(1);
  fingers.OnDragToFinger1({50, 50}, {270, 200});
  EXPECT_EQ(Wish(), "nothing");
}
