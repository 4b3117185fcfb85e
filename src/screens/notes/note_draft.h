#pragma once

#include <filesystem>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/random/random.h"
#include "network/records/notes.h"
#include "screens/notes/note_picture.h"

namespace screens {

// A note while the player writes it: a new one, from a place that the server accepts, or one from before. It
// has a file until it is saved or given up, so that neither the words nor the picture go with the game. While
// it is on its way, the outbox has it instead.
struct NoteDraft {
  using Edit = network::records::Notes::NoteEdit;

  network::records::Notes::NoteCreate note{};  // as it is by now
  Edit before{};                               // how one from before was when the player began to change it
  std::string viewName{};
  std::optional<NotePicture> picture{};          // chosen here, not sent yet
  std::string requestId = engine::RandomGuid();  // names the note until the server does
  std::string noteId{};                          // once it has the note
  std::filesystem::path file{};
  bool isRead = false;  // since the player has moved to another device
  mutable bool isWritten = true;

  const std::string& id() const { return noteId.empty() ? requestId : noteId; }
  Edit edit() const;  // as a change of the note that the server has
  std::string words() const;
  bool isChanged() const;  // one from before

  void Keep() const;    // as it is now
  void Forget() const;  // the file
  void Send() const;    // the same, as soon as the outbox has the note on the disk

  // The server has the note, perhaps with other words. Whoever still writes goes on changing it.
  void BecomeChangeOf(const network::records::Note& made);

  // Of the player's new note, or of one from before.
  static std::filesystem::path FileOf(const std::string& playerId, const std::string& noteId = "");
  // What was left there. None where it is on its way already.
  static std::shared_ptr<NoteDraft> Find(const std::filesystem::path& file);
  // Of players who aren't on this device any more.
  static std::vector<std::shared_ptr<NoteDraft>> LeftByOthers(const std::string& playerId);
  // To change a note that is like this by now.
  static std::shared_ptr<NoteDraft> Of(const Edit& now, std::filesystem::path file);
  // What was left of an earlier change, and isn't in the note. Whether the note has other words since, tells
  // isOvertaken.
  std::shared_ptr<NoteDraft> FindLeft() const;
  bool isOvertaken = false;
};
using NoteDraftRef = std::shared_ptr<NoteDraft>;

}  // namespace screens
