#pragma once

#include <optional>
#include <string>

#include "engine/audio/audio_kit.h"
#include "engine/scene/component.h"

namespace engine {

// SoundSource plays cues, at the position of its object if `positioned` is set. Several may play at the same
// time, unless the source has a fader: then a new cue replaces the last one, which fades out while the new
// one fades in. All cues of a source end when it is destroyed.
class SoundSource : public Component {
 public:
  enum class Status { Stop, Prep, Playing };

  static constexpr int kDefaultFade = -1;  // a fade time that stands for half a second
  struct Fader {                           // all times are in milliseconds
    int fadeIn = 0, fadeInDelay = 0;
    int fadeOut = kDefaultFade, fadeOutDelay = 0;
  };

  explicit SoundSource(AudioKit& kit = AudioKit::Current()) : kit_(kit) {}

  std::string cueSheet;
  int startTime = 0;  // milliseconds of silence before a cue begins
  float volume = 1;
  bool positioned = false;
  std::optional<Fader> fader;

  PlaybackId Play(const std::string& cue) { return kit_.Play(*this, cue); }
  void Stop();  // fades out if the source has a fader
  void Pause(bool paused) { paused_ = paused; }
  bool paused() const { return paused_; }
  Status status() const;

 private:
  AudioKit& kit_;
  bool paused_ = false;
};

}  // namespace engine
