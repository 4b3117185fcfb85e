#pragma once

#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <span>

// Tests points against the outlines of blocks on the ground; heights are ignored.
//   vertices  ring after ring
//   indices   three per triangle, into the vertices
//   flags     two per vertex. An edge whose ends share a flag other than 0 was cut by the border of a map
//             tile and isn't part of the block's border.
//   segments  where each ring ends; with fewer than two, all vertices form one ring
namespace framework::CollisionUtilities {

using Vertices = std::span<const glm::vec3>;
using Numbers = std::span<const int>;

// Whether the point lies strictly inside a triangle. Only triangles that are clockwise seen from above count.
bool IsInAreaXZ(const glm::vec3& p, Vertices vertices, Numbers indices);
bool IsInAreaOrNear(const glm::vec3& position, float radius, Vertices vertices, Numbers indices,
                    Numbers flags, Numbers segments);

// Returns x and z of the closest point of the border, or of the position itself if there is no border.
glm::vec2 GetClosestPosition(const glm::vec3& position, Vertices vertices, Numbers flags, Numbers segments);

bool IsCuttingEdge(Numbers flags, int from, int to);

// Whether the point lies strictly inside a triangle, whose corners may be in either order.
bool IsInMeshXZ(Vertices vertices, Numbers indices, const glm::vec3& position);
bool IsInTriangleXZ(const glm::vec3& va, const glm::vec3& vb, const glm::vec3& vc, const glm::vec3& vp);

float SqrDistancePointSegmentXZ(const glm::vec3& p, const glm::vec3& a, const glm::vec3& b);

}  // namespace framework::CollisionUtilities
