#include "app/purchases/test_purse.h"
#include "devtools/gallery/exhibits.h"
#include "devtools/gallery/stage.h"
#include "screens/account/taking_over_account.h"
#include "screens/notes/note_editor.h"
#include "screens/notes/note_window.h"
#include "screens/notes/refused_words_window.h"
#include "screens/option_setting/credit_window.h"
#include "ui/dialogs/link_message_box.h"
#include "ui/field_dialogs/field_messages.h"
#include "ui/pickers/date_time_windows.h"

namespace devtools {

using namespace screens;
using namespace ui;

namespace {

constexpr const char* kPicture = "docs/town.png";

std::string Place() { return Say("みどり町 ひがし", "Midori, east"); }
std::string NoteTitle() { return Say("橋の上の猫", "The cat on the bridge"); }
std::string Story() {
  return Say("朝の橋に、いつもの猫がいました。\n川の向こうの桜は、もうすぐ満開です。",
             "The cat was on the bridge again this morning.\nThe cherry trees across the river are nearly in "
             "bloom.");
}

void ReadNote() {
  field::NoteWork note;
  note.title = NoteTitle();
  note.description = Story();
  note.viewName = Place();
  note.userDate = kSampleTime;
  NoteWindow::Show(NoteWindow::Mode::ListView, note, nullptr, nullptr, nullptr);
}

void WriteNote(bool isEmpty) {
  const auto draft = std::make_shared<NoteDraft>();
  draft->note._viewName = Place();
  draft->note.userDate = kSampleTime;
  if (!isEmpty) {
    draft->note.title = NoteTitle();
    draft->note.description = Story();
    const auto made = NotePicture::Make(kPicture);
    if (const auto* picture = std::get_if<NotePicture>(&made)) draft->picture = *picture;
  }
  NoteInputWindow::Show(draft, nullptr, nullptr);
}

void EditNote() {
  const auto draft = std::make_shared<NoteDraft>();
  draft->note.title = NoteTitle();
  draft->note.description = Story();
  draft->note.userDate = kSampleTime;
  draft->note._viewName = Place();
  NoteEditWindow::Show(draft, nullptr, nullptr, nullptr);
}

void Pay() {
  engine::StoreProduct product;
  product.title = Say("あゆみ石 120個", "120 walk stones");
  product.priceText = "￥160";
  app::TestPurse::Show(product, nullptr);
}

Exhibit LinkBox(const char* name, LinkMessageBox::WindowType size) {
  return {name, [size] {
            LinkMessageBox::Show(Story(), NoteTitle(), LinkMessageBox::Parameter{.windowSize = size});
          }};
}

}  // namespace

std::vector<Exhibit> WindowsInUse() {
  using Size = LinkMessageBox::WindowType;
  using Bonus = SelectBlockBonusCautionDialog;
  const framework::DateTime date = framework::TimeManager::UnixTimeToDate(kSampleTime);
  return {
      {"NoteWindow", ReadNote},
      {"NoteInputWindow", [] { WriteNote(false); }},
      {"NoteInputWindow empty", [] { WriteNote(true); }},
      {"NoteEditWindow", EditNote},
      {"RefusedWordsWindow",
       [] {
         RefusedWordsWindow::Show(Say("別のフォルダーで、あとから変更されています。",
                                      "It has been changed in another folder since."),
                                  WordsOfNote(NoteTitle(), Story()), nullptr);
       }},
      {"DateWindow", [date] { DateWindow::Show(date, nullptr); }},
      {"TimeWindow", [date] { TimeWindow::Show(date, nullptr); }},
      {"CreditWindow", [] { CreditWindow::Show(); }},
      {"TakingOverAccount", [] { TakingOverAccount::Execute(nullptr, nullptr); }},
      {"RangePaintCautionDialog",
       [] { RangePaintCautionDialog::Show(RangePaintCautionDialog::Mode::NoVisit, nullptr); }},
      {"TutorialGuideMessageDialog",
       [] { TutorialGuideMessageDialog::Show(state::TutorialGuideKind::RemoteMode, nullptr); }},
      {"RemoteLimitCautionDialog", [] { RemoteLimitCautionDialog::Show(100, nullptr, nullptr); }},
      {"SelectBlockBonusCautionDialog", [] { Bonus::Show(Bonus::Mode::WalkStone, 30, nullptr, nullptr); }},
      {"TestPurse", Pay},
      LinkBox("LinkMessageBox", Size::Medium),
      LinkBox("LinkMessageBoxL", Size::Large),
      LinkBox("LinkMessageBoxXL", Size::XLarge),
  };
}

}  // namespace devtools
