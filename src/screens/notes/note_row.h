#pragma once

#include "engine/canvas/names.h"
#include "screens/notes/note_changes.h"
#include "screens/notes/note_image.h"
#include "ui/theme/look.h"

namespace screens {

// A note in a list. A tap on the row opens it, the pen edits it.
class NoteRow : public engine::Component {
 public:
  // -- Parts of the template
  engine::Wired<engine::Text> m_TextTitle{"m_TextTitle"}, m_TextDetail{"m_TextDetail"};
  engine::Wired<NoteImage> m_NoteImage{"m_NoteImage"};

  void Setup(NoteWorkRef note);  // null: hidden
  const NoteWorkRef& note() const { return note_; }

  std::function<void(const NoteWorkRef& note)> onClick, onEdit;

 private:
  NoteWorkRef note_;
};

// The sizes of a row and its texts. The row's object must have the same height.
struct NoteRowLook {
  float height = 104;
  float titleSize = ui::theme::kTextSize, detailSize = 18;
};
NoteRow& BuildNoteRow(engine::Object& row, const NoteRowLook& look = {});

}  // namespace screens
