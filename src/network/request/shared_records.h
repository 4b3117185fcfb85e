#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "framework/records/shape.h"

// Records that several resources of the server use. Times are Unix seconds; counts that may exceed 32 bits
// are sent as decimal text. A list is optional if a missing list means something different from an empty one.
namespace network::records {

struct WalkStone {
  std::string paidWalkStone, freeWalkStone;  // the player's balance
  std::int32_t earned = 0, spend = 0;        // walk stones earned and spent by this action
};
BOOST_DESCRIBE_STRUCT(WalkStone, (), (paidWalkStone, freeWalkStone, earned, spend))

// A missing count leaves the client's value unchanged.
struct BadgeCountResult {
  std::optional<std::int32_t> presentBox, achievementUnlock, limitedAchievementUnlock;
};
BOOST_DESCRIBE_STRUCT(BadgeCountResult, (), (presentBox, achievementUnlock, limitedAchievementUnlock))

struct FieldEfficacy {
  std::int32_t fieldEfficacyDataId = 0;
  std::int32_t applied = 0;
  std::int32_t expire = 0;  // seconds after `applied`
};
BOOST_DESCRIBE_STRUCT(FieldEfficacy, (), (fieldEfficacyDataId, applied, expire))

struct Qmp {
  std::int32_t qmp = 0;
  std::int32_t updated = 0;  // 0 leaves the client's time as it is
};
BOOST_DESCRIBE_STRUCT(Qmp, (), (qmp, updated))

struct Wow {
  std::int32_t updated = 0;  // time of the last use
};
BOOST_DESCRIBE_STRUCT(Wow, (), (updated))

struct Harvest {
  std::int32_t updated = 0;
  std::int32_t earned = 0;  // walk stones earned on the day of `updated`
};
BOOST_DESCRIBE_STRUCT(Harvest, (), (updated, earned))

struct NoteRemain {
  std::int32_t count = 0;
};
BOOST_DESCRIBE_STRUCT(NoteRemain, (), (count))

struct PlayerNoteRemain {
  std::optional<NoteRemain> noteRemain;
};
BOOST_DESCRIBE_STRUCT(PlayerNoteRemain, (), (noteRemain))

struct Player {
  std::string id, name;
  std::string rankExp;
  std::int32_t gold = 0;
  std::optional<Qmp> qmp;
  std::int32_t maxInventoryCount = 0, blockFantasticCount = 0, skinId = 0;
  std::string maxBlockArea, totalBlockArea, totalMoveDistance;
  std::optional<Wow> wow;
  std::optional<std::int32_t> orvelMigrated;  // absent until a player of the earlier game was taken over
  std::optional<NoteRemain> noteRemain;
  std::optional<std::vector<std::int32_t>> appeals;
  std::optional<Harvest> harvest;
};
BOOST_DESCRIBE_STRUCT(Player, (),
                      (id, name, rankExp, gold, qmp, maxInventoryCount, blockFantasticCount, skinId,
                       maxBlockArea, totalBlockArea, totalMoveDistance, wow, orvelMigrated, noteRemain,
                       appeals, harvest))

struct BlockBonusBlock {
  std::string id, name;
  std::int32_t lv = 0;
};
BOOST_DESCRIBE_STRUCT(BlockBonusBlock, (), (id, name, lv))

BOOST_DEFINE_ENUM_CLASS(BlockBonusRewardType, Qmp)

struct BlockBonusReward {
  BlockBonusRewardType type = BlockBonusRewardType::Qmp;
  std::int32_t count = 0;
  float premiumRatio = 0;
};
BOOST_DESCRIBE_STRUCT(BlockBonusReward, (), (type, count, premiumRatio))

struct BlockBonus {
  std::optional<BlockBonusBlock> block;
  std::optional<BlockBonusReward> reward;
};
BOOST_DESCRIBE_STRUCT(BlockBonus, (), (block, reward))

struct NoteLocationData {
  double lat = 0, lng = 0;
};
BOOST_DESCRIBE_STRUCT(NoteLocationData, (), (lat, lng))

struct NoteTile {
  std::int32_t z = 0, x = 0, y = 0;
};
BOOST_DESCRIBE_STRUCT(NoteTile, (), (z, x, y))

struct NoteLocation {
  std::optional<NoteLocationData> location;
  std::string viewName;
  std::vector<NoteTile> tiles;
};
BOOST_DESCRIBE_STRUCT(NoteLocation, (), (location, viewName, tiles))

struct Note {
  std::string id, title, mapTitle;
  std::optional<NoteLocation> noteLocation;
  std::string description, imageId, imageUrl;
  std::int32_t userDate = 0;  // date chosen by the player
  std::int32_t created = 0, updated = 0;
};
BOOST_DESCRIBE_STRUCT(Note, (),
                      (id, title, mapTitle, noteLocation, description, imageId, imageUrl, userDate, created,
                       updated))

struct TileNote {  // a note as listed by a map tile
  std::string id, mapTitle;
  std::optional<NoteLocation> noteLocation;
};
BOOST_DESCRIBE_STRUCT(TileNote, (), (id, mapTitle, noteLocation))

struct SpotLocation {
  std::string latitude, longitude;
};
BOOST_DESCRIBE_STRUCT(SpotLocation, (), (latitude, longitude))

struct SpotCheckinAction {
  std::string imageUrl, text;
};
BOOST_DESCRIBE_STRUCT(SpotCheckinAction, (), (imageUrl, text))

struct SpotAttribute {
  std::int32_t attributeId = 0;
  std::string name, description, availablePeriodStartTime, availablePeriodEndTime;
  std::int32_t logoId = 0, checkinCount = 0;
  std::string firstCheckinTime, latestCheckinTime, spotCheckinCode;
  std::vector<SpotCheckinAction> spotCheckinActions;
  std::string spotDescription, spotPictureId;
};
BOOST_DESCRIBE_STRUCT(SpotAttribute, (),
                      (attributeId, name, description, availablePeriodStartTime, availablePeriodEndTime,
                       logoId, checkinCount, firstCheckinTime, latestCheckinTime, spotCheckinCode,
                       spotCheckinActions, spotDescription, spotPictureId))

struct SpotsResponse {
  std::string id, name, displayName, description;
  std::int32_t fixtureId = 0;
  std::int32_t circleRadius = 0;  // metres within which the player may check in
  bool visibleCircle = false;
  std::string pictureId;
  std::string availablePeriodStartTime, availablePeriodEndTime, availableTimeStartTime, availableTimeEndTime;
  std::optional<SpotLocation> location;
  std::int32_t checkinCount = 0;
  std::string firstCheckinTime, latestCheckinTime;
  std::vector<SpotAttribute> attributes;
};
BOOST_DESCRIBE_STRUCT(SpotsResponse, (),
                      (id, name, displayName, description, fixtureId, circleRadius, visibleCircle, pictureId,
                       availablePeriodStartTime, availablePeriodEndTime, availableTimeStartTime,
                       availableTimeEndTime, location, checkinCount, firstCheckinTime, latestCheckinTime,
                       attributes))

struct MapDefaultParam {  // the view of the map that opens a stamp rally
  std::int32_t zoomLevel = 0;
  std::string longitude, latitude;
};
BOOST_DESCRIBE_STRUCT(MapDefaultParam, (), (zoomLevel, longitude, latitude))

struct StampRalliesResponse {
  std::int32_t id = 0;
  std::string name, description;
  std::optional<MapDefaultParam> mapDefaultParam;
  std::int32_t requiredSpotCount = 0, sortNum = 0, sortNumByName = 0, checkinedSpotCount = 0;
  std::int32_t achieveRate = 0;  // percent
  std::string firstCheckinTime, latestCheckinTime, achievedTime;
  std::string availablePeriodStartTime, availablePeriodEndTime;
};
BOOST_DESCRIBE_STRUCT(StampRalliesResponse, (),
                      (id, name, description, mapDefaultParam, requiredSpotCount, sortNum, sortNumByName,
                       checkinedSpotCount, achieveRate, firstCheckinTime, latestCheckinTime, achievedTime,
                       availablePeriodStartTime, availablePeriodEndTime))

enum class MyMessageBoxType {
  ManagePresent = 0,
  SysteReasonStart = 1000000,
  SystemReason_BatchPaintCompleteBonus = 1000001,
  SystemReason_BatchFinish = 1000002,
};
BOOST_DESCRIBE_ENUM(MyMessageBoxType, ManagePresent, SysteReasonStart, SystemReason_BatchPaintCompleteBonus,
                    SystemReason_BatchFinish)

struct MyMessageBox {
  std::string id;
  MyMessageBoxType reasonType = MyMessageBoxType::ManagePresent;
  std::optional<std::int32_t> freeWalkStoneCount, noteCount;
  std::string title, description;
  std::int32_t expire = 0, created = 0;
  std::optional<std::int32_t> readAt, receiveAt;
};
BOOST_DESCRIBE_STRUCT(MyMessageBox, (),
                      (id, reasonType, freeWalkStoneCount, noteCount, title, description, expire, created,
                       readAt, receiveAt))

}  // namespace network::records
