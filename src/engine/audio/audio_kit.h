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

using PlaybackId = std::uint32_t;  // 0: none

enum class PlaybackStatus { Prep = 1, Playing = 2, Removed = 3 };

struct AudioCategory {
  std::uint16_t id = 0;
  std::string name;
  float volume = 1;
};

// Everything that sounds: the project with its categories, the loaded cue sheets, and the playbacks that
// sources have started. The main loop owns it. Playbacks live on the engine's clock, so that they also end
// where no card plays them, and a test can step through a song in a moment.
class AudioKit {
 public:
  AudioKit(Engine& engine, std::unique_ptr<AudioOutput> output);
  ~AudioKit();
  AudioKit(const AudioKit&) = delete;
  AudioKit& operator=(const AudioKit&) = delete;

  static AudioKit& Current();

  // The app's own files, read wherever no other binder is given.
  Binder& files() { return files_; }

  // -- Project: {"categories": [{"name": "SE", "volume": 1}]}
  // A volume that was set keeps through a change of the project.
  bool RegisterProject(std::string_view path, const Binder* binder = nullptr);
  void UnregisterProject() { categories_.clear(); }
  const AudioCategory* FindCategory(std::string_view name) const;
  void SetCategoryVolume(std::string_view name, float volume);
  float CategoryVolume(std::string_view name) const;  // 0 for one that doesn't exist

  // -- Cue sheets, ready when the call returns
  bool AddCueSheet(const std::string& name, std::string_view description, std::string_view sounds,
                   const Binder* binder = nullptr);
  void RemoveCueSheet(std::string_view name);  // what plays from it goes on
  bool HasCueSheet(std::string_view name) const { return sheets_.contains(name); }
  // Category ids of a cue; none where the sheet lacks it. No value where the sheet isn't loaded.
  std::optional<std::vector<std::uint16_t>> CueCategories(std::string_view sheet, std::string_view cue) const;

  // -- Playbacks, started by SoundSource. A playback that fades out counts as removed from then on.
  PlaybackStatus StatusOf(PlaybackId id) const;
  void Stop(PlaybackId id);  // at once
  void Pause(PlaybackId id, bool paused);
  // Everything, with the sources that are still to come. It fades out before it stops.
  void PauseAll(bool paused) { paused_ = paused; }

  void SetListener(const glm::vec3& position, const glm::vec3& forward, const glm::vec3& up);

 private:
  friend class SoundSource;

  struct Playback {
    PlaybackId id;
    Ref<SoundSource> source;
    std::shared_ptr<const Sound> sound;  // none: over at once
    std::vector<std::string> categories;
    float volume;
    bool loop, leads;
    bool isOfMany;    // the more there are in one moment, the softer each one is
    double position;  // seconds; below 0 it hasn't begun
    bool paused = false;
    float fade = 1, fadePerSecond = 0;
    double fadeAfter = 0;
    bool leaving = false;
    bool started = false, voicePaused = false;
    AudioOutput::Voice voice = 0;
    VoiceMix mix;
  };

  // What begins while its source is paused is dropped, unless it loops: else all of it would be heard at once
  // when the source goes on.
  PlaybackId Play(SoundSource& source, const std::string& cue);
  std::optional<double> TakeTurn(Cue& cue) const;  // seconds until it begins; none: the others stand for it
  float CountMany() const;
  void Leave(Playback& playback, int fadeMs, int delayMs = 0);
  void Update(double seconds);
  bool Advance(Playback& playback, double seconds);  // false: it is over
  VoiceMix MixOf(const Playback& playback) const;
  Playback* Find(PlaybackId id);

  std::shared_ptr<void> updating_;
  std::unique_ptr<AudioOutput> output_;
  Binder files_;
  std::vector<AudioCategory> categories_;
  std::map<std::string, float, std::less<>> volumes_;  // as set by the player
  std::map<std::string, CueSheet, std::less<>> sheets_;
  std::vector<Playback> playbacks_;
  PlaybackId last_ = 0;
  bool paused_ = false;
  double now_ = 0;      // seconds
  float presence_ = 1;  // of everything: 0 during a pause
  float music_ = 1;     // of what loops: less during a fanfare
};

}  // namespace engine
