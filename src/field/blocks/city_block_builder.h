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

// Draws what one tile holds of a city block: ground, outline, selection, props, and the area that takes taps.
// Stands at the centre of its tile. Owned by the city block manager's pool; the block tells it what to show.
class CityBlockBuilder : public engine::Component, public IBlock, public IBuilder {
 public:
  CityBlockBuilder(const Map& map, const masterdata::Database& tables) : m_Map(map), m_Tables(tables) {}

  // Which outline the block's state asks for.
  enum class EdgeMode { None, Visited, PaintedVisited, PaintedHarvested };

  // Drops what it showed and queues its build. onBuilded is called once, after it.
  void Initialize(std::shared_ptr<const tiles::TileBlock> block, CityBlockPropBuilder::Things things,
                  float tileWidth, const glm::ivec3& tileCoordAndZoom,
                  std::function<void(CityBlockBuilder&)> onBuilded);
  std::size_t Build() override;
  bool ready() const { return m_Block == nullptr; }

  void Activate() override { object().SetActive(true); }
  void Deactivate() override;
  void DestroyMeshes();

  // What it shows, from its build on; the block gives it all of it then.
  void SetGroundParameters(int value, const glm::vec3& clickedPosition, bool tap);
  void SetPropParameters(int value, const std::string& blockId, bool tap, bool instant);
  void SetSelectedParameters(bool value, const glm::vec4& color);
  void SetEdgeParameters(EdgeMode value) { m_Shown.edgeMode = value; }
  void SetEnvironmentParameters(const glm::vec4& color) { m_Shown.environmentColor = color; }
  void SetRemoteModeParameters(bool value);
  void SetVisibleInCloseUp(bool value) { m_PropBuilder->SetVisible(CityBlockPropBuilder::CloseUp, value); }
  void SetVisibleOfZoomLevel(bool prop) { m_PropBuilder->SetVisible(CityBlockPropBuilder::ZoomLevel, prop); }
  void UpdateRenderer(const CityBlockUpdateParameters& updateParameters);

  // A piece of its ground or outline was seen by a camera in the last drawn frame.
  bool isVisible() const;

  void PutEnergyBall(EnergyBallManager::Kind kind);
  void PutAurora();

  const glm::ivec3& tileCoordAndZoom() const { return m_TileCoordAndZoom; }
  BlockCollider& collider() const { return *m_Collider; }
  // The block's polygons around the tile's centre; none before the build.
  const MeshPlan* plan() const { return m_Plan.get(); }

  void OnCreate() override;
  void OnDestroy() override;

 private:
  std::optional<glm::vec4> OutlineColour(const CityBlockUpdateParameters& updateParameters) const;
  std::optional<glm::vec4> KerbColour(const CityBlockUpdateParameters& updateParameters) const;
  void ShowOutline(const std::optional<glm::vec4>& color);

  const Map& m_Map;
  const masterdata::Database& m_Tables;
  engine::Ref<BlockCollider> m_Collider;
  std::vector<std::unique_ptr<CityBlockGroundRenderer>> m_BlockGroundRendererList;
  std::vector<std::unique_ptr<CityBlockSelectedRenderer>> m_BlockSelectedRendererList;
  std::vector<std::unique_ptr<CityBlockOutlineRenderer>> m_BlockOutlineRendererList;
  std::vector<MeshData> m_GroundMeshDataList, m_OutlineMeshDataList;
  std::unique_ptr<CityBlockPropBuilder> m_PropBuilder;
  std::shared_ptr<const tiles::TileBlock> m_Block;  // while it waits to be built
  std::function<void(CityBlockBuilder&)> m_OnBuilded;
  std::shared_ptr<const MeshPlan> m_Plan;
  float m_TileWidth = 0;
  glm::ivec3 m_TileCoordAndZoom{0};
  struct Shown {
    EdgeMode edgeMode = EdgeMode::None;
    glm::vec4 environmentColor{1}, baseOutlineColor{0, 0, 0, 1}, selectedColor{0, 0, 0, 1};
    bool ground = false, selected = false;
    std::optional<glm::vec4> outlineColor;  // as last told to the renderers; none while hidden
  } m_Shown;
};

}  // namespace field
