#pragma once

#include <optional>

#include "engine/canvas/names.h"
#include "framework/clock/time_manager.h"
#include "network/records/notes.h"
#include "screens/notes/note_dialog.h"
#include "screens/notes/note_draft.h"
#include "screens/notes/note_image.h"

namespace screens {

// Base of the windows in which the player writes a note: a title, a message, a date and a picture. The draft
// keeps all of it, even if the game ends. When the player decides, the window sends the picture first, so
// that its caller only has to send the note.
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
  void Write();  // saves the input in the draft
  // Sends a new picture, if there is one, and sets its id in the note. If the server refuses the picture, the
  // note is saved without it, and a notice informs the player.
  void SendPicture() const;

  NoteDraftRef draft_;

 private:
  void SetDateTime(framework::DateTime date);
  void Convert(const std::filesystem::path& file);
  void ShowImage();  // shows the current picture
  void ShowImageError(NotePicture::Error error);

  std::optional<NotePicture> picture_;  // a picture that was chosen here, and not sent yet
  std::string imageId_;                 // id of the picture that the note already has
  std::int32_t userDate_ = 0;
  bool isConverting_ = false;
  double nextWriting_ = 0;
};

// The window for a new note. The draft stays when the player goes back.
class NoteInputWindow : public NoteEditor {
 public:
  static constexpr ui::DialogKind kKind{.name = "NoteInputWindow", .locksWhileMoving = true};
  static NoteInputWindow& Show(NoteDraftRef draft, OnClick onClickYes, OnClick onClickNo);

  void SetPlaceName(const std::string& name);
  // Shows that the note can't stay at its place. The player may go on writing, and gets the reason on saving.
  void RefusePlace(const std::string& reason);
  void OnClickYes();
  void OnClickNo();
  NoteInputWindow() : NoteEditor(kKind) {}

 private:
  void OnBackKey() override { OnClickNo(); }
  void Save();

  OnClick onClickYes_, onClickNo_;
  std::string refusal_;  // why the note can't stay at its place
};

// The window for an existing note.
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
