#include "tests/ui/dialogs/dialog_world.h"
#include "ui/dialogs/auto_close_message_box.h"
#include "ui/dialogs/ban_window.h"
#include "ui/dialogs/error_window.h"
#include "ui/dialogs/maintenance_window.h"
#include "ui/dialogs/message_box.h"
#include "ui/dialogs/network_error_window.h"
#include "ui/dialogs/speed_alert_window.h"

namespace App::UI {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

// A way to end a window: by one of its buttons, or by the back key.
struct Way {
  const char* name;
  std::function<void(std::function<void()> answer, std::function<void()> other)> show;
  const char* button;
  bool readyAtOnce = false;  // its buttons can be pressed while it opens
};
void PrintTo(const Way& w, std::ostream* out) { *out << w.name; }
constexpr const char* kBack = "";
const std::string kWords = "きょうは、となりの町まで歩きました。";

const Way kWays[] = {
    {"MessageBoxClose", [](auto a, auto) { MessageBox::Show(kWords, "a", a); }, "OK"},
    {"MessageBoxCloseByBack", [](auto a, auto) { MessageBox::Show(kWords, "a", a); }, kBack},
    {"MessageBoxYes", [](auto a, auto b) { MessageBox::ShowYesNo(kWords, "a", a, b); }, "はい"},
    {"MessageBoxNo", [](auto a, auto b) { MessageBox::ShowYesNo(kWords, "a", b, a); }, "いいえ"},
    {"MessageBoxNoByBack", [](auto a, auto b) { MessageBox::ShowYesNo(kWords, "a", b, a); }, kBack},
    {"NetworkError",
     [](auto a, auto) { NetworkErrorWindow::Show("10500", NetworkErrorWindow::WindowType::Retry, a); },
     "もう一度試す"},
    {"ErrorOK", [](auto a, auto) { ErrorWindow::Show(kWords, "a", "b", a); }, "OK", true},
    {"ErrorYes", [](auto a, auto b) { ErrorWindow::Show(kWords, "a", "b", a, b); }, "はい", true},
    {"ErrorNo", [](auto a, auto b) { ErrorWindow::Show(kWords, "a", "b", b, a); }, "いいえ", true},
    {"InputYes",
     [](auto a, auto b) {
       InputMessageBox::Show(
           kWords, "a", [a](const auto&) { a(); }, b);
     },
     "はい", true},
    {"InputNo",
     [](auto a, auto b) {
       InputMessageBox::Show(
           kWords, "a", [b](const auto&) { b(); }, a);
     },
     "いいえ", true},
    {"Maintenance", [](auto a, auto) { MaintenanceWindow::Show(kWords, a, nullptr); }, "タイトルへ戻る",
     true},
    {"BanWarning", [](auto a, auto) { BanWindow::Show(kWords, BanWindow::WindowType::Warning, a); },
     "確認しました", true},
    {"Ban", [](auto a, auto) { BanWindow::Show(kWords, BanWindow::WindowType::Ban, a); }, "タイトルへ戻る",
     true},
    {"SpeedAlert", [](auto a, auto) { EXPECT_TRUE(SpeedAlertWindow::Show(a)); }, "OK"},
    {"SpeedAlertByBack", [](auto a, auto) { EXPECT_TRUE(SpeedAlertWindow::Show(a)); }, kBack},
};

class EveryWindow : public DialogWorld, public testing::WithParamInterface<Way> {
 protected:
  void Show() { GetParam().show(Note("answer"), Note("other")); }
  void Press() {
    if (GetParam().button == kBack) return void(PressBack());
    const auto buttons = Buttons();
    const auto button = buttons.find(GetParam().button);
    ASSERT_NE(button, buttons.end());
    button->second->Click();
  }
  void ExpectNothingLeft() {
    EXPECT_THAT(Windows(), IsEmpty());
    EXPECT_FALSE(PressBack());
    EXPECT_FALSE(backKey.isLocked());
  }
};

TEST_P(EveryWindow, EndsWithOneAnswer) {
  for (int round = 0; round < 2; ++round) {
    calls.clear();
    Show();
    ASSERT_THAT(Windows(), SizeIs(1));
    Frames(1);
    EXPECT_EQ(Buttons().empty(), !GetParam().readyAtOnce);
    Settle();
    EXPECT_FALSE(backKey.isLocked());
    Press();
    EXPECT_THAT(calls, ElementsAre("answer")) << "at the decision";
    for (const auto& [label, button] : Buttons()) button->Click();
    PressBack();
    Settle();
    EXPECT_THAT(calls, ElementsAre("answer"));
    ExpectNothingLeft();
  }
}

TEST_P(EveryWindow, ClosesThoughItsAnswerFails) {
  GetParam().show([] { throw std::runtime_error("answer fails"); }, nullptr);
  Settle();
  ExpectError expected("answer fails");
  Press();
  Settle();
  ExpectNothingLeft();
}

// As a reset of the game does it.
TEST_P(EveryWindow, LeavesNothingWhenTakenAwayWhileItMoves) {
  for (int frames : {0, 2, 20}) {
    Show();
    Frames(frames);
    if (frames == 20) Press();
    for (auto* window : Windows()) Destroy(*window);
    Settle();
    ExpectNothingLeft();
  }
  EXPECT_THAT(calls, ElementsAre("answer"));
}

INSTANTIATE_TEST_SUITE_P(, EveryWindow, testing::ValuesIn(kWays));

}  // namespace
}  // namespace App::UI
