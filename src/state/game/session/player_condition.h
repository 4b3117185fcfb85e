#pragma once

#include <cstdint>
#include <optional>

#include "state/game/items/item_work.h"

namespace state {

class FieldEfficacies;

// Whether the player can use an item now: not while what it does runs already.
class PlayerCondition {
 public:
  enum Answer { No = 0, Yes = 1, Partly = 2 };

  PlayerCondition(const FieldEfficacies& running, bool isFieldMap)
      : m_Running(running), m_IsFieldMap(isFieldMap) {}

  Answer CanUseItem(const ItemWork& itemWork) const;
  // No answer for what the field doesn't know.
  std::optional<bool> CheckEfficacyCondition(int classId, std::int32_t dataId) const;
  std::optional<bool> CheckPlayerCondition(int kind) const;

  // Whether the group brings an efficacy of the kind.
  static bool Exist(std::int32_t efficacyGroupId, int kind);
  static bool Exists(int classId, std::int32_t dataId, int kind);

 private:
  const FieldEfficacies& m_Running;
  bool m_IsFieldMap;  // and no battle
};

}  // namespace state
