/*
 * Checks where layout groups put their children, how sizes pass between a text, its group and a
 * fitter, and in which order the layout passes run. The tests change settings, children or their
 * order and let a Frame pass, in which the layout notices the change by itself. The last test
 * marks a rectangle by hand and also rebuilds one without waiting for a frame. Positions are read
 * back from the corners of the rectangles.
 */
#include "engine/canvas/layout_group.h"

#include "tests/engine/canvas/canvas_test.h"

using namespace engine;
using testing::ElementsAre;

namespace {

struct Row {
  std::string what;
  float width;  // width of the group; its children prefer 20, 40 and 20, and can shrink to half of that
  LayoutGroup::Settings settings;
  std::vector<glm::vec2> places;  // left and right side of each child
};
void PrintTo(const Row& row, std::ostream* out) { *out << row.what; }

class LayoutTest : public CanvasTest {
 protected:
  template <class Group>
  Group& MakeGroup(glm::vec2 size) {
    return Make<Group>("group", {{0, 0}, size});
  }
  // The size of 30 × 10 counts where the group does not control its children; otherwise the
  // minimum and preferred sizes along the axis decide.
  Rect& Child(Object& group, float minimum, float preferred, float flexible = -1, int axis = 0) {
    Object& child = Object::Create("child", &group);
    child.Add<Rect>().SetSizeDelta({30, 10});
    auto& element = child.Add<LayoutElement>();
    element.SetMinimum(axis, minimum);
    element.SetPreferred(axis, preferred);
    element.SetFlexible(axis, flexible);
    return RectOf(child);
  }
  // Takes the lower and the upper end along the axis from two opposite corners. The groups stand
  // at the canvas's origin, so the results can be read as distances from the group's own left or
  // lower edge.
  static glm::vec2 Span(const Rect& rect, int axis = 0) {
    return {rect.corners()[0][axis], rect.corners()[2][axis]};
  }
};
class Rows : public LayoutTest, public testing::WithParamInterface<Row> {};

TEST_P(Rows, PlaceTheirChildren) {
  auto& group = MakeGroup<HorizontalGroup>({GetParam().width, 50});
  group.Set(GetParam().settings);
  // The elements of a braced list are evaluated from left to right, so the children become
  // siblings in the order in which the table lists their places.
  const Rect* children[] = {&Child(group.object(), 10, 20), &Child(group.object(), 20, 40),
                            &Child(group.object(), 10, 20)};
  Frame();
  std::vector<glm::vec2> places;
  for (const Rect* child : children) places.push_back(Span(*child));
  EXPECT_EQ(places, GetParam().places);
}

LayoutGroup::Settings Settings(Sides padding, float spacing, TextAnchor alignment, bool controls,
                               bool expands) {
  return {padding, spacing, alignment, {controls, false}, {expands, false}};
}
using enum TextAnchor;
// The children prefer 80 in all and need at least 40. "squeezed" has 60, halfway between, so each
// child gets its minimum plus half the difference: 15, 30 and 15. "expanded" has 110 and shares
// the 30 left over equally, 10 for each child. Below the minimum the children run over the edge of
// the group, to 40 in a group of 10. Without control they keep their own 30.
INSTANTIATE_TEST_SUITE_P(
    Widths, Rows,
    testing::Values(
        Row{"as asked", 100, Settings({}, 5, UpperLeft, true, false), {{0, 20}, {25, 65}, {70, 90}}},
        Row{"padding", 100, Settings({3, 0, 7, 0}, 0, UpperLeft, true, false), {{3, 23}, {23, 63}, {63, 83}}},
        Row{"to the right", 100, Settings({}, 0, LowerRight, true, false), {{20, 40}, {40, 80}, {80, 100}}},
        Row{"in the middle", 100, Settings({}, 0, MiddleCenter, true, false), {{10, 30}, {30, 70}, {70, 90}}},
        Row{"squeezed", 60, Settings({}, 0, UpperLeft, true, false), {{0, 15}, {15, 45}, {45, 60}}},
        Row{"no narrower than the minimum",
            10,
            Settings({}, 0, UpperLeft, true, false),
            {{0, 10}, {10, 30}, {30, 40}}},
        Row{"expanded", 110, Settings({}, 0, UpperLeft, true, true), {{0, 30}, {30, 80}, {80, 110}}},
        Row{"own sizes", 100, Settings({}, 0, UpperLeft, false, false), {{0, 30}, {30, 60}, {60, 90}}}));

TEST_F(LayoutTest, AColumnGoesDownAndNoticesChanges) {
  auto& group = MakeGroup<VerticalGroup>({50, 100});
  group.Set({.controls = {true, true}});
  Rect& a = Child(group.object(), 10, 10, -1, 1);
  Rect& b = Child(group.object(), 20, 20, -1, 1);
  Frame();
  // The y axis points up, so the first child hangs from the top edge at 100 and the next one
  // begins at its lower side, 90.
  EXPECT_EQ(Span(a, 1), glm::vec2(90, 100));
  EXPECT_EQ(Span(b, 1), glm::vec2(70, 90));

  b.object().SetAsFirstSibling();
  Frame();
  EXPECT_EQ(Span(b, 1), glm::vec2(80, 100)) << "a new order";
  b.object().SetActive(false);
  Frame();
  EXPECT_EQ(Span(a, 1), glm::vec2(90, 100)) << "hidden ones take no room";
  a.object().Get<LayoutElement>()->SetPreferred(1, 40);
  Frame();
  EXPECT_EQ(Span(a, 1), glm::vec2(60, 100));
  b.object().SetActive(true);
  a.object().Get<LayoutElement>()->SetIgnored(true);
  Frame();
  EXPECT_EQ(Span(b, 1), glm::vec2(80, 100));
  Destroy(b.object());
  a.object().Get<LayoutElement>()->SetIgnored(false);
  Frame();
  EXPECT_EQ(Span(a, 1), glm::vec2(60, 100));
}

TEST_F(LayoutTest, AnObjectFitsItsTextAndItsGroupFollows) {
  auto& column = MakeGroup<VerticalGroup>({100, 0});
  column.Set({.padding = {5, 5, 5, 5}, .controls = {true, true}});
  column.object().Add<ContentFitter>().SetFit(ContentFitter::Fit::Unconstrained,
                                              ContentFitter::Fit::Preferred);
  Text& text = Object::Create("text", &column.object()).Add<Text>();
  text.SetFontSize(10);
  text.SetText("あいうえお");
  Frame();
  // Five letters of size 10 take 50 units and fit into one line of 12; the padding adds 5 above
  // and 5 below.
  EXPECT_FLOAT_EQ(column.object().Get<Rect>()->size().y, 12 + 10);
  text.SetText("あいうえおかきくけこ");  // needs 100 units, but the column has only 90
  Frame();
  EXPECT_FLOAT_EQ(column.object().Get<Rect>()->size().y, 24 + 10) << "the height follows from the width";
  EXPECT_FALSE(text.isWidthDrivenByLayout());
  column.object().Get<ContentFitter>()->SetFit(ContentFitter::Fit::Preferred, ContentFitter::Fit::Preferred);
  EXPECT_TRUE(text.isWidthDrivenByLayout());
  Frame();
  // Now the width follows the text as well: 100 for the ten letters and 10 of padding. They fit
  // into one line again, so the height falls back to 12 + 10.
  EXPECT_FLOAT_EQ(column.object().Get<Rect>()->size().x, 110);
  EXPECT_FLOAT_EQ(column.object().Get<Rect>()->size().y, 22);
}

TEST_F(LayoutTest, PassesComeOnceInTheirOrder) {
  struct Listener : Component, LayoutListener, LayoutController {
    void OnPreLayout() override { story.push_back("before"); }
    void OnPostLayout() override { story.push_back("after"); }
    void Arrange(int axis) override { story.push_back(axis == 0 ? "horizontal" : "vertical"); }
    std::vector<std::string> story;
  };
  auto& listener = Make<Listener>("a", {{0, 0}, {10, 10}});
  Layout::Listen(listener);
  Layout::Mark(RectOf(listener.object()));
  // Marking twice before a frame must still give one run of the passes, and the second frame must
  // add nothing.
  Layout::Mark(RectOf(listener.object()));
  Frame(2);
  EXPECT_THAT(listener.story, ElementsAre("before", "horizontal", "vertical", "after"));
  Layout::RebuildNow(RectOf(listener.object()));
  EXPECT_EQ(listener.story.size(), 6u) << "at once when asked";
}

}  // namespace
