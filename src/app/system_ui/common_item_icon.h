#pragma once

#include <optional>

namespace app {

// What the player gains besides items. Rewards use the same numbers, and 6 for an item.
enum class CommonItemIconKind { None, Exp, Gold, Qmp, TreasureBoxKey, WalkStone };

constexpr CommonItemIconKind ToCommonItemIconKind(int rewardKind) {
  return rewardKind >= 1 && rewardKind <= 5 ? CommonItemIconKind(rewardKind) : CommonItemIconKind::None;
}

// Its number in the table of icons, and in that of their backgrounds.
constexpr std::optional<int> IconIndexOf(CommonItemIconKind kind) {
  if (kind == CommonItemIconKind::None) return std::nullopt;
  return static_cast<int>(kind) - 1;
}

}  // namespace app
