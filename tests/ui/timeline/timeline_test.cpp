/*
 * Drives a TimelineController with fixed engine steps and compares what its callbacks have logged
 * with the expected order. The first test builds blocks and clips in code, the second parses cue
 * rows from text, and the third goes the whole way from a file of rows to the sound hook and a
 * tween. Time moves on by engine.Step alone, so the frame counts decide which cues have been
 * reached.
 */
#include "ui/timeline/timeline_file.h"

#include <gmock/gmock.h>

#include <fstream>

#include "engine/scene/catalogue.h"
#include "masterdata/forms/table_error.h"
#include "tests/engine/services/temp_folder.h"
#include "ui/tweens/tween_group.h"
#include "ui/tweens/tweens.h"
#include "ui/widgets/hooks.h"

using namespace ui;
using testing::ElementsAre;

TEST(Timeline, PlaysItsBlocksOneAtATime) {
  engine::Engine engine;
  std::vector<std::string> log;
  // Holds the line by value, because the parameter is gone by the time a clip calls back, and the
  // log by reference.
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
    // Hands over the lines so far and leaves the log empty, so each check sees its own frames.
    return std::exchange(log, {});
  };

  timeline.PlayBlock("intro", add("intro ends"));
  // Twenty frames are 2 s, twice the length of the block, yet nothing of "choice" is heard.
  EXPECT_THAT(pass(20), ElementsAre("bell", "no bell", "intro ends"));
  EXPECT_LT(timeline.time(), 1.2) << "it halts where the next block begins";
  // An empty name goes on from where the time has halted, here into "choice".
  timeline.PlayBlock({}, add("choice ends"));
  EXPECT_THAT(pass(12), ElementsAre("choir", "choice ends"));

  SetMute(*FindTrack(timeline.tracks, "Sounds/Choir"), true);
  timeline.PlayBlock("choice", add("choice ends"));
  // Beginning another block ends "choice" early and calls its callback, before the bell that comes
  // .2 s into "intro".
  timeline.PlayBlock("intro");
  EXPECT_THAT(pass(3), ElementsAre("choice ends", "bell")) << "the one before is skipped";
  // A nested track is found by its path from the top, not by its bare name.
  EXPECT_EQ(FindTrack(timeline.tracks, "Choir"), nullptr);
}

TEST(Timeline, ReadsWhatHappensWhen) {
  constexpr char kHead[] = "timeline\ttrack\tname\tstart\tend\n";
  const auto cues = ReadTimelines(kHead + std::string("a\tSounds\tbell\t0.5\t1\n"));
  ASSERT_EQ(cues.size(), 1u);
  EXPECT_EQ(cues[0].name, "bell");
  EXPECT_EQ(cues[0].start, .5f);
  // In turn: a track kind that is not known, a cue without length, and a start below zero.
  for (const char* faulty :
       {"a\tSmells\tbread\t0\t1\n", "a\tSounds\tbell\t1\t1\n", "a\tSounds\tbell\t-1\t1\n"})
    EXPECT_THROW(ReadTimelines(kHead + std::string(faulty)), masterdata::TableError) << faulty;
}

TEST(Timeline, PlaysTheSoundsAndMotionsOfItsFile) {
  const engine::TempFolder folder;
  // The temporary stream closes at the end of this statement, so the rows are on disk before they
  // are read. Rows with an empty first column count for "mine" as well; those of "other" must not
  // be heard.
  std::ofstream(folder / "timelines.tsv") << "timeline\ttrack\tname\tstart\tend\n"
                                             "\tBlocks\tall\t0\t1\n"
                                             "\tMotions\tgrow\t0.25\t1\n"
                                             "mine\tSounds\tbell\t0.5\t1\n"
                                             "other\tSounds\tdrum\t0\t1\n";
  engine::Engine engine;
  engine::Catalogue::Current().SetAssets(folder.path);
  std::vector<std::string> sounds;
  hooks.playSound = [&](const std::string& id) { sounds.push_back(id); };
  engine::Object& stage = engine::Object::Create("stage");
  // The cue in the Motions track finds this object by its name, "grow".
  engine::Object& flower = engine::Object::Create("grow", &stage);
  flower.Add<TweenScale>();
  flower.Add<TweenGroup>();
  TimelineController& timeline = AddTimeline(stage, "mine");
  timeline.PlayBlock("all");
  for (int i = 0; i < 4; ++i) engine.Step(.1f);
  EXPECT_GT(flower.localScale().x, 0);
  // At .4 s the motion from .25 s has begun, but the bell at .5 s is still to come.
  EXPECT_THAT(sounds, testing::IsEmpty());
  for (int i = 0; i < 4; ++i) engine.Step(.1f);
  EXPECT_THAT(sounds, ElementsAre("bell"));
  // The hook outlives the test, while its lambda refers to a local vector.
  hooks.playSound = nullptr;
}
