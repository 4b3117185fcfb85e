#pragma once

#include <boost/describe/class.hpp>
#include <cstdint>

namespace masterdata {

// A period, from `startTime` to before `endTime`, and the most walk stones that a player earns by harvests on
// a day of this period. The first matching row of the file counts.
struct HarvestEarning {
  std::int32_t id = 0;
  std::int32_t startTime = 0;  // Unix seconds
  std::int32_t endTime = 0, maxStones = 0;
  float dropRate1 = 0;
  std::int32_t dropStones1 = 0;
  float dropRate2 = 0;
  std::int32_t dropStones2 = 0;
  float dropRate3 = 0;
  std::int32_t dropStones3 = 0;
  float dropRate4 = 0;
  std::int32_t dropStones4 = 0;
  float dropRate5 = 0;
  std::int32_t dropStones5 = 0;
};
BOOST_DESCRIBE_STRUCT(HarvestEarning, (),
                      (id, startTime, endTime, maxStones, dropRate1, dropStones1, dropRate2, dropStones2,
                       dropRate3, dropStones3, dropRate4, dropStones4, dropRate5, dropStones5))

}  // namespace masterdata
