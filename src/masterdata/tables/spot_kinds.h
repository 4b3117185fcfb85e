#pragma once

#include <boost/describe/class.hpp>
#include <cstdint>
#include <string>

namespace masterdata {

// A kind of check-in spots. The game downloads its model alone, as a row of SpotFixtures.
struct SpotKind {
  std::int32_t id = 0;  // the fixture id of its spots
  std::int32_t modelId = 0;
  std::int32_t attributeId = 0;  // what a check-in there counts for
  std::string name;              // of the attribute, in both languages
  std::int32_t logoId = 0;       // beside the names of its spots; 0: none
};
BOOST_DESCRIBE_STRUCT(SpotKind, (), (id, modelId, attributeId, name, logoId))

// What is said at some spots to those who check in. Only the server reads it.
struct SpotGreeting {
  std::string kind, textJa, textEn;
};
BOOST_DESCRIBE_STRUCT(SpotGreeting, (), (kind, textJa, textEn))

// Attributes that every spot has beside that of its kind.
constexpr std::int32_t kAnySpot = 3, kSpotOfTheMonth = 8;

}  // namespace masterdata
