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

// A goal, together with the player's progress.
struct AchievementWork {
  masterdata::RowRef<masterdata::AchievementUnlock> row;
  Status status;

  std::int64_t value() const;
  bool IsAchieved() const { return value() >= row->unlockValue; }
  bool isReceived() const { return status.rewardReceived.has_value(); }
  bool canReceive() const { return IsAchieved() && !isReceived(); }
  std::int32_t walkStones() const;  // number of walk stones in the reward
  // The badge in the reward; 0 if there is none, or if the player has it.
  std::int32_t appealId() const { return status.receivedEarlier ? 0 : row->appealId; }
  state::RewardWork::List rewards(const masterdata::Database& tables) const;  // including the badge

  std::string GetProgressText() const;  // how much is done, or when the reward was taken
  std::string GetPeriodText() const;    // empty if the goal has no end
  Progress GetProgress() const;
};
using AchievementList = std::vector<AchievementWork>;

// Lists the achievements of a category, in the server's order.
AchievementList ListAchievements(const masterdata::Database& tables, const Statuses& statuses, int category);
// Returns the text for a category without achievements, such as the day of the next event.
std::string EmptyText(const masterdata::Database& tables, int category);
int CountReceivable(const AchievementList& list);
// Returns the rewards that the player has received since the state `before`.
state::RewardWork::List ReceivedRewards(const masterdata::Database& tables, const AchievementList& before,
                                        const Statuses& now);

}  // namespace screens
