#include "ui/items/item_count_change_window.h"

#include <algorithm>

#include "framework/text/numbers.h"
#include "masterdata/tables/efficacies.h"
#include "masterdata/tables/items.h"
#include "state/game/efficacies/efficacy_work.h"
#include "state/game/game.h"
#include "state/game/session/bag.h"
#include "state/game/session/field_efficacies.h"
#include "ui/dialogs/dialog_template.h"
#include "ui/text/text_tag.h"
#include "ui/text/time_left.h"
#include "ui/theme/building.h"

namespace ui {

using namespace engine;

void ItemCountChangeWindow::Show(std::int32_t itemId, OnCount onClickYes, std::function<void()> onClickNo) {
  Show(true, itemId, std::move(onClickYes), std::move(onClickNo));
}

void ItemCountChangeWindow::ShowWarning(std::int32_t itemId, std::function<void()> onClickClose) {
  Show(false, itemId, nullptr, std::move(onClickClose));
}

void ItemCountChangeWindow::Show(bool isSelection, std::int32_t itemId, OnCount onYes,
                                 std::function<void()> onClose) {
  auto& window = Make<ItemCountChangeWindow>();
  window.itemId_ = itemId;
  window.onClickYes_ = std::move(onYes);
  window.onClickClose_ = std::move(onClose);
  window.m_Head.Show(state::RewardWork(window.game_.tables, itemId, 1));
  if (isSelection) window.value_ = window.minValue_ = window.maxValue_ = 1;
  for (Object* part : {&window.m_WarningMessage->object(), window.m_CloseButton.get()})
    part->SetActive(!isSelection);
  for (Object* part : {window.m_Steppers.get(), &window.m_SeveralText->object(), window.m_NoButton.get(),
                       window.m_YesButton.get()})
    part->SetActive(isSelection);
  window.OnUpdate();
  window.UpdateView();
  window.Open();
}

std::int32_t ItemCountChangeWindow::HeldCount() const {
  const auto* item = game_.work.bag().Find(itemId_);
  return item != nullptr ? item->bagCount : 0;
}

void ItemCountChangeWindow::OnUpdate() {
  const std::int32_t most = std::max(minValue_, HeldCount());
  if (!onClickYes_ || most == maxValue_) return;
  maxValue_ = most;
  value_ = std::min(value_, most);
  UpdateView();
}

void ItemCountChangeWindow::SetValue(std::int32_t value) {
  value = std::clamp(value, minValue_, maxValue_);
  if (std::exchange(value_, value) == value) return;
  SoundSetting::PlaySound(SoundSetting::Type::Gauge);
  UpdateView();
}

void ItemCountChangeWindow::UpdateView() {
  for (Button* button : {m_ButtonPlus.get(), m_ButtonMax.get()}) button->SetInteractable(value_ < maxValue_);
  for (Button* button : {m_ButtonMinus.get(), m_ButtonMin.get()}) button->SetInteractable(minValue_ < value_);
  m_TextValue->SetText(framework::GroupDigits(value_));
  m_TextMax->SetText(framework::GroupDigits(maxValue_));
  std::string words = ClientText("ITEM_USE_SEVERAL");
  const auto item = game_.tables.GetItemData(itemId_);
  for (const auto& effect : state::EfficaciesOf(game_.tables, item ? item->efficacyGroupId : 0)) {
    if (game_.work.efficacies().IsRunning(masterdata::EfficacyKind(effect.efficacyKind))) continue;
    words += "\n" + TextTag::ReplaceValue(ClientText("ITEM_USE_TIME"), effect.name,
                                          DurationText(std::int64_t{effect.minutes} * value_));
  }
  ShowMarkedUp(*m_SeveralText, words);
}

void ItemCountChangeWindow::OnClickYes() {
  Decide([this] { onClickYes_(value_); });
}

namespace {

void AddSteppers(ItemCountChangeWindow& w, DialogFrame& f) {
  constexpr float kRound = 56, kPlace = kRound + theme::kGap;
  Object& row = f.AddRow("Count", kRound + theme::kGap / 2);
  w.m_Steppers = row;
  w.m_TextValue = theme::AddText(row, "Value", "", theme::kTitleSize);
  w.m_TextValue->rect().Fill(2 * kPlace, 0, 2 * kPlace, 0);
  theme::Embolden(*w.m_TextValue);
  const auto place = [&](Rect& rect, float side, int column) {
    rect.Place({side, .5f}, {(1 - 2 * side) * (kRound / 2 + kPlace * column), 0}, glm::vec2(kRound));
  };
  const auto addStep = [&](const char* name, theme::Icon icon, float side, auto onClick) {
    Button& button = theme::AddIconButton(row, name, icon, kRound);
    place(RectOf(button.object()), side, 1);
    button.onClick.AddFixed([&w, onClick] { (w.*onClick)(); });
    return Ref(button);
  };
  // The outer buttons select the lowest or the highest number, which is also their label.
  const auto addEnd = [&](const char* name, float side, auto onClick) {
    const auto end = theme::AddButton(row, name, "1");
    place(end.rect, side, 0);
    end.label.rect().Fill(8, 0, 8, 0);
    end.button.onClick.AddFixed([&w, onClick] { (w.*onClick)(); });
    return end;
  };
  w.m_ButtonMin = addEnd("ButtonMin", 0, &ItemCountChangeWindow::OnClickMin).button;
  w.m_ButtonMinus = addStep("ButtonMinus", theme::Icon::Minus, 0, &ItemCountChangeWindow::OnClickMinus);
  w.m_ButtonPlus = addStep("ButtonPlus", theme::Icon::Plus, 1, &ItemCountChangeWindow::OnClickPlus);
  const auto max = addEnd("ButtonMax", 1, &ItemCountChangeWindow::OnClickMax);
  w.m_ButtonMax = max.button;
  w.m_TextMax = max.label;
}

}  // namespace

void AddItemCountChangeWindow(state::Game& game) {
  using enum theme::ButtonStyle;
  AddDialog<ItemCountChangeWindow>(game, {}, [](ItemCountChangeWindow& w, DialogFrame& f) {
    w.m_Head = AddItemHead(f, 120);
    AddSteppers(w, f);
    w.m_SeveralText = f.AddText(0, nullptr, theme::kSmallSize);
    w.m_SeveralText->SetColour(theme::kInkSoft);
    w.m_WarningMessage = f.AddText(0, "ITEM_USE_FAIL");
    w.m_WarningMessage->SetColour(theme::kDanger);
    w.m_NoButton = f.AddButton("SYSTEM_BUTTON_CANCEL", Secondary, [&w] { w.OnClickClose(); }).button.object();
    w.m_YesButton = f.AddButton("WALK_STONE_USE", Primary, [&w] { w.OnClickYes(); }).button.object();
    w.m_CloseButton = f.AddButton("SYSTEM_BUTTON_OK", Secondary, [&w] { w.OnClickClose(); }).button.object();
  });
}

}  // namespace ui
