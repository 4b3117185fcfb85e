#pragma once

#include <boost/describe/class.hpp>
#include <cstdint>
#include <string>

#include "masterdata/tables/unread.h"

namespace masterdata {

// What the fixture type of a painted block means.
enum class BlockFixtureType : std::int8_t {
  HarvestField = 1,  // grows, ripens and is harvested by a tap
  Tappable = 2,      // a painted block can still be tapped, until the player's visit expires
};

// The painted percentage of a quarter from which its last blocks are marked and can be painted from afar,
// even without a painted neighbour.
inline constexpr std::int32_t kLastBlocksFrom = 80;

// The appearance of a painted city block. Ground patterns: 0 is bare, 1 to 16 are the cells of the ground
// texture. Props: 0 is none, any other value is the number of a BlockProps row and of its model.
struct BlockFixtures {
  std::int32_t id = 0;             // the server assigns one to each painted block
  std::int8_t type = 0;            // BlockFixtureType; any other value is a plain painted block
  std::int8_t texturePattern = 0;  // ground pattern of every painted block except a growing field
  float weight = 0;
  Unread<std::int32_t> nextHarvestLimit, vacantPropsPrefabId;
  std::int32_t growingPropsPrefabId = 0;  // props while a harvest field regrows
  std::int8_t growingTexturePattern = 0;  // ground pattern while a harvest field regrows
  std::int32_t yeildPropsPrefabId = 0;    // props of a ripe field, or of a plain painted block
  Unread<std::int8_t> yeildTexturePattern;
};
BOOST_DESCRIBE_STRUCT(BlockFixtures, (),
                      (id, type, texturePattern, weight, nextHarvestLimit, vacantPropsPrefabId,
                       growingPropsPrefabId, growingTexturePattern, yeildPropsPrefabId, yeildTexturePattern))

// A corner of the outline of Japan. The rows in file order are one closed polygon.
struct BlockJapanBoundary {
  std::int32_t id = 0;
  double lat = 0;  // degrees
  double lng = 0;  // degrees
};
BOOST_DESCRIBE_STRUCT(BlockJapanBoundary, (), (id, lat, lng))

}  // namespace masterdata
