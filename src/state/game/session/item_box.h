#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "state/game/items/item_work.h"
#include "state/game/session/session_context.h"

namespace network::records::Inventory {
struct Item;
}

namespace state {

// The size of the player's item box, and what makes it larger.
class ItemBox {
 public:
  explicit ItemBox(SessionContext& session) : m_Session(session) {}

  std::int32_t maxInventoryCount() const { return m_MaxInventoryCount; }
  void SetMaxInventoryCount(std::int32_t count) { m_MaxInventoryCount = count; }
  // The first that the player still has; none without any.
  std::shared_ptr<ItemWork> GetExpansionItemWork() const;
  // The places that an item adds.
  std::int32_t GetExpansionItemValue(std::int32_t itemId) const;

  void ReflectExpansionItems(std::vector<network::records::Inventory::Item> items);

 private:
  SessionContext& m_Session;
  std::int32_t m_MaxInventoryCount = 0;
  std::vector<std::shared_ptr<ItemWork>> m_ExpansionItems;
};

}  // namespace state
