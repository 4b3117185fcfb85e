#include "tests/engine/canvas/canvas_test.h"
#include "ui/gestures/forward_drags.h"
#include "ui/gestures/touch_receiver.h"
#include "ui/theme/screen_parts.h"
#include "ui/widgets/templates.h"

using namespace ui;
using namespace engine;

namespace {

// A kind of widget, which calls `act` whenever the player uses it.
struct Widget {
  const char* name;
  std::function<void(Object& parent, const std::function<void()>& act)> make;
  bool takesDrags = false;  // the widget takes drags instead of the list around it
};

template <class Make>
auto WithClick(Make make) {
  return [make](Object& parent, const std::function<void()>& act) { make(parent).onClick.Add(act); };
}
template <class Make>
auto WithValue(Make make) {
  return [make](Object& parent, const std::function<void()>& act) {
    make(parent).onValueChanged.Add([act](const auto&) { act(); });
  };
}

const Widget kWidgets[] = {
    {"Button", WithClick([](Object& o) -> Button& { return ui::theme::AddButton(o, "w", "a").button; })},
    {"IconButton",
     WithClick([](Object& o) -> Button& { return ui::theme::AddIconButton(o, "w", ui::theme::Icon::Menu); })},
    {"Tile", WithClick([](Object& o) -> Button& {
       return ui::theme::AddTile(o, "w", ui::theme::Icon::Gift).button;
     })},
    {"ListRow", WithClick([](Object& o) -> Button& { return ui::theme::AddListRow(o).button; })},
    {"Toggle", WithValue([](Object& o) -> Toggle& { return ui::theme::AddToggle(o, "w"); })},
    {"Tab",
     WithValue([](Object& o) -> Toggle& { return ui::theme::AddTabs(o, "w", {"a", "b", "c"})[1].toggle; })},
    {"Switch", WithValue([](Object& o) -> Switch& { return AddSwitch(o, "w"); })},
    {"Slider", WithValue([](Object& o) -> Slider& { return ui::theme::AddSlider(o, "w"); }), true},
    {"TouchReceiver",
     [](Object& o, const std::function<void()>& act) {
       o.Add<GraphicCast>();
       o.Add<ui::TouchReceiver>().onClick.Add([act](Object&) { act(); });
     }},
};

// Each widget lies in the middle of a list, under the finger.
class EveryWidget : public CanvasTest, public testing::WithParamInterface<Widget> {
 protected:
  EveryWidget() {
    Instantiate("list", root.get(), [this](Object& o) {
      RectOf(o).Fill();
      o.Add<GraphicCast>();
      list = o.Add<ScrollView>();
      Object& content = Object::Create("content", &o);
      RectOf(content).SetPivot({.5f, 1});
      RectOf(content).Place({.5f, 1}, {}, {400, 2000});
      list->content = RectOf(content);
      list->scrolls[0] = false;
      widget = Object::Create("widget", &content);
      RectOf(*widget).Place({.5f, 1}, {0, -300}, {300, 60});
      GetParam().make(*widget, [this] { ++acts; });
      ForwardDrags(*widget, *list);
    });
    Frame();
  }
  static constexpr glm::vec2 kMiddle{200, 300};

  Ref<ScrollView> list;
  Ref<Object> widget;
  int acts = 0;
};

TEST_P(EveryWidget, ActsOnceForATap) {
  Tap(kMiddle);
  Frame(10);
  EXPECT_EQ(acts, 1);
}

TEST_P(EveryWidget, LeavesDragsToItsList) {
  Press(kMiddle);
  for (int i = 1; i < 6; ++i) Press(kMiddle + glm::vec2(0, i * 20));
  Release(kMiddle + glm::vec2(0, 100));
  EXPECT_EQ(acts, GetParam().takesDrags);
  EXPECT_EQ(list->content->anchoredPosition().y > 50, !GetParam().takesDrags);
}

TEST_P(EveryWidget, SleepsWhileItsScreenIsHeld) {
  widget->Add<CanvasGroup>().SetTakesHits(false);
  Tap(kMiddle);
  EXPECT_EQ(acts, 0);
  if (auto* control = widget->GetInChildren<Selectable>()) {
    widget->Get<CanvasGroup>()->SetTakesHits(true);
    for (auto* each : widget->GetAllInChildren<Selectable>()) each->SetInteractable(false);
    Tap(kMiddle);
    EXPECT_EQ(acts, 0) << control->Name();
  }
}

TEST_P(EveryWidget, MayVanishUnderTheFinger) {
  Press(kMiddle);
  const int before = acts;  // not 0: the press has moved a slider
  Destroy(*widget);
  Frame();
  Press(kMiddle + glm::vec2(0, 30));
  Release(kMiddle);
  Frame(20);
  EXPECT_EQ(acts, before);
  EXPECT_FALSE(widget);
}

INSTANTIATE_TEST_SUITE_P(, EveryWidget, testing::ValuesIn(kWidgets),
                         [](const auto& info) { return info.param.name; });

}  // namespace
