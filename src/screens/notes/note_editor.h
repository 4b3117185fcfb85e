#pragma once

#include <optional>

#include "engine/canvas/names.h"
#include "framework/clock/time_manager.h"
#include "network/records/notes.h"
#include "screens/notes/note_dialog.h"
#include "screens/notes/note_draft.h"
#include "screens/notes/note_image.h"

namespace screens {

// Base of the windows in which the player writes: a title, a message, a date and a picture. What is written
// stays in the draft, also when the game ends. The picture goes ahead as soon as the player has decided, so
// that whoever opened the window only sends the note.
class NoteEditor : public NoteDialog {
 public:
  // -- Parts of the template
  engine::Wired<engine::InputField> m_InputTitle{"m_InputTitle"}, m_InputMessage{"m_InputMessage"};
  engine::Wired<engine::Text> m_TextDate{"m_TextDate"}, m_TextTime{"m_TextTime"},
      m_TextPosition{"m_TextPosition"};
  engine::Wired<NoteImage> m_NoteImage{"m_NoteImage"};
  engine::Wired<engine::Object> m_ImageDeleteButton{"m_ImageDeleteButton"};
  void OnClickDate();
  void OnClickTime();
  void OnClickImage();
  void OnClickImageDelete();

  void OnUpdate() override;
  void OnDestroy() override;

 protected:
  using NoteDialog::NoteDialog;
  using OnClick = std::function<void()>;

  void Begin(NoteDraftRef draft);
  bool isEditing() const { return !isConverting_ && !isDecided(); }
  void Write();  // into the draft
  // Sends a new picture, if there is one, and names it in the note. Where the server refuses it, the note is
  // kept without, and a notice tells that.
  void SendPicture() const;

  NoteDraftRef draft_;

 private:
  void SetDateTime(framework::DateTime date);
  void Convert(const std::filesystem::path& file);
  void ShowImage();  // as it was before one that can't be used
  void ShowImageError(NotePicture::Error error);

  std::optional<NotePicture> picture_;  // chosen here, not sent yet
  std::string imageId_;                 // of that which the note has, and keeps
  std::int32_t userDate_ = 0;
  bool isConverting_ = false;
  double nextWriting_ = 0;
};

// A new note. The draft also stays when the player goes back.
class NoteInputWindow : public NoteEditor {
 public:
  static constexpr ui::DialogKind kKind{.name = "NoteInputWindow", .locksWhileMoving = true};
  static void Show(NoteDraftRef draft, OnClick onClickYes, OnClick onClickNo);

  void OnClickYes();
  void OnClickNo();
  NoteInputWindow() : NoteEditor(kKind) {}

 private:
  void OnBackKey() override { OnClickNo(); }

  OnClick onClickYes_, onClickNo_;
};

// For a note that the player has written before.
class NoteEditWindow : public NoteEditor {
 public:
  static constexpr ui::DialogKind kKind{.name = "NoteEditWindow", .locksWhileMoving = true};
  static void Show(NoteDraftRef draft, OnClick onClickSave, OnClick onClickDelete, OnClick onClickCancel);
  void OnClickSave();
  void OnClickDelete();
  void OnClickCancel();
  NoteEditWindow() : NoteEditor(kKind) {}

 private:
  void GiveUp();
  void OnBackKey() override { OnClickCancel(); }

  OnClick onClickSave_, onClickDelete_, onClickCancel_;
};

}  // namespace screens
