#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/object.h"

namespace ui {

// A part of a timeline, such as a sound or a movement, that lasts from `start` up to `end`, in seconds. The
// functions are called when the time enters or leaves the clip, even if it jumps or runs backwards.
struct Clip {
  double start = 0, end = 0;
  std::function<void()> enter{}, leave{};
  bool isInside = false;
};

struct Track {
  std::string name;
  std::vector<Clip> clips{};
  std::vector<Track> children{};
  bool muted = false;  // the clips of a muted track are never entered
};
void SetMute(Track& track, bool muted);  // mutes or unmutes a track and all tracks below it
// Returns the track at a path, or null. "Intro/Sounds" is the track Sounds in the track Intro.
Track* FindTrack(std::vector<Track>& tracks, std::string_view path);

// A named section of the timeline.
struct Block {
  std::string name;
  double start = 0, end = 0;
  bool autoPause = false;  // pauses the timeline when the block begins
};

class TimelineController : public engine::Component {
 public:
  std::vector<Track> tracks;

  void AddBlock(Block block);  // replaces a block of the same name
  void Play() { playing_ = true; }
  void Pause() { playing_ = false; }
  void Stop();  // stops, and returns to the beginning
  double time() const { return time_; }
  void SetTime(double time);

  // Plays from the start of a block, or of the current block if no name is given. The callback is called when
  // the time leaves the block, also by skipping. An unknown name plays nothing.
  void PlayBlock(std::string_view name = {}, std::function<void()> onFinish = nullptr);
  // Jumps to the end of the current block. Does nothing if a name is given and another block is current.
  void SkipBlock(std::string_view name = {});
  const Block* GetBlock(std::string_view name) const;
  const Block* GetCurrentBlock() const;

  void OnUpdate() override;

 private:
  std::vector<Block> blocks_;
  std::string currentBlock_;  // the block at the last change of the time
  std::function<void()> onFinish_;
  double time_ = 0;
  bool playing_ = false;
};

}  // namespace ui
