#include "field/entities/works/city_block_note_manager.h"

#include "network/request/shared_records.h"

namespace field {

NoteWork& CityBlockNoteManager::AddNote(const network::records::Note& note, const glm::ivec3& tileCoord) {
  const bool isNew = !tiles_.IsListed(note.id);
  tiles_.Attach(tileCoord, note.id);
  auto& work = works_[note.id];
  if (work == nullptr) work = std::make_unique<NoteWork>();
  work->Setup(note);
  work->isVisible = true;
  onActivation.Raise({note.id, work->location, NoteWork::GetMapDisplayName(note.mapTitle), isNew});
  return *work;
}

void CityBlockNoteManager::AddTileNote(const network::records::TileNote& note, const glm::ivec3& tileCoord) {
  if (!note.noteLocation || !note.noteLocation->location) return;
  const auto& at = *note.noteLocation->location;
  tiles_.Attach(tileCoord, note.id);
  onActivation.Raise({note.id, {at.lat, at.lng}, NoteWork::GetMapDisplayName(note.mapTitle), false});
}

void CityBlockNoteManager::ShowNote(const NoteWork& note, const glm::ivec3& tileCoord) {
  tiles_.Attach(tileCoord, note.id);
  onActivation.Raise({note.id, note.location, NoteWork::GetMapDisplayName(note.mapTitle), false});
}

void CityBlockNoteManager::RemoveNote(const std::string& noteUniqId) {
  works_.erase(noteUniqId);
  onDeactivation.Raise(noteUniqId);
}

void CityBlockNoteManager::RemoveNote(const std::string& noteUniqId, const glm::ivec3& tileCoord) {
  if (tiles_.Detach(tileCoord, noteUniqId)) RemoveNote(noteUniqId);
}

void CityBlockNoteManager::RemoveTileCoord(const glm::ivec3& tileCoord) {
  for (const std::string& id : tiles_.Remove(tileCoord)) RemoveNote(id);
}

}  // namespace field
