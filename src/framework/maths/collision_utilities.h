#pragma once

#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <span>

// Points against the outlines of blocks on the ground; heights don't count.
//   vertices  ring after ring
//   indices   triangles over them
//   flags     two a vertex. An edge whose ends share one that isn't 0 was cut by the border of a map tile
//             and is no border of the block.
//   segments  where each ring ends; fewer than two: all vertices are one ring
namespace framework::CollisionUtilities {

using Vertices = std::span<const glm::vec3>;
using Numbers = std::span<const int>;

// Strictly inside one of the triangles; those that run clockwise seen from above count.
bool IsInAreaXZ(const glm::vec3& p, Vertices vertices, Numbers indices);
bool IsInAreaOrNear(const glm::vec3& position, float radius, Vertices vertices, Numbers indices,
                    Numbers flags, Numbers segments);

// x and z of the closest point of the border, or of the position itself without one.
glm::vec2 GetClosestPosition(const glm::vec3& position, Vertices vertices, Numbers flags, Numbers segments);

bool IsCuttingEdge(Numbers flags, int from, int to);

// Strictly inside, with the corners in either order.
bool IsInMeshXZ(Vertices vertices, Numbers indices, const glm::vec3& position);
bool IsInTriangleXZ(const glm::vec3& va, const glm::vec3& vb, const glm::vec3& vc, const glm::vec3& vp);

float SqrDistancePointSegmentXZ(const glm::vec3& p, const glm::vec3& a, const glm::vec3& b);

}  // namespace framework::CollisionUtilities
