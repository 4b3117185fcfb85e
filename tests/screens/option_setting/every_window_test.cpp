#include "tests/ui/dialogs/every_window.h"
#include "masterdata/store/database.h"
#include "masterdata/store/folder_source.h"
#include "screens/option_setting/credit_window.h"

namespace App::UI {
namespace {

using Sequence::CreditWindow;

const bool kWorld = (
    addWorld =
        [] {
          static Data::FolderSource tables(MASTERDATA_FOLDER);
          if (Data::Database::instance() == nullptr) Data::Database::Create({tables, tables, nullptr});
          Data::Database::instance()->LoadMasterData();
          Sequence::AddCreditWindow();
        },
    true);

const Way kWays[] = {
    {"Credit", [](auto a, auto) { CreditWindow::Show(a); }, "OK"},
    {"CreditByBack", [](auto a, auto) { CreditWindow::Show(a); }, kBack},
};
INSTANTIATE_TEST_SUITE_P(, EveryWindow, testing::ValuesIn(kWays));

}  // namespace
}  // namespace App::UI
