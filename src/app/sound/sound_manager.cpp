#include "app/sound/sound_manager.h"

#include <spdlog/spdlog.h>

#include <algorithm>

#include "framework/objects/scene_search.h"
#include "masterdata/store/database.h"
#include "masterdata/tables/system.h"

namespace app {

namespace {

// By Category: in the sound project and as the names of the sources.
constexpr const char* CATEGORY_NAMES[] = {"SE", "BGM", "VOICE"};

const char* NameOf(SoundManager::Category category) {
  return CATEGORY_NAMES[static_cast<std::size_t>(category)];
}

// Keeps a source where its target is.
struct TransformSyncer : engine::Component {
  engine::Ref<engine::Object> target;
  void OnLateUpdate() override {
    if (target) object().SetPosition(target->position());
  }
};

}  // namespace

void SoundManager::Initialize(const masterdata::Database& tables, const std::string& residentProject,
                              const std::vector<std::string>& residentCueSheetList) {
  if (m_AudioManager || AudioManager::instance() == nullptr) return;
  m_AudioManager = AudioManager::instance();
  m_Tables = tables;
  m_MasterVolume = 1;
  m_ProjectFileName = residentProject;
  RegisterProject(true);
  for (const std::string& name : residentCueSheetList) {
    m_ResidentCueSheets.insert(name);
    const bool isLoaded = LoadCueSheet(PathOf(name, true), true);
    spdlog::info("sounds of {}: {}", name, isLoaded ? "loaded" : "not there");
  }
  for (std::size_t i = 0; i < m_Sources.size(); ++i) m_Sources[i] = CreateSource(CATEGORY_NAMES[i]);
  Main(Category::BGM).fader = engine::SoundSource::Fader();  // music gives way softly to the next
}

void SoundManager::Release() {
  if (!m_AudioManager) return;
  Stop();
  m_AudioManager->UnregisterProject();
  m_AudioManager->UnloadAllCueSheet();
  m_ResidentCueSheets.clear();
  m_3DSESourceList.insert(m_3DSESourceList.end(), m_Sources.begin(), m_Sources.end());
  for (auto& source : std::exchange(m_3DSESourceList, {})) framework::SafeDestroy(source);
  m_Binder.UnbindAll();
  m_AudioManager = nullptr;
}

void SoundManager::RegisterProject(bool isResident) {
  if (!m_AudioManager) return;
  if (!isResident) Stop();
  const std::string path = PathOf(m_ProjectFileName, isResident);
  if (m_AudioManager->GetProject() == path) return;
  m_AudioManager->RegisterProject(path, isResident ? nullptr : &m_Binder.packBinder());
}

std::string SoundManager::PathOf(const std::string& fileName, bool isResident) {
  return (isResident ? "Sounds/Resident/" : "Sounds/Packs/") + fileName;
}

bool SoundManager::LoadCueSheet(const std::string& path, bool isResident) {
  const engine::Binder* binder = isResident ? nullptr : &m_Binder.packBinder();
  return m_AudioManager && m_AudioManager->LoadCueSheet(path, binder);
}

// ---- Playing

SoundManager::Handle SoundManager::Play(std::string_view id, bool ignoreAlreadyPlaying, int delayMs) {
  if (!m_AudioManager) return std::make_shared<NullHandle>();
  const auto cue = Find(id);
  return cue ? Play(*cue, SourceOf(*cue), ignoreAlreadyPlaying, delayMs) : nullptr;
}

SoundManager::Handle SoundManager::Play3D(std::string_view id, const glm::vec3& position,
                                          engine::Object* target, bool ignoreAlreadyPlaying) {
  if (!m_AudioManager) return std::make_shared<NullHandle>();
  const auto cue = Find(id);
  if (!cue) return nullptr;
  Source& source = Get3DSESource();
  source.object().SetPosition(position);
  source.object().GetOrAdd<TransformSyncer>().target = target;
  return Play(*cue, source, ignoreAlreadyPlaying, 0);
}

SoundManager::Handle SoundManager::Play(const Cue& cue, Source& source, bool ignoreAlreadyPlaying,
                                        int delayMs) {
  if (!ignoreAlreadyPlaying && source.status() == Source::Status::Playing) {
    if (const auto playing = m_AudioManager->GetPlayingHandle(cue.name, cue.sheet)) return playing;
  }
  return m_AudioManager->Play(cue.name, cue.sheet, source, delayMs);
}

std::optional<SoundManager::Cue> SoundManager::Find(std::string_view id) {
  Cue cue;
  if (const auto resident = m_Tables->GetSound(id)) {
    cue = {resident->cueName, resident->cueSheetName};
  } else if (const auto further = m_Tables->soundNonResidentIdDictionary().Find(id)) {
    cue = {further->cueName, further->cueSheetName};
  } else {
    return std::nullopt;
  }
  const bool isResident = m_ResidentCueSheets.contains(cue.sheet);
  cue.sheet = PathOf(cue.sheet, isResident);
  return LoadCueSheet(cue.sheet, isResident) ? std::optional(cue) : std::nullopt;
}

// ---- Sources

engine::SoundSource& SoundManager::SourceOf(const Cue& cue) const {
  for (const Category category : {Category::SE, Category::BGM, Category::VOICE}) {
    if (m_AudioManager->HasCategory(cue.name, cue.sheet, NameOf(category))) return Main(category);
  }
  return Main(Category::SE);
}

engine::SoundSource& SoundManager::Get3DSESource() {
  const auto free = std::ranges::find_if(
      m_3DSESourceList, [](const auto& source) { return source->status() == Source::Status::Stop; });
  if (free != m_3DSESourceList.end()) return **free;
  if (m_3DSESourceList.size() == MAX_3D_SE) return *m_3DSESourceList.front();
  Source& source = CreateSource("SE3D");
  source.positioned = true;
  return *m_3DSESourceList.emplace_back(source);
}

engine::SoundSource& SoundManager::CreateSource(const std::string& name) {
  Source& source = m_AudioManager->CreateSource(name);
  source.volume = m_MasterVolume;
  return source;
}

void SoundManager::Stop() {
  for (const Category category : {Category::SE, Category::BGM, Category::VOICE}) Stop(category);
}

void SoundManager::Pause(bool sw) {
  for (const Category category : {Category::SE, Category::BGM, Category::VOICE}) Pause(category, sw);
}

void SoundManager::Stop(Category category) {
  if (m_AudioManager) Main(category).Stop();
}

void SoundManager::Pause(Category category, bool sw) {
  if (m_AudioManager) Main(category).Pause(sw);
}

void SoundManager::SetMasterVolume(float volume) {
  if (!m_AudioManager) return;
  m_MasterVolume = std::clamp(volume, 0.f, 1.f);
  for (const auto& source : m_Sources) source->volume = m_MasterVolume;
}

void SoundManager::StopBGM(int fadeOutMs) {
  if (!m_AudioManager) return;
  Main(Category::BGM).fader->fadeOut = fadeOutMs;
  Main(Category::BGM).Stop();
}

void SoundManager::SetVolume(Category category, float volume) {
  if (auto* audio = AudioManager::instance())
    audio->SetVolume(NameOf(category), std::clamp(volume, 0.f, 1.f));
}

float SoundManager::GetVolume(Category category) const {
  return m_AudioManager ? m_AudioManager->GetVolume(NameOf(category)) : 0;
}

}  // namespace app
