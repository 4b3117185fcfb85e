#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/audio/binder.h"
#include "engine/audio/cue_sheet.h"
#include "engine/audio/output.h"
#include "engine/scene/ref.h"

namespace engine {

class Engine;
class SoundSource;

using PlaybackId = std::uint32_t;  // 0 stands for no playback

enum class PlaybackStatus { Prep = 1, Playing = 2, Removed = 3 };

struct AudioCategory {
  std::uint16_t id = 0;
  std::string name;
  float volume = 1;
};

// AudioKit manages all sound: the project with its volume categories, the loaded cue sheets, and the
// playbacks that sound sources have started. The main loop owns it. Playbacks follow the engine's clock, so
// that they also end on a machine without a sound card, and a test can step through a song in a moment.
class AudioKit {
 public:
  AudioKit(Engine& engine, std::unique_ptr<AudioOutput> output);
  ~AudioKit();
  AudioKit(const AudioKit&) = delete;
  AudioKit& operator=(const AudioKit&) = delete;

  static AudioKit& Current();

  // The binder of the app's own files. Calls that get no other binder read from it.
  Binder& files() { return files_; }

  // -- Project: {"categories": [{"name": "SE", "volume": 1}]}
  // A volume set by SetCategoryVolume outlives a change of the project.
  bool RegisterProject(std::string_view path, const Binder* binder = nullptr);
  void UnregisterProject() { categories_.clear(); }
  const AudioCategory* FindCategory(std::string_view name) const;
  void SetCategoryVolume(std::string_view name, float volume);
  float CategoryVolume(std::string_view name) const;  // 0 for an unknown category

  // -- Cue sheets. They are loaded when the call returns
  bool AddCueSheet(const std::string& name, std::string_view description, std::string_view sounds,
                   const Binder* binder = nullptr);
  void RemoveCueSheet(std::string_view name);  // playbacks of the sheet's cues continue
  bool HasCueSheet(std::string_view name) const { return sheets_.contains(name); }
  // Returns the category ids of a cue: an empty list if the sheet has no such cue, nullopt if the sheet isn't
  // loaded.
  std::optional<std::vector<std::uint16_t>> CueCategories(std::string_view sheet, std::string_view cue) const;

  // -- Playbacks, started by SoundSource. A playback counts as removed as soon as it begins to fade out.
  PlaybackStatus StatusOf(PlaybackId id) const;
  void Stop(PlaybackId id);  // immediately, without a fade
  void Pause(PlaybackId id, bool paused);
  // Pauses or resumes all sound, including that of sources created later. It fades out before it stops.
  void PauseAll(bool paused) { paused_ = paused; }

  void SetListener(const glm::vec3& position, const glm::vec3& forward, const glm::vec3& up);

 private:
  friend class SoundSource;

  struct Playback {
    PlaybackId id;
    Ref<SoundSource> source;
    std::shared_ptr<const Sound> sound;  // null: the playback ends immediately
    std::vector<std::string> categories;
    float volume;
    bool loop, leads;
    bool isOfMany;    // one of many short sounds; the more there are, the softer each one is
    double position;  // seconds; negative until the sound begins
    bool paused = false;
    float fade = 1, fadePerSecond = 0;
    double fadeAfter = 0;
    bool leaving = false;
    bool started = false, voicePaused = false;
    AudioOutput::Voice voice = 0;
    VoiceMix mix;
  };

  // Starts a cue. During a pause, only looping cues are started: all the others would be heard at the same
  // time when the sound resumes.
  PlaybackId Play(SoundSource& source, const std::string& cue);
  std::optional<double> TakeTurn(Cue& cue) const;  // seconds until the cue begins; nullopt: skip it
  float CountMany() const;
  void Leave(Playback& playback, int fadeMs, int delayMs = 0);
  void Update(double seconds);
  bool Advance(Playback& playback, double seconds);  // false when the playback is over
  VoiceMix MixOf(const Playback& playback) const;
  Playback* Find(PlaybackId id);

  std::shared_ptr<void> updating_;
  std::unique_ptr<AudioOutput> output_;
  Binder files_;
  std::vector<AudioCategory> categories_;
  std::map<std::string, float, std::less<>> volumes_;  // set by SetCategoryVolume; keyed by category name
  std::map<std::string, CueSheet, std::less<>> sheets_;
  std::vector<Playback> playbacks_;
  PlaybackId last_ = 0;
  bool paused_ = false;
  double now_ = 0;      // seconds since the audio kit was created
  float presence_ = 1;  // volume factor of all sounds: 0 during a pause
  float music_ = 1;     // volume factor of looping sounds: lower during a fanfare
};

}  // namespace engine
