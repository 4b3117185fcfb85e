#include "tests/ui/dialogs/every_window.h"
#include "screens/account/taking_over_account.h"
#include "tests/masterdata/store/fake_source.h"
#include "tests/state/game/add_game.h"

namespace ui {
namespace {

using screens::TakingOverAccount;

const bool kWorld = (
    addWorld =
        [] {
          static FakeSource tables;
          screens::AddAccountTemplates(AddGame({tables, tables, nullptr}));
        },
    true);

const Way kWays[] = {
    {"TakingOverAccountCancel", [](auto a, auto b) { TakingOverAccount::Execute(b, a); }, "キャンセル"},
    {"TakingOverAccountCancelByBack", [](auto a, auto b) { TakingOverAccount::Execute(b, a); }, kBack},
};
INSTANTIATE_TEST_SUITE_P(, EveryWindow, testing::ValuesIn(kWays));

struct Transfer : DialogWorld {
  Transfer() { addWorld(); }
  engine::InputField& OpenAndFindCode() {
    TakingOverAccount::Execute(nullptr, nullptr);
    Settle();
    return *Windows().back()->Get<TakingOverAccount>()->m_InputRecoveryCode;
  }
};

TEST_F(Transfer, KeepsWhatWasTypedForTheNextTime) {
  OpenAndFindCode().Set("half of a co");
  PressBack();
  Settle();
  EXPECT_EQ(OpenAndFindCode().text(), "half of a co");
}

}  // namespace
}  // namespace ui
