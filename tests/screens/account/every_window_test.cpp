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
};

TEST_F(Transfer, AsksBeforeACodeGoes) {
  TakingOverAccount::Execute(nullptr, Note("left"));
  engine::InputField& code = *Windows().back()->Get<TakingOverAccount>()->m_InputRecoveryCode;
  code.Focus();
  ui.events.Feed(engine::TextEvent{"half of a"});
  for (const char* answer : {"いいえ", "はい"}) {
    EXPECT_THAT(calls, testing::IsEmpty());
    Settle();
    PressBack();
    Settle();
    Buttons().at(answer)->Click();
  }
  EXPECT_THAT(calls, testing::ElementsAre("left"));
}

TEST_F(Transfer, AsksForANameAsItIsKept) {
  TakingOverAccount::Execute(nullptr, nullptr);
  engine::InputField& name = *Windows().back()->Get<TakingOverAccount>()->m_InputPlayerName;
  name.Focus();
  ui.events.Feed(engine::TextEvent{"Taro🏖️"});
  Settle();
  EXPECT_EQ(name.text(), "Taro") << "without any part of the emoji";
}

}  // namespace
}  // namespace ui
