#pragma once

#include <array>
#include <functional>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "app/sound/audio_manager.h"
#include "app/sound/pack_files.h"

namespace masterdata {
class Database;
}

namespace app {

// The game's entry point for sound. It plays sounds by their ids in the master tables, on the source of the
// sound's category, and downloads the sound packs. The start initialises it. A sound that can't be played is
// no error: Play then returns null, or, before Initialize, a handle without effect.
class SoundManager : public framework::Singleton<SoundManager> {
 public:
  enum class Category { SE, BGM, VOICE, MAX };
  using Handle = std::shared_ptr<AudioHandle>;

  // Sets the tables that list the sounds, and loads the project file and the cue sheets that ship with the
  // game. Does nothing without an AudioManager.
  void Initialize(const masterdata::Database& tables, const std::string& residentProject,
                  const std::vector<std::string>& residentCueSheets);
  void Release();

  // Starts a sound after a delay in milliseconds. With `ignoreAlreadyPlaying` false, a sound that is already
  // playing continues and isn't started again: music uses this.
  Handle Play(std::string_view id, int delayMs = 0) { return Play(id, true, delayMs); }
  Handle Play(std::string_view id, bool ignoreAlreadyPlaying, int delayMs = 0);
  // Plays a sound at a place in the world, or at an object that it follows.
  Handle Play(std::string_view id, const glm::vec3& targetPosition, bool ignoreAlreadyPlaying = true) {
    return Play3D(id, targetPosition, nullptr, ignoreAlreadyPlaying);
  }
  Handle Play(std::string_view id, engine::Object& target, bool ignoreAlreadyPlaying = true) {
    return Play3D(id, target.position(), &target, ignoreAlreadyPlaying);
  }

  void Stop();
  void StopSE() { Stop(Category::SE); }
  void StopBGM(int fadeOutMs = engine::SoundSource::kDefaultFade);
  void StopVoice() { Stop(Category::VOICE); }

  void Pause(bool sw);
  void PauseSE(bool sw) { Pause(Category::SE, sw); }
  void PauseBGM(bool sw) { Pause(Category::BGM, sw); }
  void PauseVoice(bool sw) { Pause(Category::VOICE, sw); }

  // Volumes are from 0 to 1. They can be set before Initialize, so that a muted game is silent from the
  // start.
  void SetVolume(Category category, float volume);
  float GetVolume(Category category) const;
  void SetMasterVolume(float volume);

  // Downloads the missing packs of this version and deletes those of all others. The packs contain the cue
  // sheets that don't ship with the game. After a failure, the player can try again. `onFinish` is called
  // once, when all packs are there.
  void Install(const std::string& version, std::function<void()> onFinish);
  void ClearCache(const std::function<void()>& onFinish);
  // Loads a cue sheet from the packs in advance. Otherwise, it is loaded when its first sound is played.
  bool LoadCueSheet(const std::string& cueSheet) { return LoadCueSheet(PathOf(cueSheet, false), false); }

 private:
  static constexpr std::size_t kMostSoundsInSpace = 16;
  using Source = engine::SoundSource;

  struct Cue {
    std::string name, sheet;  // `sheet` includes its folder
  };
  // Returns the cue of a sound id and loads its sheet; none if that fails.
  std::optional<Cue> Find(std::string_view id);
  static std::string PathOf(const std::string& fileName, bool isResident);
  bool LoadCueSheet(const std::string& path, bool isResident);
  Handle Play(const Cue& cue, Source& source, bool ignoreAlreadyPlaying, int delayMs);
  Handle Play3D(std::string_view id, const glm::vec3& position, engine::Object* target,
                bool ignoreAlreadyPlaying);
  Source& Main(Category category) const { return *sources_.at(static_cast<std::size_t>(category)); }
  Source& SourceOf(const Cue& cue) const;
  Source& Get3DSESource();
  Source& CreateSource(const std::string& name);
  void Stop(Category category);
  void Pause(Category category, bool sw);

  void RegisterProject(bool isResident);
  void DownloadAndBind(const std::string& version, const std::vector<std::string>& names,
                       std::function<void()> onFinish);
  int ReadPackCount() const;

  engine::Ref<AudioManager> audioManager_;  // null before Initialize
  engine::Ref<const masterdata::Database> tables_;
  std::string projectFileName_;
  std::set<std::string, std::less<>> residentCueSheets_;
  std::array<engine::Ref<Source>, static_cast<std::size_t>(Category::MAX)> sources_;
  std::vector<engine::Ref<Source>> inSpace_;
  float masterVolume_ = 1;
  SoundPack::Binder binder_;
};

}  // namespace app
