#pragma once

#include <vector>

#include "masterdata/store/table.h"
#include "network/records/achievements.h"
#include "screens/progress/progress_row.h"
#include "state/game/items/reward_work.h"

namespace masterdata {
class Database;
}

namespace screens {

using Status = network::records::Achievements::AchievementUnlockStatus;
using Statuses = std::vector<Status>;

// A goal with what the player has done for it.
struct AchievementWork {
  masterdata::RowRef<masterdata::AchievementUnlock> row;
  Status status;

  std::int64_t value() const;
  bool IsAchieved() const { return value() >= row->unlockValue; }
  bool isReceived() const { return status.rewardReceived.has_value(); }
  bool canReceive() const { return IsAchieved() && !isReceived(); }
  std::int32_t walkStones() const;                                            // of its reward
  state::RewardWork::List rewards(const masterdata::Database& tables) const;  // with the badge

  std::string GetProgressText() const;  // how much is done, or when the reward was taken
  std::string GetPeriodText() const;    // empty without an end
  Progress GetProgress() const;
};
using AchievementList = std::vector<AchievementWork>;

// The achievements of a category, in the server's order.
AchievementList ListAchievements(const masterdata::Database& tables, const Statuses& statuses, int category);
// What stands where a category has none: the next event has its day.
std::string EmptyText(const masterdata::Database& tables, int category);
int CountReceivable(const AchievementList& list);
// What the player has got, after the server has told the new state of all.
state::RewardWork::List ReceivedRewards(const masterdata::Database& tables, const AchievementList& before,
                                        const Statuses& now);

}  // namespace screens
