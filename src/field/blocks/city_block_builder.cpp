#include "field/blocks/city_block_builder.h"

#include <algorithm>
#include <glm/geometric.hpp>

#include "field/blocks/aurora_manager.h"
#include "field/blocks/mesh_builder_director.h"
#include "field/meshes/edge_mesh.h"
#include "field/meshes/ground_mesh.h"
#include "field/world/map.h"

namespace field {

namespace {

constexpr float kOutlineWidth = 2;
constexpr float kShine = 1.2f;  // seconds in which the light of the outline fades
constexpr glm::vec4 kShineColour{1, .77f, .28f, 1};

}  // namespace

void CityBlockBuilder::OnCreate() {
  collider_ = object().Add<BlockCollider>();
  propBuilder_ = std::make_unique<CityBlockPropBuilder>(map_, object(), tables_);
}

void CityBlockBuilder::OnDestroy() {
  Deactivate();
  DestroyMeshes();
  propBuilder_.reset();
}

void CityBlockBuilder::Initialize(std::shared_ptr<const tiles::TileBlock> block,
                                  CityBlockPropBuilder::Things things, float tileWidth,
                                  const glm::ivec3& tileCoordAndZoom,
                                  std::function<void(CityBlockBuilder&)> onBuilt) {
  DestroyMeshes();
  block_ = std::move(block);
  propBuilder_->SetThings(std::move(things));
  tileWidth_ = tileWidth;
  tileCoordAndZoom_ = tileCoordAndZoom;
  onBuilt_ = std::move(onBuilt);
  map_.builders->Add(*this, BuildQueue::Priority::High);
}

std::size_t CityBlockBuilder::Build() {
  const auto block = std::exchange(block_, nullptr);
  if (block == nullptr) return 0;
  plan_ = std::make_shared<const MeshPlan>(CreatePlan(*block, false));
  groundMeshes_ = CreateGrounds(*plan_, false);
  outlineMeshes_ = CreateOutlines(*plan_, tileWidth_, kOutlineWidth);
  for (const MeshData& mesh : groundMeshes_) {
    grounds_.emplace_back(std::make_unique<CityBlockGroundRenderer>(object()))->Initialize(mesh);
    selections_.emplace_back(std::make_unique<CityBlockSelectedRenderer>(object()))->Initialize(mesh);
  }
  for (const MeshData& mesh : outlineMeshes_) {
    outlines_.emplace_back(std::make_unique<CityBlockOutlineRenderer>(object()))->Initialize(mesh);
  }
  collider_->SetMesh(plan_);
  shown_ = {};
  std::size_t vertices = plan_->vertices.size();
  for (const MeshData& mesh : outlineMeshes_) vertices += mesh.vertices.size();
  if (const auto onBuilt = std::exchange(onBuilt_, nullptr)) onBuilt(*this);
  return vertices;
}

void CityBlockBuilder::Deactivate() {
  if (map_.builders) map_.builders->Remove(this);
  propBuilder_->RemoveBuild();
  object().SetActive(false);
}

void CityBlockBuilder::DestroyMeshes() {
  onBuilt_ = nullptr;
  plan_ = nullptr;
  if (collider_) {
    collider_->RemoveEventListeners();
    collider_->SetMesh(nullptr);
  }
  propBuilder_->DestroyMeshes();
  grounds_.clear();
  selections_.clear();
  outlines_.clear();
  groundMeshes_.clear();
  outlineMeshes_.clear();
}

void CityBlockBuilder::SetGroundParameters(int value, const glm::vec3& clickedPosition, bool tap) {
  shown_.ground = value != 0;
  shown_.baseOutlineColor = CityBlockOutlineRenderer::GetOutlineColor(value);
  for (const auto& renderer : grounds_) renderer->SetGround(value, clickedPosition, tap);
}

void CityBlockBuilder::SetPropParameters(int value, const std::string& blockId, bool tap, bool instant) {
  if (plan_ != nullptr) propBuilder_->Startup(value, blockId, plan_, tap, instant);
}

void CityBlockBuilder::SetSelectedParameters(bool value, const glm::vec4& color) {
  if (value == shown_.selected && color == shown_.selectedColor) return;
  shown_.selected = value;
  shown_.selectedColor = color;
  for (const auto& renderer : selections_) renderer->SetParameters(value, color);
}

void CityBlockBuilder::SetRemoteModeParameters(bool value) {
  for (const auto& renderer : grounds_) renderer->SetRemoteMode(value);
}

void CityBlockBuilder::UpdateRenderer(const CityBlockUpdateParameters& frame) {
  if (shown_.ground) {
    for (const auto& renderer : grounds_) renderer->UpdateRenderer(frame);
  }
  if (shown_.selected) {
    for (const auto& renderer : selections_) renderer->UpdateRenderer(frame);
  }
  std::optional<glm::vec4> outline = OutlineColour(frame);
  if (shown_.light > 0) {
    const glm::vec4 own = outline.value_or(glm::vec4(glm::vec3(kShineColour), 0));
    outline = glm::mix(own, kShineColour, shown_.light);
    shown_.light = std::max(0.f, shown_.light - frame.deltaTime / kShine);
  }
  ShowOutline(outline);
  propBuilder_->UpdateRenderer(frame);
}

std::optional<glm::vec4> CityBlockBuilder::OutlineColour(const CityBlockUpdateParameters& frame) const {
  switch (shown_.edgeMode) {
    case EdgeMode::PaintedHarvested:
      return frame.harvestedOutlineColor;
    case EdgeMode::PaintedVisited:
      return frame.paintedOutlineColor;
    case EdgeMode::Visited:
      return frame.visitedOutlineColor;
    case EdgeMode::None:
      break;
  }
  if (frame.remoteMode) {
    return shown_.selected ? std::optional(frame.remoteOutlineColor) : std::nullopt;
  }
  return shown_.ground ? shown_.baseOutlineColor * shown_.environmentColor : KerbColour(frame);
}

// Returns the colour of the kerb around an unpainted block. Distant blocks have none, because the drawn map
// shows their edges clearly enough.
std::optional<glm::vec4> CityBlockBuilder::KerbColour(const CityBlockUpdateParameters& frame) const {
  constexpr float kReach = 500, kFade = 100;
  if (!frame.kerbColor || plan_ == nullptr) return std::nullopt;
  const glm::vec2 middle = (plan_->minVertex + plan_->maxVertex) * .5f;
  const glm::vec3 place = object().position() + glm::vec3(middle.x, 0, middle.y);
  const float shown = std::min((kReach - glm::distance(place, frame.eye)) / kFade, 1.f);
  if (!(shown > 0)) return std::nullopt;
  return glm::vec4(glm::vec3(*frame.kerbColor), shown);
}

void CityBlockBuilder::ShowOutline(const std::optional<glm::vec4>& color) {
  if (color == shown_.outlineColor) return;
  shown_.outlineColor = color;
  for (const auto& renderer : outlines_) {
    if (color) {
      renderer->SetRendererEnabled(*color);
    } else {
      renderer->SetRendererDisabled();
    }
  }
}

bool CityBlockBuilder::isVisible() const {
  const auto seen = [](const auto& renderer) { return renderer->isVisible(); };
  return std::ranges::any_of(grounds_, seen) || std::ranges::any_of(outlines_, seen);
}

void CityBlockBuilder::PutEnergyBall(EnergyBallManager::Kind kind) {
  if (!map_.energyBalls) return;
  for (const MeshData& mesh : groundMeshes_) {
    map_.energyBalls->Put(mesh, object().position(), kind);
  }
}

void CityBlockBuilder::PutAurora() {
  shown_.light = 1;
  auto* aurora = map_.auroras.get();
  if (aurora == nullptr) return;
  for (const MeshData& mesh : outlineMeshes_) aurora->Put(mesh, object().position());
}

}  // namespace field
