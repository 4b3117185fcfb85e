#include "ui/widgets/numbers_mesh.h"

#include <cmath>
#include <glm/ext/matrix_transform.hpp>
#include <glm/geometric.hpp>
#include <glm/trigonometric.hpp>

#include "engine/canvas/image.h"
#include "engine/render/camera.h"
#include "framework/objects/call.h"

namespace ui {

using namespace engine;

namespace {

// Returns the height of the camera's view at this place, in world units.
float PictureHeight(const Camera& camera, const glm::vec3& place) {
  if (camera.orthographic) return 2 * camera.orthographicSize;
  const float distance = glm::dot(place - camera.object().position(), camera.object().forward());
  return 2 * distance * std::tan(glm::radians(camera.fieldOfView) / 2);
}

}  // namespace

void NumbersMesh::OnCreate() {
  material_->queue = 3000;
  material_->values.Set(ValueId("_MainTex"), m_NumberSprites.texture());
  material_->values.Set(ValueId("_Color"), glm::vec4(1));
  m_TweenTransition->onFinish.AddFixed([this] { framework::Call(std::exchange(onFinished_, nullptr)); });
}

void NumbersMesh::Setup(int value, const glm::vec3& position, std::function<void()> onFinished) {
  position_ = position;
  onFinished_ = std::move(onFinished);
  SetupMesh(value);
  m_TweenTransition->Begin();
}

void NumbersMesh::SetupMesh(int value) {
  Mesh& mesh = *mesh_;
  mesh.Clear();
  float left = 0;  // left edge of the last digit; they are added from right to left
  m_NumberSprites.ForEach(value, m_Digit, false, [&](const Sprite& sprite) {
    const Area uv = OuterUv(sprite);
    const glm::vec2 size = sprite.size();
    const float right = mesh.positions.empty() ? 0 : left - m_Space;
    left = right - size.x;
    const auto first = static_cast<std::uint32_t>(mesh.positions.size());
    mesh.positions.insert(mesh.positions.end(),
                          {{left, 0, 0}, {left, size.y, 0}, {right, size.y, 0}, {right, 0, 0}});
    mesh.uvs.insert(mesh.uvs.end(), {uv.min, {uv.min.x, uv.max.y}, uv.max, {uv.max.x, uv.min.y}});
    for (std::uint32_t corner : {0, 1, 2, 2, 3, 0}) mesh.indices.push_back(first + corner);
  });
  const float toPlace[] = {-left, -left / 2, 0};
  for (glm::vec3& position : mesh.positions) position.x += toPlace[static_cast<int>(m_Anchor)];
  mesh.RecomputeBounds();
  mesh.Changed();
}

void NumbersMesh::AddItems(const Camera& camera, std::vector<DrawItem>& items) {
  const Object* above = object().parent();
  const glm::vec3 at = above != nullptr ? above->TransformPoint(position_) : position_;
  const float scale = m_Scale * (m_KeepsSize ? PictureHeight(camera, at) : 1);
  if (mesh_->positions.empty() || scale <= 0) return;
  glm::mat4 place = glm::translate(glm::mat4(1), at) * glm::mat4_cast(camera.object().rotation());
  place = glm::translate(glm::scale(place, glm::vec3(scale)), object().localPosition());
  items.emplace_back(Item(mesh_, material_)).place = glm::scale(place, object().localScale());
}

}  // namespace ui
