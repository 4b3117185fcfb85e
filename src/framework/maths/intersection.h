#pragma once

#include <glm/vec2.hpp>
#include <glm/vec3.hpp>

namespace framework::Intersection {

// Finds the point `o` of segment ab that is closest to `p`, and its position `t` on the segment, from 0 at a
// to 1 at b.
void ClosestPosition(glm::vec2& o, float& t, const glm::vec2& a, const glm::vec2& b, const glm::vec2& p);

// Finds the intersection of the segments p0p1 and q0q1. Returns false, with the point (0, 0), if they are
// parallel or don't meet.
bool LineSegments(glm::vec2& intersection, const glm::vec2& p0, const glm::vec2& p1, const glm::vec2& q0,
                  const glm::vec2& q1);

float SqrDistancePointSegment(const glm::vec3& p, const glm::vec3& a, const glm::vec3& b);

}  // namespace framework::Intersection
