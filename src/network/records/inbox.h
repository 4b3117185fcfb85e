#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "network/request/shared_records.h"

namespace network::records {

struct ReceiveRequest {
  std::vector<std::string> ids;
};
BOOST_DESCRIBE_STRUCT(ReceiveRequest, (), (ids))

}  // namespace network::records

namespace network::records::PresentBoxes {

enum class ReasonType {
  ManagePresent = 0,
  ExcessByMonsterDrip,
  ExcessByItemDrip,
  ExcessByTreasureBox,
  ExcessByRankUpReward,
  ExcessByGatherReward,
  RaidRankingReward,
  SysteReasonStart = 1000000,
  SystemReason_BatchPaintCompleteBonus,
  SystemReason_BatchFinish
};
BOOST_DESCRIBE_ENUM(ReasonType, ManagePresent, ExcessByMonsterDrip, ExcessByItemDrip, ExcessByTreasureBox,
                    ExcessByRankUpReward, ExcessByGatherReward, RaidRankingReward, SysteReasonStart,
                    SystemReason_BatchPaintCompleteBonus, SystemReason_BatchFinish)

// The contents of `reasonFreeMsg`, as JSON, for the two SystemReason types.
struct BatchPaintCompleteBonus {
  std::string blockId, blockName;
};
BOOST_DESCRIBE_STRUCT(BatchPaintCompleteBonus, (), (blockId, blockName))
struct BatchFinish {
  std::int32_t paintCount = 0;
};
BOOST_DESCRIBE_STRUCT(BatchFinish, (), (paintCount))

struct Item {
  std::int32_t id = 0, count = 0;
};
BOOST_DESCRIBE_STRUCT(Item, (), (id, count))

struct PresentBox {
  std::string id;
  std::optional<Item> item;
  std::optional<std::int32_t> treasureBoxKeyCount, freeWalkStoneCount, noteCount, walkingPoints, reasonTextId;
  std::string reasonFreeMsg;
  ReasonType reasonType = ReasonType::ManagePresent;
  std::int32_t expire = 0;
};
BOOST_DESCRIBE_STRUCT(PresentBox, (),
                      (id, item, treasureBoxKeyCount, freeWalkStoneCount, noteCount, walkingPoints,
                       reasonTextId, reasonFreeMsg, reasonType, expire))

struct PresentBoxAndIsNew : PresentBox {
  bool isNew = false;
};
BOOST_DESCRIBE_STRUCT(PresentBoxAndIsNew, (PresentBox), (isNew))

struct ReceivedPresentBox {
  std::string id;
  std::optional<Item> item;
  std::int32_t treasureBoxKeyCount = 0, freeWalkStoneCount = 0, reasonTextId = 0, expire = 0;
};
BOOST_DESCRIBE_STRUCT(ReceivedPresentBox, (),
                      (id, item, treasureBoxKeyCount, freeWalkStoneCount, reasonTextId, expire))

BOOST_DEFINE_ENUM_CLASS(ReceiveFailureReason, None, Expire, Inventory, OverPossession, OverKey, FailGrant,
                        OverMonsterDrip, OverStockMonster)

struct ReceivedPresentBoxResult {
  std::optional<ReceivedPresentBox> presentBox;
  bool isReceived = false;
  ReceiveFailureReason failureReason = ReceiveFailureReason::None;
};
BOOST_DESCRIBE_STRUCT(ReceivedPresentBoxResult, (), (presentBox, isReceived, failureReason))

struct ReceiveResult {
  std::vector<ReceivedPresentBoxResult> presentBoxes;
  std::optional<BadgeCountResult> badge;
  std::optional<WalkStone> walkStone;
  std::optional<PlayerNoteRemain> player;
};
BOOST_DESCRIBE_STRUCT(ReceiveResult, (), (presentBoxes, badge, walkStone, player))

}  // namespace network::records::PresentBoxes

namespace network::records::MessageBoxes {

struct ReceiveResult {
  std::vector<MyMessageBox> messageBoxes, receivedMessageBoxes;
  std::optional<BadgeCountResult> badge;
  std::optional<WalkStone> walkStone;
  std::optional<PlayerNoteRemain> player;
};
BOOST_DESCRIBE_STRUCT(ReceiveResult, (), (messageBoxes, receivedMessageBoxes, badge, walkStone, player))

}  // namespace network::records::MessageBoxes
