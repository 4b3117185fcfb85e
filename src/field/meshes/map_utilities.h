#pragma once

#include <glm/vec3.hpp>
#include <glm/vec4.hpp>

#include "field/meshes/map_colours.h"

// Calculations that several layers of blocks and regions share.
namespace field::MapUtilities {

// Returns the ground colour of a region for a painted share from 0 to 1. `valid` tells whether the share is
// known.
glm::vec4 CalcAreaColor(const MapColorSetting& mapColorSetting, float ratio, bool valid);
inline const glm::vec4& GetEdgeColor(const MapColorSetting& mapColorSetting) {
  return mapColorSetting.edgeColor;
}

// Whether the edge from C to N is a real boundary, and not a cut along the tile's border. cx, cy, nx and ny
// are the border flags of its ends. The positions are relative to the tile's centre.
bool IsLine(int cx, int cy, int nx, int ny, const glm::vec3& posC, const glm::vec3& posN, float tileWidth);

// Returns the offset from the boundary to a strip's corner, between two edges with these normals. The corner
// is mitred, up to twice the width.
glm::vec3 CalcJointOffset(const glm::vec3& v0, const glm::vec3& v1, float lineWidth);

// Returns the shorter way from one angle to another. The angles are in radians, the result in degrees, above
// -180 up to 180.
float DeltaAngleRad(float radCurrent, float radTarget);

}  // namespace field::MapUtilities
