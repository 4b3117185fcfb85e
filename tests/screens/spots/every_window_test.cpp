#include "tests/ui/dialogs/every_window.h"

#include "screens/spots/checkin_code_dialog.h"

namespace ui {
namespace {

using screens::CheckinCodeDialog;

const bool kWorld = (addWorld = [] { screens::AddCheckinCodeDialog(); }, true);

void Enter(std::function<void()> onCheckin) {
  CheckinCodeDialog::Show("Abc123", std::move(onCheckin));
  auto& window = *UIRoot::FindRoot("Root System")->children().back()->Get<CheckinCodeDialog>();
  window.m_InputFieldCheckinCode->Set("Abc123");
}

const Way kWays[] = {
    {.name = "CheckinCode", .show = [](auto a, auto) { Enter(a); }, .button = "チェックイン"},
    {.name = "CheckinCodeByBack", .show = [](auto, auto b) { Enter(b); }, .button = kBack, .isSilent = true},
};
INSTANTIATE_TEST_SUITE_P(, EveryWindow, testing::ValuesIn(kWays));

}  // namespace
}  // namespace ui
