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

// One layer of the map from afar: every region in the colour of its painted share, with its name and its
// percentage on it. There is one on the scene for each kind.
class RegionBlockManager : public engine::Component, public engine::ClickHandler {
 public:
  using Ids = std::vector<std::string>;

  RegionBlockManager(const Map& map, const RegionKind& kind, const state::Game& game);

  void Create(const std::shared_ptr<const tiles::TileData>& response, const glm::ivec3& tileCoord);
  void Destroy(const glm::ivec3& tileCoord);

  // A tap on a region; the position is that of its name.
  engine::Event<const std::string&, const glm::vec3&> onPointerClick;

  // The server has counted these anew.
  void BatchFinish(const Ids& ids);

  // Asks for the share of one, wherever it is, unless that is known.
  void Read(const std::string& id);

  // How much of it is seen over the finer layers, 0 to 1.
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
    // By region. A tile brings each once.
    std::vector<std::pair<std::string, std::unique_ptr<RegionPiece>>> pieces;
  };
  struct Region {
    std::string name;
    engine::GeoPoint location;
    std::vector<RegionPiece*> pieces;  // one for each loaded tile that it touches
    int batchLimit = 0;                // most ids in a request that asks for it; 0: no limit
    bool open = false;                 // its label tells the percentage
    bool isBegun = false;
    bool visible = false;           // has a label
    std::optional<glm::vec2> seat;  // of the label in the picture, where its own place is out of sight
    std::uint64_t nextSearch = 0;   // for a seat: the frame
  };

  Tile MakeTile(const std::shared_ptr<const tiles::TileData>& response, const glm::ivec3& tileCoord);
  int LimitOf(std::size_t blocks) const;
  bool isShown() const;                              // its level is that of the map
  bool isNext() const;                               // that is a little finer
  RegionBlockManager* Neighbour(int coarser) const;  // by so many layers
  void Register(const tiles::TileBlock& block, int limit);
  void UpdateFade();
  bool hasPlayer() const;
  void UpdateBlockPercents();
  void UpdatePlaces();
  float night() const;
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
  std::string RegionAt(const glm::vec3& world) const;  // empty for none

  const Map& map_;
  const RegionKind& kind_;
  const state::Game& game_;
  RegionMaterials materials_;
  RegionParts parts_;
  std::unordered_map<std::string, Region> regions_;
  std::vector<Tile> tiles_;
  // Given up lately, with all that was built: the map often comes back to them.
  std::deque<Tile> parkedTiles_;
  ListLimitWork<std::string, BlockPercent> unread_;
  std::set<std::string> outdated_;  // regions of which shares have to be asked for again
  bool isVisible_ = false, isDrawn_ = false;
  bool batchFinish_ = false, batchFinishLast_ = false;
  bool isReading_ = false;  // an answer of the server
  std::string inAreaId_;    // the section that was opened last
  std::shared_ptr<void> cast_, drawing_;
};

}  // namespace field
