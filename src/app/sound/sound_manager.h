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

// The game's one entry point for sound: plays by the ids of the master tables, on a source for the sound's
// category, and brings the sound packs onto the device. The boot initialises and releases it. A sound that
// can't be played is no failure: then there is no handle, or one that does nothing before Initialize.
class SoundManager : public framework::Singleton<SoundManager> {
 public:
  enum class Category { SE, BGM, VOICE, MAX };
  using Handle = std::shared_ptr<AudioHandle>;

  // The tables that list the sounds, and the project file and the sheets that ship with the game. Does
  // nothing without a AudioManager.
  void Initialize(const masterdata::Database& tables, const std::string& residentProject,
                  const std::vector<std::string>& residentCueSheets);
  void Release();

  // Starts a sound, after so many milliseconds. Where a sound that is playing already isn't ignored, that one
  // goes on instead: for music.
  Handle Play(std::string_view id, int delayMs = 0) { return Play(id, true, delayMs); }
  Handle Play(std::string_view id, bool ignoreAlreadyPlaying, int delayMs = 0);
  // Heard from a place in the world, or from an object that it follows.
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

  // From 0 to 1. Also before Initialize: whoever wants no sound hears none from the first moment on.
  void SetVolume(Category category, float volume);
  float GetVolume(Category category) const;
  void SetMasterVolume(float volume);

  // Downloads the packs of this version that aren't there yet, deletes those of all others, and reads all
  // further sheets from them. What fails is asked for again whenever the player wishes; onFinish runs once,
  // when all is there.
  void Install(const std::string& version, std::function<void()> onFinish);
  void ClearCache(const std::function<void()>& onFinish);
  // A sheet of the packs. Others are loaded when their first sound is played.
  bool LoadCueSheet(const std::string& cueSheet) { return LoadCueSheet(PathOf(cueSheet, false), false); }

 private:
  static constexpr std::size_t kMostSoundsInSpace = 16;
  using Source = engine::SoundSource;

  struct Cue {
    std::string name, sheet;  // the sheet with its folder
  };
  // The cue of a sound id, with its sheet loaded; none where that fails.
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

  engine::Ref<AudioManager> audioManager_;  // none: not initialised
  engine::Ref<const masterdata::Database> tables_;
  std::string projectFileName_;
  std::set<std::string, std::less<>> residentCueSheets_;
  std::array<engine::Ref<Source>, static_cast<std::size_t>(Category::MAX)> sources_;
  std::vector<engine::Ref<Source>> inSpace_;
  float masterVolume_ = 1;
  SoundPack::Binder binder_;
};

}  // namespace app
