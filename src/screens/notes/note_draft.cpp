#include "screens/notes/note_draft.h"

#include <algorithm>

#include "engine/address/address.h"
#include "engine/files/full_folders.h"
#include "engine/render/picture.h"
#include "engine/services/services.h"
#include "framework/records/make_shape.h"
#include "network/request/hooks.h"
#include "network/request/outbox.h"
#include "save/record_file.h"
#include "screens/notes/refused_words_window.h"

namespace screens {

namespace fs = std::filesystem;

namespace {

struct KeptDraft {
  std::string requestId, title, description, viewName;
  std::int32_t userDate = 0;
  network::records::NoteLocationData location;
  std::string pictureName, mimeType, imageId, noteId;
  NoteDraft::Edit before;
};
BOOST_DESCRIBE_STRUCT(KeptDraft, (),
                      (requestId, title, description, viewName, userDate, location, pictureName, mimeType,
                       imageId, noteId, before))

bool HasSameWords(const NoteDraft::Edit& one, const NoteDraft::Edit& other) {
  return std::tie(one.title, one.description, one.userDate) ==
         std::tie(other.title, other.description, other.userDate);
}

fs::path Folder() { return engine::Services::Current().folders.state; }

// Returns the beginning of the names of all draft files of a player.
std::string FileNameOf(const std::string& playerId) { return "note-" + engine::Escaped(playerId); }

NoteDraftRef Read(const fs::path& file) {
  auto read = save::ReadRecord<KeptDraft>(file);
  if (!read) return nullptr;
  const auto& [kept, bytes] = *read;
  const auto draft = std::make_shared<NoteDraft>();
  draft->id = kept.requestId;
  draft->noteId = kept.noteId;
  draft->note.title = kept.title;
  draft->note.description = kept.description;
  draft->note.userDate = kept.userDate;
  draft->note.location = kept.location;
  draft->note.imageId = kept.imageId;
  draft->note._viewName = kept.viewName;
  draft->before = kept.before;
  draft->file = file;
  const std::vector<std::uint8_t> data(bytes.begin(), bytes.end());
  if (auto texture = data.empty() ? nullptr : engine::DecodePicture(data, kept.pictureName))
    draft->picture = NotePicture{kept.pictureName, kept.mimeType, data, std::move(texture)};
  return draft;
}

}  // namespace

// ---- The words

NoteDraft::Edit NoteDraft::edit() const {
  return {.title = note.title,
          .description = note.description,
          .imageId = note.imageId,
          .userDate = note.userDate,
          ._workId = noteId.empty() ? id : noteId,
          ._viewName = {},
          ._imageUrl = {}};
}

std::string NoteDraft::words() const { return WordsOfNote(note.title, note.description); }

bool NoteDraft::isEmpty() const { return words().empty() && !picture; }

bool NoteDraft::isChanged() const {
  return !HasSameWords(edit(), before) || note.imageId != before.imageId || picture;
}

NoteDraftRef NoteDraft::Begin() {
  const auto draft = std::make_shared<NoteDraft>();
  draft->file = Folder() / (FileNameOf(network::hooks.account->playerId) + "-" + draft->id + ".draft");
  return draft;
}

NoteDraftRef NoteDraft::BeginChangeOf(const Edit& now) {
  const NoteDraftRef draft = Begin();
  draft->before = now;
  draft->noteId = now._workId.value_or("");
  draft->note.title = now.title;
  draft->note.description = now.description;
  draft->note.imageId = now.imageId;
  draft->note.userDate = now.userDate;
  draft->note._viewName = now._viewName;
  return draft;
}

NoteDraftRef NoteDraft::FindLeft() const {
  for (const NoteDraftRef& left : Left()) {
    if (left->noteId != noteId) continue;
    const Edit begun = std::exchange(left->before, before);
    const bool hasSameImage = begun.imageId == before.imageId;
    const bool keepsImage = !left->picture && left->note.imageId == begun.imageId;
    if (keepsImage) left->note.imageId = before.imageId;
    left->isOvertaken = !HasSameWords(begun, before) || (!keepsImage && !hasSameImage);
    if (left->isChanged()) return left;
    left->Forget();
  }
  return nullptr;
}

// ---- The file

void NoteDraft::Keep() {
  if (file.empty()) return;
  KeptDraft kept{id,
                 note.title,
                 note.description,
                 note._viewName.value_or(""),
                 note.userDate,
                 note.location,
                 "",
                 "",
                 note.imageId,
                 noteId,
                 before};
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
  fs::remove(file, ignored);
}

// Continues as another draft, because the file of this one is deleted together with the refused change.
void NoteDraft::TakeBack() {
  const NoteDraftRef again = Begin();
  id = again->id;
  file = again->file;
  Keep();
}

std::vector<NoteDraftRef> NoteDraft::Left() { return LeftBy(network::hooks.account->playerId); }

// Returns the drafts that a player has left. Skips notes that were saved while the disk was full: their draft
// only stays on the disk until there is room for the change.
std::vector<NoteDraftRef> NoteDraft::LeftBy(const std::string& playerId) {
  const std::string own = FileNameOf(playerId);
  const auto& saved = network::Outbox::instance()->AllOf(playerId);
  std::vector<NoteDraftRef> drafts;
  std::error_code none;
  for (const auto& entry : fs::directory_iterator(Folder(), none)) {
    const fs::path& file = entry.path();
    const std::string name = file.stem();
    const bool isOwn = file.extension() == ".draft" && (name == own || name.starts_with(own + "-"));
    if (!isOwn || std::ranges::count(saved, file.filename().string(), &network::KeptChange::draft) > 0)
      continue;
    if (const NoteDraftRef draft = Read(file)) drafts.push_back(draft);
  }
  return drafts;
}

}  // namespace screens
