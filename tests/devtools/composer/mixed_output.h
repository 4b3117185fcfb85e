/*
 * Takes the place of an audio device in tests: Start decodes a sound into memory, and Update
 * appends one frame of silent stereo floats to the track and adds the playing voices to it. Change
 * only notes the gain to reach, and the next Update glides to it. The sums aren't clipped, so loud
 * moments can exceed 1 and a test can find them by their peak.
 */
#pragma once

#include <cmath>
#include <map>
#include <vector>

#include "devtools/composer/instruments.h"
#include "engine/audio/output.h"

namespace engine {

// Mixes all sounds into a track, frame by frame, as a sound card would play them.
class MixedOutput final : public AudioOutput {
 public:
  static constexpr int kFrames = 60;  // frames per second

  explicit MixedOutput(composer::Track& track) : track_(track) {}

  Voice Start(std::shared_ptr<const Sound> sound, bool loop, const VoiceMix& mix) override {
    EXPECT_EQ(sound->rate(), composer::kRate);
    VoiceState& voice = voices_[++last_];
    voice = {.loop = loop, .channels = sound->channels(), .gain = mix.gain, .wanted = mix.gain};
    // Leaves room for slightly more than the stated length; the second resize then cuts this to
    // the number of samples that were read.
    voice.samples.resize(static_cast<std::size_t>(sound->seconds() * sound->rate() + 1) * sound->channels());
    voice.samples.resize(SoundReader(sound).Read(voice.samples));
    return last_;
  }
  void Change(Voice voice, const VoiceMix& mix) override {
    // A voice that has ended is no longer in the map, so a late change to it does nothing.
    if (const auto found = voices_.find(voice); found != voices_.end()) found->second.wanted = mix.gain;
  }
  void Pause(Voice voice, bool paused) override {
    if (const auto found = voices_.find(voice); found != voices_.end()) found->second.paused = paused;
  }
  void Stop(Voice voice) override { voices_.erase(voice); }
  void SetListener(const glm::vec3&, const glm::vec3&, const glm::vec3&) override {}

  bool Update() override {
    constexpr std::size_t kLength = composer::kRate / kFrames;
    const std::size_t from = track_.samples.size();
    track_.samples.resize(from + 2 * kLength);
    for (auto it = voices_.begin(); it != voices_.end();) {
      // Erasing yields the next voice, so the loop never touches the removed entry.
      it = Mix(it->second, &track_.samples[from], kLength) ? std::next(it) : voices_.erase(it);
    }
    return true;
  }

 private:
  static constexpr float kEachSide = .596f;  // share of a mono sound in each channel, as in the sound library

  struct VoiceState {
    std::vector<std::int16_t> samples{};
    std::size_t at = 0;
    bool loop = false, paused = false;
    int channels = 1;
    float gain = 0, wanted = 0;
  };

  // Returns false once the sound has ended.
  static bool Mix(VoiceState& voice, float* to, std::size_t length) {
    if (voice.paused) return true;
    // Spreads a change of gain evenly over the frame: from .2 to 1 in 800 steps, each step adds
    // .001.
    const float step = (voice.wanted - voice.gain) / static_cast<float>(length);
    for (std::size_t i = 0; i < length; ++i) {
      if (voice.at >= voice.samples.size()) {
        if (!voice.loop) return false;
        voice.at = 0;
      }
      voice.gain += step;
      // A mono sample of 16384 at gain 1 becomes 16384 / 32768 * .596 = .298 on both sides.
      const float each = voice.gain / 32768 * (voice.channels == 1 ? kEachSide : 1);
      const bool isStereo = voice.channels == 2;
      to[2 * i] += each * voice.samples[voice.at];
      to[2 * i + 1] += each * voice.samples[voice.at + (isStereo ? 1 : 0)];
      voice.at += isStereo ? 2 : 1;
    }
    return true;
  }

  composer::Track& track_;
  std::map<Voice, VoiceState> voices_;
  Voice last_ = 0;
};

}  // namespace engine
