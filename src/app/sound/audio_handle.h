#pragma once

#include <cstdint>
#include <string>
#include <utility>
#include <vector>

#include "engine/audio/audio_kit.h"

namespace app {

// Controls one sound that was started. It may outlive the sound.
class AudioHandle {
 public:
  virtual ~AudioHandle() = default;
  virtual void Stop() = 0;
  virtual void Pause() = 0;
  virtual void Resume() = 0;

  std::string name, sheetName;
  std::vector<std::uint16_t> categories;
  engine::PlaybackId playBack = 0;
};

class PlaybackHandle final : public AudioHandle {
 public:
  void Stop() override {
    if (!std::exchange(isStopped_, true)) engine::AudioKit::Current().Stop(playBack);
  }
  void Pause() override { SetPaused(true); }
  void Resume() override { SetPaused(false); }

 private:
  void SetPaused(bool paused) {
    if (!isStopped_) engine::AudioKit::Current().Pause(playBack, paused);
  }

  bool isStopped_ = false;
};

// Stands for a sound that couldn't be played.
class NullHandle final : public AudioHandle {
 public:
  void Stop() override {}
  void Pause() override {}
  void Resume() override {}
};

}  // namespace app
