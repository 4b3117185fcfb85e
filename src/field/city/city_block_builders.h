#pragma once

#include "field/blocks/city_block_builder.h"

namespace field {

// The pool of the builders that draw the city blocks, one for each block and tile. Belongs to the
// CityBlockManager.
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
