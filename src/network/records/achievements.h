#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "masterdata/tables/achievements.h"
#include "network/request/shared_records.h"

namespace network::records::Achievements {

using masterdata::AchievementType;

struct AchievementStatus {
  AchievementType type = AchievementType::PlayerRank;
  std::string target, value;
  std::int32_t updated = 0;
};
BOOST_DESCRIBE_STRUCT(AchievementStatus, (), (type, target, value, updated))

struct AchievementUnlockStatus {
  std::string id;
  std::int32_t achievementUnlockId = 0;  // row of the table AchievementUnlock
  std::optional<AchievementStatus> achievement;
  std::optional<std::int32_t> revealed, rewardReceived;  // Unix seconds; empty: not yet
  bool receivedEarlier = false;  // in an earlier year of the event; its badge is only given once
};
BOOST_DESCRIBE_STRUCT(AchievementUnlockStatus, (),
                      (id, achievementUnlockId, achievement, revealed, rewardReceived, receivedEarlier))

struct ReceiveRewardResponse {
  std::optional<WalkStone> walkStone;
  std::vector<AchievementUnlockStatus> unlockStatuses;
  std::optional<BadgeCountResult> badge;
};
BOOST_DESCRIBE_STRUCT(ReceiveRewardResponse, (), (walkStone, unlockStatuses, badge))

using ReceiveAllRewardsResponse = ReceiveRewardResponse;

struct ReceivingAll {
  std::int32_t category = 0;
};
BOOST_DESCRIBE_STRUCT(ReceivingAll, (), (category))

}  // namespace network::records::Achievements
