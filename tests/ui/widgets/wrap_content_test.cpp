#include "ui/widgets/wrap_content.h"

#include "engine/canvas/scroll_view.h"
#include "tests/engine/canvas/canvas_test.h"

using namespace ui;
using namespace engine;
using testing::Contains;
using testing::ElementsAre;
using testing::SizeIs;

namespace ui {
void PrintTo(WrapContent::Direction direction, std::ostream* out) {
  *out << (direction == WrapContent::Direction::Vertical ? "Vertical" : "Horizontal");
}
}  // namespace ui

namespace {

// A view of 300 by 500 units with scrolling items of 100 by 100 units.
class WrapContentTest : public CanvasTest, public testing::WithParamInterface<WrapContent::Direction> {
 protected:
  WrapContentTest() {
    view = Make<Graphic>("view", {{0, 0}, {300, 500}}).object().Add<ScrollView>();
    content = Object::Create("content", &view->object());
    Rect& rect = RectOf(*content);
    rect.SetPivot({0, 1});
    rect.Place({0, 1}, {0, 0}, {300, 500});
    view->content = rect;
    view->movement = ScrollView::Movement::Unrestricted;
    list = content->Add<WrapContent>();
    list->m_Viewport = FindRect(view->object());
    list->m_Direction = GetParam();
    list->m_Template = std::make_shared<Template>();
    list->m_Template->build = [](Object& o) {
      Rect& item = RectOf(o);
      item.SetPivot({0, 1});
      item.Place({0, 1}, {0, 0}, {100, 100});
    };
    list->onInitializeItem.Add([this](const WrapContent::Place& p) { places[&p.item] = p.listIndex; });
  }
  bool vertical() const { return GetParam() == WrapContent::Direction::Vertical; }
  std::vector<int> Seen() const {
    std::vector<int> seen;
    for (const auto& item : list->items()) {
      if (item->object().activeSelf()) seen.push_back(places.at(item.get()));
    }
    std::ranges::sort(seen);
    return seen;
  }
  void ScrollTo(float along) {
    FindRect(*content)->SetAnchoredPosition(vertical() ? glm::vec2(0, along) : glm::vec2(-along, 0));
    Frame();
  }

  Ref<ScrollView> view;
  Ref<Object> content;
  Ref<WrapContent> list;
  std::map<Rect*, int> places;
};

TEST_P(WrapContentTest, ItemsComeBackOnTheOtherSide) {
  list->Resize(1000);
  Frame();
  const int pool = vertical() ? 6 : 4;
  EXPECT_THAT(list->items(), SizeIs(pool));
  EXPECT_EQ(list->items()[1]->object().name, "01");
  EXPECT_EQ(FindRect(*content)->size()[vertical()], 100'000);
  for (const int first : {0, 3, 2, 900, 20}) {
    ScrollTo(first * 100 + 50);
    const auto seen = Seen();
    for (int i = 0; i < pool; ++i) EXPECT_THAT(seen, Contains(first + i));
    for (const auto& item : list->items()) {
      const glm::vec2 at = item->anchoredPosition();
      EXPECT_EQ(vertical() ? -at.y : at.x, places.at(item.get()) * 100);
    }
  }
}

TEST_P(WrapContentTest, HidesItemsBeyondTheList) {
  list->Resize(3);
  Frame();
  EXPECT_THAT(Seen(), ElementsAre(0, 1, 2));
  EXPECT_THAT(places, SizeIs(vertical() ? 6 : 4)) << "told of the others too";
  list->Resize(2);
  EXPECT_THAT(Seen(), ElementsAre(0, 1));
  list->Resize(-1);
  EXPECT_THAT(Seen(), SizeIs(vertical() ? 6 : 4)) << "no end";
}

TEST_P(WrapContentTest, FillsAViewThatHasGrown) {
  std::size_t told = 0;
  list->onInitializeItems.Add([&](const auto& items) { told += items.size(); });
  list->Resize(1000);
  Frame();
  ScrollTo(5000);
  FindRect(view->object())->SetSize(vertical(), 1100);
  Frame(2);
  for (const int first : {50, 57, 48}) {
    ScrollTo(first * 100 + 50);
    const auto seen = Seen();
    for (int i = 0; i < 12; ++i) EXPECT_THAT(seen, Contains(first + i));
  }
  EXPECT_EQ(told, list->items().size()) << "of each once";
}

TEST_P(WrapContentTest, BeginsWithAnItemInTheMiddle) {
  const int seen = vertical() ? 5 : 3;
  struct {
    int count, index, first;
    float position;
  } const cases[] = {
      {100, 0, 0, 1},           {100, 50, 50 - seen / 2, (100 - 50 - .5f - seen * .5f) / (100 - seen)},
      {100, 99, 100 - seen, 0}, {2, 1, 0, 1},  // a list shorter than the view
      {seen, 2, 0, 1},                         // a list as long as the view
  };
  for (const auto& c : cases) {
    Object& other = Object::Create("content", &view->object());
    Rect& rect = RectOf(other);
    rect.SetPivot({0, 1});
    rect.Place({0, 1}, {0, 0}, {300, 500});
    WrapContent& fresh = other.Add<WrapContent>();
    fresh.m_Template = list->m_Template;
    fresh.m_Viewport = FindRect(view->object());
    fresh.m_Direction = GetParam();
    fresh.Resize(c.count);
    EXPECT_FLOAT_EQ(fresh.SetScrollItem(c.index), c.position) << c.index;
    Frame();
    const glm::vec2 at = rect.anchoredPosition();
    EXPECT_EQ(vertical() ? at.y : -at.x, c.first * 100) << c.index;
    Destroy(other);
  }
}

INSTANTIATE_TEST_SUITE_P(, WrapContentTest,
                         testing::Values(WrapContent::Direction::Horizontal,
                                         WrapContent::Direction::Vertical));

}  // namespace
