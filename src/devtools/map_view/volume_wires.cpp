#include "devtools/map_view/volume_wires.h"

#include <array>
#include <glm/geometric.hpp>
#include <glm/gtc/constants.hpp>

#include "engine/render/volume.h"

namespace devtools {

using namespace engine;

namespace {

constexpr glm::vec4 kColour(.56f, 1, .588f, .702f);
constexpr float kBehind = .2f;       // of its alpha
constexpr float kThickness = .002f;  // for each unit to the camera

Capsule ShapeOf(const Volume& volume) {
  const glm::mat4& place = volume.object().localToWorld();
  const glm::vec3 up(place[1]);
  const float radius =
      volume.radius * std::max(glm::length(glm::vec3(place[0])), glm::length(glm::vec3(place[2])));
  const float half = std::max(0.f, volume.height * glm::length(up) / 2 - radius);
  return {volume.object().TransformPoint(volume.centre), half > 0 ? glm::normalize(up) * half : glm::vec3(0),
          radius};
}

// Once round a capsule: through points that lie this far out, along two directions.
void AddRing(Mesh& mesh, const Camera& camera, const Capsule& capsule, const glm::vec3& a, const glm::vec3& b,
             const glm::vec3& shift) {
  constexpr int kSteps = 32;
  std::array<RibbonPoint, kSteps + 1> ring;
  const glm::vec3 eye = camera.object().position();
  for (int i = 0; i <= kSteps; ++i) {
    const float angle = glm::two_pi<float>() * i / kSteps;
    const glm::vec3 out = a * std::cos(angle) + b * std::sin(angle);
    // The rings through the ends go straight up where the axis is.
    const float side = glm::dot(out, capsule.halfAxis);
    const glm::vec3 end =
        shift == glm::vec3(0) && std::abs(side) > 1e-4f ? capsule.halfAxis * (side > 0 ? 1.f : -1.f) : shift;
    const glm::vec3 at = capsule.centre + end + out * capsule.radius;
    const bool isBehind = glm::dot(out, eye - at) < 0;
    ring[i] = {at, glm::distance(eye, at) * kThickness,
               glm::vec4(glm::vec3(kColour), kColour.a * (isBehind ? kBehind : 1))};
  }
  AddRibbon(mesh, camera, ring);
}

}  // namespace

void AddWires(Mesh& mesh, const Camera& camera, const Capsule& capsule) {
  constexpr glm::vec3 kRight(1, 0, 0), kUp(0, 1, 0), kForward(0, 0, 1);
  AddRing(mesh, camera, capsule, kRight, kUp, {});
  AddRing(mesh, camera, capsule, kForward, kUp, {});
  AddRing(mesh, camera, capsule, kRight, kForward, capsule.halfAxis);
  if (capsule.halfAxis != glm::vec3(0)) AddRing(mesh, camera, capsule, kRight, kForward, -capsule.halfAxis);
}

void VolumeWires::AddItems(const Camera& camera, std::vector<DrawItem>& items) {
  if (!camera.isMain) return;
  m_Mesh->Clear();
  for (const auto& root : Engine::Current().roots()) {
    for (const Volume* volume : root->GetAllInChildren<Volume>()) AddWires(*m_Mesh, camera, ShapeOf(*volume));
  }
  if (m_Mesh->positions.empty()) return;
  m_Mesh->RecomputeBounds();
  m_Mesh->Changed();
  DrawItem item = Item(m_Mesh, PlainBlended());
  item.place = glm::mat4(1);
  items.push_back(std::move(item));
}

}  // namespace devtools
