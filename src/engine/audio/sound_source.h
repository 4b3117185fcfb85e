#pragma once

#include <optional>
#include <string>

#include "engine/audio/audio_kit.h"
#include "engine/scene/component.h"

namespace engine {

// Plays cues from where its object stands. Several sound at once, unless the source has a fader: then a new
// cue takes the place of the last one, which fades out while the new one fades in. All cues of a source end
// when it is destroyed.
class SoundSource : public Component {
 public:
  enum class Status { Stop, Prep, Playing };

  static constexpr int kDefaultFade = -1;  // as a fade time: half a second
  struct Fader {                           // milliseconds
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
  void Stop();  // fades out where there is a fader
  void Pause(bool paused) { paused_ = paused; }
  bool paused() const { return paused_; }
  Status status() const;

 private:
  AudioKit& kit_;
  bool paused_ = false;
};

}  // namespace engine
