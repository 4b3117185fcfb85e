#include "field/blocks/aurora_manager.h"

#include "engine/scene/maths.h"
#include "field/blocks/block_resource_manager.h"

namespace field {

namespace {

constexpr float kSeconds = .4f;
constexpr float kStartHeight = 15, kEndHeight = 2;
constexpr float kRepeat = 8;  // repeats of the light's pattern around the outline

}  // namespace

void AuroraManager::Put(const MeshData& outline, const glm::vec3& relativeShift) {
  const auto* resources = BlockResourceManager::instance();
  if (resources == nullptr) return;
  const std::size_t count = outline.vertices.size() / 2 * 2;
  MeshData mesh;
  mesh.triangles = outline.triangles;
  mesh.vertices.resize(outline.vertices.size());
  mesh.uv.resize(outline.vertices.size());
  for (std::size_t i = 0; i < count; i += 2) {
    const glm::vec3 foot = outline.vertices[i] + relativeShift;
    const float u = kRepeat * static_cast<float>(i) / 2 / static_cast<float>(count);
    mesh.vertices[i] = {foot.x, 0, foot.z};
    mesh.vertices[i + 1] = {foot.x, 1, foot.z};
    mesh.uv[i] = {u, .95f};
    mesh.uv[i + 1] = {u, .05f};
  }
  Curtain& curtain = curtains_.emplace_back();
  curtain.renderer = std::make_unique<BlockRenderer>(object(), resources->materials().aurora);
  curtain.renderer->Initialize(mesh);
  curtain.renderer->SetScale({1, kStartHeight, 1});
  curtain.renderer->SetEnabled(true);
  curtain.timer = kSeconds;
}

void AuroraManager::OnUpdate() {
  for (Curtain& curtain : curtains_) {
    curtain.timer -= engine::Engine::Current().clock().delta;
    curtain.renderer->SetScale({1, engine::Lerp(kStartHeight, kEndHeight, 1 - curtain.timer / kSeconds), 1});
  }
  std::erase_if(curtains_, [](const Curtain& curtain) { return curtain.timer <= 0; });
}

}  // namespace field
