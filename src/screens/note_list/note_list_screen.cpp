#include "screens/note_list/note_list_screen.h"

#include "screens/home/parameters/home_parameters.h"
#include "screens/kit/screen_template.h"
#include "screens/notes/note_window.h"
#include "state/game/game.h"
#include "ui/dialogs/client_text.h"
#include "ui/widgets/sound_setting.h"

namespace screens {

using framework::WhileAlive;
using ui::SoundSetting;

// ---- The notes

void NoteListScreen::Source::GetPaging(int limit, int offset, OnFinish onFinish) {
  std::make_shared<network::services::MyNotes>()->GetPaging(
      sort, [onFinish](const Notes& notes, int totalCount) { onFinish(&notes, totalCount); }, limit, offset);
}

void NoteListScreen::Bootstrap(const framework::Parameters&, bool) {
  Load([this] { m_IsLoaded = true; });
}

void NoteListScreen::Load(std::function<void()> then) {
  constexpr int kPageSize = 30;
  m_Pages.Initialize(kPageSize, 1, [this, then = std::move(then)](const Notes* notes, int totalCount) {
    m_Notes.assign(totalCount, nullptr);
    Put(*notes, 0);
    then();
  });
}

void NoteListScreen::Reload() {
  Load(Request().Answer([this] {
    m_List->m_ScrollRect->SetNormalizedPosition(1, 1);
    ShowList();
  }));
}

void NoteListScreen::Put(const Notes& notes, int offset) {
  for (std::size_t i = 0; i < notes.size() && offset + i < m_Notes.size(); ++i) {
    m_Notes[offset + i] = std::make_shared<field::NoteWork>();
    m_Notes[offset + i]->Setup(notes[i]);
  }
}

// ---- The list

void NoteListScreen::SetUp() {
  m_List->Show<NoteRow>(0, [this](NoteRow& row, int index) { FillRow(row, index); });
  ShowList();
}

void NoteListScreen::ShowList() {
  static constexpr const char* kSorts[] = {"NOTE_LIST_SORT_TITLE", "NOTE_LIST_SORT_LOCATION",
                                           "NOTE_LIST_SORT_USER_DATE_DESC", "NOTE_LIST_SORT_UPDATED_DESC"};
  m_TextSort->SetText(ui::ClientText(kSorts[static_cast<int>(m_Source->sort)]));
  m_List->SetCount(static_cast<int>(m_Notes.size()));
}

void NoteListScreen::FillRow(NoteRow& row, int index) {
  m_Pages.PagingAt(index, [this](const Notes* notes, const app::PagingData& place) {
    if (notes == nullptr) return;
    // With a note more or less, the others have moved.
    if (place.totalCount != static_cast<int>(m_Notes.size())) return Load([this] { ShowList(); });
    Put(*notes, place.offset);
    m_List->Refresh();
  });
  row.onClick = [this](const NoteWorkRef& note) { Read(note); };
  row.onEdit = [this](const NoteWorkRef& note) { Edit(note); };
  row.Setup(m_Notes[index]);
}

void NoteListScreen::OnClickSort() {
  using enum Sort;
  m_Source->sort = m_Source->sort == UserDateDesc ? Location
                   : m_Source->sort == Location   ? Title
                                                  : UserDateDesc;
  Reload();
}

// ---- One note

void NoteListScreen::Read(const NoteWorkRef& note) {
  SoundSetting::PlaySound(SoundSetting::Type::Decide);
  const auto showOnMap = [this, note] {
    Back({{kFieldMode, FieldMode::Note}, {kNoteMenuMode, NoteMenuMode::DetailNoteFromList}, {kNote, note}});
  };
  NoteWindow::Show(NoteWindow::Mode::ListView, *note, WhileAlive(*this, showOnMap),
                   WhileAlive(*this, [this, note] { Edit(note); }), nullptr);
}

void NoteListScreen::Edit(const NoteWorkRef& note) {
  EditNote(m_Game.work, *note, Hold(),
           {.onSaved = WhileAlive(*this, [this](const auto&) { Reload(); }),
            .onDeleted = WhileAlive(*this, [this] { Reload(); })});
}

void NoteListScreen::OnClickBack() { Back({{kFieldMode, FieldMode::Normal}, {kNote, NoteRef()}}); }

void AddNoteListScreen(state::Game& game) {
  namespace theme = ui::theme;
  AddScreen<NoteListScreen>(
      game, {.name = "NoteList", .showsField = true},
      {.titleId = "NOTE_LIST_TITLE", .help = app::HelpDesk::Placement::NoteList},
      [](NoteListScreen& screen, engine::Object& room) {
        constexpr float kDeskHeight = theme::kButtonHeight + 2 * theme::kGap;
        static constexpr NoteRowLook kRow;
        engine::Object& listRoom = engine::Object::Create("ListRoom", &room);
        RectOf(listRoom).Fill(0, kDeskHeight, 0, theme::kGap);
        screen.m_List = ui::AddList(listRoom, {.rowHeight = kRow.height, .emptyTextId = "HOME_NOTE_EMPTY"},
                                    [](engine::Object& row) { BuildNoteRow(row, kRow); });
        const auto sort = theme::AddButton(room, "ButtonSort", "");
        sort.rect.Place({.5f, 0}, {0, kDeskHeight / 2}, {theme::kColumnWidth, theme::kButtonHeight});
        sort.button.onClick.AddFixed([&screen] { screen.OnClickSort(); });
        screen.m_TextSort = sort.label;
      });
}

}  // namespace screens
