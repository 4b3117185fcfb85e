#include "tests/ui/dialogs/every_window.h"

#include "ui/pickers/date_time_windows.h"
#include "ui/pickers/picture_window.h"
#include "ui/pickers/templates.h"

namespace ui {
namespace {

const bool kWorld = (
    addWorld =
        [] {
          AddDateTimeWindows();
          AddPictureWindow();
        },
    true);

using namespace std::chrono;
constexpr framework::DateTime kDate = local_days(2024y / 2 / 29) + 9h;

const Way kWays[] = {
    {.name = "Date",
     .show = [](auto a, auto) { DateWindow::Show(kDate, [a](auto) { a(); }); },
     .button = "15"},
    {.name = "DateBack",
     .show = [](auto, auto b) { DateWindow::Show(kDate, [b](auto) { b(); }); },
     .button = kBack,
     .isSilent = true},
    {.name = "Time",
     .show = [](auto a, auto) { TimeWindow::Show(kDate, [a](auto) { a(); }); },
     .button = "OK"},
    {.name = "TimeBack",
     .show = [](auto, auto b) { TimeWindow::Show(kDate, [b](auto) { b(); }); },
     .button = "戻る",
     .isSilent = true},
    {.name = "PictureBack",
     .show = [](auto, auto b) { PictureWindow::Show([b](const auto&) { b(); }); },
     .button = "戻る",
     .isSilent = true},
};
INSTANTIATE_TEST_SUITE_P(, EveryWindow, testing::ValuesIn(kWays));

}  // namespace
}  // namespace ui
