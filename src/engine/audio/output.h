#pragma once

#include <cstdint>
#include <glm/vec3.hpp>
#include <memory>
#include <optional>

#include "engine/audio/sound.h"

namespace engine {

// Volume and position of a voice. A voice without a position sounds the same everywhere.
struct VoiceMix {
  float gain = 1;
  std::optional<glm::vec3> position;
  bool operator==(const VoiceMix&) const = default;
};

// AudioOutput is the interface to the device that plays sounds. AudioKit decides when a voice begins, changes
// and ends; a voice that isn't stopped plays to the end of its sound.
class AudioOutput {
 public:
  using Voice = std::uint32_t;

  virtual ~AudioOutput() = default;
  virtual Voice Start(std::shared_ptr<const Sound> sound, bool loop, const VoiceMix& mix) = 0;
  virtual void Change(Voice voice, const VoiceMix& mix) = 0;
  virtual void Pause(Voice voice, bool paused) = 0;
  virtual void Stop(Voice voice) = 0;
  virtual void SetListener(const glm::vec3& position, const glm::vec3& forward, const glm::vec3& up) = 0;
  // Called once a frame. Returns false if the device has changed, so that nothing plays on the new one yet.
  virtual bool Update() = 0;
};

// Opens the sound card that the system offers. If there is none, or if it disappears, as when a headset is
// unplugged, the game is silent until the next one appears.
std::unique_ptr<AudioOutput> OpenSoundCard();

}  // namespace engine
