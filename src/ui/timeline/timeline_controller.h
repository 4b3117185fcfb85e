#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/object.h"

namespace ui {

// Something that lasts from `start` up to `end`, in seconds: a sound, a movement. The functions are called as
// the time comes into it and leaves it, in whatever way it moves.
struct Clip {
  double start = 0, end = 0;
  std::function<void()> enter{}, leave{};
  bool isInside = false;
};

struct Track {
  std::string name;
  std::vector<Clip> clips{};
  std::vector<Track> children{};
  bool muted = false;  // none of its clips is entered
};
void SetMute(Track& track, bool muted);  // with everything below it
// "Intro/Sounds" is the track Sounds in the track Intro. Null where there is none.
Track* FindTrack(std::vector<Track>& tracks, std::string_view path);

// A section with a name.
struct Block {
  std::string name;
  double start = 0, end = 0;
  bool autoPause = false;  // everything halts as it begins, until a block is played
};

class TimelineController : public engine::Component {
 public:
  std::vector<Track> tracks;

  void AddBlock(Block block);  // replaces one of the same name
  void Play() { playing_ = true; }
  void Pause() { playing_ = false; }
  void Stop();  // and shows the beginning
  double time() const { return time_; }
  void SetTime(double time);

  // Plays from the start of a block, without a name the one it stands in; the callback comes as the time
  // leaves that block, or skips it. An unknown name plays nothing.
  void PlayBlock(std::string_view name = {}, std::function<void()> onFinish = nullptr);
  // Goes on behind the block, where the time is in it.
  void SkipBlock(std::string_view name = {});
  const Block* GetBlock(std::string_view name) const;
  const Block* GetCurrentBlock() const;

  void OnUpdate() override;

 private:
  std::vector<Block> blocks_;
  std::string currentBlock_;  // in which the time was last
  std::function<void()> onFinish_;
  double time_ = 0;
  bool playing_ = false;
};

}  // namespace ui
