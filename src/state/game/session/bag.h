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

// The things that the player carries. The server tells each change with whatever it answers next, as a game
// event, for players who have that feature.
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

  const Items& items() const { return items_; }  // by their ids
  const Item* Find(std::int32_t itemId) const;   // none where the player has none of it
  Items Pick(Filter filter) const;

  // `experiments` are the player's features. Without that of the bag, game events pass unseen.
  void Follow(const std::vector<std::string>& experiments);
  // Throws std::runtime_error at an event that can't be read.
  void Apply(const std::vector<Event>& events);

  // A whole list. `seen` are things that the player has had before.
  void Fill(Items items, const Ids& seen = {});
  void SetCount(std::int32_t itemId, std::int32_t count, std::chrono::sys_seconds lastGain = {});
  // The player has looked at them.
  void DropNew(const Ids& itemIds, std::function<void()> onSuccess);

  // Compares it with the server's list. A difference is reported, and the server's list taken over.
  void Verify(Items server);

 private:
  bool Passes(const Item& item, Filter filter) const;

  const SessionContext& session_;
  bool isFollowing_ = false;
  Items items_, verified_;
  std::set<std::int32_t> seen_;
  std::vector<Event> history_;  // the last hundred, oldest first
};

}  // namespace state
