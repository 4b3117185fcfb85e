/*
 * Builds a TimelineController from the lines of a table. AddTimeline picks the cues of one
 * timeline and turns those on the block track into blocks, the others into clips whose enter
 * function plays a sound or begins a motion. The parsed table is kept for later calls.
 */
#include "ui/timeline/timeline_file.h"

#include <spdlog/spdlog.h>

#include <algorithm>

#include "engine/files/files.h"
#include "engine/scene/catalogue.h"
#include "masterdata/forms/text.h"
#include "ui/tweens/tween_group.h"
#include "ui/widgets/sound_setting.h"

namespace ui {

namespace {

constexpr char kBlocks[] = "Blocks", kSounds[] = "Sounds", kMotions[] = "Motions";

const std::vector<TimelineCue>& GameTimelines() {
  static std::filesystem::path read;
  static std::vector<TimelineCue> timelines;
  const auto path = engine::Catalogue::Current().assets() / "timelines.tsv";
  // Records the path before reading, so a file that fails is reported once and then counts as
  // empty until the path changes.
  if (std::exchange(read, path) == path) return timelines;
  timelines.clear();
  try {
    const auto text = engine::ReadFile(path);
    if (!text) throw std::runtime_error("can't be opened");
    timelines = ReadTimelines(*text);
  } catch (const std::exception& error) {
    spdlog::error("timelines: {}: {}", path.string(), error.what());
  }
  return timelines;
}

// Returns the function that runs when a clip begins, or null if there is no such motion.
std::function<void()> ActOf(const engine::Object& object, const TimelineCue& cue) {
  if (cue.track == kSounds) return [sound = cue.name] { SoundSetting::PlaySound(sound); };
  // Motions are looked up now, so they must already be below the object, and must live as long as
  // the function that holds the pointer.
  for (TweenGroup* motion : object.GetAllInChildren<TweenGroup>(true)) {
    if (motion->object().name == cue.name) return [motion] { motion->Begin(); };
  }
  return nullptr;
}

}  // namespace

std::vector<TimelineCue> ReadTimelines(std::string_view text) {
  std::vector<TimelineCue> cues = masterdata::ReadText<TimelineCue>(text);
  for (const TimelineCue& cue : cues) {
    const auto refuse = [&](const char* why) {
      throw masterdata::TableError(fmt::format("timeline {}: {} {}", cue.timeline, cue.name, why));
    };
    if (cue.track != kBlocks && cue.track != kSounds && cue.track != kMotions) refuse("is on no known track");
    // Written with negations so that NaN is refused too. A cue from 1 to 1 is refused as well.
    if (!(cue.start >= 0) || !(cue.end > cue.start)) refuse("must end after it has begun");
  }
  return cues;
}

TimelineController& AddTimeline(engine::Object& object, std::string_view timeline) {
  auto& controller = object.Add<TimelineController>();
  std::map<std::string, Track> tracks;
  for (const TimelineCue& cue : GameTimelines()) {
    // A cue without a timeline belongs to every timeline.
    if (!cue.timeline.empty() && cue.timeline != timeline) continue;
    if (cue.track == kBlocks) {
      controller.AddBlock({.name = cue.name, .start = cue.start, .end = cue.end});
    } else {
      tracks[cue.track].clips.push_back({.start = cue.start, .end = cue.end, .enter = ActOf(object, cue)});
    }
  }
  // The map is sorted by name, so Motions comes before Sounds, and motions begin first when both
  // are entered in the same step.
  for (auto& [name, track] : tracks) {
    track.name = name;
    controller.tracks.push_back(std::move(track));
  }
  return controller;
}

}  // namespace ui
