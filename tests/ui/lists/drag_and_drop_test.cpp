#include "tests/engine/canvas/canvas_test.h"
#include "ui/gestures/touch_receiver.h"
#include "ui/lists/drag_and_drop_view.h"
#include "ui/widgets/hooks.h"

using namespace ui;
using namespace engine;
using testing::ElementsAre;

namespace {

struct Copy : DraggableObject {
  Ref<Object> original;
  void InitializeObject(Object& selected) override { original = selected; }
  void FinalizeObject() override {
    if (original) original->name = "put back";
  }
};

// A drop target that accepts what lands on one object.
struct Bag : Component, IDroppedObject {
  Ref<Object> target;
  bool opens = true, likes = true;
  std::optional<std::size_t> BeginDragging(Object&, PointerEvent&) override {
    return opens ? std::optional<std::size_t>(0) : std::nullopt;
  }
  void Dragging(Object&, PointerEvent&) override {}
  DroppedResult EndDragging(DraggableObject&, Object&, PointerEvent& event) override {
    if (event.hovered != target) return DroppedResult::None;
    return likes ? DroppedResult::Success : DroppedResult::Failure;
  }
};

class DragAndDropTest : public CanvasTest {
 protected:
  DragAndDropTest() {
    hooks.playSound = [this](const std::string& id) { sounds.push_back(id); };
    thing = Make<Graphic>("thing", {{0, 0}, {50, 50}}).object();
    bag = Make<Graphic>("bag", {{200, 200}, {300, 300}}).object().Add<Bag>();
    bag->target = bag->object();
    view = bag->object().Add<DragAndDropView>();
    view->m_RectTransformDraggingLayer = Make<GraphicCast>("layer", {{0, 0}, {400, 600}}).rect();
    view->m_RectTransformDraggingLayer->object().Get<Graphic>()->SetTakesHits(false);
    view->m_Prefabs = {[](Object& o) {
      o.Add<Graphic>();
      auto& tween = o.Add<TweenNothing>();
      o.Add<Copy>().m_FailureTween = tween;
    }};
    view->onReturned.Add([this] { ++returns; });
    auto& touch = thing->Add<ui::TouchReceiver>();
    touch.onBeginDrag.Add([this](Object& o, PointerEvent& e) { view->OnBeginDragIcon(o, e); });
    touch.onDrag.Add([this](Object& o, PointerEvent& e) { view->OnDragIcon(o, e); });
    touch.onEndDrag.Add([this](Object& o, PointerEvent& e) { view->OnEndDragIcon(o, e); });
    Frame();
  }
  ~DragAndDropTest() override { hooks.playSound = nullptr; }

  struct TweenNothing : TweenAnimation {
    void OnRate(float) override {}
  };
  void Carry(glm::vec2 to) {
    Press({25, 25});
    Press({60, 60});
    Press(to);
    Frame();
  }
  std::size_t Copies() { return view->m_RectTransformDraggingLayer->object().children().size(); }

  Ref<Object> thing;
  Ref<Bag> bag;
  Ref<DragAndDropView> view;
  std::vector<std::string> sounds;
  int returns = 0;
};

TEST_F(DragAndDropTest, WhatIsDroppedOnItsTargetIsTaken) {
  Carry({250, 250});
  ASSERT_NE(view->draggableObject(), nullptr);
  EXPECT_EQ(view->draggableObject()->object().position(), glm::vec3(250, 250, 0));
  Release({250, 250});
  Frame();
  EXPECT_EQ(Copies(), 0u);
  EXPECT_FALSE(view->dragging());
  EXPECT_EQ(thing->name, "put back");
  EXPECT_EQ(returns, 0);
  EXPECT_THAT(sounds, ElementsAre("SE_ICON_DRAG", "SE_ICON_SET"));
}

TEST_F(DragAndDropTest, WhatIsDroppedBesideSpringsBack) {
  Carry({100, 500});
  Release({100, 500});
  Frame(3);
  EXPECT_TRUE(view->dragging());
  EXPECT_LT(view->draggableObject()->object().position().y, 400);
  Press({25, 25});  // the thing can't be dragged again before it is back
  Press({60, 60});
  EXPECT_EQ(Copies(), 1u);
  Release({60, 60});
  Frame(30);
  EXPECT_EQ(Copies(), 0u);
  EXPECT_EQ(returns, 1);
  EXPECT_THAT(sounds, ElementsAre("SE_ICON_DRAG", "SE_ICON_DROP"));
}

TEST_F(DragAndDropTest, ARefusedDropPlaysItsTweenFirst) {
  bag->likes = false;
  Carry({250, 250});
  Release({250, 250});
  Frame(20);
  EXPECT_EQ(sounds.size(), 1u);
  Frame(60);
  EXPECT_EQ(returns, 1);
}

TEST_F(DragAndDropTest, WhatMayNotBePickedUpStays) {
  bag->opens = false;
  Carry({250, 250});
  Release({250, 250});
  EXPECT_EQ(Copies(), 0u);
  EXPECT_TRUE(sounds.empty());
}

TEST_F(DragAndDropTest, AnyPartMayVanishWhileItIsDragged) {
  Carry({250, 250});
  Destroy(*thing);
  Frame();
  EXPECT_EQ(Copies(), 0u);
  EXPECT_FALSE(view->dragging());
  Release({250, 250});

  thing = Make<Graphic>("thing", {{0, 0}, {50, 50}}).object();
  view->CreateDragIcon(*thing, 0);
  Destroy(view->draggableObject()->object());
  Frame(2);
  EXPECT_FALSE(view->dragging());

  view->CreateDragIcon(*thing, 0);
  Object& layer = view->m_RectTransformDraggingLayer->object();
  Destroy(bag->object());
  Frame();
  EXPECT_TRUE(layer.children().empty());
}

}  // namespace
