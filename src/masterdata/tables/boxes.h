#pragma once

#include <boost/describe/class.hpp>
#include <cstdint>

#include "masterdata/tables/unread.h"

namespace masterdata {

// A treasure box that the server puts on city blocks. What a box held comes with its reward; the game only
// asks whether an id exists.
struct CriterionBox {
  std::int32_t id = 0, treasureBoxType = 0, itemId1 = 0, itemRate1 = 0, itemMin1 = 0, itemMax1 = 0,
               itemId2 = 0, itemRate2 = 0, itemMin2 = 0, itemMax2 = 0, itemId3 = 0, itemRate3 = 0,
               itemMin3 = 0, itemMax3 = 0, walkStoneRate = 0, walkStoneMin = 0, walkStoneMax = 0;
  Unread<std::int32_t> itemId4, itemRate4, itemMin4, itemMax4, itemId5, itemRate5, itemMin5, itemMax5,
      itemId6, itemRate6, itemMin6, itemMax6, itemId7, itemRate7, itemMin7, itemMax7, itemId8, itemRate8,
      itemMin8, itemMax8, keyRate, keyMin, keyMax;
};
BOOST_DESCRIBE_STRUCT(CriterionBox, (),
                      (id, treasureBoxType, itemId1, itemRate1, itemMin1, itemMax1, itemId2, itemRate2,
                       itemMin2, itemMax2, itemId3, itemRate3, itemMin3, itemMax3, itemId4, itemRate4,
                       itemMin4, itemMax4, itemId5, itemRate5, itemMin5, itemMax5, itemId6, itemRate6,
                       itemMin6, itemMax6, itemId7, itemRate7, itemMin7, itemMax7, itemId8, itemRate8,
                       itemMin8, itemMax8, keyRate, keyMin, keyMax, walkStoneRate, walkStoneMin,
                       walkStoneMax))

// -- Defined with the others, never loaded

struct CriterionBoxDropRate {
  std::int32_t id = 0, criterionBoxId1 = 0;
  float dropRate1 = 0;
  std::int32_t criterionBoxId2 = 0;
  float dropRate2 = 0;
  std::int32_t criterionBoxId3 = 0;
  float dropRate3 = 0;
};
BOOST_DESCRIBE_STRUCT(CriterionBoxDropRate, (),
                      (id, criterionBoxId1, dropRate1, criterionBoxId2, dropRate2, criterionBoxId3,
                       dropRate3))

struct TreasureBoxType {
  std::int32_t id = 0;
  float popRate = 0;
  std::int32_t timerHourMin = 0;
  std::int8_t timerMinuteMin = 0, timerSecondMin = 0;
  std::int32_t timerHourMax = 0;
  std::int8_t timerMinuteMax = 0, timerSecondMax = 0;
  std::int32_t prefabId = 0, elementId = 0, nameTextId = 0;
};
BOOST_DESCRIBE_STRUCT(TreasureBoxType, (),
                      (id, popRate, timerHourMin, timerMinuteMin, timerSecondMin, timerHourMax,
                       timerMinuteMax, timerSecondMax, prefabId, elementId, nameTextId))

}  // namespace masterdata
