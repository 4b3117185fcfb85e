#include "screens/note_list/note_list_screen.h"

#include "screens/destinations/home.h"
#include "screens/destinations/note_list.h"
#include "screens/kit/screen_template.h"
#include "screens/notes/note_window.h"
#include "state/game/game.h"
#include "ui/dialogs/client_text.h"
#include "ui/widgets/sound_setting.h"

namespace screens {

using framework::WhileAlive;

namespace {

using Sort = network::services::MyNotes::Sort;

struct Source : app::IPaging<std::vector<NoteWorkRef>, Sort, std::monostate> {
  void GetPaging(int limit, int offset, OnFinish onFinish) override {
    std::make_shared<network::services::MyNotes>()->GetPaging(
        sort,
        [onFinish](const std::vector<network::records::Note>& notes, int totalCount) {
          std::vector<NoteWorkRef> works;
          for (const auto& note : notes) {
            works.push_back(std::make_shared<field::NoteWork>());
            works.back()->Setup(note);
          }
          onFinish(&works, totalCount);
        },
        limit, offset);
  }
};

}  // namespace

// ---- The list

NoteListScreen::NoteListScreen(state::Game& game, const field::Map& map)
    : Screen(game, map), notes_(*this, m_List, std::make_shared<Source>()) {}

void NoteListScreen::Bootstrap(std::any&, bool) {
  notes_.Begin({.sort = Sort::UserDateDesc, .emptyTextId = "HOME_NOTE_EMPTY"});
}

void NoteListScreen::SetUp() {
  const auto fill = [this](NoteRow& row, const NoteWorkRef* note) {
    row.onClick = [this](const NoteWorkRef& note) { Read(note); };
    row.onEdit = [this](const NoteWorkRef& note) { Edit(note); };
    row.Setup(note != nullptr ? *note : nullptr);
  };
  notes_.Show<NoteRow>(fill, [this] {
    static constexpr const char* kSorts[] = {"NOTE_LIST_SORT_TITLE", "NOTE_LIST_SORT_LOCATION",
                                             "NOTE_LIST_SORT_USER_DATE_DESC", "NOTE_LIST_SORT_UPDATED_DESC"};
    m_TextSort->SetText(ui::ClientText(kSorts[static_cast<int>(notes_.question().sort)]));
  });
}

void NoteListScreen::ShowState() { m_List->Refresh(); }

void NoteListScreen::OnClickSort() {
  using enum network::services::MyNotes::Sort;
  auto question = notes_.question();
  question.sort = question.sort == UserDateDesc ? Location : question.sort == Location ? Title : UserDateDesc;
  notes_.Change(question);
}

// ---- One note

void NoteListScreen::Read(const NoteWorkRef& note) {
  const auto showOnMap = [this, note] {
    Back<Home>([&](Home& home) {
      home.fieldMode = FieldMode::Note;
      home.noteMenuMode = NoteMenuMode::DetailNoteFromList;
      home.note = note;
    });
  };
  NoteWindow::Show(NoteWindow::Mode::ListView, NewestOf(map, note)->WithLastWord(),
                   WhileAlive(*this, showOnMap), WhileAlive(*this, [this, note] { Edit(note); }), nullptr);
}

void NoteListScreen::Edit(const NoteWorkRef& note) {
  EditNote(map, game.work, *note, Hold(), {.onSaved = [](const auto&) {}, .onDeleted = [] {}});
}

void NoteListScreen::OnClickBack() {
  Back<Home>([](Home& home) { home.fieldMode = FieldMode::Normal; });
}

void AddNoteListScreen(state::Game& game, const field::Map& map) {
  namespace theme = ui::theme;
  AddScreen<NoteListScreen>(
      game, map, {.name = NoteList::kName, .showsField = true},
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
        sort.button.object().Add<ui::ButtonClickSound>();
        screen.m_TextSort = sort.label;
      });
}

}  // namespace screens
