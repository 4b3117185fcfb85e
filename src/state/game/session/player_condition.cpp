#include "state/game/session/player_condition.h"

#include <algorithm>

#include "state/game/efficacies/efficacy_work.h"
#include "state/game/reading/reading.h"
#include "state/game/session/field_efficacies.h"

namespace state {

using masterdata::Database;
using masterdata::EfficacyKind;

PlayerCondition::Answer PlayerCondition::CanUseItem(const ItemWork& itemWork) const {
  if (!(m_IsFieldMap ? itemWork.isMapEnable : itemWork.isBattleEnable)) return No;
  const auto group = Database::instance()->GetEfficacyGroup(itemWork.efficacyGroupId);
  if (!group) return No;
  bool yes = false, no = false;
  for (const EfficacySlot& slot : SlotsOf(*group)) {
    const std::optional<bool> answer = CheckEfficacyCondition(slot.classId, slot.dataId);
    if (answer) (*answer ? yes : no) = true;
  }
  if (!yes) return No;
  return no ? Partly : Yes;
}

std::optional<bool> PlayerCondition::CheckEfficacyCondition(int classId, std::int32_t dataId) const {
  const auto define = DefineOf(classId, dataId);
  return define ? CheckPlayerCondition(define->efficacyKind) : std::nullopt;
}

std::optional<bool> PlayerCondition::CheckPlayerCondition(int kind) const {
  if (kind != static_cast<int>(EfficacyKind::GoldUp) && kind != static_cast<int>(EfficacyKind::CircleRangeUp))
    return std::nullopt;
  return !m_Running.ContainsEfficacyKind(kind);
}

bool PlayerCondition::Exist(std::int32_t efficacyGroupId, int kind) {
  const auto group = Database::instance()->GetEfficacyGroup(efficacyGroupId);
  return group && std::ranges::any_of(SlotsOf(*group), [kind](const EfficacySlot& slot) {
           return Exists(slot.classId, slot.dataId, kind);
         });
}

bool PlayerCondition::Exists(int classId, std::int32_t dataId, int kind) {
  const auto define = DefineOf(classId, dataId);
  return define && define->efficacyKind == kind;
}

}  // namespace state
