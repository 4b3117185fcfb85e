#include "tests/ui/dialogs/every_window.h"
#include "ui/dialogs/auto_close_message_box.h"
#include "ui/dialogs/ban_window.h"
#include "ui/dialogs/error_window.h"
#include "ui/dialogs/link_message_box.h"
#include "ui/dialogs/maintenance_window.h"
#include "ui/dialogs/message_box.h"
#include "ui/dialogs/network_error_window.h"
#include "ui/dialogs/speed_alert_window.h"

namespace ui {
namespace {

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
    {"InputYes", [](auto a, auto b) { InputMessageBox::Show(kWords, "a", [a](const auto&) { a(); }, b); },
     "はい", true},
    {"InputNo", [](auto a, auto b) { InputMessageBox::Show(kWords, "a", [b](const auto&) { b(); }, a); },
     "いいえ", true},
    {"Maintenance", [](auto a, auto) { MaintenanceWindow::Show(kWords, a, nullptr); }, "タイトルへ戻る"},
    {"BanWarning", [](auto a, auto) { BanWindow::Show(kWords, BanWindow::WindowType::Warning, a); },
     "確認しました"},
    {"Ban", [](auto a, auto) { BanWindow::Show(kWords, BanWindow::WindowType::Ban, a); }, "タイトルへ戻る"},
    {"LinkMessageBox", [](auto a, auto) { LinkMessageBox::Show(kWords, "a", a); }, "OK"},
    {"LinkMessageBoxYes", [](auto a, auto b) { LinkMessageBox::ShowYesNo(kWords, "a", a, b); }, "はい"},
    {"LinkMessageBoxNoByBack", [](auto a, auto b) { LinkMessageBox::ShowYesNo(kWords, "a", b, a); }, kBack},
    {"SpeedAlert", [](auto a, auto) { SpeedAlertWindow::Show(a); }, "OK"},
    {"SpeedAlertByBack", [](auto a, auto) { SpeedAlertWindow::Show(a); }, kBack},
};

INSTANTIATE_TEST_SUITE_P(, EveryWindow, testing::ValuesIn(kWays));

}  // namespace
}  // namespace ui
