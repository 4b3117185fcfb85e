#include "ui/lists/list_view.h"

#include "tests/engine/canvas/canvas_test.h"
#include "ui/gestures/touch_receiver.h"

using namespace ui;
using namespace engine;
using testing::IsEmpty;
using testing::SizeIs;
using ui::TouchReceiver;

namespace {

struct Row : Component {
  int index = -1;
};

// Six rows of 100 units fill the screen.
class ListTest : public CanvasTest {
 protected:
  ListTest() { Build({.rowHeight = 90, .spacing = 10}); }
  void Build(const ListLook& look) {
    if (list) Destroy(*list->object().parent());
    Instantiate("screen", root.get(), [&](Object& screen) {
      RectOf(screen).Fill();
      list = AddList(screen, look, [this](Object& o) {
        o.Add<Row>();
        o.Add<GraphicCast>();
        o.Add<TouchReceiver>().onClick.Add([this, &o](Object&) { tapped.push_back(o.Get<Row>()->index); });
      });
    });
    Frame();
  }
  void Show(int count) {
    list->Show<Row>(count, [](Row& row, int index) { row.index = index; });
    Frame(2);
  }
  float Y() const { return FindRect(list->m_WrapContent->object())->anchoredPosition().y; }
  // Returns the visible rows from top to bottom, and checks their places.
  std::vector<int> Seen() const {
    std::vector<int> seen;
    for (const Row* row : root->GetAllInChildren<Row>()) {
      const Rect& item = RectOf(*row->object().parent());
      EXPECT_EQ(item.anchoredPosition().y, -100 * row->index);
      const float top = row->index * 100 - Y();
      if (top > -90 && top < 600) seen.push_back(row->index);
    }
    std::ranges::sort(seen);
    return seen;
  }
  void ExpectFilled(int count) const {
    const auto seen = Seen();
    ASSERT_THAT(seen, SizeIs(testing::Ge(std::min<std::size_t>(count, 6))));
    for (std::size_t i = 0; i < seen.size(); ++i) EXPECT_EQ(seen[i], seen[0] + static_cast<int>(i));
    EXPECT_GE(seen.front(), 0);
    EXPECT_LT(seen.back(), count);
  }

  Ref<ListView> list;
  std::vector<int> tapped;
};

TEST_F(ListTest, TenThousandRowsAreAHandful) {
  Show(10'000);
  EXPECT_THAT(root->GetAllInChildren<Row>(true), SizeIs(7));
  EXPECT_FALSE(list->m_ButtonTop->activeSelf());
  list->m_ScrollRect->SetNormalizedPosition(0, 1);
  Frame(2);
  ExpectFilled(10'000);
  EXPECT_EQ(Seen().back(), 9'999);

  EXPECT_TRUE(list->m_ButtonTop->activeSelf());
  list->m_ButtonTop->Get<Button>()->Click();
  Frame(120);
  EXPECT_EQ(Seen().front(), 0);
  EXPECT_FALSE(list->m_ButtonTop->activeSelf());
}

TEST_F(ListTest, RowsAreTappedAndDragTheList) {
  Show(100);
  Tap({200, 545});
  EXPECT_EQ(tapped, std::vector{0});
  Press({200, 300});
  for (int y : {330, 400, 450}) Press({200, y});
  Release({200, 450});
  EXPECT_EQ(tapped.size(), 1u) << "a drag is no tap";
  EXPECT_NEAR(Y(), 120, 1) << "from where the row let go of the finger";
}

TEST_F(ListTest, TwoColumnsStandWhereThereIsRoomForThem) {
  Build({.rowHeight = 90, .spacing = 10, .width = 150});
  Show(99);
  for (const glm::vec2 place : {glm::vec2(120, 545), glm::vec2(280, 545), glm::vec2(120, 445)}) Tap(place);
  EXPECT_EQ(tapped, (std::vector{0, 1, 2}));
  list->m_ScrollRect->SetNormalizedPosition(0, 1);
  Frame(2);
  for (const float x : {280, 120}) Tap({x, 55});
  EXPECT_EQ(tapped, (std::vector{0, 1, 2, 98})) << "nothing stands beside the last one";

  const float place = list->place();
  list->m_Look.width = 300;
  RectOf(*list->object().parent())
      .SetOffsetMax({0, 300});  // the window has become narrower and higher at once
  Frame(2);
  EXPECT_NEAR(list->place(), place, 3) << "what is seen stays in sight";
}

TEST_F(ListTest, TheWayUpCoversNoButtonOfARow) {
  Show(100);
  list->m_ScrollRect->SetNormalizedPosition(0, 1);
  Frame(2);
  for (const float y : {56, 544}) Tap({344, y});
  EXPECT_EQ(tapped, (std::vector{99, 94}));
}

// The server answers while the player's finger is on the list.
TEST_F(ListTest, RowsComeAndGoUnderTheFinger) {
  Show(1000);
  Press({200, 100});
  for (int y = 120; y < 600; y += 60) {
    Press({200, y});
    Frame();
  }
  for (const int count : {1200, 1000, 8, 3, 0, 1, 500}) {
    list->SetCount(count);
    for (int y : {550, 500, 520}) {
      Press({200, y});
      Frame();
      if (count > 0) {
        ExpectFilled(count);
      } else {
        EXPECT_THAT(Seen(), IsEmpty());
      }
    }
    EXPECT_EQ(list->m_EmptyMessage->object().activeSelf(), count == 0);
  }
  Release({200, 520});
  Frame(60);
  ExpectFilled(500);
  EXPECT_THAT(tapped, IsEmpty());
}

}  // namespace
