#include "tests/ui/dialogs/every_window.h"

#include "masterdata/store/folder_source.h"
#include "network/services/game_hooks.h"
#include "state/game/session/bag.h"
#include "tests/state/game/add_game.h"
#include "ui/items/item_detail.h"
#include "ui/widgets/hooks.h"

namespace ui {
namespace {

using state::QuestIconKind;
using state::RewardWork;

constexpr int kCandy = 500001000, kAcorn = 500004000;

const bool kWorld = (
    addWorld =
        [] {
          static masterdata::FolderSource folder(MASTERDATA_FOLDER);
          state::Game& game = AddGame({folder, folder, [] { return 0; }});
          game.work.bag().Fill({{kCandy, 3, false, {}}, {kAcorn, 12, false, {}}});
          LocalizeManager::instance()->m_Tables = game.tables;
          network::services::gameHooks.serverText = [](int id) {
            return LocalizeManager::instance()->GetServerText(id);
          };
          hooks.loadPicture = [](auto, const auto&, auto) {};
          AddItemTemplates(game);
        },
    true);

auto Reward(QuestIconKind kind, int id) {
  return kind == QuestIconKind::Item
             ? std::make_shared<RewardWork>(*LocalizeManager::instance()->m_Tables, id, 1)
             : std::make_shared<RewardWork>(kind, id, 1);
}

const Way kWays[] = {
    {"ItemDetail", [](auto a, auto) { ItemDetail::Show(Reward(QuestIconKind::Item, kAcorn), a); }, "OK"},
    {"ItemDetailByBack", [](auto a, auto) { ItemDetail::Show(Reward(QuestIconKind::WalkStone, 0), a); },
     kBack},
    {"ItemDetailOfSomethingNew",
     [](auto a, auto) { ItemDetail::ShowNew(Reward(QuestIconKind::Item, kCandy), a); }, "OK"},
};
INSTANTIATE_TEST_SUITE_P(, EveryWindow, testing::ValuesIn(kWays));

class ItemDetailTest : public DialogWorld {
 protected:
  ItemDetailTest() { addWorld(); }
};

TEST_F(ItemDetailTest, SaysHowManyThereAreAndWhatUsingOneLeaves) {
  ItemDetail::Show(Reward(QuestIconKind::Item, kCandy));
  Settle();
  EXPECT_TRUE(Shows("持っている数：3（使うと残り2）"));
  EXPECT_TRUE(Shows("サークル ＋10m")) << "what it does";
  EXPECT_TRUE(Buttons().contains("使う"));
  PressBack();
  Settle();
  ItemDetail::Show(Reward(QuestIconKind::Item, kAcorn));
  Settle();
  EXPECT_TRUE(Shows("持っている数：12"));
  EXPECT_FALSE(Buttons().contains("使う")) << "a souvenir";
}

TEST_F(ItemDetailTest, SaysWhatDidNotFit) {
  const auto show = [this](int destroyed) {
    ItemDetail::Show(
        std::make_shared<RewardWork>(*LocalizeManager::instance()->m_Tables, kAcorn, 3, false, destroyed));
    Settle();
    const std::string error = Windows().back()->Get<ItemDetail>()->m_TextError->text();
    PressBack();
    Settle();
    return error;
  };
  EXPECT_NE(show(2), "");
  EXPECT_EQ(show(0), "");
}

TEST_F(ItemDetailTest, ATapBesideTheWindowClosesIt) {
  ItemDetail::Show(Reward(QuestIconKind::WalkStone, 0), Note("closed"));
  const auto tap = [this] {
    ui.events.Feed({.id = 1, .position = {270, 20}, .pressed = true});
    ui.events.Feed({.id = 1, .position = {270, 20}, .pressed = false});
  };
  Frames(2);
  tap();
  EXPECT_THAT(calls, testing::IsEmpty()) << "it was meant for what was there before";
  Settle();
  tap();
  tap();
  EXPECT_THAT(calls, testing::ElementsAre("closed"));
  Settle();
  EXPECT_THAT(Windows(), testing::IsEmpty());
}

}  // namespace
}  // namespace ui
