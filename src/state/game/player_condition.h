#pragma once

#include <cstdint>
#include <optional>

#include "state/game/items/item_work.h"

namespace App::Work {

// Whether the player can use an item now: not while what it does runs already.
class PlayerCondition {
 public:
  class IFieldTarget {
   public:
    virtual bool ContainsEfficacyKind(int kind) const = 0;

   protected:
    ~IFieldTarget() = default;
  };
  enum Answer { No = 0, Yes = 1, Partly = 2 };

  PlayerCondition(const IFieldTarget* fieldTarget, bool isFieldMap)
      : m_FieldTarget(fieldTarget), m_IsFieldMap(isFieldMap) {}

  Answer CanUseItem(const ItemWork& itemWork) const;
  // No answer for what the field doesn't know.
  std::optional<bool> CheckEfficacyCondition(int classId, std::int32_t dataId) const;
  std::optional<bool> CheckPlayerCondition(int kind) const;

  // Whether the group brings an efficacy of the kind.
  static bool Exist(std::int32_t efficacyGroupId, int kind);
  static bool Exists(int classId, std::int32_t dataId, int kind);

 private:
  const IFieldTarget* m_FieldTarget;
  bool m_IsFieldMap;  // and no battle
};

}  // namespace App::Work
