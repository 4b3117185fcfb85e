#include "state/game/session/item_box.h"

#include <algorithm>

#include "network/records/inventory.h"
#include "state/game/efficacies/efficacy_work.h"
#include "state/game/reading/reading.h"

namespace state {

std::shared_ptr<ItemWork> ItemBox::GetExpansionItemWork() const {
  const auto held = std::ranges::find_if(m_ExpansionItems, [](const auto& i) { return i->bagCount > 0; });
  return held == m_ExpansionItems.end() ? nullptr : *held;
}

std::int32_t ItemBox::GetExpansionItemValue(std::int32_t itemId) const {
  const auto item = FindRow(m_Session.tables, &masterdata::Database::GetItemData, "item", itemId);
  const auto efficacies =
      item ? EfficaciesOf(m_Session.tables, item->efficacyGroupId) : std::vector<EfficacyWork>();
  return efficacies.empty() ? 0 : efficacies.front().value;
}

void ItemBox::ReflectExpansionItems(std::vector<network::records::Inventory::Item> items) {
  if (!m_Session.isEnabled) return;
  std::ranges::sort(items, {}, &network::records::Inventory::Item::id);
  m_ExpansionItems.clear();
  for (const auto& item : items) {
    if (auto work = ItemFactory::CreateItemWork(m_Session.tables, item.id, item.bagCount, item.isNew))
      m_ExpansionItems.push_back(std::move(work));
  }
}

}  // namespace state
