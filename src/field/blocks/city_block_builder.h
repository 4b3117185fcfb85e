#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "field/blocks/block_collider.h"
#include "field/blocks/city_block_prop_builder.h"
#include "field/effects/energy_ball_manager.h"
#include "field/world/block_manager.h"
#include "tiles/tile_data.h"

namespace field {

struct Map;

// Draws one tile's part of a city block: ground, outline, selection and props. Also owns the collider for its
// taps. Its object is at the centre of the tile. Owned by the CityBlockManager's pool; the block sets what is
// shown.
class CityBlockBuilder : public engine::Component, public IBlock, public IBuilder {
 public:
  CityBlockBuilder(const Map& map, const masterdata::Database& tables) : map_(map), tables_(tables) {}

  // The outline for the block's state.
  enum class EdgeMode { None, Visited, PaintedVisited, PaintedHarvested };

  // Removes what was shown before, and queues the build of `block`. onBuilt is called once, after the build.
  void Initialize(std::shared_ptr<const tiles::TileBlock> block, CityBlockPropBuilder::Things things,
                  float tileWidth, const glm::ivec3& tileCoordAndZoom,
                  std::function<void(CityBlockBuilder&)> onBuilt);
  std::size_t Build() override;
  bool ready() const { return block_ == nullptr; }

  void Activate() override { object().SetActive(true); }
  void Deactivate() override;
  void DestroyMeshes();

  // These functions set what is shown. The city block calls all of them after the build.
  void SetGroundParameters(int value, const glm::vec3& clickedPosition, bool tap);
  void SetPropParameters(int value, const std::string& blockId, bool tap, bool instant);
  void SetSelectedParameters(bool value, const glm::vec4& color);
  void SetEdgeParameters(EdgeMode value) { shown_.edgeMode = value; }
  void SetEnvironmentParameters(const glm::vec4& color) { shown_.environmentColor = color; }
  void SetRemoteModeParameters(bool value);
  void SetVisibleInCloseUp(bool value) { propBuilder_->SetVisible(CityBlockPropBuilder::CloseUp, value); }
  void SetVisibleOfZoomLevel(bool prop) { propBuilder_->SetVisible(CityBlockPropBuilder::ZoomLevel, prop); }
  void UpdateRenderer(const CityBlockUpdateParameters& frame);

  // Whether a camera saw a piece of the ground or of the outline in the last drawn frame.
  bool isVisible() const;

  void PutEnergyBall(EnergyBallManager::Kind kind);
  void PutAurora();  // lets light rise from the outline, and the outline itself shine for a moment

  const glm::ivec3& tileCoordAndZoom() const { return tileCoordAndZoom_; }
  BlockCollider& collider() const { return *collider_; }
  // Returns the block's polygons relative to the tile's centre, or null before the build.
  const MeshPlan* plan() const { return plan_.get(); }

  void OnCreate() override;
  void OnDestroy() override;

 private:
  std::optional<glm::vec4> OutlineColour(const CityBlockUpdateParameters& frame) const;
  std::optional<glm::vec4> KerbColour(const CityBlockUpdateParameters& frame) const;
  void ShowOutline(const std::optional<glm::vec4>& color);

  const Map& map_;
  const masterdata::Database& tables_;
  engine::Ref<BlockCollider> collider_;
  std::vector<std::unique_ptr<CityBlockGroundRenderer>> grounds_;
  std::vector<std::unique_ptr<CityBlockSelectedRenderer>> selections_;
  std::vector<std::unique_ptr<CityBlockOutlineRenderer>> outlines_;
  std::vector<MeshData> groundMeshes_, outlineMeshes_;
  std::unique_ptr<CityBlockPropBuilder> propBuilder_;
  std::shared_ptr<const tiles::TileBlock> block_;  // null once the meshes are built
  std::function<void(CityBlockBuilder&)> onBuilt_;
  std::shared_ptr<const MeshPlan> plan_;
  float tileWidth_ = 0;
  glm::ivec3 tileCoordAndZoom_{0};
  struct Shown {
    EdgeMode edgeMode = EdgeMode::None;
    glm::vec4 environmentColor{1}, baseOutlineColor{0, 0, 0, 1}, selectedColor{0, 0, 0, 1};
    bool ground = false, selected = false;
    float light = 0;                        // strength of the outline's light, falling from 1 to 0
    std::optional<glm::vec4> outlineColor;  // colour last set on the renderers; none while hidden
  } shown_;
};

}  // namespace field
