#pragma once

#include <cstdint>
#include <limits>
#include <optional>

#include "engine/render/ray.h"
#include "engine/scene/object.h"

namespace engine {

// A solid that rays can hit: a cylinder, upright in its object's space. It scales with its object.
class Volume : public Component {
 public:
  Volume() = default;
  Volume(float radius, float height) : radius(radius), height(height) {}

  glm::vec3 centre{0};
  float radius = .5f;
  float height = 1;  // height from end to end
  // Beyond this distance from the viewer, the volume is turned to face the viewer, like the flat pictures
  // that replace distant objects.
  float pictureFrom = std::numeric_limits<float>::infinity();

  // Returns the volume's transformation in the world for a viewer at `eye`.
  virtual glm::mat4 PlaceSeenFrom(const glm::vec3& eye) const;
  // Returns the distance at which a ray enters the volume, or nullopt if it misses or begins inside.
  std::optional<float> Enter(const Ray& ray) const;

  void OnEnable() override;
  void OnDisable() override;
};

struct RayHit {
  Volume* volume;
  float distance;
  glm::vec3 point;
};

// Returns the nearest enabled volume that a ray hits, among those whose object is in one of the layers.
std::optional<RayHit> CastRay(const Ray& ray, float reach = std::numeric_limits<float>::infinity(),
                              std::uint32_t layers = ~0u);

}  // namespace engine
