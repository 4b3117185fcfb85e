#include "field/blocks/block_renderer.h"

#include <glm/ext/matrix_transform.hpp>

#include "engine/render/camera.h"
#include "engine/render/draw_source.h"
#include "engine/render/mesh.h"

namespace field {

// The draw source of the enabled pieces of all blocks.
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
    piece.index_ = static_cast<int>(enabled.size());
    enabled.push_back(&piece);
  }
  void Remove(BlockRenderer& piece) {
    enabled[piece.index_] = enabled.back();
    enabled[piece.index_]->index_ = piece.index_;
    enabled.pop_back();
    piece.index_ = -1;
    if (enabled.empty()) handle.reset();
  }
  void Draw(std::vector<engine::DrawItem>& items) {
    items.reserve(items.size() + enabled.size());
    const bool isMapSmaller = placeOfMap != glm::mat4(1);  // false: placeOfMap would change nothing
    for (BlockRenderer* piece : enabled) {
      if (piece->item_.mesh == nullptr || !piece->at_.activeInHierarchy()) continue;
      engine::DrawItem& item = items.emplace_back(piece->item_);
      item.place = piece->at_.localToWorld();
      if (isMapSmaller && piece->isInWorld_) item.place = placeOfMap * item.place;
      if (piece->scale_ != glm::vec3(1)) item.place = glm::scale(item.place, piece->scale_);
    }
  }

  std::vector<BlockRenderer*> enabled;
  std::shared_ptr<void> handle;
};

BlockRenderer::BlockRenderer(const engine::Object& at, std::shared_ptr<const engine::Material> material)
    : at_(at) {
  item_.material = std::move(material);
  item_.own = &values_;
  item_.seen = &seen_;
  item_.layer = at.layer();
}

BlockRenderer::~BlockRenderer() { SetEnabled(false); }

void BlockRenderer::Initialize(const MeshData& data) {
  auto mesh = std::make_shared<engine::Mesh>();
  mesh->positions = data.vertices;
  mesh->uvs = data.uv;
  mesh->indices = data.triangles;
  mesh->RecomputeBounds();
  mesh->Release();
  item_.mesh = std::move(mesh);
}

void BlockRenderer::SetEnabled(bool enabled) {
  if (enabled == isEnabled()) return;
  if (enabled) return Source::Current().Add(*this);
  Source::Current().Remove(*this);
}

bool BlockRenderer::isVisible() const { return isEnabled() && engine::WasSeen(seen_); }

}  // namespace field
