#pragma once

#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "app/sound/audio_handle.h"
#include "engine/audio/sound_source.h"
#include "engine/scene/event.h"
#include "framework/objects/singleton.h"

namespace app {

// Plays cues on its own sources and knows which sounds are playing. Pauses all of them while the app is in
// the background. One object of the first scene owns the manager.
class AudioManager : public framework::SingletonBehaviour<AudioManager> {
 public:
  using Source = engine::SoundSource;
  using Handle = std::shared_ptr<PlaybackHandle>;

  engine::Event<const Handle&> onAudioStopped;  // raised when a sound has ended or was stopped

  // Reads the project with the categories, from the binder or, without one, from the app's files. If the file
  // can't be read, the previous project stays.
  void RegisterProject(const std::string& projectPath, const engine::Binder* binder = nullptr);
  void UnregisterProject();
  const std::string& GetProject() const { return projectPath_; }

  // Reads the files "<name>.json" and "<name>.ogg". False if that fails.
  bool LoadCueSheet(const std::string& name, const engine::Binder* binder = nullptr);
  bool HasCueSheet(const std::string& name) const { return cueSheets_.contains(name); }
  void UnloadCueSheet(const std::string& name);
  void UnloadAllCueSheet();

  Source& CreateSource(const std::string& name);
  // Plays a cue after a delay, and first stops what the source is playing.
  Handle Play(const std::string& cueName, const std::string& cueSheetName, Source& source, int delayMs = 0);

  // Returns the first handle that plays the cue, or null.
  Handle GetPlayingHandle(std::string_view cueName, std::string_view cueSheetName) const;
  void Stop();
  void Stop(std::string_view categoryName);
  void Pause(bool sw);

  void SetVolume(std::string_view categoryName, float volume);
  float GetVolume(std::string_view categoryName) const;
  bool HasCategory(std::string_view cueName, std::string_view cueSheetName, std::string_view category) const;

  void OnUpdate() override;
  void OnLateUpdate() override;
  void OnPause(bool paused) override { engine::AudioKit::Current().PauseAll(paused); }
  void OnFocus(bool focused) override { engine::AudioKit::Current().PauseAll(!focused); }

 protected:
  void OnCreateSingleton() override;

 private:
  std::vector<Source*> Sources() const { return object().GetAllInChildren<Source>(true); }

  engine::Binder appFiles_;
  std::string projectPath_;
  std::set<std::string> cueSheets_;
  std::vector<Handle> playingAudioHandles_;  // in the order in which they started
};

}  // namespace app
