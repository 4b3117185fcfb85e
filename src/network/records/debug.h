#pragma once

#include <cstdint>
#include <string>

#include "framework/records/shape.h"

// Reports, and records of requests that only developers send.
namespace network::records::Debug {

template <class T>
struct ReportRequest {
  std::string type;
  T report;
  BOOST_DESCRIBE_CLASS(ReportRequest, (), (type, report), (), ())
};

struct FreeWalkStone {
  std::string playerId;
  std::int32_t freeWalkStoneCount = 0;
};
BOOST_DESCRIBE_STRUCT(FreeWalkStone, (), (playerId, freeWalkStoneCount))

struct ItemAdding {
  std::string playerId;
  std::int32_t id = 0, count = 0;
};
BOOST_DESCRIBE_STRUCT(ItemAdding, (), (playerId, id, count))

struct RankExp {
  std::string playerId;
  std::int64_t rankExp = 0;  // points to add
};
BOOST_DESCRIBE_STRUCT(RankExp, (), (playerId, rankExp))

struct AppResource {
  std::int32_t masterDataVersion = 0;
  std::string androidVersion, iOSVersion, androidAssetBundleVersion, iOSAssetBundleVersion,
      androidSoundVersion, iOSSoundVersion;
  std::int32_t isMaintenance = 0, isMaintenanceAllowIp = 0;
  std::string maintenanceMessage;
};
BOOST_DESCRIBE_STRUCT(AppResource, (),
                      (masterDataVersion, androidVersion, iOSVersion, androidAssetBundleVersion,
                       iOSAssetBundleVersion, androidSoundVersion, iOSSoundVersion, isMaintenance,
                       isMaintenanceAllowIp, maintenanceMessage))

}  // namespace network::records::Debug
