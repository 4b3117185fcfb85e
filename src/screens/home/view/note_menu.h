#pragma once

#include <functional>

#include "engine/canvas/names.h"
#include "screens/destinations/home.h"
#include "screens/notes/note_row.h"
#include "state/game/game_work.h"

namespace screens {

// The menu for notes on the map. It has three pages: one with the latest notes and a button for a new one,
// one with the details of a note, and one to choose the place of a new note.
class NoteMenu : public engine::Component {
 public:
  explicit NoteMenu(const state::GameWork& work) : work_(work) {}

  // -- Parts of the template
  engine::Wired<engine::Object> m_NewNoteBase{"m_NewNoteBase"}, m_DetailNoteBase{"m_DetailNoteBase"},
      m_PutNoteBase{"m_PutNoteBase"}, m_PutTargetBase{"m_PutTargetBase"},
      m_NewNoteEmptyBase{"m_NewNoteEmptyBase"};
  engine::Wired<engine::Text> m_RemainCountText{"m_RemainCountText"};
  engine::Wired<engine::Button> m_ButtonPut{"m_ButtonPut"}, m_ButtonBuy{"m_ButtonBuy"},
      m_ButtonNoteHistory{"m_ButtonNoteHistory"}, m_ButtonDetail{"m_ButtonDetail"};
  std::array<engine::Ref<NoteRow>, 2> m_History;
  engine::Wired<engine::Text> m_TextDate{"m_TextDate"}, m_TextViewName{"m_TextViewName"},
      m_TextTitle{"m_TextTitle"}, m_TextDescription{"m_TextDescription"};
  engine::Wired<NoteImage> m_NoteImage{"m_NoteImage"};

  void ShowNewNote();
  void ShowPutNote();
  void ShowDetailNote(NoteRef note, NoteMenuMode mode);

  void OnUpdate() override;  // updates the latest notes if an answer comes late

  NoteMenuMode mode() const { return mode_; }
  const NoteRef& note() const { return note_; }
  NoteRef openNote() const;  // the note whose details are visible, or null

 private:
  void ShowPage(NoteMenuMode mode);

  const state::GameWork& work_;
  NoteMenuMode mode_ = NoteMenuMode::None;
  NoteRef note_;     // the note whose details are shown
  int changes_ = 0;  // value of Notes::changes() when the list was filled
};

}  // namespace screens
