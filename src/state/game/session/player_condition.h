#pragma once

#include <cstdint>
#include <optional>

#include "state/game/items/item_work.h"

namespace masterdata {
class Database;
}

namespace state {

class FieldEfficacies;

// Whether an item can be used now: not while what it does runs already, for there is one effect of a kind at
// a time. Partly: some of what it does runs, and goes on as it is.
class PlayerCondition {
 public:
  enum Answer { No = 0, Yes = 1, Partly = 2 };

  PlayerCondition(const masterdata::Database& tables, const FieldEfficacies& running, bool isOnMap)
      : tables_(tables), running_(running), isOnMap_(isOnMap) {}

  Answer CanUseItem(const ItemWork& itemWork) const;
  // Whether something that the item does is running.
  bool Runs(const ItemWork& itemWork) const;

 private:
  // Whether such an efficacy may begin. No answer for what the field doesn't know.
  std::optional<bool> CheckPlayerCondition(std::int32_t efficacyKind) const;

  const masterdata::Database& tables_;
  const FieldEfficacies& running_;
  bool isOnMap_;  // and no battle
};

}  // namespace state
