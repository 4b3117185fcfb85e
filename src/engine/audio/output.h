#pragma once

#include <cstdint>
#include <glm/vec3.hpp>
#include <memory>
#include <optional>

#include "engine/audio/sound.h"

namespace engine {

// How a voice sounds at the moment. Without a position it is heard the same everywhere.
struct VoiceMix {
  float gain = 1;
  std::optional<glm::vec3> position;
  bool operator==(const VoiceMix&) const = default;
};

// What makes sounds heard: the sound card, or nothing at all. The kit decides when a voice begins, changes
// and ends; a voice that isn't stopped plays to its own end.
class AudioOutput {
 public:
  using Voice = std::uint32_t;

  virtual ~AudioOutput() = default;
  virtual Voice Start(std::shared_ptr<const Sound> sound, bool loop, const VoiceMix& mix) = 0;
  virtual void Change(Voice voice, const VoiceMix& mix) = 0;
  virtual void Pause(Voice voice, bool paused) = 0;
  virtual void Stop(Voice voice) = 0;
  virtual void SetListener(const glm::vec3& position, const glm::vec3& forward, const glm::vec3& up) = 0;
  // Once a frame. False: there is another device now, and nothing plays on it yet.
  virtual bool Update() = 0;
};

// The sound card that the system offers. Where there is none, or none any more, as when a headset is pulled
// out, the next one is taken as soon as it comes.
std::unique_ptr<AudioOutput> OpenSoundCard();

}  // namespace engine
