/*
 * Gives the EveryWindow suite the two ways out of the credit window, its button and the back key,
 * over tables loaded from the real master data folder.
 */
#include "tests/ui/dialogs/every_window.h"
#include "masterdata/store/folder_source.h"
#include "screens/option_setting/credit_window.h"
#include "tests/masterdata/store/add_database.h"

namespace ui {
namespace {

using screens::CreditWindow;

const bool kWorld = (
    addWorld =
        [] {
          // Static, so that it is still there after this function has returned.
          static masterdata::FolderSource folder(MASTERDATA_FOLDER);
          masterdata::Database& tables = AddDatabase({folder, folder, nullptr});
          tables.LoadMasterData();
          screens::AddCreditWindow(tables);
        },
    true);

const Way kWays[] = {
    {"Credit", [](auto a, auto) { CreditWindow::Show(a); }, "OK"},
    {"CreditByBack", [](auto a, auto) { CreditWindow::Show(a); }, kBack},
};
INSTANTIATE_TEST_SUITE_P(, EveryWindow, testing::ValuesIn(kWays));

}  // namespace
}  // namespace ui
