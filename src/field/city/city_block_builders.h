#pragma once

#include "field/blocks/city_block_builder.h"

namespace field {

// The pool of what draws the city blocks: a builder for each block and tile. Belongs to the city block
// manager.
class CityBlockBuilders : public BlockManager<CityBlockBuilder> {
 public:
  CityBlockBuilders(const Map& map, const masterdata::Database& tables) : BlockManager(map) {
    m_Prefab = [&](engine::Object& object) { object.Add<CityBlockBuilder>(map, tables); };
  }

 protected:
  int GetParkedCapacity() const override { return 256; }
  std::string GetName() const override { return "CityBlock"; }
};

}  // namespace field
