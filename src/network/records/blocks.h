#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "network/request/shared_records.h"

// What the server knows about blocks, and how an action changes it. Times are Unix seconds unless marked
// otherwise; counts that may exceed 32 bits are sent as decimal text.
namespace network::records::Block {

BOOST_DEFINE_ENUM_CLASS(StateNumber, None, Visited, Painted)

struct State {
  std::string blockId;
  std::optional<StateNumber> stateNumber;
  std::optional<std::int32_t> fixtureId, lastVisitTime, lastHarvestTime;
};
BOOST_DESCRIBE_STRUCT(State, (), (blockId, stateNumber, fixtureId, lastVisitTime, lastHarvestTime))

struct CriterionBoxStateResult {  // the box that stands on the block
  std::int32_t id = 0;
};
BOOST_DESCRIBE_STRUCT(CriterionBoxStateResult, (), (id))

struct StateResponse : State {
  std::optional<CriterionBoxStateResult> criterionBox;
  std::int32_t remoteQmp = 0;  // walking points for painting the block from afar
};
BOOST_DESCRIBE_STRUCT(StateResponse, (State), (criterionBox, remoteQmp))

BOOST_DEFINE_ENUM_CLASS(UseRangePaintType, Wow, WalkStone)

struct StateUpdating {
  std::vector<std::string> blockIds;
  std::optional<UseRangePaintType> useWowType;  // absent for an ordinary visit
};
BOOST_DESCRIBE_STRUCT(StateUpdating, (), (blockIds, useWowType))

struct StateUpdatingWithOtherParams {
  std::vector<std::string> blockIds;
};
BOOST_DESCRIBE_STRUCT(StateUpdatingWithOtherParams, (), (blockIds))

struct TapLocation {
  std::string lat, lng;  // decimal degrees with all digits
};
BOOST_DESCRIBE_STRUCT(TapLocation, (), (lat, lng))

struct StateUpdatingsWithTapLocation : TapLocation {
  std::vector<std::string> blockIds;
};
BOOST_DESCRIBE_STRUCT(StateUpdatingsWithTapLocation, (TapLocation), (blockIds))

// What a range paint would bring at a place and time. The use of the offer sends it back, and paints just
// that.
struct RangePaintOffer {
  std::optional<std::int32_t> unpainted, useful;  // blocks; `useful` counts those for which it is worth it
  double lat = 0, lng = 0;
  std::int64_t time = 0;
};
BOOST_DESCRIBE_STRUCT(RangePaintOffer, (), (unpainted, useful, lat, lng, time))

struct RangePaintUpdating {
  UseRangePaintType useWowType = UseRangePaintType::Wow;
  std::optional<RangePaintOffer> offer;  // absent without a connection: paints around the player
};
BOOST_DESCRIBE_STRUCT(RangePaintUpdating, (), (useWowType, offer))

struct BlockPercentResult {
  std::string blockId;
  std::int32_t blockLevel = 0;
  std::string blockName;
  std::int32_t beforePercent = 0, afterPercent = 0;
};
BOOST_DESCRIBE_STRUCT(BlockPercentResult, (), (blockId, blockLevel, blockName, beforePercent, afterPercent))

struct HarvestReward {
  std::int32_t walkStones = 0, rankExp = 0;
};
BOOST_DESCRIBE_STRUCT(HarvestReward, (), (walkStones, rankExp))

struct TreasureBoxItem {
  std::int32_t id = 0, count = 0;
  bool isNew = false;
  bool presentBox = false;  // the item was sent to the present box, because the bag is full
  std::int32_t destroyedCount = 0;
};
BOOST_DESCRIBE_STRUCT(TreasureBoxItem, (), (id, count, isNew, presentBox, destroyedCount))

using CriterionBoxItem = TreasureBoxItem;

struct Reward {  // the contents of a treasure box that stood on a block
  std::int32_t id = 0;
  std::vector<CriterionBoxItem> items;
  std::int32_t freeWalkStoneCount = 0;
};
BOOST_DESCRIBE_STRUCT(Reward, (), (id, items, freeWalkStoneCount))

struct StateChangingResult : State {
  std::int32_t usedQmp = 0;
  std::vector<BlockPercentResult> blockPercents;  // painted shares of the regions around the block
  std::optional<Reward> criterionBoxReward;
  std::optional<HarvestReward> harvestReward;
};
BOOST_DESCRIBE_STRUCT(StateChangingResult, (State),
                      (usedQmp, blockPercents, criterionBoxReward, harvestReward))

struct PlayerUpdates {
  std::optional<Qmp> qmp;
  std::string rankExp, maxBlockArea, totalBlockArea;
  std::optional<Wow> wow;
  std::optional<Harvest> harvest;
};
BOOST_DESCRIBE_STRUCT(PlayerUpdates, (), (qmp, rankExp, maxBlockArea, totalBlockArea, wow, harvest))

struct UseRangePaintResult {
  UseRangePaintType requested = UseRangePaintType::Wow, actual = UseRangePaintType::Wow;
  std::int32_t usedWalkStone = 0;
  std::int32_t painted = 0;  // number of blocks
};
BOOST_DESCRIBE_STRUCT(UseRangePaintResult, (), (requested, actual, usedWalkStone, painted))

struct AddedRankExps {
  std::string total, harvest, paint;
};
BOOST_DESCRIBE_STRUCT(AddedRankExps, (), (total, harvest, paint))

struct PlayerRankUpable {
  std::string addedRankExp;
  std::optional<WalkStone> walkStone;
};
BOOST_DESCRIBE_STRUCT(PlayerRankUpable, (), (addedRankExp, walkStone))

struct StateChangingsResponse : PlayerRankUpable {
  std::string playerId;
  std::vector<StateChangingResult> blocks;
  std::optional<PlayerUpdates> playerUpdates;
  std::optional<std::vector<FieldEfficacy>> fieldEfficacies;
  std::vector<BlockBonus> blockBonuses;
  std::optional<BadgeCountResult> badge;
  std::optional<UseRangePaintResult> useWowResult;
  std::optional<AddedRankExps> addedRankExps;
};
BOOST_DESCRIBE_STRUCT(StateChangingsResponse, (PlayerRankUpable),
                      (playerId, blocks, playerUpdates, fieldEfficacies, blockBonuses, badge, useWowResult,
                       addedRankExps))

struct RangePaintResponse {
  std::vector<std::string> reservedBlockIds;
  std::uint64_t lastProcessedTimestamp = 0;
  std::optional<UseRangePaintResult> useWowResult;
  std::optional<PlayerUpdates> playerUpdates;
  std::optional<WalkStone> walkStone;
  std::vector<BlockBonus> blockBonuses;  // bonuses for regions that are now completely painted
};
BOOST_DESCRIBE_STRUCT(RangePaintResponse, (),
                      (reservedBlockIds, lastProcessedTimestamp, useWowResult, playerUpdates, walkStone,
                       blockBonuses))

struct RandomLocation {
  double lat = 0, lng = 0;
};
BOOST_DESCRIBE_STRUCT(RandomLocation, (), (lat, lng))

struct Random {  // the randomly chosen place
  std::string name;
  std::int32_t iconId = 0;
  std::optional<RandomLocation> center;
  std::optional<Note> note;
  std::vector<Note> recentNotes;
};
BOOST_DESCRIBE_STRUCT(Random, (), (name, iconId, center, note, recentNotes))

struct StateRandomResponse : StateChangingsResponse {
  std::optional<Random> random;
};
BOOST_DESCRIBE_STRUCT(StateRandomResponse, (StateChangingsResponse), (random))

struct BackgroundVisitPoint {
  double lng = 0, lat = 0;
  std::uint64_t timestamp = 0;  // Unix milliseconds
  float radius = 0;             // metres around the point that count as visited
  bool foreground = false;
};
BOOST_DESCRIBE_STRUCT(BackgroundVisitPoint, (), (lng, lat, timestamp, radius, foreground))

struct PutBackgroudVisitBody {
  std::vector<BackgroundVisitPoint> visitPoints;
  bool isAll = false;  // whether the game has no other points to report
};
BOOST_DESCRIBE_STRUCT(PutBackgroudVisitBody, (), (visitPoints, isAll))

struct BackGroundVisitResponse {
  std::vector<std::string> reservedBlockIds;  // blocks that will be painted
  std::uint64_t lastProcessedTimestamp = 0;   // Unix milliseconds of the last point used
  std::int32_t metres = 0;                    // how much longer the way is that counts; less than 0: shorter
  std::int32_t waiting = 0;                   // blocks that can be painted later
  std::int32_t boxes = 0;                     // opened boxes whose content went to the inbox
  std::vector<BlockBonus> blockBonuses;       // bonuses for regions that are now completely painted
};
BOOST_DESCRIBE_STRUCT(BackGroundVisitResponse, (),
                      (reservedBlockIds, lastProcessedTimestamp, metres, waiting, boxes, blockBonuses))

struct ReservedCountResponse {
  std::int32_t count = 0, limit = 0;
  bool running = false;  // the server is still processing a walk
};
BOOST_DESCRIBE_STRUCT(ReservedCountResponse, (), (count, limit, running))

struct BlockIds {
  std::vector<std::string> blockIds;
};
BOOST_DESCRIBE_STRUCT(BlockIds, (), (blockIds))

struct PaintedPlace {
  double lat = 0, lng = 0;
  std::int32_t painted = 0;  // painted city blocks around the place
};
BOOST_DESCRIBE_STRUCT(PaintedPlace, (), (lat, lng, painted))

struct PaintedPart {
  std::string blockId;
  float share = 0;  // painted share of the region's city blocks, from 0 to 1
};
BOOST_DESCRIBE_STRUCT(PaintedPart, (), (blockId, share))

struct BlockPercent {
  std::string blockId;
  std::optional<std::int32_t> percent;
  std::int32_t painted = 0;  // number of painted city blocks; also counts a share below 1%
  // For municipalities and larger regions: the painted regions one level below. `places` is filled only for
  // the country, where painted regions may be too small to see.
  std::vector<PaintedPart> parts;
  std::vector<PaintedPlace> places;
};
BOOST_DESCRIBE_STRUCT(BlockPercent, (), (blockId, percent, painted, parts, places))

struct BlockPercentsAndBlockBonus {
  std::vector<BlockPercent> blockPercents;
};
BOOST_DESCRIBE_STRUCT(BlockPercentsAndBlockBonus, (), (blockPercents))

}  // namespace network::records::Block
