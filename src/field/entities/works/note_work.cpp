#include "field/entities/works/note_work.h"

#include "framework/clock/time_manager.h"
#include "network/records/notes.h"
#include "network/request/shared_records.h"
#include "network/services/notes.h"
#include "ui/dialogs/client_text.h"
#include "ui/text/date_words.h"

namespace field {

using framework::TimeManager;

void NoteWork::Setup(const network::records::Note& note) {
  id = note.id;
  if (note.noteLocation) {
    viewName = note.noteLocation->viewName;
    if (const auto& at = note.noteLocation->location) location = {at->lat, at->lng};
  }
  title = note.title;
  mapTitle = note.mapTitle;
  description = note.description;
  imageId = note.imageId;
  imageUrl = note.imageUrl;
  userDate = note.userDate;
  updated = note.updated;
}

NoteWork NoteWork::WithLastWord() const {
  NoteWork note = *this;
  const auto word = network::services::MyNotes::LastWord(id);
  if (!word) return note;
  note.title = note.mapTitle = word->title;
  note.description = word->description;
  note.userDate = word->userDate;
  if (word->imageId != imageId) note.imageUrl.clear();  // the new picture's address comes from the server
  note.imageId = word->imageId;
  return note;
}

network::records::Notes::NoteEdit NoteWork::GetNoteEdit() const {
  return {.title = title,
          .description = description,
          .imageId = imageId,
          .userDate = static_cast<std::int32_t>(userDate),
          ._workId = id,
          ._viewName = viewName,
          ._imageUrl = imageUrl};
}

std::string NoteWork::GetMapDisplayName(const std::string& mapTitle) {
  return mapTitle.empty() ? ui::ClientText("NOTE_NO_TITLE") : mapTitle;
}

std::string NoteWork::GetDisplayDescription() const {
  return description.empty() ? ui::ClientText("NOTE_NO_MESSAGE") : description;
}

std::string NoteWork::GetDateTimeName(const char* patternId, std::int64_t unixTime) {
  const engine::Ref<TimeManager> clock(TimeManager::instance());
  return ui::DateWords(patternId, unixTime > 0 ? unixTime : clock->GetUnixTime());
}

}  // namespace field
