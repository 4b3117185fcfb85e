/*
 * Opens the note windows and leaves them by their buttons or by the back key. The table feeds the
 * shared EveryWindow suite, with Read, Write and Edit putting the callbacks into the order in
 * which each window takes them. The tests below it use DialogWorld directly and call addWorld
 * themselves before they show a window, to check sounds, a window that ignores the back key, and
 * text with tags in it.
 */
#include "tests/ui/dialogs/every_window.h"

#include "framework/clock/time_manager.h"
#include "screens/notes/note_editor.h"
#include "screens/notes/note_window.h"
#include "screens/notes/refused_words_window.h"

namespace ui {
namespace {

using screens::NoteEditWindow;
using screens::NoteInputWindow;
using screens::NoteWindow;

// The initialiser is there for its side effect: it stores the function in addWorld, and the comma
// makes the constant true. The clock and the windows are created later, when addWorld is called.
const bool kWorld = (
    addWorld =
        [] {
          engine::Object::Create("clock").Add<framework::TimeManager>();
          screens::AddNoteWindows();
        },
    true);

using Call = std::function<void()>;
void Read(Call map, Call edit, Call cancel) {
  field::NoteWork note;
  note.title = kWords;
  NoteWindow::Show(NoteWindow::Mode::ListView, note, std::move(map), std::move(edit), std::move(cancel));
}
void Write(Call yes, Call no) {
  NoteInputWindow::Show(std::make_shared<screens::NoteDraft>(), std::move(yes), std::move(no));
}
void Edit(Call save, Call remove, Call cancel) {
  const auto draft = std::make_shared<screens::NoteDraft>();
  // Both copies get the same date, so the draft doesn't differ from the note in this field.
  draft->note.userDate = draft->before.userDate = 1'700'000'000;
  NoteEditWindow::Show(draft, std::move(save), std::move(remove), std::move(cancel));
}

// In each row a stands in the place of the callback that belongs to the button, and b in the other
// places. For "NoteEdit", Read(b, a, b) puts a second, which is edit.
const Way kWays[] = {
    {"NoteClose", [](auto a, auto b) { Read(b, b, a); }, "OK"},
    {"NoteCloseByBack", [](auto a, auto b) { Read(b, b, a); }, kBack},
    {"NoteEdit", [](auto a, auto b) { Read(b, a, b); }, "編集する"},
    {"NoteOnMap", [](auto a, auto b) { Read(a, b, b); }, "地図で見る"},
    {"NoteInputYes", [](auto a, auto b) { Write(a, b); }, "保存する", false, "保存する"},
    {"NoteInputNo", [](auto a, auto b) { Write(b, a); }, "戻る"},
    {"NoteInputNoByBack", [](auto a, auto b) { Write(b, a); }, kBack},
    {"RefusedWordsRead", [](auto a, auto) { screens::RefusedWordsWindow::Show("", kWords, a); }, "OK"},
    {"NoteEditSave", [](auto a, auto b) { Edit(a, b, b); }, "保存する"},
    {"NoteEditDelete", [](auto a, auto b) { Edit(b, a, b); }, "削除する", false, "削除する"},
    {"NoteEditCancel", [](auto a, auto b) { Edit(b, b, a); }, "戻る"},
    {"NoteEditCancelByBack", [](auto a, auto b) { Edit(b, b, a); }, kBack},
};
INSTANTIATE_TEST_SUITE_P(, EveryWindow, testing::ValuesIn(kWays));

TEST_F(DialogWorld, NotesAreHeardComingAndGoing) {
  addWorld();
  const std::pair<const char*, const char*> ways[] = {{"OK", "SE_MENU_CLOSE"},
                                                      {kBack, "SE_MENU_CLOSE"},
                                                      {"編集する", "SE_DECIDE"},
                                                      {"地図で見る", "SE_DECIDE_2"}};
  for (const auto& [button, sound] : ways) {
    sounds.clear();
    // Without callbacks the buttons still have to close the window and make their sound.
    Read(nullptr, nullptr, nullptr);
    EXPECT_THAT(sounds, testing::ElementsAre("SE_MENU_OPEN"));
    Settle();
    sounds.clear();
    // Compares pointers, not letters. It works because the table above holds kBack itself.
    if (button == kBack) {
      PressBack();
    } else {
      Buttons()[button]->Click();
    }
    EXPECT_THAT(sounds, testing::ElementsAre(sound)) << button;
    Settle();
  }
}

// The back key neither closes this window nor calls its callback.
TEST_F(DialogWorld, ARefusedTextWaitsForItsButton) {
  addWorld();
  screens::RefusedWordsWindow::Show("", kWords, Note("read"));
  Settle();
  PressBack();
  Settle();
  EXPECT_THAT(calls, testing::IsEmpty());
  EXPECT_THAT(Windows(), testing::SizeIs(1));
}

// What the player has written never counts as mark-up.
TEST_F(DialogWorld, ANoteIsReadAsItWasWritten) {
  addWorld();
  field::NoteWork note;
  note.title = note.description = "<b>o</b>";
  NoteWindow::Show(NoteWindow::Mode::View, note, nullptr, nullptr, nullptr);
  const auto& window = *Windows()[0]->Get<NoteWindow>();
  for (const engine::Text* text : {&*window.m_TextTitle, &*window.m_TextMessage})
    EXPECT_FALSE(text->richText());
}

}  // namespace
}  // namespace ui
