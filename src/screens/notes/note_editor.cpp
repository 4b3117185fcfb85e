#include "screens/notes/note_editor.h"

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

// ---- What both have in common

void NoteEditor::Begin(NoteDraftRef draft) {
  m_Draft = std::move(draft);
  picture_ = m_Draft->picture;
  imageId_ = m_Draft->note.imageId;
  const auto& note = m_Draft->note;
  m_InputTitle->Set(note.title);
  m_InputMessage->Set(note.description);
  m_TextPosition->SetText(note._viewName.value_or(""));
  SetDateTime(
      framework::OnPlayersClock(note.userDate > 0 ? note.userDate : TimeManager::instance()->GetUnixTime()));
  ShowImage();
  Appear();
}

// ---- The draft

// Nobody tells the game that the desktop's session ends.
void NoteEditor::OnUpdate() {
  constexpr double kPause = 1;  // seconds: each time, the disk is waited for
  if (isDecided() || engine::RealTime() < nextWriting_) return;
  nextWriting_ = engine::RealTime() + kPause;
  Write();
}

void NoteEditor::OnDestroy() {
  if (!isDecided()) Write();
  NoteDialog::OnDestroy();
}

void NoteEditor::Write() {
  if (!m_Draft) return;  // a tool shows the window without one
  auto& note = m_Draft->note;
  const auto now = [&] {
    return std::tuple(note.title, note.description, note.userDate, note.imageId,
                      m_Draft->picture ? m_Draft->picture->texture : nullptr);
  };
  const auto asItWas = now();
  note.title = m_InputTitle->text();
  note.description = m_InputMessage->text();
  note.userDate = userDate();
  note.imageId = imageId_;  // a picture that was sent with a note that the server refused is sent anew
  m_Draft->picture = picture_;
  if (asItWas != now() || (!m_Draft->isWritten && !engine::FullFolders::Has(m_Draft->file.parent_path())))
    m_Draft->Keep();
}

// ---- Its parts

void NoteEditor::SetDateTime(framework::DateTime date) {
  dateTime_ = date;
  m_TextDate->SetText(NoteWork::GetDateTimeName("NOTE_DATE", userDate()));
  m_TextTime->SetText(NoteWork::GetDateTimeName("NOTE_TIME", userDate()));
}

std::int32_t NoteEditor::userDate() const {
  return static_cast<std::int32_t>(framework::FromPlayersClock(dateTime_));
}

void NoteEditor::OnClickDate() {
  if (!isEditing()) return;
  ui::DateWindow::Show(dateTime_, WhileAlive(*this, [this](auto date) { SetDateTime(date); }));
}
void NoteEditor::OnClickTime() {
  if (!isEditing()) return;
  ui::TimeWindow::Show(dateTime_, WhileAlive(*this, [this](auto date) { SetDateTime(date); }));
}

void NoteEditor::ShowImage() {
  const auto& before = m_Draft ? m_Draft->before._imageUrl : std::nullopt;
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
  std::string& imageId = m_Draft->note.imageId = engine::RandomGuid();
  const auto wait = std::make_shared<network::Wait>();
  wait->isLeft = true;  // the player waits for the note
  wait->notice.refused = kNoPicture;
  const network::Wait::Scope scope(wait);
  std::make_shared<MyNotes>()->PostImage(
      std::string(picture_->data.begin(), picture_->data.end()), picture_->name, picture_->mimeType,
      [](const auto&) { app::Analytics::LogUploadNoteImage(); },
      [](auto) { network::Wait::onNews.Raise(kNoPicture, ""); }, *m_Draft->edit()._workId, imageId);
}

// ---- A new note

void NoteInputWindow::Show(NoteDraftRef draft, OnClick onClickYes, OnClick onClickNo) {
  auto& window = Make<NoteInputWindow>();
  window.onClickYes_ = std::move(onClickYes);
  window.onClickNo_ = std::move(onClickNo);
  window.Begin(std::move(draft));
  window.m_InputTitle->Focus();
}

void NoteInputWindow::OnClickYes() {
  if (!isEditing()) return;
  Write();
  MessageBox::ShowYesNo(ClientText("NOTE_CREATE_CONFIRM_MESSAGE"), ClientText("NOTE_CREATE_CONFIRM_TITLE"),
                        WhileAlive(*this,
                                   [this] {
                                     SendPicture();
                                     Decide(onClickYes_);
                                   }),
                        nullptr, MessageBox::NOTE_CREATE_CONFIRM_PARAMETER);
}

void NoteInputWindow::OnClickNo() {
  if (!isEditing()) return;
  Write();
  Leave(onClickNo_);
}

// ---- A note from before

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
                        MessageBox::NOTE_DELETE_CONFIRM_PARAMETER);
}

void NoteEditWindow::OnClickCancel() {
  if (!isEditing()) return;
  Write();
  if (!m_Draft->isChanged()) return GiveUp();
  MessageBox::ShowYesNo(ClientText("NOTE_CANCEL_CONFIRM_MESSAGE"), ClientText("NOTE_CANCEL_CONFIRM_TITLE"),
                        WhileAlive(*this, [this] { GiveUp(); }), nullptr);
}

void NoteEditWindow::GiveUp() {
  m_Draft->Forget();
  Leave(onClickCancel_);
}

}  // namespace screens
