#pragma once

#include <boost/describe/class.hpp>
#include <cstdint>

#include "masterdata/tables/unread.h"

namespace masterdata {

// A treasure box that the server puts on city blocks. The server sends the contents with the reward; the game
// only checks whether an id exists.
struct CriterionBox {
  std::int32_t id = 0, itemId1 = 0, itemRate1 = 0, itemMin1 = 0, itemMax1 = 0, itemId2 = 0, itemRate2 = 0,
               itemMin2 = 0, itemMax2 = 0, itemId3 = 0, itemRate3 = 0, itemMin3 = 0, itemMax3 = 0,
               walkStoneRate = 0, walkStoneMin = 0, walkStoneMax = 0;
  Unread<std::int32_t> itemId4, itemRate4, itemMin4, itemMax4, itemId5, itemRate5, itemMin5, itemMax5,
      itemId6, itemRate6, itemMin6, itemMax6, itemId7, itemRate7, itemMin7, itemMax7, itemId8, itemRate8,
      itemMin8, itemMax8, keyRate, keyMin, keyMax, treasureBoxType;
};
BOOST_DESCRIBE_STRUCT(CriterionBox, (),
                      (id, treasureBoxType, itemId1, itemRate1, itemMin1, itemMax1, itemId2, itemRate2,
                       itemMin2, itemMax2, itemId3, itemRate3, itemMin3, itemMax3, itemId4, itemRate4,
                       itemMin4, itemMax4, itemId5, itemRate5, itemMin5, itemMax5, itemId6, itemRate6,
                       itemMin6, itemMax6, itemId7, itemRate7, itemMin7, itemMax7, itemId8, itemRate8,
                       itemMin8, itemMax8, keyRate, keyMin, keyMax, walkStoneRate, walkStoneMin,
                       walkStoneMax))

}  // namespace masterdata
