#pragma once

#include <functional>
#include <memory>

#include "field/entities/works/note_work.h"
#include "network/services/notes.h"
#include "screens/notes/note_draft.h"
#include "state/game/game_work.h"
#include "ui/roots/request_lock.h"

namespace field {
struct Map;
}

// Sends the player's changes of notes to the server, and updates the game with the answers.
namespace screens {

using NoteWorkRef = std::shared_ptr<field::NoteWork>;

// Puts a note on the map, in place of its earlier version.
NoteWorkRef PutNoteOnMap(const field::Map& map, const network::records::Note& note);

// Returns the texts of the notice that tells the player later whether a note was saved.
ui::RequestLock::Parameter NoticeOfNote(const std::string& title);

// Returns the map's version of a note if it is newer, otherwise the note itself.
NoteWorkRef NewestOf(const field::Map& map, const NoteWorkRef& note);

void TakeNoteOffMap(const field::Map& map, const network::records::Note& note);

// Saves a changed note. Keeps `hold` until the server has answered, and the player has closed any error
// message.
void SaveNote(const field::Map& map, const state::GameWork& work, const NoteDraft& draft,
              const std::shared_ptr<void>& hold, std::function<void(const NoteWorkRef& note)> then);

// Looks for changes that an earlier run of the game has left, and whose notes no longer exist. Their texts
// are returned to the player.
void FindLostWords();

// Returns all texts that the player has written on this device and the server doesn't have, including drafts.
std::string UnsentWords(const std::string& playerId);

struct NoteOutcome {
  std::function<void(const NoteWorkRef& note)> onSaved;
  std::function<void()> onDeleted;
};
// Lets the player change or delete a note. Keeps `hold` until that is finished, or the window was closed.
void EditNote(const field::Map& map, const state::GameWork& work, const field::NoteWork& note,
              const std::shared_ptr<void>& hold, NoteOutcome then);

void ShowNoteError(network::services::MyNotes::EditError error, std::shared_ptr<void> hold);

}  // namespace screens
