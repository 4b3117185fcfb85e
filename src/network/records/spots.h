#pragma once

#include <chrono>
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "network/request/envelope.h"
#include "network/request/shared_records.h"

// Check-ins at spots, and the server's answers to the player's movement.
namespace network::records::Spots {

struct Spot {
  std::string spotId;
};
BOOST_DESCRIBE_STRUCT(Spot, (), (spotId))

struct SpotsCheckinResponse {
  std::string id;  // id of the spot
  std::string checkinTime;
  std::int32_t checkinCount = 0;
  std::vector<SpotAttribute> attributes;
  std::vector<StampRalliesResponse> achieveStampRallies;  // rallies that this check-in has completed
  std::optional<BadgeCountResult> badge;
};
BOOST_DESCRIBE_STRUCT(SpotsCheckinResponse, (),
                      (id, checkinTime, checkinCount, attributes, achieveStampRallies, badge))

BOOST_DEFINE_ENUM_CLASS(DynamicSpotKind, None, Monster)

struct DynamicSpot {
  std::string id;
  DynamicSpotKind kind = DynamicSpotKind::None;
  std::int32_t fixtureId = 0;
  double longitude = 0, latitude = 0;
  std::int32_t tileX = 0, tileY = 0;
  std::optional<Common::Buffer> data;
  std::chrono::sys_seconds validTime, createdTime, updateTime;
};
BOOST_DESCRIBE_STRUCT(DynamicSpot, (),
                      (id, kind, fixtureId, longitude, latitude, tileX, tileY, data, validTime, createdTime,
                       updateTime))

struct Speed {
  float averageSpeed = 0;
  bool validSpeed = false;
  std::int32_t qmp = 0, addedQmp = 0;
  std::string totalMoveDistance, addedMoveDistance, todayMoveDistance;  // metres as decimal text
  std::string rankExp;                                                  // total experience, as decimal text
  std::vector<std::string>
      reservedBlockIds;                  // blocks painted along a route that the server has now confirmed
  std::vector<BlockBonus> blockBonuses;  // bonuses for regions that these blocks have completed
  std::vector<DynamicSpot> dynamicSpots;
};
BOOST_DESCRIBE_STRUCT(Speed, (),
                      (averageSpeed, validSpeed, qmp, addedQmp, totalMoveDistance, addedMoveDistance,
                       todayMoveDistance, rankExp, reservedBlockIds, blockBonuses, dynamicSpots))

}  // namespace network::records::Spots
