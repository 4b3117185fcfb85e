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

// What the player is writing: a new note, from a place that the server accepts, or a change of one that is
// there. Each has a file of its own, so that neither the words nor the picture go with the game, until it is
// given up or saved. From then on the outbox has it, and whoever writes on writes something else.
struct NoteDraft {
  using Edit = network::records::Notes::NoteEdit;
  using Ref = std::shared_ptr<NoteDraft>;

  std::string id = engine::RandomGuid();       // of a new note, from here to the server
  std::string noteId{};                        // of one that is there
  network::records::Notes::NoteCreate note{};  // as it is by now
  Edit before{};                               // how one that is there was when the player began
  std::optional<NotePicture> picture{};        // chosen here, not sent yet
  std::filesystem::path file{};                // none: a tool shows it
  bool isOvertaken = false;                    // the note has other words since
  bool isWritten = true;

  Edit edit() const;  // as a change of the note
  std::string words() const;
  bool isEmpty() const;  // has neither words nor a picture
  bool isChanged() const;

  static Ref Begin();  // a new note
  static Ref BeginChangeOf(const Edit& now);
  Ref FindLeft() const;  // what an earlier run of the game has left of the same

  void Keep();          // as it is now
  void Forget() const;  // the file
  void TakeBack();      // the server has refused it, and the player may try again

  // All that an earlier run has left.
  static std::vector<Ref> Left();
  static std::vector<Ref> LeftBy(const std::string& playerId);
};
using NoteDraftRef = NoteDraft::Ref;

}  // namespace screens
