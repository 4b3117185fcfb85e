#pragma once

#include <map>
#include <utility>

#include "engine/audio/output.h"

namespace engine {

// An audio output that records the sounds instead of playing them.
class RecordedOutput final : public AudioOutput {
 public:
  struct Heard {
    std::shared_ptr<const Sound> sound;
    VoiceMix mix;
    bool loop = false, paused = false, stopped = false;
  };
  std::map<Voice, Heard>& voices;

  explicit RecordedOutput(std::map<Voice, Heard>& voices) : voices(voices) {}
  Voice Start(std::shared_ptr<const Sound> sound, bool loop, const VoiceMix& mix) override {
    const auto id = static_cast<Voice>(voices.size() + 1);
    voices[id] = {std::move(sound), mix, loop};
    return id;
  }
  void Change(Voice voice, const VoiceMix& mix) override { voices.at(voice).mix = mix; }
  void Pause(Voice voice, bool paused) override { voices.at(voice).paused = paused; }
  void Stop(Voice voice) override { voices.at(voice).stopped = true; }
  void SetListener(const glm::vec3&, const glm::vec3&, const glm::vec3&) override {}
  bool Update() override { return !std::exchange(isNew, false); }
  bool isNew = false;  // whether a new device has taken over
};

// Returns a WAV file with a quiet tone of the given length.
inline std::string Tone(double seconds) {
  const auto count = static_cast<std::uint32_t>(seconds * 8000);
  std::string samples;
  for (std::uint32_t i = 0; i < count; ++i) samples += {static_cast<char>(i % 16 * 8), 0};
  const auto number = [](std::uint32_t value, int bytes) {
    std::string text;
    for (int i = 0; i < bytes; ++i) text += static_cast<char>(value >> 8 * i);
    return text;
  };
  return "RIFF" + number(36 + count * 2, 4) + "WAVEfmt " + number(16, 4) + number(1, 2) + number(1, 2) +
         number(8000, 4) + number(16000, 4) + number(2, 2) + number(16, 2) + "data" + number(count * 2, 4) +
         samples;
}

}  // namespace engine
