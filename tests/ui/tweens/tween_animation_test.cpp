/*
 * Pins down the clock that tweens share: how time becomes progress, when a run ends and who hears
 * of it. RecordingTween keeps each progress value it is given, so a run can be compared as a list
 * of numbers. A table of settings covers the usual runs, and single tests cover stopping, waiting,
 * callbacks and changes of length. The last part does the same for TweenGroup, which starts the
 * tweens below it together and reports one common end.
 */
#include "ui/tweens/tween_animation.h"

#include <gmock/gmock.h>

#include "tests/support/log_guard.h"
#include "ui/tweens/tween_group.h"

using namespace ui;
using engine::Object;
using testing::ElementsAre;
using testing::ElementsAreArray;
using testing::FloatNear;
using testing::Pointwise;

namespace {

// A quarter has an exact binary form, so sums of frames carry no rounding error. Four frames make
// up the default length of one second.
constexpr float kStep = .25f;

class RecordingTween : public TweenAnimation {
 public:
  std::vector<float> rates;

 protected:
  // Called by Begin with the starting value and then in frames that move the tween; during a delay
  // nothing is added.
  void OnRate(float rate) override { rates.push_back(rate); }
};

class TweenTest : public testing::Test {
 protected:
  RecordingTween& Make(Object* parent = nullptr) {
    return Object::Create("tween", parent).Add<RecordingTween>();
  }
  void Frames(int count) {
    while (count-- > 0) engine.Step(kStep);
  }

  engine::Engine engine;
};

// One row of the table: settings, direction and the progress values they must give. With ends set
// to false the tween must still be playing after the last value.
struct Timeline {
  const char* name;
  std::function<void(TweenAnimation&)> setUp;
  bool reverse;
  std::vector<float> rates;  // progress: set by Begin, then in each frame
  bool ends = true;
};
// GoogleTest finds this by its name and prints the row's name for a failed case, not the bytes of
// the struct.
void PrintTo(const Timeline& t, std::ostream* out) { *out << t.name; }
constexpr auto kRoundTrip = TweenAnimation::AnimationStyle::RoundTrip;
void Once(TweenAnimation&) {}
void RoundTrip(TweenAnimation& t) { t.m_AnimationStyle = kRoundTrip; }
// A motion of .5 s moves by .5 in a frame. The total of 1.25 s is two and a half motions, so the
// run stops at .5. Where two motions meet, 1 is shown and the 0 of the next is left out.
void Repeat(TweenAnimation& t) {
  t.m_IsRepeat = true;
  t.m_OneMotionTime = .5f;
  t.m_AnimationTime = 1.25f;
}
// There and back takes one second, so 1.5 s end at the far side, with 1.
void RepeatRoundTrip(TweenAnimation& t) {
  t.m_AnimationStyle = kRoundTrip;
  t.m_IsRepeat = true;
  t.m_AnimationTime = 1.5f;
}
void Delayed(TweenAnimation& t) { t.m_DelayTime = .5f; }
// Without m_IsRepeat, m_IsEndless changes nothing: the run ends after its one motion.
void InfinityAlone(TweenAnimation& t) { t.m_IsEndless = true; }
void Forever(TweenAnimation& t) {
  Repeat(t);
  t.m_IsEndless = true;
}
// A length of zero is taken as one second, which also keeps it from being a divisor.
void NoTime(TweenAnimation& t) { t.m_AnimationTime = 0; }

const Timeline kTimelines[] = {
    {"Once", Once, false, {0, .25f, .5f, .75f, 1}},
    {"OnceReversed", Once, true, {1, .75f, .5f, .25f, 0}},
    {"RoundTrip", RoundTrip, false, {0, .5f, 1, .5f, 0}},
    {"RoundTripReversed", RoundTrip, true, {1, .5f, 0, .5f, 0}},
    {"RepeatEndsWithinAMotion", Repeat, false, {0, .5f, 1, .5f, 1, .5f}},
    {"RepeatReversed", Repeat, true, {1, .5f, 0, .5f, 0, .5f}},
    {"RepeatRoundTrip", RepeatRoundTrip, false, {0, .5f, 1, .5f, 0, .5f, 1}},
    {"DelayShowsTheStartAndMovesInTheFrameThatEndsIt", Delayed, false, {0, .25f, .5f, .75f, 1}},
    {"InfinityWithoutRepeat", InfinityAlone, false, {0, .25f, .5f, .75f, 1}},
    {"Forever", Forever, false, {0, .5f, 1, .5f, 1, .5f, 1, .5f, 1}, false},
    {"NoTimeIsASecond", NoTime, false, {0, .25f, .5f, .75f, 1}},
};

class TimelineTest : public TweenTest, public testing::WithParamInterface<Timeline> {};

// The second run must not be affected by the first one.
TEST_P(TimelineTest, Runs) {
  const Timeline& expected = GetParam();
  auto& tween = Make();
  expected.setUp(tween);
  int finished = 0;
  tween.onFinish.Add([&] { ++finished; });
  // Where a row does not end, the second Begin interrupts a tween that is still running.
  for (int run = 1; run <= 2; ++run) {
    // Must come before Begin, which writes the first value itself.
    tween.rates.clear();
    tween.Begin(expected.reverse);
    // Goes by the number of values, as frames within a delay add none. The limit of 100 lets a
    // tween that stands still fail instead of hanging the test.
    for (int i = 0; i < 100 && tween.rates.size() < expected.rates.size(); ++i) {
      EXPECT_TRUE(tween.isPlaying());
      Frames(1);
    }
    EXPECT_THAT(tween.rates, Pointwise(FloatNear(1e-5f), expected.rates));
    EXPECT_EQ(tween.isPlaying(), !expected.ends);
    // A run that ends adds one call, so the count equals the number of the run.
    EXPECT_EQ(finished, expected.ends ? run : 0);
  }
}
INSTANTIATE_TEST_SUITE_P(, TimelineTest, testing::ValuesIn(kTimelines));

TEST_F(TweenTest, DelayPassesBeforeTheFirstMove) {
  auto& tween = Make();
  tween.m_DelayTime = .5f;
  tween.Begin();
  Frames(1);
  // One frame is half the delay, and only the value written by Begin is there.
  EXPECT_THAT(tween.rates, ElementsAre(0));
  Frames(1);
  // The frame that completes the delay moves the tween by its full .25.
  EXPECT_THAT(tween.rates, ElementsAre(0, .25f));
}

TEST_F(TweenTest, StopAndSkipWriteTheEndsOfTheDirection) {
  struct Case {
    bool reverse, skip;
    float rate;
  };
  // Stop goes back to the start of the direction, 0 forwards and 1 backwards. Skip writes 1 in
  // both. The first element names its type so that the list can be deduced.
  for (const Case& c : {Case{false, false, 0}, {true, false, 1}, {false, true, 1}, {true, true, 1}}) {
    auto& tween = Make();
    tween.onFinish.Add([] { ADD_FAILURE() << "neither ends the run"; });
    tween.Begin(c.reverse);
    Frames(1);
    if (c.skip) {
      tween.Skip();
    } else {
      tween.Stop();
    }
    EXPECT_EQ(tween.rates.back(), c.rate) << c.reverse << c.skip;
    EXPECT_FALSE(tween.isPlaying());
  }
}

TEST_F(TweenTest, ShowsItsStartWhenItFirstRuns) {
  auto& shown = Make();
  auto& silent = Make();
  silent.m_ShowsStart = false;
  auto& automatic = Make();
  automatic.m_BeginsByItself = true;
  Frames(1);
  // Although never begun, a tween puts its start on show in its first frame and does not count as
  // playing.
  EXPECT_THAT(shown.rates, ElementsAre(0));
  EXPECT_THAT(silent.rates, ElementsAre());
  EXPECT_THAT(std::vector({shown.isPlaying(), silent.isPlaying(), automatic.isPlaying()}),
              ElementsAre(false, false, true));
}

TEST_F(TweenTest, WaitsOnAnInactiveObjectAndCountsAsPlaying) {
  auto& tween = Make();
  tween.object().SetActive(false);
  tween.Begin();
  Frames(10);
  EXPECT_TRUE(tween.isPlaying());
  // Begin writes the start even while the object is inactive. The 2.5 s that follow are not
  // counted, so the full four frames are still needed afterwards.
  EXPECT_THAT(tween.rates, ElementsAre(0));
  tween.object().SetActive(true);
  Frames(4);
  EXPECT_FALSE(tween.isPlaying());
}

TEST_F(TweenTest, EveryoneWhoWaitsForTheSameFinishIsCalledOnce) {
  auto& tween = Make();
  std::vector<std::string> calls;
  tween.onFinish.AddFixed([&] { calls.push_back("template"); });
  tween.OnceFinished([&] { calls.push_back("open"); });
  tween.OnceFinished([&] { calls.push_back("close"); });
  tween.Begin();
  Frames(5);
  tween.Begin(true);
  Frames(5);
  // The fixed callback hears both ends. The other two are dropped after the first, and calls keep
  // the order in which they were added.
  EXPECT_THAT(calls, ElementsAre("template", "open", "close", "template"));
}

TEST_F(TweenTest, MayBeBegunAnewWhenItFinishes) {
  auto& tween = Make();
  // Begins the way back from inside the report of the end. This callback must be forgotten by
  // then, or the second end would begin a third run.
  tween.OnceFinished([&] { tween.Begin(true); });
  tween.Begin();
  Frames(4);
  EXPECT_TRUE(tween.isPlaying());
  EXPECT_EQ(tween.rates.back(), 1);
  Frames(4);
  EXPECT_FALSE(tween.isPlaying());
  EXPECT_EQ(tween.rates.back(), 0);
}

TEST_F(TweenTest, ANewLengthKeepsTheProgressInBothDirections) {
  for (const bool reverse : {false, true}) {
    auto& tween = Make();
    tween.Begin(reverse);
    // Nothing has moved yet, so this must leave the run as it is.
    tween.SetAnimationTime(1);  // before the first frame
    Frames(2);
    // Half of 1 s becomes half of 2 s: 1 s has passed and 1 s is left.
    tween.SetAnimationTime(2);
    Frames(1);
    // 1.25 s of 2 s is .625, and seen from the other end 1 - .625 = .375.
    EXPECT_FLOAT_EQ(tween.rates.back(), reverse ? .375f : .625f);
    Frames(2);
    EXPECT_TRUE(tween.isPlaying());
    Frames(1);
    EXPECT_FALSE(tween.isPlaying());
  }
}

TEST_F(TweenTest, RealTimeIgnoresTheTimeScale) {
  auto& scaled = Make();
  auto& real = Make();
  real.m_UseUnscaledTime = true;
  scaled.Begin();
  real.Begin();
  // Stops the game's clock; four frames of real time still complete one second.
  engine.SetTimeScale(0);
  Frames(4);
  EXPECT_TRUE(scaled.isPlaying());
  EXPECT_FALSE(real.isPlaying());
}

class TweenGroupTest : public TweenTest {
 protected:
  // The engine belongs to the base class, so it exists before the group's object is created here.
  TweenGroupTest() : group(Object::Create("group").Add<TweenGroup>()) {
    group.onFinish.Add([this] { ++finished; });
  }
  TweenGroup& group;
  int finished = 0;
};

TEST_F(TweenGroupTest, LastsAsLongAsItsLongestTween) {
  auto& shorter = Make(&group.object());
  auto& longer = Make(&group.object());
  auto& other = Make(&group.object());
  other.m_Group = 2;
  longer.m_DelayTime = .5f;
  group.Begin();
  // The default second and the delay of .5 s make 1.5 s, so the group ends with the sixth frame.
  Frames(5);
  EXPECT_FALSE(shorter.isPlaying());
  EXPECT_TRUE(group.isPlaying());
  Frames(1);
  EXPECT_FALSE(group.isPlaying());
  EXPECT_EQ(finished, 1);
  EXPECT_THAT(other.rates, ElementsAre(0)) << "only shown, by itself";
}

TEST_F(TweenGroupTest, DirectsItsTweens) {
  using enum TweenGroup::Direction;
  struct Case {
    TweenGroup::Direction direction;
    bool forward, backward;  // resulting m_IsReverse
  };
  // Natural keeps the setting of each tween, Forward and Backward overrule it, and Reverse turns
  // it round.
  for (const Case& c : {Case{Natural, false, true},
                        {Forward, false, false},
                        {Backward, true, true},
                        {Reverse, true, false}}) {
    auto& forward = Make(&group.object());
    auto& backward = Make(&group.object());
    backward.m_IsReverse = true;
    group.m_AnimationDirection = c.direction;
    group.Begin();
    EXPECT_EQ(forward.m_IsReverse, c.forward);
    EXPECT_EQ(backward.m_IsReverse, c.backward);
    // Begin has overwritten m_IsReverse, so the next case gets new tweens and must not find these
    // below the group.
    Destroy(forward.object());
    Destroy(backward.object());
  }
}

TEST_F(TweenGroupTest, WithoutMatchingTweensEndsWithTheNextFrame) {
  group.Begin();
  EXPECT_FALSE(group.isPlaying()) << "nothing there at all";
  Make(&group.object()).m_Group = 2;
  // Now there is a tween, but of another number, so the group has nothing to wait for.
  group.Begin();
  Frames(1);
  // Counts both runs: one end in all.
  EXPECT_EQ(finished, 1);
}

TEST_F(TweenGroupTest, StopTellsTheEndOnlyWhereAskedTo) {
  Make(&group.object());
  group.Begin();
  group.Stop();
  EXPECT_EQ(finished, 0);
  group.m_FinishesWhenStopped = true;
  group.Begin();
  group.Stop();
  // A group that has already stopped does not report again.
  group.Stop();
  EXPECT_EQ(finished, 1);
}

}  // namespace
