#include "ui/field_dialogs/templates.h"

#include "state/game/game.h"
#include "ui/field_dialogs/direct_purchase_dialog.h"
#include "ui/field_dialogs/field_messages.h"
#include "ui/field_dialogs/item_box_expansion_dialog.h"
#include "ui/field_dialogs/item_box_window.h"
#include "ui/field_dialogs/purchase_window.h"
#include "ui/field_dialogs/rank_up_dialog.h"
#include "ui/field_dialogs/reward_receive_dialog.h"
#include "ui/field_dialogs/use_walk_stone_dialog.h"
#include "ui/field_dialogs/walking_point_charge_dialog.h"

namespace ui {

namespace {

using theme::Icon;
using enum theme::ButtonStyle;

template <class Window>
void AddMessage(Icon icon) {
  AddDialog<Window>({.icon = icon}, [](Window& w, DialogFrame& f) {
    w.m_MessageText = f.AddText();
    f.AddButton("SYSTEM_BUTTON_OK", Primary, [&w] { w.OnClickClose(); });
  });
}

void AddTutorialGuide() {
  AddDialog<TutorialGuideMessageDialog>({.icon = Icon::Brush}, [](auto& w, DialogFrame& f) {
    const auto addButton = [&](const char* textId, const DialogButton& look) {
      return engine::Ref(f.AddButton(textId, look, [&w] { w.OnClickClose(); }).button.object());
    };
    w.m_MessageText = f.AddText();
    w.m_CloseButton = addButton("SYSTEM_BUTTON_OK", Primary);
    w.m_RemoteMode = addButton("REMOTE_MODE_BEGIN", kFurther);
    w.m_NormalMode = addButton("REMOTE_MODE_END", Primary);
  });
}

void AddQuestions() {
  AddDialog<RemoteLimitCautionDialog>({.icon = Icon::Brush}, [](auto& w, DialogFrame& f) {
    w.m_MessageText = f.AddText();
    f.AddButton("SYSTEM_BUTTON_NO", Secondary, [&w] { w.OnClickClose(); });
    f.AddButton("SYSTEM_BUTTON_YES", Primary, [&w] { w.OnClickYes(); });
  });
  AddDialog<NewCostumeDialog>({}, [](auto& w, DialogFrame& f) {
    constexpr float kPicture = 240;
    w.m_Picture = AddGamePicture(f.AddRow("Picture", kPicture), kPicture);
    w.m_MessageText = f.AddText();
    f.AddButton("NEW_COSTUME_LATER", Secondary, [&w] { w.OnClickClose(); });
    f.AddButton("PLAYER_SKIN_WEAR", Primary, [&w] { w.OnClickYes(); });
  });
  AddDialog<SelectBlockBonusCautionDialog>({.icon = Icon::Gift}, [](auto& w, DialogFrame& f) {
    w.m_MessageText = f.AddText();
    w.m_NoButtonText = f.AddButton(nullptr, Secondary, [&w] { w.OnClickClose(); }).label;
    w.m_YesButtonText = f.AddButton(nullptr, Primary, [&w] { w.OnClickYes(); }).label;
  });
}

void AddItemBoxExpansion(state::Game& game) {
  AddDialog<ItemBoxExpansionDialog>(game, {.icon = Icon::Bag}, [](ItemBoxExpansionDialog& w, DialogFrame& f) {
    w.m_TextUsingItem = f.AddText();
    w.m_TextCount = f.AddTitle();
    f.AddButton("SYSTEM_BUTTON_CANCEL", Secondary, [&w] { w.OnClickCancelUseItem(); });
    f.AddButton("WALK_STONE_USE", Primary, [&w] { w.OnClickUseItem(); });
  });
}

void AddWalkStoneDialogs(const state::GameWork& work) {
  AddDialog<UseWalkStoneDialog>(work, {.icon = Icon::Stone}, [](UseWalkStoneDialog& w, DialogFrame& f) {
    w.m_MessageText = f.AddText();
    w.m_CostBase = AddWalkStoneBill(f);
    engine::Object& free = f.AddRow("Free", 56);
    theme::AddArea(free, "Area", {}).rect().Fill();
    theme::AddText(free, "Text", ClientText("WALK_STONE_FREE"), theme::kTextSize, theme::kPrimary);
    w.m_FreeBase = free;
    const auto all = f.AddWideButton(nullptr, kFurther, [&w] { w.OnClickAllAtOnce(); });
    w.m_AllAtOnceText = all.label;
    w.m_AllAtOnceButton = all.button.object();
    w.m_AllAtOnceRow = *all.button.object().parent();
    f.AddButton("SYSTEM_BUTTON_CANCEL", Secondary, [&w] { w.OnClickCancel(); });
    w.m_UseButton = f.AddButton("WALK_STONE_USE", Primary, [&w] { w.OnClickUse(); }).button.object();
    w.m_BuyButton = f.AddButton("WALK_STONE_BUY", Primary, [&w] { w.OnClickBuy(); }).button.object();
  });
  AddDialog<WalkingPointChargeDialog>({.icon = Icon::Walk}, [](WalkingPointChargeDialog& w, DialogFrame& f) {
    w.m_InfoText = f.AddText();
    w.m_Bill = AddWalkStoneBill(f);
    f.AddButton("SYSTEM_BUTTON_CANCEL", Secondary, [&w] { w.OnClickClose(); });
    w.m_WalkStoneButton =
        f.AddButton("QMPCHARGE_USE_GEM", Primary, [&w] { w.OnClickWalkStone(); }).button.object();
    w.m_PurchaseButton = f.AddButton("WALK_STONE_BUY", Primary, [&w] {
                            w.OnClickPurchaseIfShortageWalkStone();
                          }).button.object();
  });
}

void AddDirectPurchase() {
  AddDialog<DirectPurchaseDialog>({.icon = Icon::Shop}, [](DirectPurchaseDialog& w, DialogFrame& f) {
    w.m_TitleText = f.AddTitle();
    w.m_MessageText = f.AddText();
    engine::Object& cost = f.AddRow("Cost", 56);
    theme::AddArea(cost, "Area", {}).rect().Fill();
    w.m_CostValue = theme::AddText(cost, "Value", "", theme::kTitleSize, theme::kPrimary);
    f.AddButton("SYSTEM_BUTTON_CANCEL", Secondary, [&w] { w.OnClickCancel(); });
    f.AddButton("SHOP_TO_PAYMENT", Primary, [&w] { w.OnClickBuy(); });
  });
}

void AddPurchase() {
  AddDialog<PurchaseWindow>({.icon = Icon::Shop}, [](PurchaseWindow& w, DialogFrame& f) {
    w.m_NameText = f.AddTitle();
    w.m_DescriptionText = f.AddText();
    w.m_Content = f.AddColumn(420);
    w.m_ObstacleText = f.AddText(0, nullptr, theme::kSmallSize);
    w.m_ObstacleText->SetColour(theme::kDanger);
    f.AddButton("SYSTEM_BUTTON_CANCEL", Secondary, [&w] { w.OnClickClose(); });
    const auto buy = f.AddButton(nullptr, Primary, [&w] { w.OnClickBuy(); });
    w.m_BuyButton = buy.button;
    w.m_PriceText = buy.label;
  });
}

void AddRankUp(const masterdata::Database& tables) {
  AddDialog<RankUpDialog>(tables, {.icon = Icon::Star}, [](RankUpDialog& w, DialogFrame& f) {
    w.m_MessageText = f.AddText();
    w.m_ButtonText = f.AddButton(nullptr, Primary, [&w] { w.OnClickClose(); }).label;
  });
}

void AddRewardReceive() {
  AddDialog<RewardReceiveDialog>({.icon = Icon::Gift}, [](RewardReceiveDialog& w, DialogFrame& f) {
    w.m_TextTitle = f.AddTitle();
    w.m_TextMessage = f.AddText();
    w.m_Content = f.AddColumn(320);
    f.AddButton("SYSTEM_BUTTON_OK", Primary, [&w] { w.OnClickClose(); });
  });
}

void AddItemBox(state::Game& game) {
  AddDialog<ItemBoxWindow>(game, {.icon = Icon::Bag}, [](ItemBoxWindow& w, DialogFrame& f) {
    f.AddTitle("ITEM_BOX_TITLE");
    w.m_TextPlaces = f.AddText();
    w.m_Content = f.AddColumn(420);
    w.m_Empty = f.AddText(0, "ITEM_BOX_EMPTY").object();
    f.AddButton("ITEM_BOX_EXPAND", kFurther, [&w] { w.OnClickExpand(); });
    f.AddButton("SYSTEM_BUTTON_OK", Primary, [&w] { w.OnClickClose(); });
  });
}

}  // namespace

void AddFieldDialogTemplates(state::Game& game) {
  AddMessage<FieldMessageDialog>(Icon::Info);
  AddMessage<RangePaintCautionDialog>(Icon::Brush);
  AddTutorialGuide();
  AddQuestions();
  AddWalkStoneDialogs(game.work);
  AddDirectPurchase();
  AddPurchase();
  AddRankUp(game.tables);
  AddItemBoxExpansion(game);
  AddRewardReceive();
  AddItemBox(game);
}

}  // namespace ui
