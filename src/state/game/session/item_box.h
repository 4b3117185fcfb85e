#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "state/game/items/item_work.h"
#include "state/game/session/bag.h"

namespace state {

// The size of the player's item box, and what makes it larger.
class ItemBox {
 public:
  ItemBox(const SessionContext& session, const Bag& bag) : session_(session), bag_(bag) {}

  std::int32_t inventoryCount() const;  // the places that are taken: only things to use need one
  std::int32_t maxInventoryCount() const { return maxInventoryCount_; }
  bool isAsLargeAsItGets() const;
  void SetMaxInventoryCount(std::int32_t count) { maxInventoryCount_ = count; }
  // The first thing in the bag that makes it larger; none without any.
  std::shared_ptr<ItemWork> GetExpansionItemWork() const;
  std::string nameOfExpansionItem() const;  // whether the player has one or not
  // The places that an item adds.
  std::int32_t GetExpansionItemValue(std::int32_t itemId) const;

 private:
  const SessionContext& session_;
  const Bag& bag_;
  std::int32_t maxInventoryCount_ = 0;
};

}  // namespace state
