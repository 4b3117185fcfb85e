#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "state/game/items/item_work.h"
#include "state/game/session/bag.h"

namespace state {

// The size of the player's item box, and the items that extend it.
class ItemBox {
 public:
  ItemBox(const SessionContext& session, const Bag& bag) : session_(session), bag_(bag) {}

  std::int32_t inventoryCount() const;  // occupied places; only tools need a place
  std::int32_t maxInventoryCount() const { return maxInventoryCount_; }
  bool isAsLargeAsItGets() const;
  void SetMaxInventoryCount(std::int32_t count) { maxInventoryCount_ = count; }
  // Returns the first item in the bag that extends the box, or null if there is none.
  std::shared_ptr<ItemWork> GetExpansionItemWork() const;
  std::string nameOfExpansionItem() const;  // also known if the player has no such item
  // Returns how many places an item adds.
  std::int32_t GetExpansionItemValue(std::int32_t itemId) const;
  // Returns how many of an item make the box as large as it gets.
  std::int32_t GetExpansionItemCount(std::int32_t itemId) const;

 private:
  const SessionContext& session_;
  const Bag& bag_;
  std::int32_t maxInventoryCount_ = 0;
};

}  // namespace state
