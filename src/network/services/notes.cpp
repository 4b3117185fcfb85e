#include "network/services/notes.h"

#include "engine/random/random.h"
#include "network/services/downloads.h"
#include "network/services/last_word.h"

namespace network::services {

using namespace network::NetworkError;
using namespace network::records::Notes;

void MyNotes::GetValidate(const engine::GeoPoint& location, OnData<records::NoteLocation> onSuccess,
                          std::function<void(ValidationError)> onFailure) {
  Clear();
  resource_ = "validate";
  query_ = fmt::format("lat={:.15g}&lng={:.15g}", location.latitude, location.longitude);
  GetJson(WithData(std::move(onSuccess)),
          {.onFailure = Refusals(
               onFailure, {{{BAD_REQUEST_MAX_NOTES_IN_TILE}, ValidationError::MaxNoteLocationInTile},
                           {{BAD_REQUEST_INVALID_NOTE_RANGE}, ValidationError::InvalidNoteLocationRange}})});
}

void MyNotes::GetPaging(Sort sort, OnPage<records::Note> onSuccess, int pagingLimit, int pagingOffset) {
  constexpr const char* sortTable[] = {"title", "location", "userDateDesc", "updatedDesc"};
  Clear();
  query_ = std::string("_sort=") + sortTable[static_cast<int>(sort)];
  GetJson(WithPage(std::move(onSuccess)), {.limit = pagingLimit, .offset = pagingOffset});
}

void MyNotes::Post(NoteCreate noteCreate, OnData<NoteCreateResult> onSuccess,
                   std::function<void(EditError)> onFailure, const std::string& id,
                   const std::string& draft) {
  Clear();
  const std::string placeName = noteCreate._viewName.value_or("");
  noteCreate._viewName = noteCreate._imageName = noteCreate._imageMimeTypes = std::nullopt;
  noteCreate._imageData = std::nullopt;
  const std::string name = id.empty() ? engine::RandomGuid() : id;
  PostJson(Repeat::KeptWord, noteCreate, WithData(std::move(onSuccess)),
           {.onFailure =
                Refusals(onFailure, {{{BAD_REQUEST_MAX_NOTES_IN_TILE}, EditError::MaxNoteLocationInTile},
                                     {{BAD_REQUEST_INVALID_NOTE_RANGE}, EditError::InvalidNoteLocationRange},
                                     {{BAD_REQUEST_OUT_OF_NOTE}, EditError::OutOfNote}}),
            .id = name,
            .thing = ThingOf(name),
            .draft = draft,
            .placeName = placeName});
}

void MyNotes::Get(const std::string& id, OnData<records::Note> onSuccess,
                  std::function<void(GetError)> onFailure) {
  Clear();
  resource_ = id;
  GetJson(WithData(std::move(onSuccess)),
          {.onFailure = Refusals(onFailure, {{{NOT_FOUND_NOTE}, GetError::NotFound}})});
}

void MyNotes::Put(NoteEdit noteEdit, OnData<NoteEditResult> onSuccess,
                  std::function<void(EditError)> onFailure, const std::string& draft) {
  Clear();
  const std::string id = framework::Required(noteEdit._workId);
  resource_ = id;
  noteEdit._workId = noteEdit._viewName = noteEdit._imageUrl = std::nullopt;
  PutJson(Repeat::KeptWord, noteEdit, WithData(std::move(onSuccess)),
          {.onFailure = Refusals(onFailure, {{{NOT_FOUND_NOTE}, EditError::NotFound}}),
           .thing = ThingOf(id),
           .draft = draft});
}

void MyNotes::Delete(const std::string& id, OnData<NoteEditResult> onSuccess,
                     std::function<void(EditError)> onFailure) {
  Clear();
  resource_ = id;
  DeleteJson(
      Repeat::KeptWord, WithData(std::move(onSuccess)),
      {.onFailure = Refusals(onFailure, {{{NOT_FOUND_NOTE}, EditError::NotFound}}), .thing = ThingOf(id)});
}

void MyNotes::PostImage(std::string image, std::string fileName, std::string mimeType,
                        OnData<NoteImageResult> onSuccess, std::function<void(PostImageError)> onFailure,
                        const std::string& noteId, const std::string& id) {
  Clear();
  resource_ = "images";
  PostForm(Repeat::KeptWord, {{"image", std::move(image), std::move(fileName), std::move(mimeType)}},
           WithData(std::move(onSuccess)),
           {.onFailure =
                Refusals(onFailure, {{{BAD_REQUEST_INVALID_NOTE_IMAGE_TYPE}, PostImageError::InvalidType}}),
            .id = id,
            .thing = ThingOf(noteId)});
}

std::optional<NoteEdit> MyNotes::LastWord(const std::string& id) {
  return services::LastWord<NoteEdit>(ThingOf(id));
}

bool MyNotes::IsBeingDeleted(const std::string& id) {
  return Outbox::instance()->IsOpen(ThingOf(id), Method::Delete);
}

std::vector<records::Note> MyNotes::OnTheirWay() {
  std::vector<records::Note> notes;
  const Outbox* outbox = Outbox::instance();
  for (const auto& change : outbox != nullptr ? outbox->All() : std::vector<Outbox::ChangeRef>()) {
    if (change->isRefused || change->thing != ThingOf(change->id)) continue;  // only new notes
    const auto written = framework::Json<NoteCreate>::Deserialize(change->body);
    if (!written) continue;
    records::Note& note = notes.emplace_back();
    note.id = change->id;
    note.title = note.mapTitle = written->title;
    note.description = written->description;
    note.imageId = written->imageId;
    note.userDate = written->userDate;
    note.noteLocation = {written->location, change->placeName, {}};
  }
  return notes;
}

void MyTiles::Get(int zoomLevel, int x, int y, OnData<records::Notes::Tile> onSuccess) {
  Clear();
  resource_ = fmt::format("{}/{}/{}", zoomLevel, x, y);
  CacheableGetJson(WithData(std::move(onSuccess)));
}

void MyTiles::RemoveTileCache(int zoomLevel, int x, int y) {
  Clear();
  resource_ = fmt::format("{}/{}/{}", zoomLevel, x, y);
  DropDownload(url());
}

}  // namespace network::services
