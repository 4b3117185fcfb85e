#include "ui/lists/page_scroll_rect.h"

#include "tests/engine/canvas/canvas_test.h"
#include "ui/lists/list_slot.h"

using namespace ui;
using namespace engine;

namespace {

// Three by three pages, each as large as the view.
class PageScrollRectTest : public CanvasTest {
 protected:
  PageScrollRectTest() {
    Graphic& area = Make<GraphicCast>("view", {{0, 0}, {400, 600}});
    Rect& content = Make<GraphicCast>("content", {{0, 0}, {1200, 1800}}, &area.object()).rect();
    view = area.object().Add<PageScrollRect>();
    view->content = content;
    Frame(2);
  }
  void Swipe(glm::vec2 by, int frames) {
    Press({200, 300});
    for (int i = 1; i <= frames; ++i) {
      Press(glm::vec2(200, 300) + by * (i / static_cast<float>(frames)));
      Frame();
    }
    Release(glm::vec2(200, 300) + by);
    Frame(60);
  }
  glm::vec2 Page() {
    return glm::round(-view->content->anchoredPosition() / glm::vec2(400, 600) * 100.f) / 100.f;
  }

  Ref<PageScrollRect> view;
};

TEST_F(PageScrollRectTest, AFlickTurnsAPageInEachDirection) {
  EXPECT_EQ(Page(), glm::vec2(0, 0));
  Swipe({-60, -60}, 3);
  EXPECT_EQ(Page(), glm::vec2(1, 1));
  Swipe({-60, 0}, 20);
  EXPECT_EQ(Page(), glm::vec2(1, 1)) << "too slow, and not half-way";
  Swipe({-250, 0}, 20);
  EXPECT_EQ(Page(), glm::vec2(2, 1));
  Swipe({-60, 0}, 3);
  EXPECT_EQ(Page(), glm::vec2(2, 1)) << "the last one";
  view->SetMoveHorizontalPage(0);
  view->SetMoveVerticalPage(7);
  Frame(60);
  EXPECT_EQ(Page(), glm::vec2(0, 1));
}

TEST_F(CanvasTest, ASlotMakesEachModelOnce) {
  int made = 0;
  auto& slot = Instantiate("slot", root.get(), [&](Object& o) {
                 const auto model = [&made](Object&) { ++made; };
                 o.Add<ListSlot>().m_SlotPrefabs = {model, model, model};
               }).Get<ListSlot>()[0];
  Object& first = slot.active();
  Object& third = slot.ChangeActiveSlot(2);
  EXPECT_EQ(&slot.ChangeActiveSlot(2), &third);
  EXPECT_TRUE(third.activeSelf());
  EXPECT_FALSE(first.activeSelf());
  EXPECT_EQ(made, 2);
}

}  // namespace
