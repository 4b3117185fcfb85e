#include "screens/home/home_notes.h"

#include <fmt/format.h>

#include <algorithm>

#include "app/analytics/analytics.h"
#include "field/camera/camera_controller.h"
#include "field/camera/cross_fade_camera.h"
#include "field/entities/things/note_object_manager.h"
#include "field/entities/works/city_block_note_manager.h"
#include "field/world/map.h"
#include "field/world/map_location_observer.h"
#include "framework/clock/time_manager.h"
#include "masterdata/tables/shops.h"
#include "screens/destinations/note_list.h"
#include "screens/home/home_camera.h"
#include "screens/notes/note_changes.h"
#include "screens/notes/note_window.h"
#include "state/game/game.h"
#include "state/game/game_work.h"
#include "state/game/session/badge_counts.h"
#include "state/game/session/game_constants.h"
#include "state/game/session/notes.h"
#include "tiles/convert.h"
#include "tiles/tile_assignment.h"
#include "ui/dialogs/client_text.h"
#include "ui/dialogs/message_box.h"
#include "ui/field_dialogs/use_walk_stone_dialog.h"
#include "ui/roots/back_key.h"
#include "ui/roots/waiting.h"
#include "ui/text/text_tag.h"

namespace screens {

using namespace field;
using framework::WhileAlive;
using network::services::MyNotes;
using ui::ClientText;
using ui::MessageBox;
using ui::SoundSetting;

namespace {

constexpr int kNoteZoomLevel = 6;

// Returns the draft of a new note that an earlier run of the game has left, or null. There may be several if
// the disk was full. Empty drafts are deleted.
NoteDraftRef FindLeft() {
  for (const NoteDraftRef& left : NoteDraft::Left()) {
    if (!left->noteId.empty()) continue;
    if (!left->isEmpty()) return left;
    left->Forget();
  }
  return nullptr;
}

}  // namespace

void HomeNotes::OnStart() {
  map_.noteObjects->AddListenerOfPointerClick(*this,
                                              [this](const std::string& noteId) { OnClickPin(noteId); });
}

// Marks the note that the player is reading.
void HomeNotes::OnUpdate() {
  const NoteRef open = menu().openNote();
  map_.noteObjects->Seek(open != nullptr ? open->id : "");
}

void HomeNotes::ShowState() {
  const auto mode = menu().mode();
  if (mode == NoteMenuMode::NewNote) return menu().ShowNewNote();
  if (mode != NoteMenuMode::None && mode != NoteMenuMode::PutNote)
    menu().ShowDetailNote(NewestOf(map_, menu().note()), mode);
}

bool HomeNotes::IsNoteOpen() const {
  return screen_->fieldMode() == FieldMode::Note && menu().mode() != NoteMenuMode::NewNote;
}

// ---- The last notes

void HomeNotes::OnClickNote() {
  Run(screen_->GoOverTo(FieldMode::Note));
  ShowRecent();
}

void HomeNotes::ShowRecent() {
  constexpr int kCount = 2;
  menu().ShowNewNote();
  std::make_shared<MyNotes>()->GetPaging(
      MyNotes::Sort::UpdatedDesc,
      [&work = game_.work](const std::vector<Note>& notes, int) {
        work.notes().Reflect(std::nullopt, notes);
      },
      kCount, 0);
}

void HomeNotes::OnClickHistoryView(const NoteRef& note) {
  if (IsPutting() || note == nullptr) return;
  menu().ShowDetailNote(note, NoteMenuMode::DetailNoteFromHistory);
  LookAt(note);
}

void HomeNotes::OnClickHistoryEdit(const NoteRef& note) {
  if (IsPutting() || note == nullptr) return;
  LookAt(note, [this, note] { Edit(note, screen_->Hold()); });
}

void HomeNotes::OnClickList() {
  if (IsPutting()) return;
  screen_->Visit(NoteList());
}

void HomeNotes::ShowFromList(const NoteRef& note) {
  menu().ShowDetailNote(note, NoteMenuMode::DetailNoteFromList);
  map_.notes->ShowNote(*note, tiles::TileAt(note->location, tiles::kNotesZoom));
  LookAt(note);
}

void HomeNotes::OnClickBack() {
  if (IsPutting()) return;
  SoundSetting::PlaySound(SoundSetting::Type::Cancel);
  switch (menu().mode()) {
    case NoteMenuMode::DetailNoteFromList:
      return screen_->Visit(NoteList());
    case NoteMenuMode::DetailNoteFromHistory:
      return menu().ShowNewNote();
    default:
      return screen_->SetFieldMode(FieldMode::Normal);
  }
}

// Locks the back key for a moment. Pages change without animation, so a second press could leave a page that
// the player hasn't seen.
void HomeNotes::OnBackKey() {
  constexpr float kSeen = .2f;  // seconds that the player needs to notice the new page
  Run(framework::CallAfterSeconds(kSeen, [lock = ui::BackKey::Hold()] {}));
  if (IsPutting()) return OnClickPutCancel();
  OnClickBack();
}

void HomeNotes::OnClickClose() {
  SoundSetting::PlaySound(SoundSetting::Type::Cancel);
  screen_->SetFieldMode(FieldMode::Normal);
}

// ---- One note

void HomeNotes::OnClickPin(const std::string& noteId) {
  const bool isMode =
      screen_->fieldMode() == FieldMode::Normal || (screen_->fieldMode() == FieldMode::Note && !IsPutting());
  if (!isMode || screen_->isBusy() || !map_.rig->gestures().MayClick()) return;
  if (const NoteWork* known = map_.notes->GetNoteWork(noteId))
    return ShowPinned(std::make_shared<NoteWork>(*known));
  const auto request = screen_->Request();
  std::make_shared<MyNotes>()->Get(
      noteId, request.Answer([this](const Note& note) { ShowPinned(PutNoteOnMap(map_, note)); }),
      request.Refusal([this](auto) {
        MessageBox::Show(ClientText("NOTE_GET_ERROR_DEFAULT_MESSAGE"), ClientText("NOTE_GET_ERROR_TITLE"),
                         [busy = screen_->Hold()] {});
      }));
}

void HomeNotes::ShowPinned(const NoteRef& note) {
  menu().ShowDetailNote(note, NoteMenuMode::DetailNote);
  LookAt(note);
}

void HomeNotes::LookAt(const NoteRef& note, std::function<void()> onFinish) {
  Run(GoTo(note, std::move(onFinish)));
}

// Moves the map to a note, and waits for its pin, whose tile may have to be loaded first.
engine::Steps HomeNotes::GoTo(NoteRef note, std::function<void()> onFinish) {
  constexpr int kMostSeconds = 15;
  ui::Waiting waiting(screen_->Hold());
  map_.crossFade->Hold();
  co_await engine::NextFrame{};
  screen_->SetFieldMode(FieldMode::Note);
  screen_->camera().Stage(note->location, kNoteZoomLevel);
  map_.crossFade->BeginCrossfade();
  for (int second = 0; second < kMostSeconds; ++second) {
    if (map_.noteObjects->Get(note->id) != nullptr || waiting.isLeft) break;
    co_await engine::Seconds{1};
  }
  screen_->camera().EndStaging();
  waiting.End();
  framework::Call(onFinish);
}

void HomeNotes::OnClickDetail(const NoteRef& note) {
  SoundSetting::PlaySound(SoundSetting::Type::Decide);
  const Busy busy = screen_->Hold();
  NoteWindow::Show(NoteWindow::Mode::View, NewestOf(map_, note)->WithLastWord(), nullptr,
                   WhileAlive(*this, [this, note, busy] { Edit(note, busy); }), nullptr);
}

void HomeNotes::Edit(const NoteRef& note, const Busy& busy) {
  EditNote(map_, game_.work, *note, busy,
           {.onSaved = WhileAlive(*this, [this](const NoteRef& saved) { OnEdited(saved); }),
            .onDeleted = WhileAlive(*this, [this] { menu().ShowNewNote(); })});
}

void HomeNotes::OnEdited(const NoteRef& note) {
  const auto mode = menu().mode();
  if (note == nullptr || mode == NoteMenuMode::NewNote) return menu().ShowNewNote();
  menu().ShowDetailNote(note, mode);
}

// ---- A new note

void HomeNotes::OnClickPut() {
  if (IsPutting()) return;
  SoundSetting::PlaySound(SoundSetting::Type::Decide);
  menu().ShowPutNote();
  if (newNote() == nullptr || newNote()->isEmpty()) newNote() = FindLeft();
  if (newNote() != nullptr) WriteNote();  // continues the unfinished note, which already has a place
}

void HomeNotes::OnClickPutDecide() {
  SoundSetting::PlaySound(SoundSetting::Type::Decide);
  const auto ground = screen_->m_Home->GetVerticalPutTargetPosition();
  if (!ground) return;
  const auto place = tiles::Convert::WorldPositionToLocation(map_.centre->centerLocation(), *ground);
  if (newNote() == nullptr) {
    newNote() = NoteDraft::Begin();
    newNote()->note.userDate = framework::TimeManager::instance()->GetUnixTime();
  }
  newNote()->note.location = {place.latitude, place.longitude};
  newNote()->note._viewName = fmt::format("( {:.5f}, {:.5f} )", place.latitude, place.longitude);
  if (!newNote()->isEmpty()) newNote()->Keep();  // the words have moved here
  WriteNote();
}

// Opens the form of the new note. In the meantime, the server tells whether it accepts the place, and what
// the place is called.
void HomeNotes::WriteNote() {
  const Busy busy = screen_->Hold();
  auto& window =
      NoteInputWindow::Show(newNote(), WhileAlive(*this, [this, busy] { SaveNewNote(); }), [busy] {});
  const auto& place = newNote()->note.location;
  std::make_shared<MyNotes>()->GetValidate(
      {place.lat, place.lng},
      WhileAlive(window,
                 [&window](const network::records::NoteLocation& accepted) {
                   if (!accepted.viewName.empty()) window.SetPlaceName(accepted.viewName);
                 }),
      WhileAlive(window, [&window](MyNotes::ValidationError error) {
        window.RefusePlace(ClientText(error == MyNotes::ValidationError::MaxNoteLocationInTile
                                          ? "NOTE_VALIDATION_ERROR_MAX_NOTE_IN_TILE_MESSAGE"
                                          : "NOTE_VALIDATION_ERROR_INVALID_NOTE_RANGE_MESSAGE"));
      }));
}

// Saves the new note, and puts it on the map when the server has answered.
void HomeNotes::SaveNewNote() {
  const NoteDraftRef draft = std::exchange(newNote(), nullptr);
  menu().ShowNewNote();
  const auto request = screen_->Request(NoticeOfNote(draft->note.title));
  const auto reflect = [&map = map_, &work = game_.work,
                        draft](const network::records::Notes::NoteCreateResult& result) {
    work.notes().Reflect(result.player ? result.player->noteRemain : std::nullopt, result.recentNotes);
    work.badges().Reflect(result.badge);
    app::Analytics::LogCreateNote();
    if (!result.note) return;
    PutNoteOnMap(map, *result.note);
    // Sends the latest text if the server has an older one. That happens if the game was killed with a full
    // disk, after it had sent the note.
    if (result.note->title != draft->note.title || result.note->description != draft->note.description)
      SaveNote(map, work, *draft, nullptr, [](const NoteRef&) {});
  };
  const auto tryAgain = [this, draft](MyNotes::EditError error) {
    draft->TakeBack();
    newNote() = draft;
    menu().ShowPutNote();
    ShowNoteError(error, screen_->Hold());
  };
  const auto writeNext = [this](const auto&) {
    if (FindLeft()) OnClickPut();
  };
  std::make_shared<MyNotes>()->Post(draft->note, request.Answer(reflect, writeNext),
                                    request.Refusal(tryAgain), draft->id, draft->file.filename());
}

void HomeNotes::OnClickPutCancel() {
  const auto stop = [this] {
    if (newNote()) std::exchange(newNote(), nullptr)->Forget();
    menu().ShowNewNote();
  };
  if (newNote() == nullptr || newNote()->isEmpty()) {
    SoundSetting::PlaySound(SoundSetting::Type::Cancel);
    return stop();
  }
  MessageBox::ShowYesNo(ClientText("NOTE_QUIT_CONFIRM_MESSAGE"), ClientText("NOTE_QUIT_CONFIRM_TITLE"),
                        WhileAlive(*this, [stop, busy = screen_->Hold()] { stop(); }), nullptr,
                        {.isFinal = true});
}

// ---- More notes

void HomeNotes::OnClickBuy() {
  static constexpr char kProduct[] = "10_notes";
  if (IsPutting()) return;
  const auto product = game_.tables.GetOpItemShopList(kProduct);
  const std::string count = product != nullptr ? product->param1 : "";
  const auto tell = [this, count] {
    MessageBox::Show(ui::TextTag::ReplaceValue(ClientText("BUY_NOTES_SUCCESS"), count),
                     ClientText("SYSTEM_DIALOG_INFORMATION"),
                     WhileAlive(*this, [this, busy = screen_->Hold()] { menu().ShowNewNote(); }),
                     MessageBox::kFanfare);
  };
  const auto buy = [this, tell, busy = screen_->Hold()] {
    screen_->Buy(kProduct, 1, "ERROR_BUY_NOTES_FAILED", tell);
  };
  if (product == nullptr) return buy();  // without master data, the purchase fails with a message
  ui::UseWalkStoneDialog::Show({.mode = ui::UseWalkStoneDialog::Mode::BuyNotes,
                                .requiredWalkStone = game_.work.constants().buy10NotesWalkStone,
                                .onClickUse = WhileAlive(*this, buy),
                                .onClickBuy = WhileAlive(*screen_, [this] { screen_->ShowShop(); }),
                                .addingNotesCount = std::atoi(count.c_str())});
}

}  // namespace screens
