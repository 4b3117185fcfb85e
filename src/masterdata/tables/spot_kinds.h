#pragma once

#include <boost/describe/class.hpp>
#include <cstdint>
#include <string>

namespace masterdata {

// A kind of check-in spot. The game downloads only its model, as a row of SpotFixtures.
struct SpotKind {
  std::int32_t id = 0;  // fixture id of the spots of this kind
  std::int32_t modelId = 0;
  std::int32_t attributeId = 0;  // attribute for which a check-in counts
  std::string name;              // name of the attribute, in both languages
  std::int32_t logoId = 0;       // logo beside the names of these spots; 0: none
};
BOOST_DESCRIBE_STRUCT(SpotKind, (), (id, modelId, attributeId, name, logoId))

// A greeting for players who check in at a spot. Only the server reads it.
struct SpotGreeting {
  std::string kind, textJa, textEn;
};
BOOST_DESCRIBE_STRUCT(SpotGreeting, (), (kind, textJa, textEn))

// Attributes that each spot has in addition to that of its kind: rallies for any spot, and the monthly rally,
// ask for them.
constexpr std::int32_t kAnySpot = 3, kSpotOfTheMonth = 8;

}  // namespace masterdata
