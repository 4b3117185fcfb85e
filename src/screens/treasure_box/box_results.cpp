#include "screens/treasure_box/box_results.h"

#include "engine/canvas/layout_group.h"
#include "framework/text/numbers.h"
#include "state/game/items/item_work.h"
#include "ui/dialogs/client_text.h"
#include "ui/dialogs/message_text.h"
#include "ui/gestures/forward_drags.h"
#include "ui/gestures/touch_receiver.h"
#include "ui/items/rarity_light.h"
#include "ui/lists/scroll_column.h"
#include "ui/theme/screen_parts.h"
#include "ui/tweens/tweener.h"

namespace screens {

using namespace engine;
namespace theme = ui::theme;

namespace {

constexpr int kInRow = 4, kRows = 2;
constexpr glm::vec2 kCell(118, 164);
constexpr float kEdges = theme::kGap + theme::kMargin;  // margins of the column

}  // namespace

void BoxResults::Begin(int count) {
  object().SetActive(count > 0);
  count_ = count;
  shown_ = 0;
  DestroyChildren(*m_Content);
  const int rows = std::clamp((count + kInRow - 1) / kInRow, 1, kRows);
  RectOf(object()).SetSize(1, kCell.y * rows + kEdges + (rows - 1) * theme::kGap / 2);
}

void BoxResults::Add(const Reward& reward, float popTime) {
  constexpr float kIcon = 84;
  const int column = shown_ % kInRow, inRow = std::min(kInRow, count_ - (shown_ - column));
  if (column == 0) {
    row_ = Object::Create("Row", &*m_Content);
    RectOf(*row_).SetSizeDelta({kCell.x * kInRow, kCell.y});
    row_->Add<LayoutElement>().SetPreferred(1, kCell.y);
  }
  ++shown_;
  Object& cell = Object::Create("Cell", &*row_);
  RectOf(cell).Place({.5f, .5f}, {(column - (inRow - 1) * .5f) * kCell.x, 0}, kCell);
  cell.Add<GraphicCast>();
  cell.Add<ui::TouchReceiver>().AddOpen([this, reward] { onClickIcon(reward); });
  Object& place = Object::Create("Place", &cell);
  RectOf(place).Place({.5f, 1}, {0, -kIcon / 2 - 4}, glm::vec2(kIcon));
  if (const auto item = reward->itemWork()) ui::AddRarityLight(place, kIcon, item->rarity);
  ui::RewardIcon& icon = ui::AddRewardIcon(place, kIcon);
  icon.Set(*reward);
  Text& name = theme::AddText(cell, "Name", "", theme::kLeastSize);
  name.rect().Place({.5f, 0}, {0, 50}, {kCell.x - 6, 40});
  ui::ShowMarkedUp(name, reward->name());
  const bool failed = state::RewardWork::IsFailure(reward.get());
  Text& count = theme::AddText(
      cell, "Count", ui::ClientText("SYSTEM_ICON_SIGN_TIMES") + framework::GroupDigits(reward->count()),
      theme::kSmallSize, failed ? theme::kDanger : theme::kPrimary);
  count.rect().Place({.5f, 0}, {0, 14}, {kCell.x - 6, 28});
  ui::ForwardDrags(cell, *m_Content->GetInParents<ScrollView>());
  using ui::TweenerExtensions::EasingType;
  if (popTime > 0)
    ui::TweenerExtensions::TweenScaleXYZ(cell, .2f, 1, {.duration = popTime, .curve = EasingType::Sin_Out});
}

BoxResults& AddBoxResults(Object& parent) {
  Rect& card = theme::AddCard(parent, "Results", {theme::kColumnWidth, 0});
  card.SetPivot({.5f, 0});
  BoxResults& results = card.object().Add<BoxResults>();
  results.m_Content = ui::AddScrollColumn(card.object());
  card.object().SetActive(false);
  return results;
}

}  // namespace screens
