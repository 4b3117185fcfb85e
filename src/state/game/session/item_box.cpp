#include "state/game/session/item_box.h"

#include <algorithm>

#include "masterdata/store/database.h"
#include "masterdata/tables/items.h"
#include "state/game/efficacies/efficacy_work.h"
#include "state/game/reading/reading.h"

namespace state {

bool ItemBox::isAsLargeAsItGets() const { return maxInventoryCount_ >= session_.constants.itemBoxLimit; }

std::int32_t ItemBox::inventoryCount() const {
  std::int32_t count = 0;
  for (const Bag::Item& item : bag_.items()) {
    const auto row = session_.tables.GetItemData(item.id);
    if (row && row->type == static_cast<std::int32_t>(masterdata::IdDefs::ItemType::Tool))
      count += item.bagCount;
  }
  return count;
}

std::string ItemBox::nameOfExpansionItem() const {
  const auto row = session_.tables.itemDataDictionary().First([](const auto& item) {
    return item.type == static_cast<std::int32_t>(masterdata::IdDefs::ItemType::InventoryExpand);
  });
  return row ? ServerText(row->nameTextId) : "";
}

std::shared_ptr<ItemWork> ItemBox::GetExpansionItemWork() const {
  for (const Bag::Item& item : bag_.Pick(Bag::Filter::InventoryExpand)) {
    if (auto work = ItemFactory::CreateItemWork(session_.tables, item.id, item.bagCount, item.isNew))
      return work;
  }
  return nullptr;
}

std::int32_t ItemBox::GetExpansionItemValue(std::int32_t itemId) const {
  const auto item = FindRow(session_.tables, &masterdata::Database::GetItemData, "item", itemId);
  const auto efficacies =
      item ? EfficaciesOf(session_.tables, item->efficacyGroupId) : std::vector<EfficacyWork>();
  return efficacies.empty() ? 0 : efficacies.front().value;
}

std::int32_t ItemBox::GetExpansionItemCount(std::int32_t itemId) const {
  const std::int32_t places = std::max(GetExpansionItemValue(itemId), 1);
  return std::max(session_.constants.itemBoxLimit - maxInventoryCount_ + places - 1, 0) / places;
}

}  // namespace state
