/*
 * Plays sounds by id through the CRIAudioManager, on one main source per category or, for sounds
 * at a place, on a pool of 3D sources. Initialize must come first: until it has stored the audio
 * manager, playing gives a NullHandle, and stopping or setting volumes does nothing. Both ways of
 * playing go through Find, which looks the id up in the database and loads the cue sheet, and then
 * hand the cue and a source to the private Play. Release undoes the setup, after which Initialize
 * can run again.
 */
#include "app/sound/cri_sound_manager.h"

#include <algorithm>

#include "framework/objects/scene_search.h"
#include "masterdata/store/database.h"

namespace App {

using Fwk::Audio::CRIAudioManager;
using Fwk::Audio::NullHandle;

namespace {

// By Category: in the sound project and as the names of the sources.
constexpr const char* CATEGORY_NAMES[] = {"SE", "BGM", "VOICE"};

const char* NameOf(CRISoundManager::Category category) {
  return CATEGORY_NAMES[static_cast<std::size_t>(category)];
}

// Keeps a source where its target is.
struct CRITransformSyncer : engine::Component {
  engine::Ref<engine::Object> target;
  // Without a target, the source stays where Play3D has put it.
  void OnLateUpdate() override {
    if (target) object().SetPosition(target->position());
  }
};

}  // namespace

void CRISoundManager::Initialize(const std::string& residentACF,
                                 const std::vector<std::string>& residentCueSheetList) {
  // A second call changes nothing until Release has cleared the pointer. It is set before the
  // steps below because RegisterACF and LoadCueSheet do nothing without it.
  if (m_CriAudioManager || CRIAudioManager::instance() == nullptr) return;
  m_CriAudioManager = CRIAudioManager::instance();
  m_MasterVolume = 1;
  m_AcfFileName = residentACF;
  RegisterACF(true);
  for (const std::string& name : residentCueSheetList) {
    // The set keeps the bare name, because Find compares it with the sheet name from the database.
    // The name stays there even if loading fails, so later attempts still use the resident folder.
    m_ResidentCueSheets.insert(name);
    LoadCueSheet(PathOf(name, true), true);
  }
  for (std::size_t i = 0; i < m_Sources.size(); ++i) m_Sources[i] = CreateSource(CATEGORY_NAMES[i]);
  // StopBGM dereferences the fader without a check, so it has to exist from here on.
  Main(Category::BGM).fader.emplace();  // music gives way softly to the next
}

void CRISoundManager::Release() {
  if (!m_CriAudioManager) return;
  // Stop works only while the audio manager is set, which is why the pointer is cleared last.
  Stop();
  m_CriAudioManager->UnregisterACF();
  m_CriAudioManager->UnloadAllCueSheet();
  m_ResidentCueSheets.clear();
  // The main sources join the 3D list so that one loop destroys both kinds. The exchange leaves
  // the list empty, so no destroyed source is handed out after another Initialize.
  m_3DSESourceList.insert(m_3DSESourceList.end(), m_Sources.begin(), m_Sources.end());
  for (auto& source : std::exchange(m_3DSESourceList, {})) Fwk::Core::SafeDestroy(source);
  m_Binder.UnbindAll();
  m_CriAudioManager = nullptr;
}

void CRISoundManager::RegisterACF(bool isResident) {
  if (!m_CriAudioManager) return;
  if (!isResident) Stop();
  const std::string path = PathOf(m_AcfFileName, isResident);
  // The two variants differ in their folder, so a switch between them gets past this test even
  // when the file name is the same.
  if (m_CriAudioManager->GetACF() == path) return;
  m_CriAudioManager->RegisterACF(path, isResident ? nullptr : &m_Binder.criFsBinder());
}

std::string CRISoundManager::PathOf(const std::string& fileName, bool isResident) {
  return (isResident ? "CRI/Resident/Android/" : "CRI/NonResident/Android/") + fileName;
}

bool CRISoundManager::LoadCueSheet(const std::string& path, bool isResident) {
  const engine::Binder* binder = isResident ? nullptr : &m_Binder.criFsBinder();
  return m_CriAudioManager && m_CriAudioManager->LoadCueSheet(path, binder);
}

// ---- Playing

CRISoundManager::Handle CRISoundManager::Play(std::string_view id, bool ignoreAlreadyPlaying, int delayMs) {
  if (!m_CriAudioManager) return std::make_shared<NullHandle>();
  const auto cue = Find(id);
  return cue ? Play(*cue, SourceOf(*cue), ignoreAlreadyPlaying, delayMs) : nullptr;
}

CRISoundManager::Handle CRISoundManager::Play3D(std::string_view id, const glm::vec3& position,
                                                engine::Object* target, bool ignoreAlreadyPlaying) {
  if (!m_CriAudioManager) return std::make_shared<NullHandle>();
  const auto cue = Find(id);
  if (!cue) return nullptr;
  Source& source = Get3DSESource();
  source.object().SetPosition(position);
  // A reused source may still follow an earlier object, so the target is overwritten each time.
  // Null ends the following.
  source.object().GetOrAdd<CRITransformSyncer>().target = target;
  return Play(*cue, source, ignoreAlreadyPlaying, 0);
}

CRISoundManager::Handle CRISoundManager::Play(const Cue& cue, Source& source, bool ignoreAlreadyPlaying,
                                              int delayMs) {
  // If the BGM source plays A and A is requested again with false, the caller gets the handle of
  // the running A. A request for B finds no handle and goes on to start B.
  if (!ignoreAlreadyPlaying && source.status() == Source::Status::Playing) {
    if (const auto playing = m_CriAudioManager->GetPlayingHandle(cue.name, cue.sheet)) return playing;
  }
  return m_CriAudioManager->Play(cue.name, cue.sheet, source, delayMs);
}

std::optional<CRISoundManager::Cue> CRISoundManager::Find(std::string_view id) {
  const auto* database = Data::Database::instance();
  if (database == nullptr) return std::nullopt;
  Cue cue;
  if (const auto resident = database->GetSound(id)) {
    cue = {resident->cueName, resident->cueSheetName};
  } else if (const auto further = database->soundNonResidentIdDictionary().Find(id)) {
    cue = {further->cueName, further->cueSheetName};
  } else {
    return std::nullopt;
  }
  // Whether a sheet is resident depends on the list given to Initialize, not on the table in which
  // the id was found. The test needs the bare name and so comes before the folder is added.
  const bool isResident = m_ResidentCueSheets.contains(cue.sheet);
  cue.sheet = PathOf(cue.sheet, isResident);
  return LoadCueSheet(cue.sheet, isResident) ? std::optional(cue) : std::nullopt;
}

// ---- Sources

engine::SoundSource& CRISoundManager::SourceOf(const Cue& cue) const {
  // The first match wins: a cue in both SE and VOICE plays on the SE source. A cue in none of the
  // three also goes there.
  for (const Category category : {Category::SE, Category::BGM, Category::VOICE}) {
    if (m_CriAudioManager->HasCategory(cue.name, cue.sheet, NameOf(category))) return Main(category);
  }
  return Main(Category::SE);
}

engine::SoundSource& CRISoundManager::Get3DSESource() {
  const auto free = std::ranges::find_if(
      m_3DSESourceList, [](const auto& source) { return source->status() == Source::Status::Stop; });
  if (free != m_3DSESourceList.end()) return **free;
  // With MAX_3D_SE sources all busy, the first one is used again for the new sound.
  if (m_3DSESourceList.size() == MAX_3D_SE) return *m_3DSESourceList.front();
  Source& source = CreateSource("SE3D");
  source.positioned = true;
  return *m_3DSESourceList.emplace_back(source);
}

engine::SoundSource& CRISoundManager::CreateSource(const std::string& name) {
  Source& source = m_CriAudioManager->CreateSource(name);
  source.volume = m_MasterVolume;
  return source;
}

void CRISoundManager::Stop() {
  for (const Category category : {Category::SE, Category::BGM, Category::VOICE}) Stop(category);
}

void CRISoundManager::Pause(bool sw) {
  for (const Category category : {Category::SE, Category::BGM, Category::VOICE}) Pause(category, sw);
}

void CRISoundManager::Stop(Category category) {
  if (m_CriAudioManager) Main(category).Stop();
}

void CRISoundManager::Pause(Category category, bool sw) {
  if (m_CriAudioManager) Main(category).Pause(sw);
}

void CRISoundManager::SetMasterVolume(float volume) {
  if (!m_CriAudioManager) return;
  m_MasterVolume = std::clamp(volume, 0.f, 1.f);
  for (const auto& source : m_Sources) source->volume = m_MasterVolume;
}

void CRISoundManager::StopBGM(int fadeOutMs) {
  if (!m_CriAudioManager) return;
  // The fade time must be set before Stop. Nothing in this class sets it back, so a later Stop of
  // the music finds the same value.
  Main(Category::BGM).fader->fadeOut = fadeOutMs;
  Main(Category::BGM).Stop();
}

void CRISoundManager::SetVolume(Category category, float volume) {
  if (m_CriAudioManager) m_CriAudioManager->SetVolume(NameOf(category), std::clamp(volume, 0.f, 1.f));
}

float CRISoundManager::GetVolume(Category category) const {
  return m_CriAudioManager ? m_CriAudioManager->GetVolume(NameOf(category)) : 0;
}

}  // namespace App
