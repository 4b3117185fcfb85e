#pragma once

#include <deque>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/canvas/pointer.h"
#include "field/queues/request_queue.h"
#include "field/regions/region_parts.h"
#include "field/regions/region_piece.h"
#include "network/records/blocks.h"

namespace state {
class Game;
}

namespace field {

struct Map;

// Shows one layer of regions. Each region has the colour of its painted share, and a label with its name and
// percentage. The scene has one manager for each kind of region.
class RegionBlockManager : public engine::Component, public engine::ClickHandler {
 public:
  using Ids = std::vector<std::string>;

  RegionBlockManager(const Map& map, const RegionKind& kind, const state::Game& game);

  void Create(const std::shared_ptr<const tiles::TileData>& response, const glm::ivec3& tileCoord);
  void Destroy(const glm::ivec3& tileCoord);

  // Raised for a tap on a region, with the tapped place in the world.
  engine::Event<const std::string&, const glm::vec3&> onPointerClick;

  // Requests the percentages of these regions again.
  void BatchFinish(const Ids& ids);

  // Requests the percentage of a region anywhere on the map, unless it is known.
  void Read(const std::string& id);

  // Returns the opacity of this layer over the finer ones, 0 to 1.
  float fade() const;

  const RegionParts& parts() const { return parts_; }

  std::size_t loadedCount() const { return regions_.size(); }
  std::size_t tileCount() const { return tiles_.size() + parkedTiles_.size(); }

  void OnPointerClick(engine::PointerEvent& event) override;

  void OnStart() override;
  void OnLateUpdate() override;
  void OnPause(bool paused) override;
  void OnDestroy() override;

 private:
  using BlockPercent = network::records::Block::BlockPercent;

  struct Tile {
    glm::ivec3 coord{0};
    engine::Object* parent = nullptr;
    // The tile's parts of regions, one per region, with the regions' ids.
    std::vector<std::pair<std::string, std::unique_ptr<RegionPiece>>> pieces;
  };
  struct Region {
    std::string name;
    engine::GeoPoint location;
    std::vector<RegionPiece*> pieces;  // one for each loaded tile that the region touches
    int batchLimit = 0;                // most ids in a request for the region's percentage; 0: no limit
    bool open = false;                 // whether the label shows the percentage
    bool isBegun = false;
    bool visible = false;           // whether the region has a label
    std::optional<glm::vec2> seat;  // place of the label on the screen, if its usual one is out of sight
    std::uint64_t nextSearch = 0;   // frame in which a place for the label is searched again
  };

  Tile MakeTile(const std::shared_ptr<const tiles::TileData>& response, const glm::ivec3& tileCoord);
  int LimitOf(std::size_t blocks) const;
  bool isShown() const;                              // whether the map is at this layer's level
  bool isNext() const;                               // whether the map is one level finer
  RegionBlockManager* Neighbour(int coarser) const;  // the layer this many steps coarser, or null
  void Register(const tiles::TileBlock& block, int limit);
  void UpdateFade();
  bool hasPlayer() const;
  void UpdateBlockPercents();
  void UpdatePlaces();
  float night() const;
  float quiet() const;
  float seenFromAfar() const;
  void UpdateLight();
  float ShareOf(const state::BlockPaints::Paint& paint) const;
  glm::vec4 GroundOf(const state::BlockPaints::Paint& paint) const;
  void UpdateRenderer();
  void ShowFromAfar();
  void CoverDrawnMap() const;
  engine::GeoPoint LabelPlace(Region& region) const;
  void UpdateLabel(const std::string& id, Region& region, bool seen, int percent, bool isBegun);
  void SetOpen(const std::string& id, Region& region, bool open);
  void HideLabel(const std::string& id, Region& region);
  void DropParkedTiles(std::size_t left);
  void FindPlayer();
  void OnOpened(const std::string& id, bool open);
  void OnPercents(const std::vector<BlockPercent>& response);
  std::string RegionAt(const glm::vec3& world) const;  // empty if there is no region

  const Map& map_;
  const RegionKind& kind_;
  const state::Game& game_;
  RegionMaterials materials_;
  RegionParts parts_;
  std::unordered_map<std::string, Region> regions_;
  std::vector<Tile> tiles_;
  // Tiles that were removed recently, with all their meshes, because the map often comes back to them.
  std::deque<Tile> parkedTiles_;
  ListLimitWork<std::string, BlockPercent> unread_;
  std::set<std::string> outdated_;  // regions whose percentages must be requested again
  bool isVisible_ = false, isDrawn_ = false;
  bool batchFinish_ = false, batchFinishLast_ = false;
  bool isReading_ = false;  // an answer of the server is being applied
  std::string inAreaId_;    // the section that was opened last
  std::shared_ptr<void> cast_, drawing_;
};

}  // namespace field
