#include "field/timeline/timeline_controller.h"

#include <gmock/gmock.h>

using namespace field;
using testing::ElementsAre;

TEST(Timeline, PlaysItsBlocksOneAtATime) {
  engine::Engine engine;
  std::vector<std::string> log;
  const auto add = [&](std::string line) { return [&log, line] { log.push_back(line); }; };
  TimelineController& timeline = engine::Object::Create("timeline").Add<TimelineController>();
  timeline.AddBlock({.name = "intro", .start = 0, .end = 1});
  timeline.AddBlock({.name = "choice", .start = 1, .end = 2, .autoPause = true});
  timeline.tracks = {
      {.name = "Sounds",
       .clips = {{.start = .2, .end = .8, .enter = add("bell"), .leave = add("no bell")}},
       .children = {{.name = "Choir", .clips = {{.start = 1.5, .end = 2, .enter = add("choir")}}}}}};
  const auto pass = [&](int frames) {
    while (frames-- > 0) engine.Step(.1f);
    return std::exchange(log, {});
  };

  timeline.PlayBlock("intro", add("intro ends"));
  EXPECT_THAT(pass(20), ElementsAre("bell", "no bell", "intro ends"));
  EXPECT_LT(timeline.time(), 1.2) << "it halts where the next block begins";
  timeline.PlayBlock({}, add("choice ends"));
  EXPECT_THAT(pass(12), ElementsAre("choir", "choice ends"));

  SetMute(*FindTrack(timeline.tracks, "Sounds/Choir"), true);
  timeline.PlayBlock("choice", add("choice ends"));
  timeline.PlayBlock("intro");
  EXPECT_THAT(pass(3), ElementsAre("choice ends", "bell")) << "the one before is skipped";
  EXPECT_EQ(FindTrack(timeline.tracks, "Choir"), nullptr);
}
