#include "state/game/session/player_condition.h"

#include <algorithm>

#include "masterdata/tables/efficacies.h"
#include "state/game/efficacies/efficacy_work.h"
#include "state/game/session/field_efficacies.h"

namespace state {

using masterdata::EfficacyKind;

PlayerCondition::Answer PlayerCondition::CanUseItem(const ItemWork& itemWork) const {
  if (!(isOnMap_ ? itemWork.isUsableOnMap : itemWork.isUsableInBattle)) return No;
  bool yes = false, no = false;
  for (const EfficacyWork& efficacy : EfficaciesOf(tables_, itemWork.efficacyGroupId)) {
    const std::optional<bool> answer = CheckPlayerCondition(efficacy.efficacyKind);
    if (answer) (*answer ? yes : no) = true;
  }
  if (!yes) return No;
  return no ? Partly : Yes;
}

bool PlayerCondition::Runs(const ItemWork& itemWork) const {
  return std::ranges::any_of(EfficaciesOf(tables_, itemWork.efficacyGroupId), [this](const auto& efficacy) {
    return CheckPlayerCondition(efficacy.efficacyKind) == false;
  });
}

std::optional<bool> PlayerCondition::CheckPlayerCondition(std::int32_t kind) const {
  const auto known = static_cast<EfficacyKind>(kind);
  if (!IsTimed(known)) return std::nullopt;
  return !running_.IsRunning(known);
}

}  // namespace state
