#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "framework/records/ordered_dictionary.h"
#include "network/request/shared_records.h"

// Products sold for real money.
namespace network::records::WalkStoneShop {

struct WalkStoneProduct {
  std::int32_t id = 0;             // row of the table OpWalkStoneShopList
  std::int32_t purchaseCount = 0;  // purchases by this player
  std::int32_t keptCount = 0;      // bought blocks that later walks will paint
};
BOOST_DESCRIBE_STRUCT(WalkStoneProduct, (), (id, purchaseCount, keptCount))

struct PurchaseProduct {
  std::string id;       // the product's id in the store
  std::string receipt;  // proof of purchase from the store
  std::int32_t age = 0;
};
BOOST_DESCRIBE_STRUCT(PurchaseProduct, (), (id, receipt, age))

struct PlayerUpdates {
  std::optional<NoteRemain> noteRemain;
};
BOOST_DESCRIBE_STRUCT(PlayerUpdates, (), (noteRemain))

struct PurchaseResult {
  std::optional<WalkStone> walkStone;
  std::optional<std::vector<FieldEfficacy>> fieldEfficacies;
  std::optional<PlayerUpdates> playerUpdates;
  framework::OrderedDictionary<std::string, std::string> additionalResults;
  std::vector<WalkStoneProduct> products;  // the shop after the purchase
  std::optional<BadgeCountResult> badge;
};
BOOST_DESCRIBE_STRUCT(PurchaseResult, (),
                      (walkStone, fieldEfficacies, playerUpdates, additionalResults, products, badge))

}  // namespace network::records::WalkStoneShop

// Products sold for walk stones.
namespace network::records::BillingItemShop {

struct Product {
  std::int32_t id = 0;  // row of the table OpItemShopList
  std::optional<std::int32_t> purchaseCount;
  std::vector<std::int32_t> playerItemCounts;
};
BOOST_DESCRIBE_STRUCT(Product, (), (id, purchaseCount, playerItemCounts))

struct PurchaseProduct {
  std::int32_t id = 0, count = 0;
};
BOOST_DESCRIBE_STRUCT(PurchaseProduct, (), (id, count))

struct PlayerUpdates {
  std::optional<Qmp> qmp;
  std::optional<NoteRemain> noteRemain;
};
BOOST_DESCRIBE_STRUCT(PlayerUpdates, (), (qmp, noteRemain))

struct PurchaseResult {
  std::optional<WalkStone> walkStone;
  std::optional<PlayerUpdates> playerUpdates;
  std::optional<std::vector<FieldEfficacy>> fieldEfficacies;
  std::optional<BadgeCountResult> badge;
};
BOOST_DESCRIBE_STRUCT(PurchaseResult, (), (walkStone, playerUpdates, fieldEfficacies, badge))

}  // namespace network::records::BillingItemShop
