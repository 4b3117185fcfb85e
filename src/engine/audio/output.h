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
  virtual void Update() = 0;  // once a frame
};

class SilentOutput final : public AudioOutput {
 public:
  Voice Start(std::shared_ptr<const Sound>, bool, const VoiceMix&) override { return 0; }
  void Change(Voice, const VoiceMix&) override {}
  void Pause(Voice, bool) override {}
  void Stop(Voice) override {}
  void SetListener(const glm::vec3&, const glm::vec3&, const glm::vec3&) override {}
  void Update() override {}
};

// The sound card, or silence and one line in the log where there is none.
std::unique_ptr<AudioOutput> OpenSoundCard();

}  // namespace engine
