#pragma once

#include <chrono>
#include <cstdint>
#include <functional>
#include <set>
#include <string>
#include <vector>

#include "engine/scene/ref.h"
#include "network/records/inventory.h"
#include "state/game/session/session_context.h"

namespace state {

// The items that the player carries. For players with the feature "sync_inventory", the server reports every
// change as a game event in its next reply.
class Bag : public engine::Tracked {
 public:
  using Item = network::records::Inventory::Item;
  using Items = std::vector<Item>;
  using Ids = std::vector<std::int32_t>;
  using Event = network::records::Common::Events;

  enum class Filter {
    All,
    Tool,
    Equipment,
    Material,
    Weapon,
    Shield,
    Armor,
    Accessory,
    Orb,
    Sellable,
    BattleEnable,
    Skin,
    InventoryExpand
  };

  explicit Bag(const SessionContext& session) : session_(session) {}

  const Items& items() const { return items_; }  // sorted by id
  const Item* Find(std::int32_t itemId) const;   // null if the player has none
  Items Pick(Filter filter) const;

  // Makes the bag follow game events if `experiments`, the player's features, contain "sync_inventory".
  // Otherwise, it ignores them.
  void Follow(const std::vector<std::string>& experiments);
  // Throws std::runtime_error for an event that can't be read.
  void Apply(const std::vector<Event>& events);

  // Replaces the whole list. `seen` are items that the player has had before.
  void Fill(Items items, const Ids& seen = {});
  void SetCount(std::int32_t itemId, std::int32_t count, std::chrono::sys_seconds lastGain = {});
  // Marks items as seen by the player.
  void DropNew(const Ids& itemIds, std::function<void()> onSuccess);

  // Compares the bag with the server's list. If they differ, reports the difference and takes over that list.
  void Verify(Items server);

 private:
  bool Passes(const Item& item, Filter filter) const;

  const SessionContext& session_;
  bool isFollowing_ = false;
  Items items_, verified_;
  std::set<std::int32_t> seen_;
  std::vector<Event> history_;  // the last hundred events, oldest first
};

}  // namespace state
