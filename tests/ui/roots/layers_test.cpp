#include "ui/roots/layers.h"

#include "engine/input/input.h"
#include "engine/scene/catalogue.h"
#include "tests/engine/canvas/canvas_test.h"
#include "ui/roots/fade.h"
#include "ui/roots/raycast_guard.h"
#include "ui/roots/touch_block.h"
#include "ui/roots/ui_root.h"

using namespace ui;
using namespace engine;
using testing::ElementsAre;
using ui::Fade;

namespace {

constexpr float kStep = .1f;

// The game's layers on a screen of 400 by 600 pixels.
class LayersTest : public CanvasTest {
 protected:
  LayersTest() : layers(CreateLayers()) {}
  void Frames(int count) {
    while (count-- > 0) engine.Step(kStep);
  }
  Object* HitAt(glm::vec2 at) {
    const auto hit = ui.events.HitAt(at);
    return hit ? hit->object.get() : nullptr;
  }

  Object& layers;
};

TEST_F(LayersTest, AreFoundByNameAndOutliveTheScene) {
  Object* system = UIRoot::FindRoot("Root System");
  ASSERT_NE(system, nullptr);
  EXPECT_EQ(UIRoot::FindRoot("Root Nowhere"), nullptr);
  Catalogue::Current().AddTemplate("Scenes/Town", [](Object&) {});
  engine.LoadScene("Town");
  Frames(1);
  EXPECT_EQ(UIRoot::FindRoot("Root System"), system);
  Destroy(layers);
  Frames(1);
  EXPECT_EQ(UIRoot::FindRoot("Root System"), nullptr);
}

TEST_F(LayersTest, ShowAWholeScreenInEveryWindow) {
  for (const glm::ivec2 window : {glm::ivec2{400, 600}, {1080, 2400}, {1920, 1080}, {540, 960}}) {
    Screen::SetSize(window);
    Frames(2);
    const glm::vec2 size = FindRect(*UIRoot::FindRoot("Root Main"))->size();
    EXPECT_GE(size.x, kScreenSize.x - .01f) << window.x;
    EXPECT_GE(size.y, kScreenSize.y - .01f) << window.x;
    EXPECT_TRUE(std::abs(size.x - kScreenSize.x) < .01f || std::abs(size.y - kScreenSize.y) < .01f);
  }
}

TEST_F(LayersTest, FadeCoversAndReveals) {
  Fade& fade = *Fade::instance();
  RawImage& cover = *fade.m_Image;
  EXPECT_EQ(HitAt({200, 300}), nullptr) << "the first screen is seen at once";
  fade.Out();
  Frames(4);
  EXPECT_EQ(HitAt({200, 300}), &cover.object());
  fade.In();
  Frames(1);
  EXPECT_NEAR(cover.colour().a, 2 / 3.f, 1e-5f);
  fade.Out();  // reverses the running fade
  Frames(1);
  EXPECT_EQ(cover.colour().a, 1);
  EXPECT_FALSE(fade.isPlaying());
  fade.In();
  Frames(4);
  EXPECT_FALSE(fade.isPlaying());
  EXPECT_EQ(HitAt({200, 300}), nullptr) << "neither seen nor touched";
  fade.In();
  EXPECT_TRUE(fade.isPlaying());
  Frames(1);
  EXPECT_FALSE(fade.isPlaying()) << "at its end already";
  fade.SetFadeColor({0, 0, 0, 1});
  fade.SetAlpha(1.5f);
  EXPECT_EQ(cover.colour(), Colour(0, 0, 0, 1));
}

TEST_F(LayersTest, GuardSwallowsTouchesBelowSystemWindows) {
  Fade::instance()->SetAlpha(0);
  RaycastGuard& guard = *RaycastGuard::instance();
  guard.m_FadeTime = .2f;
  Frames(1);
  EXPECT_EQ(HitAt({200, 300}), nullptr);
  guard.In();
  EXPECT_TRUE(guard.isPlayIn());
  Frames(1);
  const float half = guard.m_Image->colour().a;
  EXPECT_EQ(HitAt({200, 300}), &guard.m_Image->object());
  Frames(1);
  EXPECT_TRUE(guard.isIn());
  EXPECT_FLOAT_EQ(guard.m_Image->colour().a, 2 * half);

  Object& window = Object::Create("window", UIRoot::FindRoot("Root System"));
  window.Add<Graphic>();
  EXPECT_EQ(HitAt({200, 300}), &window);
  Destroy(window);

  guard.Out();
  Frames(2);
  EXPECT_TRUE(guard.isOut());
  EXPECT_EQ(HitAt({200, 300}), nullptr);
}

class TouchBlockTest : public LayersTest {
 protected:
  TouchBlockTest() { AddTouchBlockTemplate(); }
  auto Note(const char* what) {
    return [this, what] { calls.push_back(what); };
  }

  Input input{engine};
  ui::BackKey& backKey = Object::Create("back key").Add<ui::BackKey>();
  std::vector<std::string> calls;
};

TEST_F(TouchBlockTest, ClosesByATapOrTheBackKey) {
  TouchBlock::Show(Note("tap"));
  Tap({200, 300});
  EXPECT_THAT(calls, ElementsAre("tap"));
  EXPECT_FALSE(backKey.PressBackKey());
  TouchBlock::Show(Note("back"));
  EXPECT_TRUE(backKey.PressBackKey());
  EXPECT_FALSE(backKey.PressBackKey());
  EXPECT_THAT(calls, ElementsAre("tap", "back"));
  Frames(1);
  EXPECT_EQ(HitAt({200, 300}), nullptr);
}

TEST_F(TouchBlockTest, ABlockingOneHoldsUntilHidden) {
  TouchBlock::Show(Note("first"));
  TouchBlock::Show(Note("second"), true);
  EXPECT_THAT(calls, ElementsAre("first"));
  EXPECT_TRUE(backKey.isLocked());
  Tap({200, 300});
  EXPECT_THAT(calls, ElementsAre("first"));
  ExpectError expected("fails");
  TouchBlock::Show([] { throw std::runtime_error("fails"); }, true);
  EXPECT_TRUE(backKey.isLocked());
  TouchBlock::Hide();
  TouchBlock::Hide();
  EXPECT_FALSE(backKey.isLocked());
  EXPECT_THAT(calls, ElementsAre("first", "second"));
}

}  // namespace
