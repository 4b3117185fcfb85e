#include "ui/lists/paged_list.h"

#include "engine/canvas/selectable.h"
#include "engine/canvas/slider.h"
#include "engine/canvas/text.h"
#include "tests/engine/canvas/canvas_test.h"
#include "ui/gestures/touch_receiver.h"
#include "ui/widgets/hooks.h"

using namespace ui;
using namespace engine;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

struct Icon : Component {
  int index = -1;
};

// A list with pages of two by two cells.
class PagedListTest : public CanvasTest {
 protected:
  PagedListTest() {
    hooks.playSound = [this](const std::string&) { ++sounds; };
    Instantiate("screen", root.get(), [this](Object& screen) {
      RectOf(screen).Fill();
      list = AddPagedList(screen, {.size = {400, 400}, .cell = {200, 200}}, [](Object& o) {
        o.Add<Icon>();
        o.Add<GraphicCast>();
        o.Add<ui::TouchReceiver>();
      });
    });
  }
  ~PagedListTest() override { hooks.playSound = nullptr; }
  void Show(int count) {
    list->Show<Icon>(count, [](Icon& icon, int index) { icon.index = index; });
    Frame(3);
  }
  // Returns what the cells on the screen show, row by row, with −1 for an empty cell.
  std::vector<int> Seen() const {
    std::vector<int> seen;
    for (const auto& page : list->m_WrapContent->items()) {
      if (!page->object().activeSelf() || std::abs(page->object().position().x) > 1) continue;
      for (const auto& cell : page->object().Get<ListPage>()->cells()) {
        seen.push_back(cell->activeIndex() == ListPage::Filled ? cell->active().Get<Icon>()->index : -1);
      }
    }
    return seen;
  }
  void Swipe(float by, int frames) {
    Press({200, 300});
    for (int i = 1; i <= frames; ++i) {
      Press({200 + by * i / frames, 300});
      Frame();
    }
    Release({200 + by, 300});
    Frame(40);
  }

  Ref<PagedList> list;
  int sounds = 0;
};

TEST_F(PagedListTest, PagesGoRound) {
  Show(9);
  EXPECT_THAT(Seen(), ElementsAre(0, 1, 2, 3));
  list->m_ButtonPagePrev->Get<Button>()->Click();
  Frame(40);
  EXPECT_THAT(Seen(), ElementsAre(8, -1, -1, -1));
  for (const auto& page : list->m_WrapContent->items()) {
    for (const auto& cell : page->object().Get<ListPage>()->cells()) {
      const bool isFilled = cell->activeIndex() == ListPage::Filled;
      EXPECT_EQ(cell->active().GetInChildren<Graphic>() != nullptr, isFilled) << "an empty cell is invisible";
    }
  }
  list->m_ButtonPageNext->Get<Button>()->Click();
  Frame(40);
  EXPECT_THAT(Seen(), ElementsAre(0, 1, 2, 3));
  EXPECT_EQ(sounds, 2);
}

TEST_F(PagedListTest, AFlickTurnsAPageAndASlowDragTheNearest) {
  Show(9);
  Swipe(-150, 3);
  EXPECT_THAT(Seen(), ElementsAre(4, 5, 6, 7));
  Swipe(-150, 30);
  EXPECT_THAT(Seen(), ElementsAre(4, 5, 6, 7)) << "not half way";
  Swipe(-190 * 1.2f, 30);
  EXPECT_THAT(Seen(), ElementsAre(8, -1, -1, -1));
}

TEST_F(PagedListTest, ABarLeadsToAnyOfManyPages) {
  Scrollbar& bar = *list->m_DragPageScrollRect->m_ScrollPoint;
  Show(9);
  EXPECT_FALSE(bar.object().activeSelf());
  Show(40);
  const auto corners = RectOf(bar.object()).corners();
  const auto at = [&](float share) {
    return glm::vec2(glm::mix(corners[0], corners[2], glm::vec3(share, .5f, 0)));
  };
  const std::pair<float, int> pages[] = {{.99f, 9}, {.51f, 5}, {.25f, 2}, {.01f, 0}, {.75f, 7}};
  for (const auto& [share, page] : pages) {
    Press(at(share));
    Frame(2);
    Release(at(share));
    Frame(40);
    EXPECT_EQ(Seen()[0], 4 * page) << "pressed at " << share;
  }
  Press(at(.35f));
  Press(at(.65f));
  Frame(40);
  EXPECT_EQ(Seen()[0], 24) << "the bar follows a finger that was beside the handle";
}

TEST_F(PagedListTest, ItStaysWhereThereIsStillAPage) {
  Show(9);
  list->m_DragPageScrollRect->SetPage(2, true);
  Frame(3);
  Show(6);
  EXPECT_THAT(Seen(), ElementsAre(4, 5, -1, -1));
  Show(3);
  EXPECT_THAT(Seen(), ElementsAre(0, 1, 2, -1));
  EXPECT_FALSE(list->m_ButtonPageNext->activeSelf());
  Swipe(-150, 3);
  EXPECT_THAT(Seen(), ElementsAre(0, 1, 2, -1));
  Show(0);
  EXPECT_THAT(Seen(), ElementsAre(-1, -1, -1, -1));
}

TEST_F(PagedListTest, ItGoesToAPageBeforeItsFirstFrame) {
  list->Show<Icon>(9, [](Icon& icon, int index) { icon.index = index; });
  list->m_DragPageScrollRect->SetPage(1, true);
  Frame(3);
  EXPECT_EQ(list->m_TextPage->text(), "2 / 3");
  EXPECT_THAT(Seen(), ElementsAre(4, 5, 6, 7));
}

TEST_F(PagedListTest, OthersMoveUpWhenAThingIsTakenAway) {
  Show(4);
  auto* page = list->object().GetInChildren<ListPage>();
  int done = 0;
  page->DeleteItem(1, [&] { ++done; });
  Frame(30);
  EXPECT_THAT(Seen(), ElementsAre(0, 2, 3, -1));
  EXPECT_EQ(RectOf(page->cells()[1]->object()).anchoredPosition(), glm::vec2(300, -100));
  EXPECT_EQ(done, 1);
}

}  // namespace
