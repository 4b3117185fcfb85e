#include <gmock/gmock.h>

#include "engine/scene/object.h"
#include "tests/support/log_guard.h"

using namespace engine;
using testing::ElementsAre;

namespace {

struct Actor : Component {};

class RoutineTest : public testing::Test {
 protected:
  Steps Count(int frames) {
    for (int i = 0; i < frames; ++i) co_await NextFrame{};
  }
  int FramesUntil(const Routine& routine) {
    int frames = 0;
    while (!routine.ended() && frames < 1000) {
      engine.Step(1 / 30.f);
      ++frames;
    }
    return frames;
  }

  Engine engine;
  Actor& actor = Object::Create("actor").Add<Actor>();
  bool flag = false;
};

TEST_F(RoutineTest, EveryWaitTakesItsFrames) {
  struct Case {
    const char* what;
    std::function<Steps()> steps;
    int frames;
  };
  const Case cases[] = {
      {"nothing", []() -> Steps { co_return; }, 0},
      {"three frames", [&] { return Count(3); }, 3},
      {"0.3 seconds", []() -> Steps { co_await Seconds{.3f}; }, 9},
      {"a condition that holds", []() -> Steps { co_await Until{[] { return true; }}; }, 0},
      {"nested steps that end at once", []() -> Steps { co_await []() -> Steps { co_return; }(); }, 0},
      {"nested steps",
       [&]() -> Steps {
         co_await Count(2);
         co_await Count(1);
       },
       3},
  };
  for (const Case& c : cases) {
    const auto steps = c.steps;  // a lambda's captures must outlive its coroutine
    EXPECT_EQ(FramesUntil(actor.Run(steps())), c.frames) << c.what;
  }
}

TEST_F(RoutineTest, AWaiterGoesOnInTheFrameTheOtherEnds) {
  // The second routine waits for one that starts after it, and a third waits for the second.
  Routine counted, waiter;
  std::vector<std::uint64_t> ends;
  const auto wait = [&](Routine& other) -> Steps {
    co_await NextFrame{};
    co_await other;
    ends.push_back(engine.clock().frame);
  };
  const Routine last = actor.Run(wait(waiter));
  waiter = actor.Run(wait(counted));
  counted = actor.Run(Count(5));
  EXPECT_EQ(FramesUntil(last), 5);
  EXPECT_THAT(ends, ElementsAre(5, 5));
}

TEST_F(RoutineTest, ItEndsWithItsOwnerOrWhenStoppedAndFreesWhatItHolds) {
  for (const bool byOwner : {true, false}) {
    Actor& owner = Object::Create("owner").Add<Actor>();
    const auto held = std::make_shared<int>(1);
    const auto steps = [](std::shared_ptr<int>) -> Steps {
      for (;;) co_await NextFrame{};
    };
    Routine routine = owner.Run(steps(held));
    const Routine waiter = actor.Run([](Routine r) -> Steps { co_await r; }(routine));
    engine.Step(.1f);
    EXPECT_EQ(held.use_count(), 2);
    if (byOwner) {
      Destroy(owner.object());
    } else {
      routine.Stop();
    }
    engine.Step(.1f);
    EXPECT_TRUE(routine.ended());
    EXPECT_EQ(held.use_count(), 1);
    engine.Step(.1f);
    EXPECT_TRUE(waiter.ended()) << "nobody waits for ever for what was stopped";
  }
}

TEST_F(RoutineTest, AFailureInNestedStepsReachesTheCallerFirst) {
  const auto fail = []() -> Steps {
    co_await NextFrame{};
    throw std::runtime_error("boom");
  };
  bool caught = false;
  const auto careful = [&]() -> Steps {
    try {
      co_await fail();
    } catch (const std::runtime_error&) {
      caught = true;
    }
  };
  FramesUntil(actor.Run(careful()));
  EXPECT_TRUE(caught);

  ExpectError expected("Actor.routine: boom");
  FramesUntil(actor.Run(fail()));
}

}  // namespace
