#include "engine/render/volume.h"

#include <algorithm>
#include <cmath>
#include <glm/common.hpp>
#include <glm/geometric.hpp>
#include <vector>

namespace engine {

namespace {

std::vector<Volume*>& Enabled() {
  static auto& volumes = *new std::vector<Volume*>;
  return volumes;
}

// Where a·t² + 2·b·t + c first falls to 0; c is below 0 for a ray that begins inside.
std::optional<float> FirstRoot(float a, float b, float c) {
  const float d = b * b - a * c;
  if (a <= 1e-12f || c < 0 || d < 0 || b > 0) return std::nullopt;
  return (-b - std::sqrt(d)) / a;
}

}  // namespace

void Volume::OnEnable() { Enabled().push_back(this); }
void Volume::OnDisable() { std::erase(Enabled(), this); }

std::optional<float> Volume::Enter(const Ray& ray) const {
  const glm::mat4& place = object().localToWorld();
  const glm::vec3 x(place[0]), y(place[1]), z(place[2]);
  const float r = radius * std::max(glm::length(x), glm::length(z));
  const glm::vec3 middle = object().TransformPoint(centre);
  const float scale = glm::length(y);
  const float halfAxis = std::max(0.f, height * scale / 2 - r);
  const glm::vec3 axis = scale > 0 ? y / scale : glm::vec3(0, 1, 0);

  const glm::vec3 from = ray.origin - middle;
  const float along = glm::dot(from, axis), turn = glm::dot(ray.direction, axis);
  const glm::vec3 toAxis = from - axis * std::clamp(along, -halfAxis, halfAxis);
  if (glm::dot(toAxis, toAxis) < r * r) return std::nullopt;

  std::optional<float> first;
  const auto take = [&](std::optional<float> t) {
    if (t && (!first || *t < *first)) first = t;
  };
  for (const float end : {-halfAxis, halfAxis}) {
    const glm::vec3 to = from - axis * end;
    take(FirstRoot(1, glm::dot(to, ray.direction), glm::dot(to, to) - r * r));
  }
  const glm::vec3 across = from - axis * along, moved = ray.direction - axis * turn;
  const auto side =
      FirstRoot(glm::dot(moved, moved), glm::dot(across, moved), glm::dot(across, across) - r * r);
  if (side && std::abs(along + turn * *side) <= halfAxis) take(side);
  return first;
}

std::optional<RayHit> CastRay(const Ray& ray, float reach, std::uint32_t layers) {
  std::optional<RayHit> nearest;
  for (Volume* volume : Enabled()) {
    if ((layers >> volume->object().layer() & 1) == 0) continue;
    const auto distance = volume->Enter(ray);
    if (!distance || *distance > reach) continue;
    reach = *distance;
    nearest = {volume, *distance, ray.At(*distance)};
  }
  return nearest;
}

}  // namespace engine
