#include "screens/notes/note_changes.h"

#include <map>

#include "app/analytics/analytics.h"
#include "field/entities/works/city_block_note_manager.h"
#include "field/world/map.h"
#include "network/request/outbox.h"
#include "screens/notes/note_editor.h"
#include "screens/notes/refused_words_window.h"
#include "state/game/session/notes.h"
#include "tiles/convert.h"
#include "tiles/tile_assignment.h"
#include "ui/dialogs/message_box.h"
#include "ui/text/text_tag.h"

namespace screens {

using field::CityBlockNoteManager;
using network::records::Note;
using network::records::Notes::NoteEditResult;
using network::services::MyNotes;
using network::services::MyTiles;
using ui::ClientText;
using ui::MessageBox;

namespace {

// Changes a note on the map. `change` gets the tile in whose list the server keeps the note. The cached list
// is removed, so that it is loaded again the next time.
void ChangeMap(const field::Map& map, const Note& note,
               const std::function<void(CityBlockNoteManager&, const glm::ivec3&)>& change) {
  auto* notes = map.notes.get();
  if (notes == nullptr || !note.noteLocation) return;
  const auto& tiles = note.noteLocation->tiles;
  const auto found = std::ranges::find(tiles, tiles::kNotesZoom, &network::records::NoteTile::z);
  if (found == tiles.end()) return;
  const glm::ivec3 tile = tiles::CalcTile(found->z, found->x, found->y);
  change(*notes, tile);
  std::make_shared<MyTiles>()->RemoveTileCache(tile.z, tile.x, tile.y);
}

const char* MessageOf(MyNotes::EditError error) {
  using enum MyNotes::EditError;
  switch (error) {
    case MaxNoteLocationInTile:
      return "NOTE_VALIDATION_ERROR_MAX_NOTE_IN_TILE_MESSAGE";
    case InvalidNoteLocationRange:
      return "NOTE_VALIDATION_ERROR_INVALID_NOTE_RANGE_MESSAGE";
    case OutOfNote:
      return "NOTE_EDIT_ERROR_OUT_OF_NOTE";
    case NotFound:
      return "NOTE_EDIT_ERROR_NOT_FOUND";
    default:
      return "NOTE_EDIT_ERROR_DEFAULT_MESSAGE";
  }
}

// Returns a handler that shows an error, and keeps the screen locked by `hold` until the player has read it.
auto TellError(const std::shared_ptr<void>& hold) {
  return [hold](MyNotes::EditError error) { ShowNoteError(error, hold); };
}

// Keeps a refused text on the disk until the player has read it.
network::Outbox::ChangeRef Return(const NoteDraft& draft, const std::string& reason) {
  const NoteDraft::Edit edit = draft.edit();
  return network::Outbox::instance()->Keep({.id = draft.id,
                                            .thing = MyNotes::ThingOf(*edit._workId),
                                            .body = framework::Json<NoteDraft::Edit>::Serialize(edit),
                                            .draft = draft.file.filename(),
                                            .refusal = reason,
                                            .isRefused = true});
}

auto TellErrorWithWords(const NoteDraft& draft, const std::shared_ptr<void>& hold) {
  return [draft, hold](auto error) {
    if (draft.words().empty()) return ShowNoteError(error, hold);
    const std::string reason = ClientText(MessageOf(error));
    RefusedWordsWindow::Show(reason, draft.words(), [returned = Return(draft, reason), hold] {
      network::Outbox::instance()->Forget(returned);
    });
  };
}

std::string NameOf(const std::string& title) {
  return ui::TextTag::Literal(title.empty() ? ClientText("NOTE_NO_TITLE") : title);
}

void Delete(const field::Map& map, const state::GameWork& work, const NoteDraft::Edit& note,
            const std::shared_ptr<void>& hold, const NoteOutcome& then) {
  const ui::RequestLock request(hold, {.done = "LOG_LATE_NOTE_DELETED",
                                       .refused = "LOG_LATE_NOTE_DELETED_REFUSED",
                                       .subject = NameOf(note.title)});
  const auto reflect = [&map, &work](const NoteEditResult& result) {
    work.notes().Reflect(std::nullopt, result.recentNotes);
    app::Analytics::LogDeleteNote();
    if (result.note) TakeNoteOffMap(map, *result.note);
  };
  std::make_shared<MyNotes>()->Delete(*note._workId,
                                      request.Answer(reflect, [then](const auto&) { then.onDeleted(); }),
                                      request.Refusal(TellError(hold)));
}

}  // namespace

NoteWorkRef PutNoteOnMap(const field::Map& map, const Note& note) {
  ChangeMap(map, note, [&](auto& notes, const auto& tile) { notes.AddNote(note, tile); });
  auto work = std::make_shared<field::NoteWork>();
  work->Setup(note);
  return work;
}

NoteWorkRef NewestOf(const field::Map& map, const NoteWorkRef& note) {
  const auto* known = map.notes ? map.notes->GetNoteWork(note->id) : nullptr;
  return known != nullptr && known->updated >= note->updated ? std::make_shared<field::NoteWork>(*known)
                                                             : note;
}

void TakeNoteOffMap(const field::Map& map, const Note& note) {
  ChangeMap(map, note, [&](auto& notes, const auto& tile) { notes.RemoveNote(note.id, tile); });
}

void SaveNote(const field::Map& map, const state::GameWork& work, const NoteDraft& draft,
              const std::shared_ptr<void>& hold, std::function<void(const NoteWorkRef&)> then) {
  const ui::RequestLock request(hold, NoticeOfNote(draft.note.title));
  const auto saved = std::make_shared<NoteWorkRef>();
  const auto reflect = [&map, &work, saved](const NoteEditResult& result) {
    work.notes().Reflect(std::nullopt, result.recentNotes);
    app::Analytics::LogUpdateNote();
    if (result.note) *saved = PutNoteOnMap(map, *result.note);
  };
  std::make_shared<MyNotes>()->Put(draft.edit(),
                                   request.Answer(reflect, [saved, then](const auto&) { then(*saved); }),
                                   request.Refusal(TellErrorWithWords(draft, hold)), draft.file.filename());
}

// Finds drafts for notes that no longer exist, and returns their texts to the player. Skips notes with an
// unanswered change, because the outbox still has their text.
void FindLostWords() {
  for (const NoteDraftRef& left : NoteDraft::Left()) {
    if (left->noteId.empty() || MyNotes::LastWord(left->noteId)) continue;
    std::make_shared<MyNotes>()->Get(left->noteId, nullptr, [left](auto) {
      Return(*left, ClientText(MessageOf(MyNotes::EditError::NotFound)));
    });
  }
}

std::string UnsentWords(const std::string& playerId) {
  std::map<std::string, std::string> words;  // the latest text for each note or name
  for (const auto& change : network::Outbox::instance()->AllOf(playerId)) {
    if (change->verb() == framework::Method::Delete) {
      words.erase(change->thing);
    } else if (!change->body.empty()) {
      words[change->thing] = WordsOf(*change);
    }
  }
  std::string all;
  const auto add = [&](const std::string& text) {
    all += (all.empty() || text.empty() ? "" : "\n\n") + text;
  };
  for (const auto& [thing, text] : words) add(text);
  for (const NoteDraftRef& draft : NoteDraft::LeftBy(playerId)) add(draft->words());
  return all;
}

ui::RequestLock::Parameter NoticeOfNote(const std::string& title) {
  return {.done = "LOG_LATE_NOTE", .refused = "LOG_LATE_NOTE_REFUSED", .subject = NameOf(title)};
}

namespace {

void WriteNote(const field::Map& map, const state::GameWork& work, const NoteDraftRef& draft,
               const std::shared_ptr<void>& hold, const NoteOutcome& then) {
  NoteEditWindow::Show(
      draft, [=, &map, &work] { SaveNote(map, work, *draft, hold, then.onSaved); },
      [=, &map, &work] {
        Delete(map, work, draft->before, hold, then);
        draft->Forget();
      },
      [hold] {});
}

// Asks which text to continue with, because the note was changed after the draft was begun. The back key
// chooses neither, and the question comes again the next time.
void AskForWords(const NoteDraft& left, std::function<void()> takeThem, std::function<void()> dropThem) {
  MessageBox::Parameter parameter = MessageBox::kDefault;
  parameter.textIdYes = "NOTE_LEFT_TAKE";
  parameter.textIdNo = "NOTE_LEFT_DROP";
  parameter.mayWait = true;
  MessageBox::ShowYesNo(
      ui::TextTag::ReplaceValue(ClientText("NOTE_LEFT_MESSAGE"), ui::TextTag::Literal(left.words())),
      ClientText("NOTE_LEFT_TITLE"), std::move(takeThem), std::move(dropThem), parameter);
}

}  // namespace

// Lets the player change or delete a note. If the note is already being deleted, only waits until it is gone.
void EditNote(const field::Map& map, const state::GameWork& work, const field::NoteWork& note,
              const std::shared_ptr<void>& hold, NoteOutcome then) {
  if (MyNotes::IsBeingDeleted(note.id)) {
    const ui::RequestLock request(hold);
    return network::Outbox::instance()->WhenSettled(MyNotes::ThingOf(note.id),
                                                    request.Answer(then.onDeleted));
  }
  const auto newest = NewestOf(map, std::make_shared<field::NoteWork>(note));
  const auto draft = NoteDraft::BeginChangeOf(newest->WithLastWord().GetNoteEdit());
  const auto write = [=, &map, &work](const NoteDraftRef& words) { WriteNote(map, work, words, hold, then); };
  const auto left = draft->FindLeft();
  if (left == nullptr || !left->isOvertaken) return write(left ? left : draft);
  AskForWords(
      *left, [=] { write(left); },
      [=] {
        left->Forget();
        write(draft);
      });
}

void ShowNoteError(MyNotes::EditError error, std::shared_ptr<void> hold) {
  MessageBox::Show(ClientText(MessageOf(error)), ClientText("NOTE_EDIT_ERROR_TITLE"),
                   [hold = std::move(hold)] {});
}

}  // namespace screens
