#pragma once

#include <boost/describe/class.hpp>
#include <cstdint>
#include <string>

namespace masterdata {

// Models of a check-in spot.
struct SpotFixtures {
  std::int32_t id = 0;                  // the spot's fixture id
  std::int32_t defaultFixtureId = 0;    // model of its number
  std::int32_t checkedInFixtureId = 0;  // model that the field shows
};
BOOST_DESCRIBE_STRUCT(SpotFixtures, (), (id, defaultFixtureId, checkedInFixtureId))

// -- Defined with the others, never loaded

struct SpotAttributes {
  std::int32_t id = 0;
  std::string name, description;
  std::int32_t availablePeriodStartTime = 0, availablePeriodEndTime = 0, logoId = 0, order = 0;
};
BOOST_DESCRIBE_STRUCT(SpotAttributes, (),
                      (id, name, description, availablePeriodStartTime, availablePeriodEndTime, logoId,
                       order))

struct DynamicSpotPopTable {
  std::int32_t id = 0, tileX = 0, tileY = 0, radius = 0, kind = 0, fixtureId = 0, weight = 0, startTime = 0,
               endTime = 0;
};
BOOST_DESCRIBE_STRUCT(DynamicSpotPopTable, (),
                      (id, tileX, tileY, radius, kind, fixtureId, weight, startTime, endTime))

}  // namespace masterdata
