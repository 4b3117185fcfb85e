#include "engine/canvas/scroll_view.h"

#include "engine/canvas/input_field.h"
#include "engine/canvas/layout_group.h"
#include "tests/engine/canvas/canvas_test.h"

using namespace engine;
using testing::FloatEq;
using testing::FloatNear;

namespace {

// A view of 100 by 100 units. Its content of 100 by 300 units is aligned with its top.
class ScrollTest : public CanvasTest {
 protected:
  ScrollTest() {
    Object& object = Make("view", {{0, 0}, {100, 100}}).object();
    Rect& inside = Object::Create("content", &object).Add<Rect>();
    inside.SetPivot({0, 1});
    inside.Place({0, 1}, {0, 0}, {100, 300});
    content = inside;
    view = object.Add<ScrollView>();
    view->content = inside;
    view->scrolls[0] = false;
    view->onValueChanged.Add([this](glm::vec2) { ++reports; });
    Frame();
    reports = 0;
  }
  float Y() const { return content->anchoredPosition().y; }

  Ref<ScrollView> view;
  Ref<Rect> content;
  int reports = 0;
};

TEST_F(ScrollTest, PositionsGoFromTheLowerEndToTheTop) {
  EXPECT_THAT(view->normalizedPosition(1), FloatEq(1));
  view->SetNormalizedPosition(0, 1);
  EXPECT_THAT(Y(), FloatEq(200));
  view->SetNormalizedPosition(.5f, 1);
  EXPECT_THAT(Y(), FloatEq(100));
  Frame(2);
  EXPECT_EQ(reports, 1) << "once for a change, and not again";
  content->SetSizeDelta({100, 50});
  EXPECT_THAT(view->normalizedPosition(1), FloatEq(0)) << "all is seen";
}

TEST_F(ScrollTest, DragsFollowTheFingerAndGiveWayAtTheEdge) {
  Press({50, 10});
  Press({50, 50});
  EXPECT_THAT(Y(), FloatEq(0)) << "the drag begins here";
  Press({90, 90});
  EXPECT_THAT(Y(), FloatEq(40)) << "sideways it stays";
  EXPECT_EQ(content->anchoredPosition().x, 0);
  Press({50, -50});  // 100 units below the first press, which pulls the content 100 units beyond its top
  EXPECT_THAT(Y(), FloatNear(-100 * (1 - 1 / 1.55f), .01f));
  Release({50, -50});
  Frame(40);
  EXPECT_THAT(Y(), FloatNear(0, .1f)) << "it springs back";

  view->movement = ScrollView::Movement::Clamped;
  Press({50, 90});
  Press({50, 50});
  Press({50, 0});
  EXPECT_THAT(Y(), FloatEq(0));
}

TEST_F(ScrollTest, AFlickGlidesOnAndATouchStopsIt) {
  const auto flick = [&] {
    for (float y = 10; y < 90; y += 10) {
      Press({50, y});
      Frame();
    }
    Release({50, 80});
  };
  flick();
  const float released = Y();
  Frame(3);
  EXPECT_GT(Y(), released + 10);
  Press({50, 50});
  const float touched = Y();
  Frame(3);
  EXPECT_THAT(Y(), FloatEq(touched));
  Release({50, 50});
  view->inertia = false;
  view->SetNormalizedPosition(1, 1);
  flick();
  const float stopped = Y();
  Frame(3);
  EXPECT_THAT(Y(), FloatEq(stopped));
}

// The mouse moves by 150 pixels in 70 ms. The press may fall on any moment within a frame.
TEST_F(ScrollTest, AQuickFlickOfTheMouseCountsFromItsPress) {
  constexpr double kSeconds = 1 / 60., kFlick = .07;
  content->SetSizeDelta({100, 3000});
  for (const float pressedAt : {.05f, .25f, .5f, .75f, .95f}) {
    view->SetNormalizedPosition(1, 1);
    Press({50, 10}, PointerSample::kMouse);
    for (double t = (1 - pressedAt) * kSeconds; t < kFlick; t += kSeconds) {
      engine.Step(kSeconds);
      Press({50, 10 + 150 * t / kFlick}, PointerSample::kMouse);
    }
    engine.Step(kSeconds);
    Release({50, 160}, PointerSample::kMouse);
    engine.Step(kSeconds);
    EXPECT_THAT(Y(), FloatNear(150, .1f)) << pressedAt;
    Frame(15);
    EXPECT_GT(Y(), 500) << "it glides on as fast as it was pulled: " << pressedAt;
  }
}

TEST_F(ScrollTest, TheWayToTheTopTakesAKnownTime) {
  content->SetSizeDelta({100, 3000});
  content->SetAnchoredPosition(glm::vec2(0, 2000));
  Frame();
  view->GlideToTop();
  Frame(10);
  EXPECT_THAT(Y(), FloatNear(2000 * std::pow(.8437f, 10.f), 5));
  int frames = 10;
  for (float before = -1; before != Y(); ++frames) {
    before = Y();
    Frame();
  }
  EXPECT_THAT(frames, testing::AllOf(testing::Ge(41), testing::Le(44)));
  EXPECT_EQ(Y(), 0);
}

TEST_F(ScrollTest, TheWheelRollsEvenlyAndStopsAtTheEnd) {
  content->SetSizeDelta({100, 1000});
  view->wheelSensitivity = 60;
  const auto turn = [this](float notches) { ui.events.Feed({.position = {50, 50}, .wheel = {0, notches}}); };
  turn(-1);
  Frame();
  EXPECT_THAT(Y(), testing::AllOf(testing::Gt(5), testing::Lt(50))) << "no jump";
  Frame(3);
  EXPECT_THAT(Y(), FloatNear(60, 1));
  for (int notch = 0; notch < 5; ++notch) {
    turn(-1);
    Frame();
  }
  Frame(4);
  EXPECT_THAT(Y(), FloatNear(360, 1)) << "none is lost";

  for (const float notches : {-100.f, 100.f}) {
    const float end = notches < 0 ? 900 : 0;
    turn(notches);
    Frame(10);
    EXPECT_THAT(Y(), FloatEq(end));
    turn(notches);
    Frame();
    EXPECT_THAT(Y(), FloatEq(end)) << "not beyond it";
  }
  turn(-5);
  Frame();
  Press({50, 50});
  const float touched = Y();
  Frame(3);
  EXPECT_THAT(Y(), FloatEq(touched)) << "a touch stops it";
}

TEST_F(ScrollTest, ArrowKeysMoveTheListBelowTheMouseOrAroundWhatIsSelected) {
  view->movement = ScrollView::Movement::Clamped;
  view->wheelSensitivity = 20;
  const auto press = [this](Key key) {
    ui.events.Feed(KeyEvent{key, true});
    Frame(4);
  };
  press(Key::Down);
  EXPECT_EQ(Y(), 0) << "nobody has shown to it";
  ui.events.Feed({.position = {50, 50}});
  press(Key::Down);
  press(Key::Down);
  press(Key::Up);
  press(Key::Right);
  EXPECT_THAT(Y(), FloatEq(20));
  EXPECT_TRUE(ui.events.TakesArrow({1, 1}));
  EXPECT_FALSE(ui.events.TakesArrow({1, 0})) << "it belongs to the map";

  ui.events.Feed({.position = {390, 590}});
  Object& row = Make<InputField>("row", {{0, 0}, {100, 30}}, &content->object()).object();
  row.Add<GraphicCast>();  // makes the row a target for taps
  ui.events.Select(&row);
  press(Key::Down);
  EXPECT_THAT(Y(), FloatEq(20)) << "it moves the caret";
  Destroy(*row.Get<InputField>());
  Frame();
  ui.events.Select(&row);
  press(Key::Down);
  EXPECT_THAT(Y(), FloatEq(40));
}

TEST_F(CanvasTest, ArrowKeysMoveTheScrollbarThatWasTapped) {
  auto& bar = Make("track", {{0, 0}, {200, 20}}).object().Add<Scrollbar>();
  bar.handle = Make("handle", {{0, 0}, {0, 0}}, &bar.object()).rect();
  bar.SetSteps(5);
  Frame();
  Tap({5, 5});
  const std::pair<Key, float> cases[] = {{Key::Right, .25f}, {Key::Up, .25f}, {Key::Right, .5f},
                                         {Key::Left, .25f},  {Key::Left, 0},  {Key::Left, 0}};
  for (const auto& [key, value] : cases) {
    ui.events.Feed(KeyEvent{key, true});
    EXPECT_FLOAT_EQ(bar.value(), value);
  }
}

TEST_F(ScrollTest, RowsForwardTheirDrags) {
  struct Row : Component, BeginDragHandler, DragHandler, EndDragHandler {
    void OnBeginDrag(PointerEvent& e) override { view->OnBeginDrag(e); }
    void OnDrag(PointerEvent& e) override { view->OnDrag(e); }
    void OnEndDrag(PointerEvent& e) override { view->OnEndDrag(e); }
    Ref<ScrollView> view;
  };
  Make("row", {{0, 0}, {100, 300}}, &content->object()).object().Add<Row>().view = view;
  Press({50, 10});
  Press({50, 30});
  Press({50, 60});
  EXPECT_THAT(Y(), FloatEq(30));
  EXPECT_TRUE(view->isDragging());
  Release({50, 60});
  EXPECT_FALSE(view->isDragging());
}

TEST_F(ScrollTest, ABarShowsAndSetsThePositionAndMakesRoom) {
  Object& object = view->object();
  view->SetEnabled(false);
  Rect& window = Object::Create("viewport", &object).Add<Rect>();
  window.SetPivot({0, 1});
  window.Fill();
  content->object().SetParent(&window.object());
  Rect& track = Object::Create("bar", &object).Add<Rect>();
  track.SetPivot({1, 1});
  track.SetAnchors({1, 0}, {1, 1});
  track.SetSizeDelta({10, 0});
  auto& bar = track.object().Add<Scrollbar>();
  bar.SetDirection(SlideDirection::BottomToTop);
  bar.handle = Object::Create("handle", &track.object()).Add<Rect>();
  view->viewport = window;
  view->bars[1] = {bar, ScrollView::BarVisibility::AutoHideAndExpandViewport, 2};
  view->SetEnabled(true);
  Frame(2);
  EXPECT_THAT(bar.size(), FloatEq(1 / 3.f));
  EXPECT_THAT(bar.value(), FloatEq(1));
  EXPECT_THAT(window.size().x, FloatEq(88));
  bar.Set(0);
  EXPECT_THAT(Y(), FloatEq(200));
  view->SetNormalizedPosition(.5f, 1);
  Frame();
  EXPECT_THAT(bar.value(), FloatEq(.5f));

  content->SetSizeDelta({100, 60});
  view->SetNormalizedPosition(1, 1);
  Frame(3);
  EXPECT_FALSE(bar.object().activeSelf());
  Layout::Mark(RectOf(object));
  Frame();
  EXPECT_THAT(window.size().x, FloatEq(100)) << "nothing to scroll, nothing taken away";
}

}  // namespace
