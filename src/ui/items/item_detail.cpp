#include "ui/items/item_detail.h"

#include "framework/objects/call.h"
#include "framework/text/numbers.h"
#include "state/game/game.h"
#include "state/game/session/bag.h"
#include "state/game/session/field_efficacies.h"
#include "state/game/session/item_box.h"
#include "state/game/session/walking_points.h"
#include "state/game/session/wallet.h"
#include "ui/dialogs/dialog_template.h"
#include "ui/items/item_count_change_window.h"
#include "ui/items/item_use.h"
#include "ui/items/item_window.h"
#include "ui/roots/layers.h"
#include "ui/text/text_tag.h"

namespace ui {

using namespace engine;
using framework::GroupDigits;
using state::PlayerCondition;
using state::QuestIconKind;

namespace {

// Returns how many of a thing the player has, or nothing if that is unknown.
std::optional<std::int64_t> HeldCount(const state::GameWork& work, const state::RewardWork& reward) {
  switch (reward.type()) {
    case QuestIconKind::Gold:
      return work.wallet().gold();
    case QuestIconKind::Qmp:
      return work.walkingPoints().current();
    case QuestIconKind::WalkStone:
      return work.wallet().walkStone();
    case QuestIconKind::Item:
      if (const auto* item = work.bag().Find(reward.kind())) return item->bagCount;
      [[fallthrough]];
    default:
      return std::nullopt;
  }
}

}  // namespace

ItemDetail& ItemDetail::Fill(Reward reward, std::function<void()> onClose) {
  auto& window = Make<ItemDetail>();
  window.onClose_ = std::move(onClose);
  window.reward_ = std::move(reward);
  const state::RewardWork& shown = *window.reward_;
  window.m_Head.Show(shown);
  window.ShowCount(shown.count());
  const std::string error = state::RewardWork::GetReceiveErrorMessage(&shown, true);
  ShowMarkedUp(*window.m_TextError, error);
  window.m_TextError->object().SetActive(!error.empty());
  window.ShowHeld();
  window.Open();
  return window;
}

void ItemDetail::Show(Reward reward, std::function<void()> onClose) {
  Fill(std::move(reward), std::move(onClose));
}

void ItemDetail::ShowOwn(Reward reward) { Fill(std::move(reward), nullptr).isOwn_ = true; }

void ItemDetail::ShowNew(Reward reward, std::function<void()> onClose) {
  ItemDetail& window = Fill(std::move(reward), std::move(onClose));
  window.m_Head.icon->object().parent()->SetActive(false);
  window.m_Shade->SetAlpha(0);
  Rect& panel = RectOf(window.m_Panel->object());
  panel.SetAnchors({.5f, 0});
  panel.SetPivot({.5f, 0});
  // It stands below the box, and beside the list of what was in it if the screen is wide enough.
  constexpr float kBeside = (theme::kColumnWidth + theme::kPanelWidth) / 2 + theme::kGap;
  const float room = (RectOf(window.object()).size().x - kScreenSize.x) / 2;
  panel.SetAnchoredPosition({room < kBeside ? 0 : kBeside, theme::kMargin});
  window.PlayDelaySound(SoundSetting::Type::Fanfare);
}

void ItemDetail::OnUpdate() {
  if (HeldCount(game_.work, *reward_) != held_ || Condition() != condition_) ShowHeld();
}

void ItemDetail::ShowCount(std::int64_t count) {
  m_TextCount->SetText(ClientText("SYSTEM_ICON_SIGN_TIMES") + GroupDigits(count));
}

PlayerCondition ItemDetail::OnMap() const { return {game_.tables, game_.work.efficacies(), true}; }

PlayerCondition::Answer ItemDetail::Condition() const {
  const auto item = reward_->itemWork();
  return item ? OnMap().CanUseItem(*item) : PlayerCondition::No;
}

void ItemDetail::ShowHeld() {
  const auto held = held_ = HeldCount(game_.work, *reward_);
  if (isOwn_) ShowCount(held.value_or(0));
  const auto item = reward_->itemWork();
  const bool isTool = held.value_or(0) > 0 && item && item->isUsableOnMap && item->efficacyGroupId != 0;
  condition_ = Condition();
  const bool isForBox = isTool && item->kind1 == masterdata::ItemKind1::InventoryExpansion;
  const bool isTooLate = isForBox && game_.work.itemBox().isAsLargeAsItGets();
  const char* note = isTooLate                           ? "ITEM_BOX_ADD_SLOT_FAIL"
                     : !isTool || !OnMap().Runs(*item)   ? nullptr
                     : condition_ == PlayerCondition::No ? "ITEM_RUNS"
                                                         : "ITEM_RUNS_PARTLY";
  const bool isUseful = isTool && !isTooLate && (note == nullptr || condition_ != PlayerCondition::No);
  m_ActionButton->SetActive(isUseful);
  m_CancelButton->SetActive(isUseful);
  m_OkButton->SetActive(!isUseful);
  m_TextHeld->object().SetActive(held.has_value());
  if (!held) return;
  ShowMarkedUp(*m_TextHeld,
               TextTag::ReplaceValue(ClientText(isUseful && !isForBox ? "ITEM_HELD_USE" : "ITEM_HELD"),
                                     GroupDigits(*held), GroupDigits(*held - 1)) +
                   (note != nullptr ? "\n" + ClientText(note) : ""));
}

void ItemDetail::OnClickUse() {
  Decide([this] {
    OfferItem(game_, reward_->kind());
    framework::Call(onClose_);
  });
}

void ItemDetail::OnClickBeside() {
  if (takesTaps()) OnClickClose();
}

namespace {

// Closes the window when the player taps beside it.
struct Beside : Component, ClickHandler {
  void OnPointerClick(PointerEvent&) override { window->OnClickBeside(); }
  Ref<ItemDetail> window;
};

}  // namespace

void AddItemTemplates(state::Game& game) {
  using enum theme::ButtonStyle;
  AddDialog<ItemDetail>(game, {}, [](ItemDetail& w, DialogFrame& f) {
    constexpr float kPicture = 200;
    w.m_Shade = f.shade();
    w.m_Shade->object().Add<Beside>().window = w;
    w.m_Head = AddItemHead(f, kPicture);
    w.m_TextCount = AddCountBeside(*w.m_Head.icon);
    w.m_TextError = f.AddText(0, nullptr, theme::kSmallSize);
    w.m_TextError->SetColour(theme::kDanger);
    w.m_TextHeld = f.AddText(0, nullptr, theme::kSmallSize);
    w.m_TextHeld->SetColour(theme::kInkSoft);
    w.m_OkButton = f.AddButton("SYSTEM_BUTTON_OK", Primary, [&w] { w.OnClickClose(); }).button.object();
    w.m_CancelButton =
        f.AddButton("SYSTEM_BUTTON_CANCEL", Secondary, [&w] { w.OnClickClose(); }).button.object();
    w.m_ActionButton = f.AddButton("WALK_STONE_USE", Primary, [&w] { w.OnClickUse(); }).button.object();
  });
  AddItemWindow();
  AddItemCountChangeWindow(game);
}

}  // namespace ui
