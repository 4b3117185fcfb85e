/*
 * Resolves sound ids to cues and plays them on a main source for the cue's category or on a pooled
 * source in space. An id passes through Find, which also loads the sheet, before a source is
 * chosen and AudioManager starts the cue. Initialize sets the audio manager, the tables and the
 * main sources together, and the other methods take a set audio manager as the sign that all of
 * these are ready. Resident files and pack files share the same code and differ only in folder and
 * binder.
 */
#include "app/sound/sound_manager.h"

#include <spdlog/spdlog.h>

#include <algorithm>

#include "framework/objects/scene_search.h"
#include "masterdata/store/database.h"
#include "masterdata/tables/system.h"

namespace app {

namespace {

// Names of the categories in the sound project and of their sources, in the order of Category.
constexpr const char* kCategoryNames[] = {"SE", "BGM", "VOICE"};

// The names are indexed by the enum value, so a new category needs its name at the same position.
// MAX is only a count and must not be passed.
const char* NameOf(SoundManager::Category category) {
  return kCategoryNames[static_cast<std::size_t>(category)];
}

// Keeps a sound source at the position of the object that it follows.
struct TransformSyncer : engine::Component {
  engine::Ref<engine::Object> target;
  void OnLateUpdate() override {
    if (target) object().SetPosition(target->position());
  }
};

}  // namespace

void SoundManager::Initialize(const masterdata::Database& tables, const std::string& residentProject,
                              const std::vector<std::string>& residentCueSheets) {
  if (audioManager_ || AudioManager::instance() == nullptr) return;
  audioManager_ = AudioManager::instance();
  tables_ = tables;
  // This has to be set before the sources are created, since CreateSource copies it to them.
  masterVolume_ = 1;
  projectFileName_ = residentProject;
  RegisterProject(true);
  for (const std::string& name : residentCueSheets) {
    // A sheet that fails to load still counts as resident, so Find tries the app's own files again
    // and not the packs.
    residentCueSheets_.insert(name);
    const bool isLoaded = LoadCueSheet(PathOf(name, true), true);
    spdlog::info("sounds of {}: {}", name, isLoaded ? "loaded" : "not there");
  }
  for (std::size_t i = 0; i < sources_.size(); ++i) sources_[i] = CreateSource(kCategoryNames[i]);
  // StopBGM relies on this fader being there.
  Main(Category::BGM).fader = engine::SoundSource::Fader();  // makes music crossfade
}

void SoundManager::Release() {
  if (!audioManager_) return;
  Stop();
  audioManager_->UnregisterProject();
  audioManager_->UnloadAllCueSheet();
  residentCueSheets_.clear();
  // Adding the main sources to the pool lets one loop destroy them all. The pool is emptied by the
  // exchange, so a later Initialize starts without old sources.
  inSpace_.insert(inSpace_.end(), sources_.begin(), sources_.end());
  for (auto& source : std::exchange(inSpace_, {})) framework::SafeDestroy(source);
  binder_.UnbindAll();
  // This comes last because Stop and the calls above need the pointer; once it is null, Initialize
  // is possible again.
  audioManager_ = nullptr;
}

void SoundManager::RegisterProject(bool isResident) {
  if (!audioManager_) return;
  // Changing to the project from the packs stops the main sources first, even if that project
  // turns out to be registered already.
  if (!isResident) Stop();
  const std::string path = PathOf(projectFileName_, isResident);
  if (audioManager_->GetProject() == path) return;
  audioManager_->RegisterProject(path, isResident ? nullptr : &binder_.packBinder());
}

std::string SoundManager::PathOf(const std::string& fileName, bool isResident) {
  return (isResident ? "Sounds/Resident/" : "Sounds/Packs/") + fileName;
}

bool SoundManager::LoadCueSheet(const std::string& path, bool isResident) {
  // A null binder makes AudioManager read from the app's files, while pack sheets need their pack
  // to be bound first.
  const engine::Binder* binder = isResident ? nullptr : &binder_.packBinder();
  return audioManager_ && audioManager_->LoadCueSheet(path, binder);
}

// ---- Playing

SoundManager::Handle SoundManager::Play(std::string_view id, bool ignoreAlreadyPlaying, int delayMs) {
  if (!audioManager_) return std::make_shared<NullHandle>();
  const auto cue = Find(id);
  return cue ? Play(*cue, SourceOf(*cue), ignoreAlreadyPlaying, delayMs) : nullptr;
}

SoundManager::Handle SoundManager::Play3D(std::string_view id, const glm::vec3& position,
                                          engine::Object* target, bool ignoreAlreadyPlaying) {
  if (!audioManager_) return std::make_shared<NullHandle>();
  const auto cue = Find(id);
  if (!cue) return nullptr;
  Source& source = Get3DSESource();
  source.object().SetPosition(position);
  // Sources are reused, so an earlier target must be replaced. For a fixed position it becomes
  // null, and the syncer then leaves the source in place.
  source.object().GetOrAdd<TransformSyncer>().target = target;
  return Play(*cue, source, ignoreAlreadyPlaying, 0);
}

SoundManager::Handle SoundManager::Play(const Cue& cue, Source& source, bool ignoreAlreadyPlaying,
                                        int delayMs) {
  // The search covers the handles of all playing sounds, but it runs only if this source is busy.
  // When the source plays something else and the cue isn't found, AudioManager stops that sound
  // and starts the cue.
  if (!ignoreAlreadyPlaying && source.status() == Source::Status::Playing) {
    if (const auto playing = audioManager_->GetPlayingHandle(cue.name, cue.sheet)) return playing;
  }
  return audioManager_->Play(cue.name, cue.sheet, source, delayMs);
}

// Both callers test audioManager_ first, and Initialize assigns tables_ along with it, so the
// tables are dereferenced without a check.
std::optional<SoundManager::Cue> SoundManager::Find(std::string_view id) {
  Cue cue;
  if (const auto resident = tables_->GetSound(id)) {
    cue = {resident->cueName, resident->cueSheetName};
  } else if (const auto further = tables_->soundNonResidentIdDictionary().Find(id)) {
    cue = {further->cueName, further->cueSheetName};
  } else {
    return std::nullopt;
  }
  // The set holds names without folders, so this must precede PathOf. A listed sheet "a" becomes
  // "Sounds/Resident/a", any other "Sounds/Packs/a".
  const bool isResident = residentCueSheets_.contains(cue.sheet);
  cue.sheet = PathOf(cue.sheet, isResident);
  return LoadCueSheet(cue.sheet, isResident) ? std::optional(cue) : std::nullopt;
}

// ---- Sources

engine::SoundSource& SoundManager::SourceOf(const Cue& cue) const {
  // The order decides for cues with several categories: one in SE and BGM plays on the SE source,
  // which is also the fallback.
  for (const Category category : {Category::SE, Category::BGM, Category::VOICE}) {
    if (audioManager_->HasCategory(cue.name, cue.sheet, NameOf(category))) return Main(category);
  }
  return Main(Category::SE);
}

engine::SoundSource& SoundManager::Get3DSESource() {
  const auto free = std::ranges::find_if(
      inSpace_, [](const auto& source) { return source->status() == Source::Status::Stop; });
  if (free != inSpace_.end()) return **free;
  // The pool grows only when no source is free. With 16 busy, the next sound takes over the first
  // source.
  if (inSpace_.size() == kMostSoundsInSpace) return *inSpace_.front();
  Source& source = CreateSource("SE3D");
  source.positioned = true;
  return *inSpace_.emplace_back(source);
}

engine::SoundSource& SoundManager::CreateSource(const std::string& name) {
  Source& source = audioManager_->CreateSource(name);
  source.volume = masterVolume_;
  return source;
}

void SoundManager::Stop() {
  for (const Category category : {Category::SE, Category::BGM, Category::VOICE}) Stop(category);
}

void SoundManager::Pause(bool sw) {
  for (const Category category : {Category::SE, Category::BGM, Category::VOICE}) Pause(category, sw);
}

void SoundManager::Stop(Category category) {
  if (audioManager_) Main(category).Stop();
}

void SoundManager::Pause(Category category, bool sw) {
  if (audioManager_) Main(category).Pause(sw);
}

void SoundManager::SetMasterVolume(float volume) {
  if (!audioManager_) return;
  // 1.5 becomes 1 and -0.5 becomes 0. The value is kept for sources that are created later.
  masterVolume_ = std::clamp(volume, 0.f, 1.f);
  for (const auto& source : sources_) source->volume = masterVolume_;
}

void SoundManager::StopBGM(int fadeOutMs) {
  if (!audioManager_) return;
  // Stop has to come after this line for the new fade time to apply to it.
  Main(Category::BGM).fader->fadeOut = fadeOutMs;
  Main(Category::BGM).Stop();
}

void SoundManager::SetVolume(Category category, float volume) {
  // This asks for the AudioManager itself instead of using the member, which is still null before
  // Initialize.
  if (auto* audio = AudioManager::instance())
    audio->SetVolume(NameOf(category), std::clamp(volume, 0.f, 1.f));
}

float SoundManager::GetVolume(Category category) const {
  // Before Initialize and after Release the result is 0, whatever was set.
  return audioManager_ ? audioManager_->GetVolume(NameOf(category)) : 0;
}

}  // namespace app
