#include "tests/engine/canvas/canvas_test.h"

using namespace engine;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

std::vector<std::string> story;

void Tell(Component& c, const char* what) { story.push_back(c.object().name + " " + what); }

struct Presses : Component, PressHandler, ReleaseHandler {
  void OnPointerDown(PointerEvent&) override { Tell(*this, "press"); }
  void OnPointerUp(PointerEvent&) override { Tell(*this, "release"); }
};
struct Clicks : Component, ClickHandler {
  void OnPointerClick(PointerEvent&) override { Tell(*this, "click"); }
};
struct Drags : Component, PotentialDragHandler, BeginDragHandler, DragHandler, EndDragHandler {
  void OnInitializePotentialDrag(PointerEvent& e) override {
    if (atOnce) e.usesDragThreshold = false;
    Tell(*this, "potential");
  }
  void OnBeginDrag(PointerEvent&) override { Tell(*this, "begin"); }
  void OnDrag(PointerEvent&) override { Tell(*this, "drag"); }
  void OnEndDrag(PointerEvent&) override { Tell(*this, "end"); }
  bool atOnce = false;
};
struct Hovers : Component, EnterHandler, ExitHandler {
  void OnPointerEnter(PointerEvent&) override { Tell(*this, "enter"); }
  void OnPointerExit(PointerEvent&) override { Tell(*this, "exit"); }
};

// A gesture on a list that takes drags. The list has a row that takes presses and clicks, with a picture
// inside.
struct Gesture {
  std::string what;
  std::vector<glm::vec2> way;  // the finger presses at the first point and lifts at the last
  std::vector<std::string> events;
  bool atOnce = false, rowDrags = false;
};
void PrintTo(const Gesture& g, std::ostream* out) { *out << g.what; }

class PointerTest : public CanvasTest {
 protected:
  PointerTest() { story.clear(); }
  static std::vector<std::string> Told() { return std::exchange(story, {}); }
  // Taps after a pause, so that it isn't a double tap.
  void TapAgain(glm::vec2 at) {
    Frame(15);
    Tap(at);
  }
};
class Gestures : public PointerTest, public testing::WithParamInterface<Gesture> {};

TEST_P(Gestures, ReachTheirHandlers) {
  Object& list = Make("list", {{0, 0}, {200, 200}}).object();
  list.Add<Drags>().atOnce = GetParam().atOnce;
  Object& row = Make("row", {{0, 0}, {200, 50}}, &list).object();
  row.Add<Presses>();
  row.Add<Clicks>();
  if (GetParam().rowDrags) row.Add<Drags>();
  Make("picture", {{0, 0}, {50, 50}}, &row);
  const auto& way = GetParam().way;
  for (const glm::vec2& point : way) Press(point);
  Release(way.back());
  EXPECT_EQ(Told(), GetParam().events);
}

INSTANTIATE_TEST_SUITE_P(
    Ways, Gestures,
    testing::Values(Gesture{"a tap", {{10, 10}}, {"row press", "list potential", "row release", "row click"}},
                    Gesture{"a small move is still a tap",
                            {{10, 10}, {10, 19}},
                            {"row press", "list potential", "row release", "row click"}},
                    Gesture{"a drag of the list takes the press away",
                            {{10, 10}, {10, 20}, {10, 30}},
                            {"row press", "list potential", "list begin", "row release", "list drag",
                             "list drag", "list end"}},
                    Gesture{
                        "the list may want drags at once",
                        {{10, 10}, {10, 12}},
                        {"row press", "list potential", "list begin", "row release", "list drag", "list end"},
                        true},
                    Gesture{"who drags itself keeps press and click",
                            {{10, 10}, {10, 30}},
                            {"row press", "row potential", "row begin", "row drag", "row release",
                             "row click", "row end"},
                            false,
                            true},
                    Gesture{"released elsewhere: no click",
                            {{10, 10}, {10, 100}},
                            {"row press", "row potential", "row begin", "row drag", "row release", "row end"},
                            false,
                            true},
                    Gesture{"beside the rows", {{10, 100}}, {"list potential"}},
                    Gesture{"beside everything", {{300, 300}}, {}}));

TEST_F(PointerTest, OtherButtonsSayNothing) {
  Make("a", {{0, 0}, {100, 100}}).object().Add<Presses>();
  ui.events.Feed({.position = {10, 10}, .button = 1, .pressed = true});
  EXPECT_THAT(Told(), IsEmpty());
  ui.events.Feed({.position = {10, 10}, .pressed = true});
  ui.events.Feed({.position = {10, 10}, .button = 1, .pressed = false});
  EXPECT_THAT(Told(), ElementsAre("a press")) << "still held";
}

TEST_F(PointerTest, WhatWasDrawnLastIsHitFirst) {
  Make("back", {{0, 0}, {100, 100}}).object().Add<Clicks>();
  Graphic& front = Make("front", {{0, 0}, {100, 100}});
  front.object().Add<Clicks>();
  Object& overlay = Object::Create("Overlay");
  overlay.Add<Canvas>().order = -1;
  Make("below", {{0, 0}, {200, 200}}, &overlay).object().Add<Clicks>();

  TapAgain({50, 50});
  front.SetTakesHits(false);
  TapAgain({50, 50});
  front.SetTakesHits(true);
  front.object().SetAsFirstSibling();
  TapAgain({50, 50});
  overlay.Get<Canvas>()->order = 1;
  TapAgain({50, 50});
  EXPECT_THAT(Told(), ElementsAre("front click", "back click", "back click", "below click"));
}

// If the first tap of a double tap removes its object, the second one isn't a click on the object below.
TEST_F(PointerTest, OneTapIsOneStep) {
  Object& below = Make("below", {{0, 0}, {400, 600}}).object();
  below.Add<Clicks>();
  Object& start = Make("start", {{0, 0}, {100, 100}}).object();
  start.Add<Clicks>();
  start.Add<PointerTrigger>().Add(PointerTrigger::Click, [&](auto&) { start.SetActive(false); });
  Tap({50, 50});
  Tap({52, 50});
  Tap({200, 50});
  EXPECT_THAT(Told(), ElementsAre("start click", "below click")) << "elsewhere it counts";
  start.SetActive(true);
  Tap({50, 50});
  Frame(15);
  Tap({50, 50});
  EXPECT_THAT(Told(), ElementsAre("start click", "below click")) << "and after a moment";

  // Repeated taps on the same button count, as the button may increase a number or turn pages.
  Tap({50, 50});
  Tap({50, 50});
  ui.events.TurnPage();
  Tap({50, 50});
  EXPECT_THAT(Told(), ElementsAre("below click", "below click"));
}

struct DecisionTest : PointerTest {
  DecisionTest() {
    for (Object* button : {&start, &yes, &no}) button->Add<Clicks>();
    question.Add<Decision>();
    question.SetActive(false);
  }
  Object &start = Make("start", {{0, 0}, {100, 100}}).object(),
         &question = Make("question", {{0, 0}, {400, 600}}).object(),
         &yes = Make("yes", {{0, 0}, {100, 100}}, &question).object(),
         &no = Make("no", {{200, 0}, {300, 100}}, &question).object();
};

TEST_F(DecisionTest, WhatATapHasOpenedIgnoresTheNextOneAtTheSamePlace) {
  start.Add<PointerTrigger>().Add(PointerTrigger::Click, [&](auto&) { question.SetActive(true); });
  Tap({50, 50});
  Frame(28);
  Tap({50, 50});
  EXPECT_THAT(Told(), ElementsAre("start click"));
  Tap({250, 50});
  EXPECT_THAT(Told(), ElementsAre("no click")) << "the player has gone there";
  Frame(20);
  Tap({50, 50});
  Tap({50, 50});
  EXPECT_THAT(Told(), ElementsAre("yes click", "yes click"));
}

TEST_F(DecisionTest, WhatOpensByItselfWaitsUntilThePlayerPauses) {
  const auto isVisible = [&] { return question.Get<CanvasGroup>()->alpha() == 1; };
  Tap({50, 50});
  Frame(5);
  question.SetActive(true);
  for (int tap = 0; tap < 12; ++tap) {
    Frame(18 - tap);  // a tap every 0.6 seconds, then faster and faster
    Tap({tap % 3 == 0 ? 50 : 250, 50});
    EXPECT_FALSE(isVisible());
  }
  EXPECT_THAT(Told(), ElementsAre("start click"));
  Frame(25);
  EXPECT_TRUE(isVisible());
  Tap({250, 50});
  EXPECT_THAT(Told(), ElementsAre("no click")) << "where the last tap was, too";
}

TEST_F(PointerTest, GroupsMasksAndFiltersLetHitsThrough) {
  struct Never : Component, HitFilter {
    bool IsRaycastLocationValid(glm::vec2) const override { return false; }
  };
  Make("floor", {{0, 0}, {400, 600}}).object().Add<Clicks>();
  Object& window = Make("window", {{0, 0}, {100, 100}}).object();
  Object& button = Make("button", {{50, 50}, {150, 150}}, &window).object();
  button.Add<Clicks>();
  TapAgain({120, 120});
  auto& mask = window.Add<Mask>();
  TapAgain({120, 120});  // the button is cut off here by the mask of the window
  TapAgain({80, 80});
  mask.SetEnabled(false);
  auto& group = window.Add<CanvasGroup>();
  group.SetTakesHits(false);
  TapAgain({80, 80});
  group.SetTakesHits(true);
  button.Add<Never>();
  TapAgain({120, 120});
  EXPECT_THAT(Told(),
              ElementsAre("button click", "floor click", "button click", "floor click", "floor click"));
}

TEST_F(PointerTest, TheMouseHoversAndAFingerLeaves) {
  Make("a", {{0, 0}, {100, 100}}).object().Add<Hovers>();
  Make("b", {{100, 0}, {200, 100}}).object().Add<Hovers>();
  ui.events.Feed({.position = {50, 50}});
  ui.events.Feed({.position = {150, 50}});
  ui.events.Feed({.position = {150, 150}});
  EXPECT_THAT(Told(), ElementsAre("a enter", "a exit", "b enter", "b exit"));
  Tap({50, 50});
  EXPECT_THAT(Told(), ElementsAre("a enter", "a exit"));
}

TEST_F(PointerTest, TheFieldGetsWhatNoCanvasTakes) {
  Make("a", {{0, 0}, {100, 100}}).object().Add<Clicks>();
  Object& ground = Object::Create("ground");
  ground.Add<Clicks>();
  Object& block = Object::Create("block");
  glm::vec3 hitAt{0};
  block.Add<PointerTrigger>().Add(PointerTrigger::Click, [&](PointerEvent& e) { hitAt = e.worldPosition; });
  auto onGround = ui.events.AddFieldCast(2, [&](glm::vec2) { return Hit{.object = ground}; });
  auto onBlock = ui.events.AddFieldCast(1, [&](glm::vec2 p) -> std::optional<Hit> {
    if (p.x > 200) return std::nullopt;
    return Hit{.object = block, .worldPosition = {1, 0, 2}};
  });
  Tap({50, 50});
  Tap({300, 300});
  Tap({150, 150});
  EXPECT_THAT(Told(), ElementsAre("a click", "ground click"));
  EXPECT_EQ(hitAt, glm::vec3(1, 0, 2));

  // On the map, a drag moves the view, even if it begins on an object that takes clicks.
  for (const glm::vec2 from : {glm::vec2(50, 50), glm::vec2(300, 300)}) {
    Press(from);
    Press(from + glm::vec2(0, 10));
    Release(from);
  }
  EXPECT_THAT(Told(), ElementsAre("a click"));
  EXPECT_FALSE(ui.events.IsOverUi({150, 150}));
  onGround.reset();
  Tap({300, 300});
  EXPECT_THAT(Told(), IsEmpty());
}

TEST_F(PointerTest, ATriggersListenersAreReplacedAsASet) {
  auto& trigger = Make("a", {{0, 0}, {100, 100}}).object().Add<PointerTrigger>();
  trigger.Add(PointerTrigger::Click, [](PointerEvent&) { story.push_back("first"); });
  trigger.RemoveAll();
  trigger.Add(PointerTrigger::Click, [](PointerEvent&) { story.push_back("second"); });
  Tap({50, 50});
  EXPECT_THAT(Told(), ElementsAre("second"));
}

TEST_F(PointerTest, HandlersMayDestroyAnything) {
  struct Closes : Component, PressHandler, ClickHandler {
    void OnPointerDown(PointerEvent&) override { DestroyNow(*object().parent()); }
    void OnPointerClick(PointerEvent&) override { Tell(*this, "click"); }
  };
  Object& window = Make("window", {{0, 0}, {100, 100}}).object();
  window.Add<Drags>();
  Make("close", {{0, 0}, {100, 100}}, &window).object().Add<Closes>();
  Press({50, 50});
  Press({50, 80});
  Release({50, 80});
  EXPECT_THAT(Told(), IsEmpty());
}

}  // namespace
