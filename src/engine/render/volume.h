#pragma once

#include <cstdint>
#include <limits>
#include <optional>

#include "engine/render/ray.h"
#include "engine/scene/object.h"

namespace engine {

// A solid that rays hit: a cylinder, upright in its object's space. It grows with its object.
class Volume : public Component {
 public:
  Volume() = default;
  Volume(float radius, float height) : radius(radius), height(height) {}

  glm::vec3 centre{0};
  float radius = .5f;
  float height = 1;  // from end to end
  // Seen from farther away than this, it stands across the view, as a picture does that faces the camera.
  float pictureFrom = std::numeric_limits<float>::infinity();

  // Where it stands for somebody who looks from there.
  virtual glm::mat4 PlaceSeenFrom(const glm::vec3& eye) const;
  // How far a ray goes until it enters; nothing when it misses or begins inside.
  std::optional<float> Enter(const Ray& ray) const;

  void OnEnable() override;
  void OnDisable() override;
};

struct RayHit {
  Volume* volume;
  float distance;
  glm::vec3 point;
};

// The nearest enabled volume on the way, among those whose object is in one of the layers.
std::optional<RayHit> CastRay(const Ray& ray, float reach = std::numeric_limits<float>::infinity(),
                              std::uint32_t layers = ~0u);

}  // namespace engine
