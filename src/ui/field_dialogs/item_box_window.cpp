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

bool IsSame(const Bag::Item& a, const Bag::Item& b) { return a.id == b.id && a.bagCount == b.bagCount; }

}  // namespace

std::string PlacesOfItemBox(const state::GameWork& game) {
  return fmt::format("{}/{}", game.itemBox().inventoryCount(), game.itemBox().maxInventoryCount());
}

void ItemBoxWindow::Show(std::function<void()> onClose) {
  if (FindOpen<ItemBoxWindow>() != nullptr) return;
  auto& window = Make<ItemBoxWindow>();
  window.m_OnClose = std::move(onClose);
  window.ShowItems();
  SoundSetting::PlaySound(SoundSetting::Type::Popup);
  window.Open();
}

void ItemBoxWindow::OnUpdate() {
  const state::GameWork& game = m_Game.work;
  if (std::ranges::equal(m_Shown, game.bag().items(), IsSame) &&
      m_Places == game.itemBox().maxInventoryCount())
    return;
  ShowItems();
}

void ItemBoxWindow::ShowItems() {
  m_Shown = m_Game.work.bag().items();
  m_Places = m_Game.work.itemBox().maxInventoryCount();
  ShowMarkedUp(*m_TextPlaces,
               TextTag::ReplaceValue(ClientText("ITEM_BOX_PLACES"), PlacesOfItemBox(m_Game.work)));
  engine::DestroyChildren(*m_Content);
  for (const Bag::Item& item : m_Shown) {
    const auto thing = std::make_shared<RewardWork>(m_Game.tables, item.id, item.bagCount);
    if (thing->itemWork() == nullptr) continue;  // costumes have a screen of their own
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
