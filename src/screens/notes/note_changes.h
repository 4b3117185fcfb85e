#pragma once

#include <functional>
#include <memory>

#include "field/entities/works/note_work.h"
#include "network/services/notes.h"
#include "screens/notes/note_draft.h"
#include "state/game/game_work.h"
#include "ui/roots/request_lock.h"

// What the player changes in their notes, sent to the server and brought back into the game.
namespace field {
struct Map;
}

namespace screens {

using NoteWorkRef = std::shared_ptr<field::NoteWork>;

// Pins a note where it belongs, in place of what it was before.
NoteWorkRef PutNoteOnMap(const field::Map& map, const network::records::Note& note);

// What tells later that a note has been saved, or not.
ui::RequestLock::Parameter NoticeOfNote(const std::string& title);

// The same note as the map knows it by now, if that is newer.
NoteWorkRef NewestOf(const field::Map& map, const NoteWorkRef& note);

void TakeNoteOffMap(const field::Map& map, const network::records::Note& note);

// Changes a note. `hold` is let go when that has ended: with the answer, or the message that tells what went
// wrong.
void SaveNote(const field::Map& map, const state::GameWork& work, const NoteDraft& draft,
              const std::shared_ptr<void>& hold, std::function<void(const NoteWorkRef& note)> then);

// Looks for changes that an earlier run of the game has left of notes that are gone since: their words are
// returned to the player.
void FindLostWords();

// All that a player has written on this device and the server hasn't got, saved or not. Empty: nothing.
std::string UnsentWords(const std::string& playerId);

// Opens a note to be changed or deleted. `hold` is let go when that has ended, or with the window.
struct NoteOutcome {
  std::function<void(const NoteWorkRef& note)> onSaved;
  std::function<void()> onDeleted;
};
void EditNote(const field::Map& map, const state::GameWork& work, const field::NoteWork& note,
              const std::shared_ptr<void>& hold, NoteOutcome then);

void ShowNoteError(network::services::MyNotes::EditError error, std::shared_ptr<void> hold);

}  // namespace screens
