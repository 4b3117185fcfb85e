#pragma once

#include <boost/describe/class.hpp>
#include <cstdint>
#include <string>
#include <vector>

#include "masterdata/tables/unread.h"

namespace masterdata {

// Limits the purchases of a product. The server counts them.
enum class SaleType : std::int16_t {
  None = 0,
  LimitCount = 100,
  LimitCountInWeek = 200,
  LimitCountInMonth = 300
};

// A product sold for real money through the store. `param1` is "currency" (`param2` paid and `param3` free
// walk stones), "execute" (`param2` the action, `param3` its limit) or "efficacy" (`param2` FieldEfficacyData
// ids).
struct OpWalkStoneShopList {
  std::int32_t id = 0;
  std::string productId;  // id in the store, unique
  Unread<std::string> voucherId;
  Unread<std::int32_t> iosPriceTier;
  std::int32_t androidPriceYen = 0;  // shown when the store does not list the product
  Unread<std::string> osType;
  std::string placement;           // the shelf that offers the product
  std::int32_t bannerId = 0;       // picture; 0: none
  std::int32_t saleBannerId = 0;   // picture beside the banner; 0: none
  std::int32_t tooltipTextId = 0;  // note on the product; 0: none
  std::string helpArticleId;       // help article about the product's contents
  std::int16_t priority = 0;       // products with a lower number take the place of others
  Unread<std::int32_t> shopGroupId;
  std::int16_t sortNum = 0;            // order on the shelf
  std::int32_t nameTextId = 0;         // shown when the store does not list the product
  std::int32_t descriptionTextId = 0;  // shown when the store does not list the product
  std::int16_t saleType = 0;           // a value of SaleType
  std::int16_t purchaseLimitNum = 0;   // 0: no limit
  Unread<bool> timeSale;
  std::int32_t saleStart = 0;  // Unix seconds; 0: no start
  std::int32_t saleEnd = 0;    // Unix seconds, inclusive; 0: no end
  std::string param1, param2, param3;
  Unread<std::string> param4;
};
BOOST_DESCRIBE_STRUCT(OpWalkStoneShopList, (),
                      (id, productId, voucherId, iosPriceTier, androidPriceYen, osType, placement, bannerId,
                       saleBannerId, tooltipTextId, helpArticleId, priority, shopGroupId, sortNum, nameTextId,
                       descriptionTextId, saleType, purchaseLimitNum, timeSale, saleStart, saleEnd, param1,
                       param2, param3, param4))

// A service sold for walk stones, found by `productId`: "wow", "circle_expansion", "qmp_charge", "10_notes"
// (`param1` notes) or "random_state_all".
struct OpItemShopList {
  std::int32_t id = 0;
  std::string productId;
  Unread<std::string> osType, placement;
  std::int32_t shopGroupId = 0;  // row of the table OpItemShopGroupList
  std::int16_t sortNum = 0;      // order in the group
  std::int32_t nameTextId = 0, descriptionTextId = 0;
  Unread<bool> paidOnly;
  std::int32_t purchasePrice = 0;  // price of one, in walk stones
  Unread<std::int16_t> saleType;
  std::int16_t purchaseLimitNum = 0;  // limit for each player; 0: none
  Unread<bool> timeSale;
  Unread<std::int32_t> saleStart, saleEnd;
  std::string param1;
  Unread<std::string> effect, param2, param3, param4;
  std::int32_t itemId1 = 0;
  std::int16_t itemNum1 = 0;
  std::int32_t itemId2 = 0;
  std::int16_t itemNum2 = 0;
  std::int32_t itemId3 = 0;
  std::int16_t itemNum3 = 0;
  std::int32_t itemId4 = 0;
  std::int16_t itemNum4 = 0;
  std::int32_t itemId5 = 0;
  std::int16_t itemNum5 = 0;
};
BOOST_DESCRIBE_STRUCT(OpItemShopList, (),
                      (id, productId, osType, placement, shopGroupId, sortNum, nameTextId, descriptionTextId,
                       paidOnly, purchasePrice, saleType, purchaseLimitNum, timeSale, saleStart, saleEnd,
                       effect, param1, param2, param3, param4, itemId1, itemNum1, itemId2, itemNum2, itemId3,
                       itemNum3, itemId4, itemNum4, itemId5, itemNum5))

struct ItemCount {
  std::int32_t itemId, count;
};
// Returns the items in a product of the item shop; none for a service.
inline std::vector<ItemCount> ItemsOf(const OpItemShopList& line) {
  std::vector<ItemCount> items{{line.itemId1, line.itemNum1},
                               {line.itemId2, line.itemNum2},
                               {line.itemId3, line.itemNum3},
                               {line.itemId4, line.itemNum4},
                               {line.itemId5, line.itemNum5}};
  std::erase_if(items, [](const ItemCount& item) { return item.itemId == 0 || item.count == 0; });
  return items;
}

// A group of products in the item shop.
struct OpItemShopGroupList {
  std::int32_t id = 0;
  std::int32_t textId = 0;   // heading of the group
  std::int32_t sortNum = 0;  // order of the groups
  Unread<bool> timeSale;
  Unread<std::int32_t> saleStart, saleEnd;
};
BOOST_DESCRIBE_STRUCT(OpItemShopGroupList, (), (id, textId, sortNum, timeSale, saleStart, saleEnd))

}  // namespace masterdata
