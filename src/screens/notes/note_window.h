#pragma once

#include "field/entities/works/note_work.h"
#include "screens/notes/note_dialog.h"
#include "screens/notes/note_image.h"

namespace screens {

// Shows a note to read. If it was opened from a list, the player can look it up on the map.
class NoteWindow : public NoteDialog {
 public:
  static constexpr ui::DialogKind kKind{.name = "NoteWindow", .locksWhileMoving = true};
  enum class Mode { View, ListView };
  using OnClick = std::function<void()>;
  static void Show(Mode mode, const field::NoteWork& note, OnClick onClickMap, OnClick onClickEdit,
                   OnClick onClickCancel);

  // -- Parts of the template
  engine::Wired<engine::Text> m_TextDateTime{"m_TextDateTime"}, m_TextPosition{"m_TextPosition"},
      m_TextTitle{"m_TextTitle"}, m_TextMessage{"m_TextMessage"};
  engine::Wired<NoteImage> m_NoteImage{"m_NoteImage"};
  engine::Wired<engine::Object> m_ImageRow{"m_ImageRow"}, m_MapButton{"m_MapButton"};
  void OnClickMap() { Decide(onClickMap_); }
  void OnClickEdit() { Decide(onClickEdit_); }
  void OnClickCancel() { Leave(onClickCancel_); }

  NoteWindow() : NoteDialog(kKind) {}

 private:
  void OnBackKey() override { OnClickCancel(); }

  OnClick onClickMap_, onClickEdit_, onClickCancel_;
};

// Adds the templates of all windows for notes.
void AddNoteWindows();

}  // namespace screens
