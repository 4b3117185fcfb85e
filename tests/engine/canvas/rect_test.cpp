#include "tests/engine/canvas/canvas_test.h"

using namespace engine;

namespace {

struct Hanging {
  const char* how;
  glm::vec2 anchorMin, anchorMax, pivot, position, sizeDelta;
  Area onScreen;  // the rectangle on the screen, in a parent that covers 100,100 to 300,200
};
void PrintTo(const Hanging& h, std::ostream* out) { *out << h.how; }
class RectTest : public CanvasTest {};
class RectPlaces : public CanvasTest, public testing::WithParamInterface<Hanging> {};

Area OnScreen(const Rect& rect) { return {rect.corners()[0], rect.corners()[2]}; }

TEST_P(RectPlaces, FollowFromAnchorsAndPivot) {
  const Hanging& h = GetParam();
  Graphic& parent = Make("parent", {{100, 100}, {300, 200}});
  Rect& rect = Object::Create("child", &parent.object()).Add<Rect>();
  rect.SetAnchors(h.anchorMin, h.anchorMax);
  rect.SetPivot(h.pivot);
  rect.SetSizeDelta(h.sizeDelta);
  rect.SetAnchoredPosition(h.position);
  EXPECT_EQ(OnScreen(rect), h.onScreen);
  EXPECT_EQ(rect.area().size(), h.onScreen.size());
  EXPECT_EQ(rect.area().min, -h.pivot * h.onScreen.size());
}

INSTANTIATE_TEST_SUITE_P(
    Settings, RectPlaces,
    testing::Values(
        Hanging{"middle", {.5f, .5f}, {.5f, .5f}, {.5f, .5f}, {0, 0}, {40, 20}, {{180, 140}, {220, 160}}},
        Hanging{"upper left", {0, 1}, {0, 1}, {0, 1}, {10, -5}, {40, 20}, {{110, 175}, {150, 195}}},
        Hanging{"lower right", {1, 0}, {1, 0}, {0, 0}, {0, 0}, {40, 20}, {{300, 100}, {340, 120}}},
        Hanging{"a border", {0, 0}, {1, 1}, {.5f, .5f}, {0, 0}, {-20, -10}, {{110, 105}, {290, 195}}},
        Hanging{"as high", {0, 0}, {1, 1}, {0, 1}, {0, 0}, {-20, 0}, {{100, 100}, {280, 200}}},
        Hanging{"left half", {0, .5f}, {.5f, .5f}, {0, .5f}, {0, 0}, {0, 30}, {{100, 135}, {200, 165}}}));

TEST_F(RectTest, ChildrenFollowTheirParentsSize) {
  Graphic& parent = Make("parent", {{0, 0}, {100, 100}});
  Rect& child = Object::Create("child", &parent.object()).Add<Rect>();
  child.Fill(10, 10, 10, 10);
  Rect& corner = Object::Create("corner", &child.object()).Add<Rect>();
  corner.SetPivot({1, 1});
  corner.Place({1, 1}, {0, 0}, {5, 5});
  parent.rect().SetSizeDelta({200, 50});
  EXPECT_EQ(OnScreen(child), (Area{{10, 10}, {190, 40}}));
  EXPECT_EQ(OnScreen(corner), (Area{{185, 35}, {190, 40}}));
}

TEST_F(RectTest, OffsetsAndSizesWorkWithAnyAnchors) {
  Graphic& parent = Make("parent", {{0, 0}, {100, 100}});
  Rect& rect = Object::Create("child", &parent.object()).Add<Rect>();
  rect.Fill();
  rect.SetOffsetMin({10, 20});
  rect.SetOffsetMax({-30, -40});
  EXPECT_EQ(OnScreen(rect), (Area{{10, 20}, {70, 60}}));
  EXPECT_EQ(rect.offsetMin(), glm::vec2(10, 20));
  EXPECT_EQ(rect.offsetMax(), glm::vec2(-30, -40));
  rect.SetSize({50, 50});
  EXPECT_EQ(rect.size(), glm::vec2(50, 50));
}

TEST_F(RectTest, AMoveOfTheObjectIsAMoveOfTheRectangle) {
  Graphic& graphic = Make("a", {{10, 10}, {20, 20}});
  graphic.object().SetLocalPosition(graphic.object().localPosition() + glm::vec3(5, 0, -1));
  EXPECT_EQ(graphic.rect().anchoredPosition3(), glm::vec3(15, 10, -1));
  graphic.rect().SetAnchoredPosition(glm::vec2(0, 0));
  EXPECT_EQ(graphic.rect().anchoredPosition3(), glm::vec3(0, 0, -1)) << "z stays";
}

TEST_F(RectTest, ANewParentKeepsTheLocalValues) {
  Graphic& a = Make("a", {{0, 0}, {100, 100}});
  Graphic& b = Make("b", {{200, 0}, {400, 100}});
  Rect& child = Object::Create("child", &a.object()).Add<Rect>();
  child.Place({1, 0}, {0, 0}, {10, 10});
  child.object().SetParent(&b.object());
  EXPECT_EQ(child.anchoredPosition(), glm::vec2(0, 0));
  Frame();
  EXPECT_EQ(OnScreen(child).centre(), glm::vec2(400, 0));
}

TEST_F(RectTest, TheCanvasScalesToItsReferenceSize) {
  canvas->SetReferenceSize({200, 100}, 0);
  Frame();
  EXPECT_FLOAT_EQ(canvas->scaleFactor(), 2);
  EXPECT_EQ(RectOf(*root).size(), glm::vec2(200, 300));
  Graphic& graphic = Make("a", {{10, 10}, {20, 20}});
  EXPECT_EQ(OnScreen(graphic.rect()), (Area{{20, 20}, {40, 40}}));
  EXPECT_EQ(graphic.rect().ScreenToLocal({30, 30}), glm::vec2(5, 5));

  Screen::SetSize({800, 600});
  Frame();
  EXPECT_EQ(OnScreen(graphic.rect()), (Area{{40, 40}, {80, 80}}));
}

TEST_F(RectTest, ARectangleScaledToNothingIsHitByNoPoint) {
  Graphic& graphic = Make("a", {{0, 0}, {100, 100}});
  graphic.object().SetLocalScale({0, 0, 0});
  EXPECT_EQ(graphic.rect().ScreenToLocal({0, 0}), std::nullopt);
  EXPECT_FALSE(graphic.rect().ContainsScreenPoint({0, 0}));
}

}  // namespace
