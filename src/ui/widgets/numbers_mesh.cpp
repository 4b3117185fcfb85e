#include "ui/widgets/numbers_mesh.h"

#include <cstdlib>
#include <glm/ext/matrix_transform.hpp>

#include "engine/render/ribbon.h"

namespace ui {

using namespace engine;

void NumbersMesh::Setup(int value, const glm::vec3& position, std::function<void()> onFinished) {
  object().SetPosition(position);
  SetupMesh(value);
  m_TweenTransition->OnceFinished(std::move(onFinished));
  m_TweenTransition->Begin();
}

void NumbersMesh::SetupMesh(int value) {
  Mesh& mesh = *m_Mesh;
  mesh.Clear();
  float left = 0;  // of the digit that was added last; the number grows from its right end
  std::int64_t rest = std::abs(std::int64_t{value});
  for (int i = 0; i < m_Digit && (i == 0 || rest > 0); ++i, rest /= 10) {
    const Sprite& sprite = *m_NumberSprites[rest % 10];
    const Area uv = OuterUv(sprite);
    const glm::vec2 size = sprite.size() * m_Scale;
    const float right = i == 0 ? 0 : left - m_Space;
    left = right - size.x;
    const auto first = static_cast<std::uint32_t>(mesh.positions.size());
    mesh.positions.insert(mesh.positions.end(),
                          {{left, 0, 0}, {left, size.y, 0}, {right, size.y, 0}, {right, 0, 0}});
    mesh.uvs.insert(mesh.uvs.end(), {uv.min, {uv.min.x, uv.max.y}, uv.max, {uv.max.x, uv.min.y}});
    for (std::uint32_t corner : {0, 1, 2, 2, 3, 0}) mesh.indices.push_back(first + corner);
  }
  const float toPlace[] = {-left, -left / 2, 0};
  for (glm::vec3& position : mesh.positions) position.x += toPlace[static_cast<int>(m_Anchor)];
  mesh.RecomputeBounds();
  mesh.Changed();
  m_Values.Set(ValueId("_MainTex"), m_NumberSprites[0]->texture);
  m_Values.Set(ValueId("_Color"), color);
}

void NumbersMesh::AddItems(const Camera& camera, std::vector<DrawItem>& items) {
  if (m_Mesh->positions.empty()) return;
  DrawItem& item = items.emplace_back(Item(m_Mesh, PlainBlended()));
  item.own = &m_Values;
  item.place = glm::translate(glm::mat4(1), object().position()) *
               glm::mat4_cast(camera.object().rotation()) * glm::scale(glm::mat4(1), object().localScale());
}

}  // namespace ui
