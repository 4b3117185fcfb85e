#include "screens/notes/note_draft.h"

#include "engine/address/address.h"
#include "engine/files/full_folders.h"
#include "engine/render/picture.h"
#include "engine/services/services.h"
#include "framework/records/make_shape.h"
#include "network/request/outbox.h"
#include "network/services/notes.h"
#include "save/record_file.h"
#include "screens/notes/refused_words_window.h"

namespace screens {

namespace {

struct KeptDraft {
  std::string requestId, title, description, viewName;
  std::int32_t userDate = 0;
  network::records::NoteLocationData location;
  std::string pictureName, mimeType, imageId, noteId;
  NoteDraft::Edit before;
  bool isRead = false;
};
BOOST_DESCRIBE_STRUCT(KeptDraft, (),
                      (requestId, title, description, viewName, userDate, location, pictureName, mimeType,
                       imageId, noteId, before, isRead))

bool HasSameWords(const NoteDraft::Edit& one, const NoteDraft::Edit& other) {
  return std::tie(one.title, one.description, one.userDate) ==
         std::tie(other.title, other.description, other.userDate);
}

}  // namespace

// ---- The words

NoteDraft::Edit NoteDraft::edit() const {
  return {.title = note.title,
          .description = note.description,
          .imageId = note.imageId,
          .userDate = note.userDate,
          ._workId = id(),
          ._viewName = {},
          ._imageUrl = {}};
}

std::string NoteDraft::words() const { return WordsOfNote(note.title, note.description); }

bool NoteDraft::isChanged() const {
  return !HasSameWords(edit(), before) || note.imageId != before.imageId || picture;
}

// ---- The file

void NoteDraft::Keep() const {
  if (file.empty()) return;
  KeptDraft kept{requestId, note.title, note.description, viewName, note.userDate, note.location,
                 "",        "",         note.imageId,     noteId,   before,        isRead};
  std::string_view bytes;
  if (picture) {
    kept.pictureName = picture->name;
    kept.mimeType = picture->mimeType;
    bytes = {reinterpret_cast<const char*>(picture->data.data()), picture->data.size()};
  }
  isWritten = save::WriteRecord(file, kept, bytes);
  if (!isWritten) engine::FullFolders::Report(file.parent_path(), bytes.size());
}

void NoteDraft::Forget() const {
  std::error_code ignored;
  std::filesystem::remove(file, ignored);
}

void NoteDraft::Send() const {
  if (network::Outbox::instance()->isWritten()) Forget();
}

std::filesystem::path NoteDraft::FileOf(const std::string& playerId, const std::string& noteId) {
  return engine::Services::Current().folders.state /
         ("note-" + engine::Escaped(playerId) + (noteId.empty() ? "" : "-" + engine::Escaped(noteId)) +
          ".draft");
}

NoteDraftRef NoteDraft::Find(const std::filesystem::path& file) {
  auto read = save::ReadRecord<KeptDraft>(file);
  if (!read) return nullptr;
  const auto& [kept, bytes] = *read;
  const auto draft = std::make_shared<NoteDraft>();
  draft->file = file;
  draft->isRead = kept.isRead;
  draft->requestId = kept.requestId;
  draft->noteId = kept.noteId;
  draft->before = kept.before;
  draft->viewName = kept.viewName;
  draft->note.title = kept.title;
  draft->note.description = kept.description;
  draft->note.userDate = kept.userDate;
  draft->note.location = kept.location;
  draft->note.imageId = kept.imageId;
  const std::vector<std::uint8_t> data(bytes.begin(), bytes.end());
  if (auto texture = data.empty() ? nullptr : engine::DecodePicture(data, kept.pictureName))
    draft->picture = NotePicture{kept.pictureName, kept.mimeType, data, std::move(texture)};
  const auto sent = network::services::MyNotes::LastWord(draft->requestId);
  if (!sent || !HasSameWords(*sent, draft->edit())) return draft;
  draft->Forget();
  return nullptr;
}

std::vector<NoteDraftRef> NoteDraft::LeftByOthers(const std::string& playerId) {
  const std::string own = FileOf(playerId).stem().string();
  std::vector<NoteDraftRef> left;
  std::error_code none;
  for (const auto& entry :
       std::filesystem::directory_iterator(engine::Services::Current().folders.state, none)) {
    const std::string name = entry.path().stem().string();
    const bool isOthers = name.starts_with("note-") && name != own && !name.starts_with(own + "-");
    const auto draft = isOthers && entry.path().extension() == ".draft" ? Find(entry.path()) : nullptr;
    if (draft && !draft->isRead && draft->isChanged()) left.push_back(draft);
  }
  return left;
}

// ---- A note from before

void NoteDraft::BecomeChangeOf(const network::records::Note& made) {
  Forget();
  noteId = made.id;
  before = {made.title,           made.description, made.imageId, static_cast<std::int32_t>(made.userDate),
            std::string(made.id), std::nullopt,     made.imageUrl};
  if (!file.empty()) file.replace_filename(file.stem().string() + "-" + engine::Escaped(noteId) + ".draft");
}

NoteDraftRef NoteDraft::Of(const Edit& now, std::filesystem::path file) {
  const auto draft = std::make_shared<NoteDraft>();
  draft->before = now;
  draft->note.title = now.title;
  draft->note.description = now.description;
  draft->note.imageId = now.imageId;
  draft->note.userDate = now.userDate;
  draft->viewName = now._viewName.value_or("");
  draft->noteId = now._workId.value_or("");
  draft->file = std::move(file);
  return draft;
}

NoteDraftRef NoteDraft::FindLeft() const {
  const NoteDraftRef left = Find(file);
  if (left == nullptr) return nullptr;
  const Edit begun = std::exchange(left->before, before);
  const bool hasSameImage = begun.imageId == before.imageId;
  const bool keepsImage = !left->picture && left->note.imageId == begun.imageId;
  if (keepsImage) left->note.imageId = before.imageId;
  const bool isSaved = HasSameWords(left->edit(), before) &&
                       (left->picture ? !hasSameImage : left->note.imageId == before.imageId);
  if (isSaved) {
    left->Forget();
    return nullptr;
  }
  left->isOvertaken = !HasSameWords(begun, before) || (!keepsImage && !hasSameImage);
  return left;
}

}  // namespace screens
