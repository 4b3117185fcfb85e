#include "state/game/session/item_box.h"

#include <algorithm>

#include "network/records/inventory.h"

namespace state {

std::shared_ptr<ItemWork> ItemBox::GetExpansionItemWork() const {
  const auto held = std::ranges::find_if(m_ExpansionItems, [](const auto& i) { return i->bagCount > 0; });
  return held == m_ExpansionItems.end() ? nullptr : *held;
}

void ItemBox::ReflectExpansionItems(std::vector<network::records::Inventory::Item> items) {
  if (!m_Session.isEnabled) return;
  std::ranges::sort(items, {}, &network::records::Inventory::Item::id);
  m_ExpansionItems.clear();
  for (const auto& item : items) {
    if (auto work = ItemFactory::CreateItemWork(item.id, item.bagCount, item.isNew))
      m_ExpansionItems.push_back(std::move(work));
  }
}

}  // namespace state
