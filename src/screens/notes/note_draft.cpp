#include "screens/notes/note_draft.h"

#include "engine/files/full_folders.h"
#include "engine/render/picture.h"
#include "framework/records/make_shape.h"
#include "save/record_file.h"

namespace screens {

namespace {

struct KeptDraft {
  std::string requestId, title, description, viewName;
  std::int32_t userDate = 0;
  network::records::NoteLocationData location;
  std::string pictureName, mimeType;
};
BOOST_DESCRIBE_STRUCT(KeptDraft, (),
                      (requestId, title, description, viewName, userDate, location, pictureName, mimeType))

}  // namespace

void NoteDraft::Keep() const {
  if (file.empty() || !noteId.empty()) return;
  KeptDraft kept{requestId, note.title, note.description, viewName, note.userDate, note.location, "", ""};
  std::string_view bytes;
  if (picture) {
    kept.pictureName = picture->name;
    kept.mimeType = picture->mimeType;
    bytes = {reinterpret_cast<const char*>(picture->data.data()), picture->data.size()};
  }
  if (!save::WriteRecord(file, kept, bytes)) engine::FullFolders::Report(file.parent_path(), bytes.size());
}

void NoteDraft::Forget() const {
  std::error_code ignored;
  std::filesystem::remove(file, ignored);
}

NoteDraftRef NoteDraft::Find(const std::filesystem::path& file) {
  auto read = save::ReadRecord<KeptDraft>(file);
  if (!read) return nullptr;
  const auto& [kept, bytes] = *read;
  const auto draft = std::make_shared<NoteDraft>();
  draft->file = file;
  draft->requestId = kept.requestId;
  draft->viewName = kept.viewName;
  draft->note.title = kept.title;
  draft->note.description = kept.description;
  draft->note.userDate = kept.userDate;
  draft->note.location = kept.location;
  const std::vector<std::uint8_t> data(bytes.begin(), bytes.end());
  if (auto texture = data.empty() ? nullptr : engine::DecodePicture(data, kept.pictureName))
    draft->picture = NotePicture{kept.pictureName, kept.mimeType, data, std::move(texture)};
  return draft;
}

}  // namespace screens
