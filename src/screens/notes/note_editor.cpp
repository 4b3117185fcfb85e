#include "screens/notes/note_editor.h"

#include <algorithm>

#include "app/analytics/analytics.h"
#include "engine/canvas/input_field.h"
#include "engine/canvas/text.h"
#include "engine/files/full_folders.h"
#include "engine/scene/now.h"
#include "field/entities/works/note_work.h"
#include "framework/objects/background.h"
#include "framework/objects/call.h"
#include "network/services/notes.h"
#include "ui/dialogs/message_box.h"
#include "ui/pickers/date_time_windows.h"
#include "ui/pickers/picture_window.h"
#include "ui/roots/back_key.h"
#include "ui/theme/look.h"

namespace screens {

using field::NoteWork;
using framework::TimeManager;
using framework::WhileAlive;
using network::services::MyNotes;
using ui::ClientText;
using ui::MessageBox;

namespace {

constexpr char kNoPicture[] = "LOG_LATE_PICTURE_REFUSED";

void TellImageError(NotePicture::Error error) {
  using enum NotePicture::Error;
  MessageBox::Show(ClientText(error == TooLarge          ? "NOTE_IMAGE_ERROR_TOO_LARGE_IMAGE_MESSAGE"
                              : error == UnsupportedType ? "NOTE_IMAGE_ERROR_UNSUPPORTED_IMAGE_MESSAGE"
                                                         : "NOTE_IMAGE_ERROR_DEFAULT_MESSAGE"),
                   ClientText("NOTE_IMAGE_ERROR_DEFAULT_TITLE"));
}

}  // namespace

// ---- What both windows have in common

void NoteEditor::Begin(NoteDraftRef draft) {
  draft_ = std::move(draft);
  picture_ = draft_->picture;
  imageId_ = draft_->note.imageId;
  const auto& note = draft_->note;
  m_InputTitle->Set(note.title);
  m_InputMessage->Set(note.description);
  m_TextPosition->SetText(note._viewName.value_or(""));
  SetDateTime(
      framework::OnPlayersClock(note.userDate > 0 ? note.userDate : TimeManager::instance()->GetUnixTime()));
  ShowImage();
  Appear();
}

// ---- The draft

// Saves the draft regularly, because the game isn't told when the desktop's session ends.
void NoteEditor::OnUpdate() {
  constexpr double kPause = 1;  // seconds between two saves, which stop the game for a moment
  if (isDecided() || engine::RealTime() < nextWriting_) return;
  nextWriting_ = engine::RealTime() + kPause;
  Write();
}

void NoteEditor::OnDestroy() {
  if (!isDecided()) Write();
  NoteDialog::OnDestroy();
}

void NoteEditor::Write() {
  if (!draft_) return;  // a developers' tool shows the window without a draft
  auto& note = draft_->note;
  const auto now = [&] {
    return std::tuple(note.title, note.description, note.userDate, note.imageId,
                      draft_->picture ? draft_->picture->texture : nullptr);
  };
  const auto asItWas = now();
  note.title = m_InputTitle->text();
  note.description = m_InputMessage->text();
  note.userDate = userDate_;
  note.imageId = imageId_;  // drops the id of a picture that was sent with a refused note
  draft_->picture = picture_;
  if (asItWas != now() || (!draft_->isWritten && !engine::FullFolders::Has(draft_->file.parent_path())))
    draft_->Keep();
}

// ---- Its parts

// Sets the date, limited to the moments that can be stored: on the first and last day, some hours can't.
void NoteEditor::SetDateTime(framework::DateTime date) {
  userDate_ = static_cast<std::int32_t>(
      std::clamp<std::int64_t>(framework::FromPlayersClock(date), ui::kFirstMoment, ui::kLastMoment));
  m_TextDate->SetText(NoteWork::GetDateTimeName("NOTE_DATE", userDate_));
  m_TextTime->SetText(NoteWork::GetDateTimeName("NOTE_TIME", userDate_));
}

void NoteEditor::OnClickDate() {
  if (!isEditing()) return;
  ui::DateWindow::Show(framework::OnPlayersClock(userDate_),
                       WhileAlive(*this, [this](auto date) { SetDateTime(date); }));
}
void NoteEditor::OnClickTime() {
  if (!isEditing()) return;
  ui::TimeWindow::Show(framework::OnPlayersClock(userDate_),
                       WhileAlive(*this, [this](auto date) { SetDateTime(date); }));
}

void NoteEditor::ShowImage() {
  const auto& before = draft_ ? draft_->before._imageUrl : std::nullopt;
  if (picture_) {
    m_NoteImage->Set(*picture_);
  } else {
    m_NoteImage->Set(imageId_, before.value_or(""));
  }
  m_ImageDeleteButton->SetActive(m_NoteImage->imageSet());
}

void NoteEditor::OnClickImageDelete() {
  if (!isEditing()) return;
  picture_.reset();
  imageId_.clear();
  ShowImage();
}

void NoteEditor::OnClickImage() {
  if (!isEditing()) return;
  ui::PictureWindow::Show(WhileAlive(*this, [this](const auto& file) { Convert(file); }));
}

void NoteEditor::Convert(const std::filesystem::path& file) {
  isConverting_ = true;
  m_NoteImage->SetConnecting();
  framework::Background::Run([file] { return NotePicture::Make(file); },
                             WhileAlive(*this, [this, lock = ui::BackKey::Hold()](const auto& made) {
                               isConverting_ = false;
                               const auto* picture = std::get_if<NotePicture>(&made);
                               if (picture == nullptr)
                                 return ShowImageError(std::get<NotePicture::Error>(made));
                               picture_ = *picture;
                               ShowImage();
                             }));
}

void NoteEditor::ShowImageError(NotePicture::Error error) {
  ShowImage();
  TellImageError(error);
}

void NoteEditor::SendPicture() const {
  if (!picture_) return;
  std::string& imageId = draft_->note.imageId = engine::RandomGuid();
  const auto wait = std::make_shared<network::Wait>();
  wait->isLeft = true;  // the player waits only for the note, not for its picture
  wait->notice.refused = kNoPicture;
  const network::Wait::Scope scope(wait);
  std::make_shared<MyNotes>()->PostImage(
      std::string(picture_->data.begin(), picture_->data.end()), picture_->name, picture_->mimeType,
      [](const auto&) { app::Analytics::LogUploadNoteImage(); },
      [](auto) { network::Wait::onNews.Raise(kNoPicture, ""); }, *draft_->edit()._workId, imageId);
}

// ---- A new note

NoteInputWindow& NoteInputWindow::Show(NoteDraftRef draft, OnClick onClickYes, OnClick onClickNo) {
  auto& window = Make<NoteInputWindow>();
  window.onClickYes_ = std::move(onClickYes);
  window.onClickNo_ = std::move(onClickNo);
  window.Begin(std::move(draft));
  return window;
}

void NoteInputWindow::SetPlaceName(const std::string& name) {
  draft_->note._viewName = name;
  m_TextPosition->SetText(name);
}

void NoteInputWindow::RefusePlace(const std::string& reason) {
  refusal_ = reason;
  m_TextPosition->SetText(ClientText("NOTE_VALIDATION_ERROR"));
  m_TextPosition->SetColour(ui::theme::kDanger);
}

void NoteInputWindow::OnClickYes() {
  if (!isEditing()) return;
  Write();
  if (!refusal_.empty()) return Save();
  MessageBox::ShowYesNo(ClientText("NOTE_CREATE_CONFIRM_MESSAGE"), ClientText("NOTE_CREATE_CONFIRM_TITLE"),
                        WhileAlive(*this, [this] { Save(); }), nullptr, MessageBox::kNoteCreateConfirm);
}

// Saves the note, or closes the window so that the player can choose another place for it.
void NoteInputWindow::Save() {
  if (refusal_.empty()) {
    SendPicture();
    return Decide(onClickYes_);
  }
  MessageBox::Show(refusal_, ClientText("NOTE_EDIT_ERROR_TITLE"), WhileAlive(*this, [this] { OnClickNo(); }));
}

void NoteInputWindow::OnClickNo() {
  if (!isEditing()) return;
  Write();
  Leave(onClickNo_);
}

// ---- An existing note

void NoteEditWindow::Show(NoteDraftRef draft, OnClick onClickSave, OnClick onClickDelete,
                          OnClick onClickCancel) {
  auto& window = Make<NoteEditWindow>();
  window.onClickSave_ = std::move(onClickSave);
  window.onClickDelete_ = std::move(onClickDelete);
  window.onClickCancel_ = std::move(onClickCancel);
  window.Begin(std::move(draft));
}

void NoteEditWindow::OnClickSave() {
  if (!isEditing()) return;
  Write();
  SendPicture();
  Decide(onClickSave_);
}

void NoteEditWindow::OnClickDelete() {
  if (!isEditing()) return;
  MessageBox::ShowYesNo(ClientText("NOTE_DELETE_CONFIRM_MESSAGE"), ClientText("NOTE_DELETE_CONFIRM_TITLE"),
                        WhileAlive(*this, [this] { Decide(onClickDelete_); }), nullptr,
                        MessageBox::kNoteDeleteConfirm);
}

void NoteEditWindow::OnClickCancel() {
  if (!isEditing()) return;
  Write();
  if (!draft_->isChanged()) return GiveUp();
  MessageBox::ShowYesNo(ClientText("NOTE_CANCEL_CONFIRM_MESSAGE"), ClientText("NOTE_CANCEL_CONFIRM_TITLE"),
                        WhileAlive(*this, [this] { GiveUp(); }), nullptr, {.isFinal = true});
}

void NoteEditWindow::GiveUp() {
  draft_->Forget();
  Leave(onClickCancel_);
}

}  // namespace screens
