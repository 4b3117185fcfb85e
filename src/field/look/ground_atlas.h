#pragma once

#include <array>
#include <glm/vec3.hpp>
#include <memory>

#include "engine/render/texture.h"

namespace field {

inline constexpr int kGroundPatterns = 16;  // four by four cells, the first at the top left

inline constexpr int kGroundCell = 128;  // pixels along a cell, enough for the view on the street

// Draws the ground patterns of painted blocks, from lawn to cherry petals. Every cell repeats without a seam.
// The muted form is for remote painting, where colour marks the blocks that can be painted.
std::shared_ptr<engine::Texture> DrawGroundAtlas(bool muted, int cell = kGroundCell);

// Returns the mean colour of each cell, which replaces the pattern when seen from afar.
std::array<glm::vec3, kGroundPatterns> MeanColours(const engine::Texture& atlas);

}  // namespace field
