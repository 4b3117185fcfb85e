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

// A text that the player is writing: a new note, or a change of an existing one. Each draft has its own file,
// so that its text and picture survive the end of the game. The file exists until the note is given up or
// saved; then the outbox takes over, and the player's next text is another draft.
struct NoteDraft {
  using Edit = network::records::Notes::NoteEdit;
  using Ref = std::shared_ptr<NoteDraft>;

  std::string id = engine::RandomGuid();       // id of a new note, also on the server
  std::string noteId{};                        // id of the existing note; empty: a new note
  network::records::Notes::NoteCreate note{};  // current content of the note
  Edit before{};                               // the existing note before the change
  std::optional<NotePicture> picture{};        // a picture that was chosen here, and not sent yet
  std::filesystem::path file{};                // the saved draft; empty if a developers' tool shows it
  bool isOvertaken = false;                    // the note was changed after the draft was begun
  bool isWritten = true;

  Edit edit() const;  // the draft as a change of an existing note
  std::string words() const;
  bool isEmpty() const;  // has neither words nor a picture
  bool isChanged() const;

  static Ref Begin();  // creates the draft of a new note
  static Ref BeginChangeOf(const Edit& now);
  Ref FindLeft() const;  // the draft of the same note from an earlier run of the game

  void Keep();          // writes the file
  void Forget() const;  // deletes the file
  void TakeBack();      // restores the draft after a refusal, so that the player can try again

  // Return all drafts from earlier runs of the game.
  static std::vector<Ref> Left();
  static std::vector<Ref> LeftBy(const std::string& playerId);
};
using NoteDraftRef = NoteDraft::Ref;

}  // namespace screens
