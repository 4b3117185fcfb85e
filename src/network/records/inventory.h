/*
 * Plain records about the player's bag: its items, the data for selling, using and extending, a
 * change event and a bug report. They hold no logic. Each struct is followed by a
 * BOOST_DESCRIBE_STRUCT line that makes its members visible to reflection, so a new member has to
 * be added in both places; left out of the description, it still compiles but code that walks the
 * members passes over it. Larger records nest smaller ones, which therefore come first.
 */
#pragma once

#include <chrono>
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "network/request/envelope.h"
#include "network/request/shared_records.h"

namespace network::records::Inventory {

struct Item {
  std::int32_t id = 0;  // row of the table ItemData
  std::int32_t bagCount = 0;
  bool isNew = false;                 // the player hasn't seen the item yet
  // Needs no initialiser, because a default-constructed time_point is the epoch, the very value
  // that stands for unknown.
  std::chrono::sys_seconds lastGain;  // 1970: unknown
};
BOOST_DESCRIBE_STRUCT(Item, (), (id, bagCount, isNew, lastGain))

struct SyncInfo {
  std::vector<std::int32_t> additionalKnownItemIds;  // items that the player has seen
};
BOOST_DESCRIBE_STRUCT(SyncInfo, (), (additionalKnownItemIds))

struct ItemSelling {
  std::int32_t id = 0, count = 0;
};
BOOST_DESCRIBE_STRUCT(ItemSelling, (), (id, count))

struct ItemUse {
  // Starts at 1, unlike the other counts here, so a default record means a single use.
  std::int32_t count = 1;
};
BOOST_DESCRIBE_STRUCT(ItemUse, (), (count))

struct ItemUseResult {
  std::vector<std::int32_t> efficacyErrorCodes;
  std::optional<Player> player;
  // The optional keeps "no list" apart from "an empty list"; the plain vectors in this struct
  // can't make that difference.
  std::optional<std::vector<FieldEfficacy>> fieldEfficacies;
  std::vector<std::string> experiments;
};
BOOST_DESCRIBE_STRUCT(ItemUseResult, (), (efficacyErrorCodes, player, fieldEfficacies, experiments))

struct Product {  // an extension of the bag
  std::int32_t id = 0;
  bool isAlternate = false;
};
BOOST_DESCRIBE_STRUCT(Product, (), (id, isAlternate))

struct ConsumeAlternateItemResult {
  std::int32_t id = 0, usedCount = 0, remainingCount = 0;
};
BOOST_DESCRIBE_STRUCT(ConsumeAlternateItemResult, (), (id, usedCount, remainingCount))

struct ConsumeWalkStoneResult {
  std::int32_t usedCount = 0;
  std::optional<WalkStone> remainingWalkStone;
};
BOOST_DESCRIBE_STRUCT(ConsumeWalkStoneResult, (), (usedCount, remainingWalkStone))

struct PlayerUpdates {
  std::int32_t maxInventoryCount = 0;
};
BOOST_DESCRIBE_STRUCT(PlayerUpdates, (), (maxInventoryCount))

struct ExpandInventoryResult {
  // Nothing in the type ties these three together: both payments may be set, or neither, so test
  // each before reading it.
  std::optional<ConsumeAlternateItemResult> alternateItem;
  std::optional<ConsumeWalkStoneResult> walkStone;
  std::optional<PlayerUpdates> playerUpdates;
};
BOOST_DESCRIBE_STRUCT(ExpandInventoryResult, (), (alternateItem, walkStone, playerUpdates))

struct BagChangePayload {  // payload of the game event "UpdateBag"
  std::int32_t itemId = 0;
  std::int32_t count = 0;  // new count in the bag
  std::chrono::sys_seconds lastGain;
};
BOOST_DESCRIBE_STRUCT(BagChangePayload, (), (itemId, count, lastGain))

struct EquipSlotsCache {};  // empty, because players carry no equipment
// BugReport has a member of this type, so it gets a description even with no members to list.
BOOST_DESCRIBE_STRUCT(EquipSlotsCache, (), ())

struct BugReport {
  std::string message;
  // Optional, since an Item full of zeros couldn't be told from a real one with a count of 0.
  std::optional<Item> wrong, expect;
  std::vector<Item> lastCheckPass;
  EquipSlotsCache lastCheckPassSlots;
  std::vector<Common::Events> lastEventHistory;
};
BOOST_DESCRIBE_STRUCT(BugReport, (),
                      (message, wrong, expect, lastCheckPass, lastCheckPassSlots, lastEventHistory))

}  // namespace network::records::Inventory
