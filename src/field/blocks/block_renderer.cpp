#include "field/blocks/block_renderer.h"

#include <glm/ext/matrix_transform.hpp>

#include "engine/render/scene_drawer.h"

namespace field {

// The enabled pieces of all blocks, as the cameras ask for them.
struct BlockRenderer::Source {
  static Source& Current() {
    static Source source;
    return source;
  }

  void Add(BlockRenderer& piece) {
    if (enabled.empty()) {
      handle = engine::AddDrawSource(
          [this](const engine::Camera&, std::vector<engine::DrawItem>& items) { Draw(items); });
    }
    piece.m_Index = static_cast<int>(enabled.size());
    enabled.push_back(&piece);
  }
  void Remove(BlockRenderer& piece) {
    enabled[piece.m_Index] = enabled.back();
    enabled[piece.m_Index]->m_Index = piece.m_Index;
    enabled.pop_back();
    piece.m_Index = -1;
    if (enabled.empty()) handle.reset();
  }
  void Draw(std::vector<engine::DrawItem>& items) {
    items.reserve(items.size() + enabled.size());
    for (BlockRenderer* piece : enabled) {
      if (piece->m_Item.mesh == nullptr || !piece->m_At.activeInHierarchy()) continue;
      engine::DrawItem& item = items.emplace_back(piece->m_Item);
      item.place = piece->m_At.localToWorld();
      if (piece->m_Scale != glm::vec3(1)) item.place = glm::scale(item.place, piece->m_Scale);
    }
  }

  std::vector<BlockRenderer*> enabled;
  std::shared_ptr<void> handle;
};

BlockRenderer::BlockRenderer(const engine::Object& at, std::shared_ptr<const engine::Material> material)
    : m_At(at) {
  m_Item.material = std::move(material);
  m_Item.own = &m_Values;
  m_Item.seen = &m_Seen;
  m_Item.layer = at.layer();
}

BlockRenderer::~BlockRenderer() { SetEnabled(false); }

void BlockRenderer::Initialize(const MeshData& data) {
  auto mesh = std::make_shared<engine::Mesh>();
  mesh->positions = data.vertices;
  mesh->uvs = data.uv;
  mesh->indices = data.triangles;
  mesh->RecomputeBounds();
  mesh->Release();
  m_Item.mesh = std::move(mesh);
}

void BlockRenderer::SetEnabled(bool enabled) {
  if (enabled == isEnabled()) return;
  if (enabled) return Source::Current().Add(*this);
  Source::Current().Remove(*this);
}

bool BlockRenderer::isVisible() const { return isEnabled() && engine::WasSeen(m_Seen); }

}  // namespace field
