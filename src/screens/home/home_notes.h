#pragma once

#include "network/services/notes.h"
#include "screens/home/home_screen.h"
#include "screens/notes/note_editor.h"

namespace screens {

// Handles notes on the map: the latest ones, the details of one, and a new one at a place that the player
// chooses.
class HomeNotes : public HomePart {
 public:
  using HomePart::HomePart;

  void ShowState();  // updates the open page after an answer or an edit

  // -- Pages that can be open when the screen begins
  void ShowRecent();
  void ShowFromList(const NoteRef& note);

  bool IsPutting() const { return menu().mode() == NoteMenuMode::PutNote; }  // the player places a new note
  bool IsNoteOpen() const;  // the player reads a note, or places a new one
  void OnBackKey();

  // -- The note menu
  void OnClickNote();
  void OnClickBack();
  void OnClickClose();
  void OnClickBuy();
  void OnClickList();
  void OnClickHistoryView(const NoteRef& note);
  void OnClickHistoryEdit(const NoteRef& note);
  void OnClickDetail(const NoteRef& note);
  void OnClickPut();
  void OnClickPutDecide();
  void OnClickPutCancel();

  void OnStart() override;
  void OnUpdate() override;

 private:
  using Note = network::records::Note;

  NoteDraftRef& newNote() const { return screen_->visit.newNote; }
  NoteMenu& menu() const { return screen_->m_Home->notes(); }
  void OnClickPin(const std::string& noteId);
  void ShowPinned(const NoteRef& note);
  void LookAt(const NoteRef& note, std::function<void()> onFinish = nullptr);
  engine::Steps GoTo(NoteRef note, std::function<void()> onFinish);
  void Edit(const NoteRef& note, const Busy& busy);
  void OnEdited(const NoteRef& note);
  void WriteNote();
  void SaveNewNote();
};

}  // namespace screens
