#include "state/game/session/item_box.h"

#include "state/game/efficacies/efficacy_work.h"
#include "state/game/reading/reading.h"

namespace state {

std::shared_ptr<ItemWork> ItemBox::GetExpansionItemWork() const {
  for (const Bag::Item& item : m_Bag.Pick(Bag::Filter::InventoryExpand)) {
    if (auto work = ItemFactory::CreateItemWork(m_Session.tables, item.id, item.bagCount, item.isNew))
      return work;
  }
  return nullptr;
}

std::int32_t ItemBox::GetExpansionItemValue(std::int32_t itemId) const {
  const auto item = FindRow(m_Session.tables, &masterdata::Database::GetItemData, "item", itemId);
  const auto efficacies =
      item ? EfficaciesOf(m_Session.tables, item->efficacyGroupId) : std::vector<EfficacyWork>();
  return efficacies.empty() ? 0 : efficacies.front().value;
}

}  // namespace state
