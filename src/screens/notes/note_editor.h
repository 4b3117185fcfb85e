#pragma once

#include <optional>

#include "engine/canvas/names.h"
#include "framework/clock/time_manager.h"
#include "network/records/notes.h"
#include "screens/notes/note_dialog.h"
#include "screens/notes/note_draft.h"
#include "screens/notes/note_image.h"

namespace screens {

// Base of the windows in which the player writes: a title, a message, a date and a picture. The picture goes
// ahead as soon as the player has decided, so that whoever opened the window only sends the note.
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

 protected:
  using NoteDialog::NoteDialog;
  using OnClick = std::function<void()>;

  struct Words {
    std::string title, description, viewName;
    std::int64_t userDate = 0;
  };
  void Fill(const Words& words);
  bool isEditing() const { return !m_IsConverting && !isDecided(); }
  std::int32_t userDate() const;
  void ShowImageButton();

  // Sends a new picture, if there is one, and names it in the note. Where the server refuses it, the note is
  // kept without, and a notice tells that.
  void SendPicture(const std::string& noteId, std::string& imageId) const;
  virtual void OnImageRemoved() {}
  virtual void ShowFormerImage() = 0;  // after one that can't be used

  std::optional<NotePicture> m_Picture;  // chosen here, not sent yet

 private:
  void SetDateTime(framework::DateTime date);
  void Convert(const std::filesystem::path& file);
  void ShowImageError(NotePicture::Error error);

  framework::DateTime m_DateTime{};
  bool m_IsConverting = false;
};

// A new note. What was written stays in the draft, also when the player goes back, or the game ends.
class NoteInputWindow : public NoteEditor {
 public:
  static constexpr ui::DialogKind kKind{.name = "NoteInputWindow", .locksWhileMoving = true};
  static void Show(NoteDraftRef draft, OnClick onClickYes, OnClick onClickNo);

  void OnClickYes();
  void OnClickNo();
  NoteInputWindow() : NoteEditor(kKind) {}
  void OnUpdate() override;
  void OnDestroy() override;

 private:
  void Write();
  void OnBackKey() override { OnClickNo(); }
  void ShowFormerImage() override;

  NoteDraftRef m_Draft;
  double m_NextWriting = 0;
  OnClick m_OnClickYes, m_OnClickNo;
};

// One that the player has written before.
class NoteEditWindow : public NoteEditor {
 public:
  static constexpr ui::DialogKind kKind{.name = "NoteEditWindow", .locksWhileMoving = true};
  using NoteEdit = network::records::Notes::NoteEdit;
  using EditRef = std::shared_ptr<NoteEdit>;
  static void Show(EditRef noteEdit, OnClick onClickSave, OnClick onClickDelete, OnClick onClickCancel);

  void OnClickSave();
  void OnClickDelete();
  void OnClickCancel();
  NoteEditWindow() : NoteEditor(kKind) {}

 private:
  bool IsEditDateModify() const;
  void OnBackKey() override { OnClickCancel(); }
  void OnImageRemoved() override { m_ImageId.clear(); }
  void ShowFormerImage() override;

  EditRef m_NoteEdit;
  std::string m_ImageId;  // that the note keeps
  OnClick m_OnClickSave, m_OnClickDelete, m_OnClickCancel;
};

}  // namespace screens
