#pragma once

#include <cstdint>
#include <optional>

#include "state/game/items/item_work.h"

namespace masterdata {
class Database;
}

namespace state {

class FieldEfficacies;

// Decides whether an item can be used now. Only one effect of a kind can run at a time, so an item is useless
// while all its effects are running. `Partly` means that some of them are running, and continue unchanged.
class PlayerCondition {
 public:
  enum Answer { No = 0, Yes = 1, Partly = 2 };

  PlayerCondition(const masterdata::Database& tables, const FieldEfficacies& running, bool isOnMap)
      : tables_(tables), running_(running), isOnMap_(isOnMap) {}

  Answer CanUseItem(const ItemWork& itemWork) const;
  // Whether any effect of the item is running.
  bool Runs(const ItemWork& itemWork) const;

 private:
  // Whether an efficacy of this kind may begin. Returns nothing for an unknown kind.
  std::optional<bool> CheckPlayerCondition(std::int32_t efficacyKind) const;

  const masterdata::Database& tables_;
  const FieldEfficacies& running_;
  bool isOnMap_;  // false: in a battle
};

}  // namespace state
