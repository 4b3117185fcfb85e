#pragma once

#include <boost/describe/class.hpp>
#include <cstdint>

#include "masterdata/tables/unread.h"

namespace masterdata {

// The model of a check-in spot.
struct SpotFixtures {
  std::int32_t id = 0;  // the spot's fixture id
  Unread<std::int32_t> defaultFixtureId;
  std::int32_t checkedInFixtureId = 0;  // number of the model
};
BOOST_DESCRIBE_STRUCT(SpotFixtures, (), (id, defaultFixtureId, checkedInFixtureId))

}  // namespace masterdata
