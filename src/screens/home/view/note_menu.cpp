#include "screens/home/view/note_menu.h"

#include "engine/canvas/selectable.h"
#include "engine/canvas/text.h"
#include "field/entities/works/note_work.h"
#include "framework/text/numbers.h"
#include "network/services/notes.h"
#include "screens/home/view/main_menu.h"
#include "state/game/session/notes.h"

namespace screens {

using field::NoteWork;

void NoteMenu::ShowPage(NoteMenuMode mode) {
  mode_ = mode;
  const bool isNew = mode == NoteMenuMode::NewNote, isPut = mode == NoteMenuMode::PutNote;
  m_NewNoteBase->SetActive(isNew);
  m_PutNoteBase->SetActive(isPut);
  m_PutTargetBase->SetActive(isPut);
  m_DetailNoteBase->SetActive(!isNew && !isPut);
}

NoteRef NoteMenu::openNote() const { return m_DetailNoteBase->activeInHierarchy() ? note_ : nullptr; }

void NoteMenu::OnUpdate() {
  if (mode_ == NoteMenuMode::NewNote && changes_ != work_.notes().changes()) ShowNewNote();
}

void NoteMenu::ShowNewNote() {
  ShowPage(NoteMenuMode::NewNote);
  const state::Notes& notes = work_.notes();
  changes_ = notes.changes();
  const bool hasSome = notes.remainCount() > 0;
  m_ButtonPut->object().SetActive(hasSome);
  m_ButtonBuy->object().SetActive(!hasSome);
  m_RemainCountText->SetText("×" + framework::GroupDigits(notes.remainCount()));
  auto last = network::services::MyNotes::OnTheirWay();
  std::ranges::reverse(last);
  const bool isAnyAnswered = notes.recent() && !notes.recent()->empty();
  if (isAnyAnswered) {
    std::ranges::copy_if(*notes.recent(), std::back_inserter(last), [&](const auto& note) {
      return std::ranges::count(last, note.id, &network::records::Note::id) == 0;
    });
  }
  for (std::size_t i = 0; i < m_History.size(); ++i) {
    NoteRef note;
    if (i < last.size()) {
      note = std::make_shared<NoteWork>();
      note->Setup(last[i]);
    }
    m_History[i]->Setup(std::move(note));
  }
  m_NewNoteEmptyBase->SetActive(notes.recent() && last.empty());
  m_ButtonNoteHistory->SetInteractable(isAnyAnswered);
}

void NoteMenu::ShowPutNote() { ShowPage(NoteMenuMode::PutNote); }

void NoteMenu::ShowDetailNote(NoteRef note, NoteMenuMode mode) {
  // A note that is only refreshed stays where the player is reading.
  const bool isOpened = openNote() == nullptr || note_->id != note->id;
  ShowPage(mode);
  note_ = std::move(note);
  m_ButtonDetail->object().SetActive(mode != NoteMenuMode::DetailNoteFromList);
  const NoteWork now = note_->WithLastWord();
  m_TextDate->SetText(NoteWork::GetDateTimeName("NOTE_DATE_TIME_S", now.userDate));
  m_TextViewName->SetText(now.viewName);
  m_TextTitle->SetText(now.GetDisplayTitle());
  m_NoteImage->Set(now.imageId, now.imageUrl);
  m_TextDescription->SetText(now.GetDisplayDescription());
  if (isOpened)
    m_TextDescription->rect().SetAnchoredPosition({m_TextDescription->rect().anchoredPosition().x, 0});
}

}  // namespace screens
