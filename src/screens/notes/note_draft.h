#pragma once

#include <filesystem>
#include <memory>
#include <optional>
#include <string>

#include "engine/random/random.h"
#include "network/records/notes.h"
#include "screens/notes/note_picture.h"

namespace screens {

// A new note, from a place that the server accepts until it is saved or given up. It has a file, so that
// neither the words nor the picture go with the game. While it is on its way, the outbox has it instead.
struct NoteDraft {
  network::records::Notes::NoteCreate note{};
  std::string viewName{};
  std::optional<NotePicture> picture{};
  std::string requestId = engine::RandomGuid();  // names the note until the server does
  std::string noteId{};                          // once it has the note
  std::filesystem::path file{};

  const std::string& id() const { return noteId.empty() ? requestId : noteId; }

  void Keep() const;    // as it is now
  void Forget() const;  // the file
  // What was left there.
  static std::shared_ptr<NoteDraft> Find(const std::filesystem::path& file);
};
using NoteDraftRef = std::shared_ptr<NoteDraft>;

}  // namespace screens
