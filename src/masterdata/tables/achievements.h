#pragma once

#include <boost/describe/class.hpp>
#include <boost/describe/enum.hpp>
#include <cstdint>
#include <string>

#include "masterdata/tables/unread.h"

namespace masterdata {

// Tabs of the achievement screen. Only the first six are categories of achievements.
enum class AchievementUnlockCategory : std::int8_t {
  Painting,
  StampRally,
  Shop,
  Event,
  Region,
  Other,
  Sum,
  None
};
constexpr int kAchievementCategories = 6;

// The counter that an achievement measures.
BOOST_DEFINE_FIXED_ENUM_CLASS(AchievementType, std::int8_t, PlayerRank, CheckInSpotCount, CheckInCountMax,
                              StampRally, StampRallyCount, BlockPercent, BlockPercent100Count,
                              BlockPaintFirst, BlockPaintFirstCount, BlockPaintCount, BlockAreaTotal,
                              MoveDistanceTotal, AchievementUnlockCount, LoginCount, QmpTotal, WalkStoneTotal,
                              WowCount, AutoPaintTotal, PaintReservedCount, SpotAttributeCount, Complete,
                              BackgroundPaint, PurchaseNoteCount, PostNoteCount, Discovery,
                              BlockPaintLocalFirst, BlockPaintLocalFirstCount)
static_assert(int(AchievementType::BlockPaintLocalFirstCount) == 26,
              "tables and players' counters have these numbers: add new ones at the end");

enum class AchievementUnlockRewardType : std::int8_t { WalkStone = 1 };

// An achievement: the value that one of the player's counters has to reach, and the reward for it.
struct AchievementUnlock {
  std::int32_t id = 0;
  std::int32_t textId = 0;   // title
  std::int8_t category = 0;  // a value of AchievementUnlockCategory
  std::int32_t iconId = 0;   // 0: none
  std::int8_t type = 0;      // a value of AchievementType
  std::string target;
  std::int64_t unlockValue = 0;  // value of the counter that reaches the goal
  float unitConvertRate = 0;     // factor for showing the progress; 1: shown as a whole number
  std::int32_t start = 0;
  std::int32_t end = 0;  // Unix seconds; 0: no end
  Unread<std::int32_t> receiveInterval;
  std::string requiredAchievementUnlockIds;
  std::int8_t reward1Type = 0;  // AchievementUnlockRewardType; other rewards aren't shown
  Unread<std::int32_t> reward1Value;
  std::int32_t reward1Count = 0;  // number of walk stones
  std::int8_t reward2Type = 0;
  std::int32_t reward2Count = 0;
  Unread<std::int32_t> reward2Value;
  std::int8_t reward3Type = 0;
  std::int32_t reward3Count = 0;
  Unread<std::int32_t> reward3Value;
  std::int32_t appealId = 0;  // id of the badge in the reward; 0: none
  Unread<std::string> actionId, actionParam1, actionParam2, actionParam3, actionParam4;
};
BOOST_DESCRIBE_STRUCT(AchievementUnlock, (),
                      (id, textId, category, iconId, type, target, unlockValue, unitConvertRate, start, end,
                       receiveInterval, requiredAchievementUnlockIds, reward1Type, reward1Value, reward1Count,
                       reward2Type, reward2Value, reward2Count, reward3Type, reward3Value, reward3Count,
                       appealId, actionId, actionParam1, actionParam2, actionParam3, actionParam4))

// A stamp rally. The game reads only its attribute and its map view here, and gets the rest from the server.
struct StampRallies {
  std::int32_t id = 0;  // the server's rally id
  std::string name, description;
  std::int32_t spotAttributeId = 0;
  Unread<bool> hideNotStarted;
  std::int32_t requiredSpotCount = 0, sortNum = 0, sortNumByName = 0, mapDefaultZoomLevel = 0;
  float mapDefaultLongitude = 0;  // degrees
  float mapDefaultLatitude = 0;   // degrees
};
BOOST_DESCRIBE_STRUCT(StampRallies, (),
                      (id, name, description, spotAttributeId, hideNotStarted, requiredSpotCount, sortNum,
                       sortNumByName, mapDefaultZoomLevel, mapDefaultLongitude, mapDefaultLatitude))

}  // namespace masterdata
