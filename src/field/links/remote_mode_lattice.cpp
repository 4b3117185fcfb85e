#include "field/links/remote_mode_lattice.h"

#include <cmath>
#include <glm/gtc/matrix_transform.hpp>

#include "engine/render/camera.h"
#include "engine/render/mesh.h"
#include "field/city/city_block_manager.h"
#include "field/city/city_block_selection.h"
#include "field/world/map.h"

namespace field {

namespace {

constexpr int kLines = 12;  // number of lines in each direction
constexpr float kHalfWidth = .001f;
constexpr float kAhead = 1.1f;  // distance from the camera, just beyond the near plane
constexpr glm::vec4 kLineColour{.16f, .47f, .86f, .28f};

}  // namespace

void RemoteModeLattice::OnCreate() {
  mesh_ = std::make_shared<engine::Mesh>();
  const auto add = [this](float left, float low, float right, float high) {
    const auto first = static_cast<std::uint32_t>(mesh_->positions.size());
    for (const glm::vec2 corner : {glm::vec2(left, low), {left, high}, {right, high}, {right, low}})
      mesh_->positions.emplace_back(corner, 0);
    for (const std::uint32_t index : {0, 1, 2, 0, 2, 3}) mesh_->indices.push_back(first + index);
  };
  for (int line = 0; line < kLines; ++line) {
    const float at = -1 + 2.f * line / (kLines - 1);
    add(-1, at - kHalfWidth, 1, at + kHalfWidth);
    add(at - kHalfWidth, -1, at + kHalfWidth, 1);
  }
  mesh_->RecomputeBounds();
  material_ = std::make_shared<engine::Material>();
  material_->queue = 3500;  // drawn after all effects
  material_->values.Set(engine::ValueId("_Color"), kLineColour);
}

void RemoteModeLattice::AddItems(const engine::Camera& camera, std::vector<engine::DrawItem>& items) {
  if (!map_.city || !map_.city->selection().remoteMode()) return;
  const float high = kAhead * std::tan(glm::radians(camera.fieldOfView) / 2);
  engine::DrawItem& item = items.emplace_back(Item(mesh_, material_));
  item.place = glm::scale(glm::translate(camera.object().localToWorld(), {0, 0, kAhead}),
                          {high * camera.aspectRatio(), high, 1});
}

}  // namespace field
