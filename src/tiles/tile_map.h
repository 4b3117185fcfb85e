#pragma once

#include <glm/vec3.hpp>
#include <map>
#include <tuple>

namespace tiles {

struct TileLess {
  bool operator()(const glm::ivec3& a, const glm::ivec3& b) const {
    return std::tie(a.x, a.y, a.z) < std::tie(b.x, b.y, b.z);
  }
};

// Values for single tiles, by their x, y and zoom.
template <class T>
using TileMap = std::map<glm::ivec3, T, TileLess>;

}  // namespace tiles
