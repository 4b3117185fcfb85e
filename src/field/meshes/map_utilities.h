#pragma once

#include <glm/vec3.hpp>
#include <glm/vec4.hpp>

#include "field/meshes/map_colours.h"

// Small rules that the block layers share.
namespace field::MapUtilities {

// The ground of a region block painted by a share of 0 to 1; valid tells whether the share is known.
glm::vec4 CalcAreaColor(const MapColorSetting& mapColorSetting, float ratio, bool valid);
inline const glm::vec4& GetEdgeColor(const MapColorSetting& mapColorSetting) {
  return mapColorSetting.edgeColor;
}

// Whether the edge from C to N is a real boundary, not one that cutting the block along its tile's border
// made. cx, cy, nx, ny are the border flags of its ends, the positions are relative to the tile's centre.
bool IsLine(int cx, int cy, int nx, int ny, const glm::vec3& posC, const glm::vec3& posN, float tileWidth);

// How far a strip's corner lies from the boundary between two edges with these normals: mitred, up to twice
// the width.
glm::vec3 CalcJointOffset(const glm::vec3& v0, const glm::vec3& v1, float lineWidth);

// From one angle to another by the shorter way: radians in, degrees out, above -180 up to 180.
float DeltaAngleRad(float radCurrent, float radTarget);

}  // namespace field::MapUtilities
