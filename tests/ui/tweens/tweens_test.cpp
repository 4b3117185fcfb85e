/*
 * Checks what the tweens write for a given progress: alpha, colour, scale, anchors, rotation and
 * position. The tests rely on the default length of one second, so a step of .5 lands half way.
 * The second part covers TweenWindow, which plays a tween to open or close its object. While it
 * plays, it locks the back key and hides the objects listed for that; callbacks note the order in
 * which things end.
 */
#include "ui/tweens/tweens.h"

#include "engine/input/input.h"
#include "tests/engine/canvas/canvas_test.h"
#include "ui/roots/back_key.h"
#include "ui/tweens/tween_window.h"

using namespace ui;
using namespace engine;
using testing::ElementsAre;

namespace {

class TweensTest : public CanvasTest {
 protected:
  // Plays the first half of a tween.
  template <class T>
  void PlayHalf(T& tween) {
    tween.Begin();
    engine.Step(.5f);
  }
};

TEST_F(TweensTest, AlphaIsAPartOfEachGraphicsOwn) {
  Graphic& parent = Make("parent", {{0, 0}, {10, 10}});
  Graphic& child = Make("child", {{0, 0}, {10, 10}}, &parent.object());
  child.SetAlpha(.5f);
  auto& tween = parent.object().Add<TweenAlpha>();
  PlayHalf(tween);
  EXPECT_FLOAT_EQ(parent.colour().a, .5f);
  // The default fade runs from 1 to 0, so it gives .5 here. The child multiplies that by its own
  // alpha: .5 * .5 = .25.
  EXPECT_FLOAT_EQ(child.colour().a, .25f);
  tween.ReflectStart();
  // Back at the start the factor is 1.
  EXPECT_FLOAT_EQ(child.colour().a, .5f) << "its own, not what a fade had made of it";
  tween.m_Absolute = true;
  PlayHalf(tween);
  // With m_Absolute the child takes the tween's .5 as it is, without its own factor.
  EXPECT_FLOAT_EQ(child.colour().a, .5f);
  Destroy(child.object());
  engine.Step(.1f);
  // At .6 s the fade has come down to .4.
  EXPECT_FLOAT_EQ(parent.colour().a, .4f) << "goes on without the one that is gone";
}

TEST_F(TweensTest, ColorMayLeaveTheAlphaAlone) {
  Graphic& graphic = Make("graphic", {{0, 0}, {10, 10}});
  graphic.SetAlpha(.3f);
  auto& tween = graphic.object().Add<TweenColor>();
  tween.m_End = {0, 0, 0, 0};
  tween.m_IgnoreAlpha = true;
  PlayHalf(tween);
  // Half way from white to black, while the alpha of .3 is neither faded nor replaced.
  EXPECT_EQ(graphic.colour(), Colour(.5f, .5f, .5f, .3f));
}

TEST_F(TweensTest, ValuesAreWrittenReadAndHeldToTheirEnds) {
  Object& o = Make("o", {{0, 0}, {10, 10}}).object();
  auto& scale = o.Add<TweenScale>();
  scale.RecordStart();
  // Takes over the scale the object has now.
  EXPECT_EQ(scale.m_Start, glm::vec3(1));
  scale.m_Start = glm::vec3(0);
  // This curve leaves the range at both ends. The -1 must be held to 0 at the start and the 2 to 1
  // at the end, or the scale would overshoot.
  scale.m_AnimationCurve = Curve({{0, -1}, {1, 2}});
  scale.Begin();
  EXPECT_EQ(o.localScale(), glm::vec3(0));
  engine.Step(1);
  EXPECT_EQ(o.localScale(), glm::vec3(1));

  auto& group = o.Add<TweenCanvasGroup>();
  PlayHalf(group);  // has no effect without a CanvasGroup
  o.Add<CanvasGroup>();
  engine.Step(.25f);
  // The tween looks for its target while it runs: the CanvasGroup added half way takes part from
  // .75 s on, where 1 - .75 = .25.
  EXPECT_FLOAT_EQ(o.Get<CanvasGroup>()->alpha(), .25f);

  auto& anchors = o.Add<TweenPivotAnchor>();
  anchors.m_End = {.anchorMax = {1, 1}, .anchorMin = {0, 1}, .pivot = {1, 1}};
  PlayHalf(anchors);
  EXPECT_EQ(FindRect(o)->anchorMax(), glm::vec2(.5f));
  EXPECT_EQ(FindRect(o)->anchorMin(), glm::vec2(0, .5f));
  EXPECT_EQ(FindRect(o)->pivot(), glm::vec2(0, .5f));
}

TEST_F(TweensTest, RotationSwingsBackWithANegativeRate) {
  Object& o = Object::Create("o");
  auto& tween = o.Add<TweenRotation>();
  tween.m_End = {0, 0, 90};
  // Rotation does not hold the curve to its ends: -.5 * 90 = -45 degrees, which reads as 315.
  tween.m_AnimationCurve = Curve({{0, -.5f}, {1, 1}});
  tween.Begin();
  EXPECT_NEAR(ToEuler(o.localRotation()).z, 315, .01f);
}

TEST_F(TweensTest, TransitionsStartWhereTheirSettingsSay) {
  struct Case {
    bool absolute, reset;
    float first, second;  // y after two runs that begin at 10
  };
  // An absolute end is reached from anywhere. A relative one is added to the place where the tween
  // began: 10 + 100 = 110. With m_ResetOnBegin the second run starts from there and reaches 210;
  // without it, the first start is kept.
  for (const Case& c : {Case{true, false, 100, 100}, {false, false, 110, 110}, {false, true, 110, 210}}) {
    Object& o = Make("o", {{0, 10}, {10, 20}}).object();
    FindRect(o)->SetAnchoredPosition(glm::vec3(0, 10, 7));
    auto& tween = o.Add<TweenTransition>();
    tween.m_End = {0, 100, 50};
    tween.m_Absolute = c.absolute;
    tween.m_ResetOnBegin = c.reset;
    for (const float y : {c.first, c.second}) {
      tween.Begin();
      engine.Step(1);
      // The depth of 7 stays, although the end asks for 50.
      EXPECT_EQ(FindRect(o)->anchoredPosition3(), glm::vec3(0, y, 7));
    }
  }
}

class TweenWindowTest : public CanvasTest {
 protected:
  // The base class has made the canvas before this runs. The window starts inactive, so Open has
  // to activate it.
  TweenWindowTest() : object(Make("window", {{0, 0}, {10, 10}}).object()) {
    scale = object.Add<TweenScale>();
    object.SetActive(false);
    object.Add<TweenerSetActive>();
    hidden = Object::Create("hidden", &object);
    window = object.Add<TweenWindow>();
    window->m_MainTweener = scale.get();
    window->m_HiddenWhilePlaying = {hidden};
  }

  auto Note(const char* what) {
    return [this, what] { calls.push_back(what); };
  }

  Input input{engine};
  ui::BackKey& backKey = Object::Create("back key").Add<ui::BackKey>();
  std::vector<std::string> calls;
  Object& object;
  Ref<TweenScale> scale;
  Ref<Object> hidden;
  Ref<TweenWindow> window;
};

TEST_F(TweenWindowTest, ShowsAndHidesItsObject) {
  // The second round shows that a closed window can be opened again and that locks and releases
  // balance.
  for (int i = 0; i < 2; ++i) {
    window->Open(Note("open"));
    EXPECT_TRUE(object.activeSelf());
    EXPECT_FALSE(hidden->activeSelf());
    EXPECT_TRUE(backKey.isLocked());
    engine.Step(1);
    EXPECT_TRUE(hidden->activeSelf());
    EXPECT_FALSE(backKey.isLocked());
    window->Close(Note("closed"));
    // Lets the closing run to its end; the object is switched off after that, not when Close is
    // called.
    engine.Step(1);
    EXPECT_FALSE(object.activeSelf());
  }
  EXPECT_THAT(calls, ElementsAre("open", "closed", "open", "closed"));
  EXPECT_FALSE(backKey.isLocked());
}

TEST_F(TweenWindowTest, ClosingOvertakesOpening) {
  window->Open(Note("open"));
  engine.Step(.5f);
  window->Close(Note("closed"));
  // Turning round in mid-play must not let go of the back key too early, and one second later no
  // lock may be left over from the opening.
  EXPECT_TRUE(backKey.isLocked());
  engine.Step(1);
  // The one who waited for the opening is still told, and before the one who waits for the
  // closing.
  EXPECT_THAT(calls, ElementsAre("open", "closed"));
  EXPECT_FALSE(backKey.isLocked());
}

TEST_F(TweenWindowTest, MayCloseAsSoonAsItIsOpen) {
  // Calls Close from within the report of the opening, so the window must be ready to play again
  // at that point.
  window->Open([this] { window->Close(Note("closed")); });
  engine.Step(1);
  // The first step completes the opening, the second the closing.
  engine.Step(1);
  EXPECT_THAT(calls, ElementsAre("closed"));
  EXPECT_FALSE(backKey.isLocked());
}

TEST_F(TweenWindowTest, LetsGoOfTheBackKeyWhenDestroyed) {
  window->Open(Note("open"));
  // Destroyed in mid-play. A lock left behind would block the back key for good, and the callback
  // must not be called for a window that is gone.
  Destroy(object);
  engine.Step(1);
  EXPECT_FALSE(backKey.isLocked());
  EXPECT_THAT(calls, ElementsAre());
}

TEST_F(TweenWindowTest, WithoutATweenIsOpenAtOnce) {
  auto& bare = Object::Create("bare").Add<TweenWindow>();
  bare.Open(Note("open"));
  // With nothing to play, the callback comes inside Open, before any step.
  EXPECT_THAT(calls, ElementsAre("open"));
}

}  // namespace
