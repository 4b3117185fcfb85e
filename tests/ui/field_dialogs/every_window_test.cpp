#include "tests/ui/dialogs/every_window.h"
#include "masterdata/tables/players.h"
#include "state/game/session/bag.h"
#include "tests/ui/field_dialogs/field_world.h"
#include "ui/field_dialogs/direct_purchase_dialog.h"
#include "ui/field_dialogs/field_messages.h"
#include "ui/field_dialogs/item_box_expansion_dialog.h"
#include "ui/field_dialogs/item_box_window.h"
#include "ui/field_dialogs/purchase_window.h"
#include "ui/field_dialogs/rank_up_dialog.h"
#include "ui/field_dialogs/reward_receive_dialog.h"
#include "ui/field_dialogs/use_walk_stone_dialog.h"
#include "ui/field_dialogs/walking_point_charge_dialog.h"
#include "ui/widgets/hooks.h"

namespace ui {
namespace {

const bool kWorld = (
    addWorld =
        [] {
          AddFieldWorld().work.bag().SetCount(500002000, 1);  // makes the item box larger
          hooks.loadPicture = [](auto, const auto&, auto) {};
        },
    true);

constexpr auto kRangePaint = UseWalkStoneDialog::Mode::RangePaint;
void Use(std::int64_t price, std::function<void()> use, std::function<void()> cancel) {
  UseWalkStoneDialog::Show({.mode = kRangePaint,
                            .requiredWalkStone = price,
                            .onClickUse = std::move(use),
                            .onClickCancel = std::move(cancel)});
}

const state::RewardWork::List kRewards{
    std::make_shared<state::RewardWork>(state::QuestIconKind::WalkStone, 0, 5),
    std::make_shared<state::RewardWork>(state::QuestIconKind::Gold, 0, 1200)};

const masterdata::Skin kCat = [] {
  masterdata::Skin cat;
  cat.nameTextId = 120501;
  return cat;
}();

const Way kWays[] = {
    {"RewardReceive", [](auto a, auto) { RewardReceiveDialog::Show(kRewards, "a", "b", a); }, "OK"},
    {"RewardReceiveByBack", [](auto a, auto) { RewardReceiveDialog::Show(kRewards, "a", "b", a); }, kBack},
    {"ItemBox", [](auto a, auto) { ItemBoxWindow::Show(a); }, "OK"},
    {"ItemBoxByBack", [](auto a, auto) { ItemBoxWindow::Show(a); }, kBack},
    {"ItemBoxExpansion",
     [](auto a, auto) { ItemBoxExpansionDialog::Open({.onFailure = [a](auto) { a(); }}); }, "キャンセル"},
    {"ItemBoxExpansionByBack",
     [](auto a, auto) { ItemBoxExpansionDialog::Open({.onFailure = [a](auto) { a(); }}); }, kBack},
    {"FieldMessage", [](auto a, auto) { FieldMessageDialog::Show(kWords, a); }, "OK"},
    {"FieldMessageByBack", [](auto a, auto) { FieldMessageDialog::Show(kWords, a); }, kBack},
    {"TutorialRemoteMode",
     [](auto a, auto) { TutorialGuideMessageDialog::Show(state::TutorialGuideKind::RemoteMode, a); },
     "遠くを塗る"},
    {"TutorialNormalMode",
     [](auto a, auto) { TutorialGuideMessageDialog::Show(state::TutorialGuideKind::NormalMode, a); },
     "散歩に戻る"},
    {"RangePaintCaution",
     [](auto a, auto) { RangePaintCautionDialog::Show(RangePaintCautionDialog::Mode::NoVisit, a); }, "OK"},
    {"RemoteLimitYes", [](auto a, auto b) { RemoteLimitCautionDialog::Show(100, a, b); }, "はい"},
    {"RemoteLimitNoByBack", [](auto a, auto b) { RemoteLimitCautionDialog::Show(100, b, a); }, kBack},
    {"NewCostumeWear", [](auto a, auto b) { NewCostumeDialog::Show({kCat, true}, a, b); }, "これを着る"},
    {"NewCostumeLaterByBack", [](auto a, auto b) { NewCostumeDialog::Show({kCat, true}, b, a); }, kBack},
    {"SelectBlockBonus",
     [](auto a, auto b) {
       SelectBlockBonusCautionDialog::Show(SelectBlockBonusCautionDialog::Mode::Finish, 30, a, b);
     },
     "終わる"},
    {"UseWalkStone", [](auto a, auto b) { Use(100, a, b); }, "使う"},
    {"UseWalkStoneForFree", [](auto a, auto b) { Use(0, a, b); }, "使う"},
    {"UseWalkStoneCancel", [](auto a, auto b) { Use(100, b, a); }, "キャンセル"},
    {"UseWalkStoneCancelByBack", [](auto a, auto b) { Use(100, b, a); }, kBack},
    {"DirectPurchase", [](auto a, auto b) { DirectPurchaseDialog::Show("a", kWords, "￥160", a, b); },
     "支払いへ"},
    {"DirectPurchaseCancelByBack",
     [](auto a, auto b) { DirectPurchaseDialog::Show("a", kWords, "￥160", b, a); }, kBack},
    {"Purchase", [](auto a, auto) { PurchaseWindow::Show({.name = "a", .price = "￥160", .onClickBuy = a}); },
     "￥160"},
    {"RankUp", [](auto a, auto) { RankUpDialog::Show(998, 999, nullptr, a, nullptr); }, "OK"},
    {"RankUpByBack", [](auto a, auto) { RankUpDialog::Show(998, 999, nullptr, a, nullptr); }, kBack},
    {"WalkingPointCharge",
     [](auto a, auto b) {
       WalkingPointChargeDialog::Show({.maxPoints = 300,
                                       .currentWalkStone = 100,
                                       .requiredWalkStone = 100,
                                       .onClickWalkStone = a,
                                       .onClickClose = b});
     },
     "あゆみ石で回復"},
    {"WalkingPointChargeWithTooFew",
     [](auto a, auto b) {
       WalkingPointChargeDialog::Show({.maxPoints = 300,
                                       .currentWalkStone = 50,
                                       .requiredWalkStone = 100,
                                       .onClickWalkStone = b,
                                       .onClickClose = a});
     },
     "ショップへ"},
};
INSTANTIATE_TEST_SUITE_P(, EveryWindow, testing::ValuesIn(kWays));

}  // namespace
}  // namespace ui
