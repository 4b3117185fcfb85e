#pragma once

#include <boost/describe/class.hpp>
#include <cstdint>
#include <string>

#include "masterdata/tables/unread.h"

namespace masterdata {

// What the fixture type of a painted block means.
enum class BlockFixtureType : std::int8_t {
  HarvestField = 1,  // grows, ripens and is harvested by a tap
  Tappable = 2,      // stays tappable while visited
};

// Percent of a section. From there on its last blocks are marked, and can be painted from afar wherever they
// lie.
inline constexpr std::int32_t kLastBlocksFrom = 80;

// The looks of a painted city block. Ground patterns: 0 is bare, 1 to 16 are the cells of the ground texture.
// Props: 0 is none, else a BlockProps row and the prop model of that number.
struct BlockFixtures {
  std::int32_t id = 0;             // the server assigns one to each painted block
  std::int8_t type = 0;            // BlockFixtureType; any other value is a plain painted block
  std::int8_t texturePattern = 0;  // of every painted look but the growing one
  float weight = 0;
  Unread<std::int32_t> nextHarvestLimit, vacantPropsPrefabId;
  std::int32_t growingPropsPrefabId = 0;  // while a harvest field regrows
  std::int8_t growingTexturePattern = 0;  // the same
  std::int32_t yeildPropsPrefabId = 0;    // ripe field, or painted block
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
