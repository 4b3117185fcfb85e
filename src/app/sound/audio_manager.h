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

// Plays cues on sources of its own and knows what sounds at the moment. One object of the first scene owns
// it. While the app is in the background, everything pauses.
class AudioManager : public framework::SingletonBehaviour<AudioManager> {
 public:
  using Source = engine::SoundSource;
  using Handle = std::shared_ptr<PlaybackHandle>;

  engine::Event<const Handle&> onAudioStopped;  // whether stopped or played to its end

  // The project with the categories, from the binder or else the app's own files. A file that can't be read
  // leaves the last one in its place.
  void RegisterProject(const std::string& projectPath, const engine::Binder* binder = nullptr);
  void UnregisterProject();
  const std::string& GetProject() const { return projectPath_; }

  // From the files "<name>.json" and "<name>.ogg". False when they can't be read.
  bool LoadCueSheet(const std::string& name, const engine::Binder* binder = nullptr);
  bool HasCueSheet(const std::string& name) const { return cueSheets_.contains(name); }
  void UnloadCueSheet(const std::string& name);
  void UnloadAllCueSheet();

  Source& CreateSource(const std::string& name);
  // After a delay, the source first stops what it plays.
  Handle Play(const std::string& cueName, const std::string& cueSheetName, Source& source, int delayMs = 0);

  // The first one that plays the cue, or none.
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
  std::vector<Handle> playingAudioHandles_;  // in the order of their start
};

}  // namespace app
