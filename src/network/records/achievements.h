#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "network/request/shared_records.h"

namespace App::Network::Entity::Achievements {

enum class AchievementType {
  PlayerRank,
  CheckInSpotCount,
  CheckInCountMax,
  StampRally,
  StampRallyCount,
  BlockPercent,
  BlockPercent100Count,
  BlockPaintFirst,
  BlockPaintFirstCount,
  BlockPaintCount,
  BlockAreaTotal,
  MoveDistanceTotal,
  AchievementUnlockCount,
  LoginCount,
  QmpTotal,
  WalkStoneTotal,
  WowCount,
  AutoPaintTotal,
  PaintReservedCount,
  SpotAttributeCount,
  Complete,
  BackgroundPaint
};
BOOST_DESCRIBE_ENUM(AchievementType, PlayerRank, CheckInSpotCount, CheckInCountMax, StampRally,
                    StampRallyCount, BlockPercent, BlockPercent100Count, BlockPaintFirst,
                    BlockPaintFirstCount, BlockPaintCount, BlockAreaTotal, MoveDistanceTotal,
                    AchievementUnlockCount, LoginCount, QmpTotal, WalkStoneTotal, WowCount, AutoPaintTotal,
                    PaintReservedCount, SpotAttributeCount, Complete, BackgroundPaint)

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
  std::optional<std::int32_t> revealed, rewardReceived;  // when
};
BOOST_DESCRIBE_STRUCT(AchievementUnlockStatus, (),
                      (id, achievementUnlockId, achievement, revealed, rewardReceived))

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

}  // namespace App::Network::Entity::Achievements
