#pragma once

#include <array>
#include <glm/vec3.hpp>
#include <memory>

#include "engine/render/texture.h"

namespace field {

inline constexpr int kGroundPatterns = 16;  // four by four cells, the first at the top left

inline constexpr int kGroundCell = 128;  // pixels along a cell, as one sees it on the street

// What painted blocks are covered with, from lawn to cherry petals. Every cell repeats without a seam. The
// muted form is for remote painting, where colour marks what can be painted.
std::shared_ptr<engine::Texture> DrawGroundAtlas(bool muted, int cell = kGroundCell);

// The mean colour of each cell: what is left of a pattern from afar.
std::array<glm::vec3, kGroundPatterns> MeanColours(const engine::Texture& atlas);

}  // namespace field
