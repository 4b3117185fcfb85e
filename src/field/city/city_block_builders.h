#pragma once

#include "field/blocks/city_block_builder.h"

namespace field {

// The pool of what draws the city blocks: a builder for each block and tile. Belongs to the city block
// manager.
class CityBlockBuilders : public BlockManager<CityBlockBuilders, CityBlockBuilder> {
 public:
  explicit CityBlockBuilders(const masterdata::Database& tables) {
    m_Prefab = [&tables](engine::Object& object) { object.Add<CityBlockBuilder>(tables); };
  }

 protected:
  int GetDeactiveBlockCapacity() const override { return 256; }
  std::string GetName() const override { return "CityBlock"; }
};

}  // namespace field
