#include "ui/field_dialogs/item_box_window.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/canvas/scroll_view.h"
#include "engine/canvas/text.h"
#include "state/game/game.h"
#include "state/game/session/item_box.h"
#include "ui/dialogs/message_text.h"
#include "ui/field_dialogs/item_box_expansion_dialog.h"
#include "ui/field_dialogs/reward_line.h"
#include "ui/gestures/forward_drags.h"
#include "ui/items/item_detail.h"
#include "ui/text/text_tag.h"

namespace ui {

using state::Bag;
using state::RewardWork;

namespace {

// Returns everything that the player owns except costumes, which have their own screen.
RewardWork::List ThingsOf(const state::Game& game) {
  RewardWork::List things;
  for (const Bag::Item& item : game.work.bag().items()) {
    auto thing = std::make_shared<RewardWork>(game.tables, item.id, item.bagCount);
    if (thing->itemWork() != nullptr) things.push_back(std::move(thing));
  }
  return things;
}

bool IsSame(const Bag::Item& a, const Bag::Item& b) { return a.id == b.id && a.bagCount == b.bagCount; }

}  // namespace

std::int64_t CountThings(const state::Game& game) {
  std::int64_t count = 0;
  for (const auto& thing : ThingsOf(game)) count += thing->count();
  return count;
}

void ItemBoxWindow::Show(std::function<void()> onClose) {
  if (FindOpen<ItemBoxWindow>() != nullptr) return;
  auto& window = Make<ItemBoxWindow>();
  window.onClose_ = std::move(onClose);
  window.ShowItems();
  window.Open();
}

void ItemBoxWindow::OnUpdate() {
  const state::GameWork& game = game_.work;
  if (std::ranges::equal(shown_, game.bag().items(), IsSame) && places_ == game.itemBox().maxInventoryCount())
    return;
  ShowItems();
}

void ItemBoxWindow::ShowItems() {
  shown_ = game_.work.bag().items();
  places_ = game_.work.itemBox().maxInventoryCount();
  const std::string places = fmt::format("{}/{}", game_.work.itemBox().inventoryCount(), places_);
  ShowMarkedUp(*m_TextPlaces, TextTag::ReplaceValue(ClientText("ITEM_BOX_PLACES"), places));
  engine::DestroyChildren(*m_Content);
  for (const auto& thing : ThingsOf(game_)) {
    AddRewardLine(*m_Content, *thing, [this, thing] {
      if (!isDecided()) ItemDetail::ShowOwn(thing);
    });
  }
  m_Empty->SetActive(m_Content->children().empty());
  m_Content->SetActive(!m_Empty->activeSelf());
  if (auto* view = m_Content->GetInParents<engine::ScrollView>()) ForwardDrags(*m_Content, *view);
}

void ItemBoxWindow::OnClickExpand() {
  if (!isDecided()) ItemBoxExpansionDialog::Open({});
}

}  // namespace ui
