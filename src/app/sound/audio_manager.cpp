#include "app/sound/audio_manager.h"

#include <algorithm>

#include "engine/render/camera.h"
#include "engine/scene/catalogue.h"

namespace app {

using engine::AudioKit;
using engine::PlaybackStatus;

void AudioManager::OnCreateSingleton() {
  appFiles_.BindFolder(engine::Catalogue::Current().assets() / "sound/resident", "Sounds/Resident/");
}

void AudioManager::RegisterProject(const std::string& projectPath, const engine::Binder* binder) {
  if (AudioKit::Current().RegisterProject(projectPath, binder != nullptr ? binder : &appFiles_))
    projectPath_ = projectPath;
}

void AudioManager::UnregisterProject() {
  AudioKit::Current().UnregisterProject();
  projectPath_.clear();
}

bool AudioManager::LoadCueSheet(const std::string& name, const engine::Binder* binder) {
  if (HasCueSheet(name)) return true;
  if (binder == nullptr) binder = &appFiles_;
  if (!AudioKit::Current().AddCueSheet(name, name + ".json", name + ".ogg", binder)) return false;
  cueSheets_.insert(name);
  return true;
}

void AudioManager::UnloadCueSheet(const std::string& name) {
  if (cueSheets_.erase(name) != 0) AudioKit::Current().RemoveCueSheet(name);
}

void AudioManager::UnloadAllCueSheet() {
  for (const std::string& name : cueSheets_) AudioKit::Current().RemoveCueSheet(name);
  cueSheets_.clear();
}

AudioManager::Source& AudioManager::CreateSource(const std::string& name) {
  return engine::Object::Create(name, &object()).Add<Source>();
}

AudioManager::Handle AudioManager::Play(const std::string& cueName, const std::string& cueSheetName,
                                        Source& source, int delayMs) {
  if (delayMs != 0) source.Stop();
  source.cueSheet = cueSheetName;
  source.startTime = delayMs;
  const auto handle = std::make_shared<PlaybackHandle>();
  handle->name = cueName;
  handle->sheetName = cueSheetName;
  handle->categories =
      AudioKit::Current().CueCategories(cueSheetName, cueName).value_or(std::vector<std::uint16_t>());
  handle->playBack = source.Play(cueName);
  playingAudioHandles_.push_back(handle);
  return handle;
}

// Returns the handle of a cue that is playing. A sound that is fading out doesn't count, so that requesting
// it again restarts it.
AudioManager::Handle AudioManager::GetPlayingHandle(std::string_view cueName,
                                                    std::string_view cueSheetName) const {
  const auto found = std::ranges::find_if(playingAudioHandles_, [&](const Handle& h) {
    return h->name == cueName && h->sheetName == cueSheetName &&
           AudioKit::Current().StatusOf(h->playBack) != PlaybackStatus::Removed;
  });
  return found != playingAudioHandles_.end() ? *found : nullptr;
}

void AudioManager::Stop() {
  for (const Handle& handle : playingAudioHandles_) handle->Stop();
}

void AudioManager::Stop(std::string_view categoryName) {
  const engine::AudioCategory* category = AudioKit::Current().FindCategory(categoryName);
  if (category == nullptr) return;
  for (const Handle& handle : playingAudioHandles_) {
    if (std::ranges::count(handle->categories, category->id) != 0) handle->Stop();
  }
}

void AudioManager::Pause(bool sw) {
  for (Source* source : Sources()) source->Pause(sw);
}

void AudioManager::SetVolume(std::string_view categoryName, float volume) {
  AudioKit::Current().SetCategoryVolume(categoryName, volume);
}

float AudioManager::GetVolume(std::string_view categoryName) const {
  return AudioKit::Current().CategoryVolume(categoryName);
}

bool AudioManager::HasCategory(std::string_view cueName, std::string_view cueSheetName,
                               std::string_view category) const {
  const engine::AudioCategory* wanted = AudioKit::Current().FindCategory(category);
  const auto ids = AudioKit::Current().CueCategories(cueSheetName, cueName);
  return wanted != nullptr && ids && std::ranges::count(*ids, wanted->id) != 0;
}

void AudioManager::OnUpdate() {
  for (std::size_t i = playingAudioHandles_.size(); i-- > 0;) {
    const Handle handle = playingAudioHandles_[i];
    if (AudioKit::Current().StatusOf(handle->playBack) != PlaybackStatus::Removed) continue;
    onAudioStopped.Raise(handle);
    std::erase(playingAudioHandles_, handle);
  }
}

// Moves the listener to the camera.
void AudioManager::OnLateUpdate() {
  if (const engine::Camera* camera = engine::Camera::Main()) {
    const engine::Object& ears = camera->object();
    AudioKit::Current().SetListener(ears.position(), ears.forward(), ears.up());
  }
}

}  // namespace app
