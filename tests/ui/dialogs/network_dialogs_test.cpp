#include "ui/dialogs/network_dialogs.h"

#include "tests/ui/dialogs/dialog_world.h"

namespace ui {
namespace {

using network::NetworkWindow;
using Type = NetworkWindow::Type;

TEST_F(DialogWorld, EveryNetworkDialogHasAWindowWithAButtonThatWorks) {
  const std::pair<Type, const char*> dialogs[] = {
      {Type::Error, "タイトルへ戻る"},          {Type::Retry, "もう一度試す"},
      {Type::Warning, "確認しました"},          {Type::Ban, "タイトルへ戻る"},
      {Type::Maintenance, "タイトルへ戻る"},    {Type::AppVersion, "OK"},
      {Type::RefreshSession, "タイトルへ戻る"}, {Type::ServerUpgraded, "タイトルへ戻る"}};
  ASSERT_EQ(std::size(dialogs), static_cast<std::size_t>(Type::Max) - 1);
  for (const auto& [type, button] : dialogs) {
    SCOPED_TRACE(static_cast<int>(type));
    calls.clear();
    ShowNetworkDialog({type, "サーバーから", ""}, Note("closed"));
    EXPECT_TRUE(Shows("サーバーから"));
    Settle();
    ASSERT_TRUE(Buttons().contains(button));
    Buttons().at(button)->Click();
    EXPECT_THAT(calls, testing::ElementsAre("closed"));
    Settle();
    EXPECT_THAT(Windows(), testing::IsEmpty());

    // The callback resets the game, which clears the dialogs while this one is still closing.
    ShowNetworkDialog({type, "サーバーから", ""}, ClearNetworkDialogs);
    Settle();
    Buttons().at(button)->Click();
    EXPECT_THAT(Windows(), testing::IsEmpty());
    Settle();
    EXPECT_FALSE(backKey.isLocked());
  }
}

}  // namespace
}  // namespace ui
