#include "tests/engine/canvas/canvas_test.h"
#include "ui/tweens/tweens.h"
#include "ui/widgets/templates.h"

using namespace ui;
using namespace engine;
using testing::ElementsAre;

namespace {

class AccordionTest : public CanvasTest {
 protected:
  AccordionTest() {
    Instantiate("screen", root.get(), [this](Object& o) {
      RectOf(o).Fill();
      menu = AddAccordion(o, "menu", {{"walk", {"today", "records"}}, {"shop", {"items"}}});
      RectOf(menu->object()).Place({.5f, 1}, {}, {400, 0});
    });
    menu->m_Buttons[0]->m_Children[1]->onPointerClick.Add([this] { ++chosen; });
    Frame();
  }
  void TapOn(const LinkButton& button) {
    Tap(glm::vec2(button.object().position()));
    Frame(10);
  }
  // Returns the visible rows from top to bottom.
  std::vector<std::string> Seen() const {
    std::vector<std::string> seen;
    for (const auto& row : menu->object().children()) {
      if (row->activeSelf()) seen.push_back(row->GetInChildren<Text>()->text());
    }
    return seen;
  }

  Ref<LinkMenu> menu;
  int chosen = 0;
};

TEST_F(AccordionTest, OneSectionIsOpenAtATime) {
  EXPECT_THAT(Seen(), ElementsAre("walk", "shop"));
  TapOn(*menu->m_Buttons[0]);
  EXPECT_THAT(Seen(), ElementsAre("walk", "today", "records", "shop"));
  TapOn(*menu->m_Buttons[0]->m_Children[1]);
  EXPECT_EQ(chosen, 1);
  TapOn(*menu->m_Buttons[1]);
  EXPECT_THAT(Seen(), ElementsAre("walk", "shop", "items"));
  TapOn(*menu->m_Buttons[1]);
  EXPECT_THAT(Seen(), ElementsAre("walk", "shop"));
}

TEST_F(AccordionTest, AChangeOfMindCounts) {
  LinkButton& walk = *menu->m_Buttons[0];
  int closed = 0;
  walk.onClosedAll.Add([&] { ++closed; });
  walk.Toggle();
  Frame(10);
  walk.Toggle();
  Frame(2);
  walk.Toggle();
  Frame(10);
  EXPECT_THAT(Seen(), ElementsAre("walk", "today", "records", "shop"));
  EXPECT_EQ(closed, 0);
  walk.SetInteractable(false);
  walk.Toggle();
  EXPECT_TRUE(walk.isOpened());
}

// A menu with three levels side by side.
TEST_F(CanvasTest, AFingerSlidesThroughAMenu) {
  Ref<SlidingLinkMenu> menu;
  std::vector<Ref<LinkButton>> levels;
  std::vector<int> chosen;
  Instantiate("menu", root.get(), [&](Object& o) {
    RectOf(o).Fill();
    menu = o.Add<SlidingLinkMenu>();
    for (int i = 0; i < 3; ++i) {
      Object& object = Object::Create("button", &o);
      object.Add<Graphic>().rect().Place({0, 0}, {50 + i * 100, 50}, {100, 100});
      auto& button = object.Add<LinkButton>();
      button.onPointerClick.AddFixed([&chosen, i] { chosen.push_back(i); });
      levels.emplace_back(button);
      if (i == 0) continue;
      auto& tween = object.Add<TweenScale>();
      tween.m_AnimationTime = .1f;
      button.m_Tweener = tween;
      levels[i - 1]->m_Children = {levels[i]};
    }
    menu->m_Buttons = {levels[0]};
  });
  Frame();
  Press({50, 50});
  Frame(5);
  for (float x : {80.f, 120.f, 150.f}) Press({x, 50});
  Frame(5);
  for (float x : {190.f, 220.f, 250.f}) Press({x, 50});
  Release({250, 50});
  EXPECT_THAT(chosen, ElementsAre(2));
  EXPECT_TRUE(levels[1]->isOpened());

  levels[0]->Close();  // the deepest level closes first
  Frame(2);
  EXPECT_EQ(levels[1]->object().localScale().x, 1);
  Frame(10);
  EXPECT_EQ(levels[1]->object().localScale().x, 0);
  EXPECT_EQ(levels[2]->object().localScale().x, 0);
}

}  // namespace
