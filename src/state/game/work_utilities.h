#pragma once

#include <cstdint>

#include "masterdata/store/table.h"
#include "masterdata/tables/players.h"

namespace state {

struct WorkUtilities {
  // The row of the rank that the experience has reached; the lowest rank's where it is too little for any.
  // None without master data.
  static masterdata::RowRef<masterdata::PlayerRank> RankRow(std::int64_t rankExp);

  // The rank and how far it is to the next: `numerator` of `denominator`, 0 of 1 at the top.
  struct RankGauge {
    std::int32_t rank = 0;
    std::int64_t numerator = 0, denominator = 1;
    float bar() const { return static_cast<float>(numerator) / static_cast<float>(denominator); }
  };
  static RankGauge CalculateRank(std::int64_t rankExp);

  // The places that an item adds to the item box.
  static std::int32_t GetExpansionItemValue(std::int32_t itemId);
};

}  // namespace state
