#include "engine/render/volume.h"

#include <algorithm>
#include <cmath>
#include <glm/geometric.hpp>
#include <vector>

namespace engine {

namespace {

std::vector<Volume*>& EnabledVolumes() {
  static auto& volumes = *new std::vector<Volume*>;
  return volumes;
}

// A part of a ray, from one distance to another; empty when it begins after its end.
struct Part {
  static constexpr float kAll = std::numeric_limits<float>::infinity();
  float from = -kAll, to = kAll;
};
constexpr Part kNowhere{1, 0};

// Returns the range of t for which -half <= start + t·speed <= half.
Part Between(float start, float speed, float half) {
  if (speed == 0) return std::abs(start) <= half ? Part() : kNowhere;
  const float a = (-half - start) / speed, b = (half - start) / speed;
  return {std::min(a, b), std::max(a, b)};
}

// Returns the range of t for which start + t·speed is no longer than the radius.
Part Within(const glm::vec3& start, const glm::vec3& speed, float radius) {
  const float a = glm::dot(speed, speed), b = glm::dot(start, speed),
              c = glm::dot(start, start) - radius * radius;
  if (a <= 1e-12f) return c <= 0 ? Part() : kNowhere;
  const float d = b * b - a * c;
  if (d < 0) return kNowhere;
  return {(-b - std::sqrt(d)) / a, (-b + std::sqrt(d)) / a};
}

}  // namespace

void Volume::OnEnable() { EnabledVolumes().push_back(this); }
void Volume::OnDisable() { std::erase(EnabledVolumes(), this); }

glm::mat4 Volume::PlaceSeenFrom(const glm::vec3& eye) const {
  const glm::mat4& place = object().localToWorld();
  const glm::vec3 way = glm::vec3(place[3]) - eye, up(place[1]);
  const glm::vec3 right = glm::cross(up, way);
  const bool isPicture = glm::length(way) > pictureFrom * glm::length(up);
  if (!isPicture || glm::length(right) < 1e-3f * glm::length(way)) return place;
  const glm::vec3 x = glm::normalize(right), z = glm::normalize(way), y = glm::cross(z, x);
  return {glm::vec4(x * glm::length(place[0]), 0), glm::vec4(y * glm::length(up), 0),
          glm::vec4(z * glm::length(place[2]), 0), place[3]};
}

std::optional<float> Volume::Enter(const Ray& ray) const {
  const glm::mat4 place = PlaceSeenFrom(ray.origin);
  const glm::vec3 x(place[0]), y(place[1]), z(place[2]);
  const float scale = glm::length(y);
  const glm::vec3 axis = scale > 0 ? y / scale : glm::vec3(0, 1, 0);
  const glm::vec3 from = ray.origin - glm::vec3(place * glm::vec4(centre, 1));
  const float along = glm::dot(from, axis), turn = glm::dot(ray.direction, axis);
  const Part ends = Between(along, turn, height * scale / 2);
  const Part side = Within(from - axis * along, ray.direction - axis * turn,
                           radius * std::max(glm::length(x), glm::length(z)));
  const float first = std::max(ends.from, side.from);
  if (first < 0 || first > std::min(ends.to, side.to)) return std::nullopt;
  return first;
}

std::optional<RayHit> CastRay(const Ray& ray, float reach, std::uint32_t layers) {
  std::optional<RayHit> nearest;
  for (Volume* volume : EnabledVolumes()) {
    if ((layers >> volume->object().layer() & 1) == 0) continue;
    const auto distance = volume->Enter(ray);
    if (!distance || *distance > reach) continue;
    reach = *distance;
    nearest = {volume, *distance, ray.At(*distance)};
  }
  return nearest;
}

}  // namespace engine
