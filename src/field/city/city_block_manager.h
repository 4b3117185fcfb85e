#pragma once

#include <functional>
#include <glm/vec3.hpp>
#include <glm/vec4.hpp>
#include <memory>
#include <string>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "engine/scene/event.h"
#include "engine/scene/object.h"
#include "tiles/tile_map.h"

namespace state {
class Game;
}
namespace tiles {
struct TileBlock;
struct TileData;
}  // namespace tiles

namespace field {

class CityBlock;
class CityBlockBuilder;
class CityBlockBuilders;
class CityBlockReplies;
class CityBlockSelection;
class CityBlockStates;
class CityBlockTaps;
class CityBlockVisits;
struct Map;
class TileLattice;

// Owns the loaded city blocks, the smallest areas of the map, and decides how much of them is visible.
// Everything else is done by separate classes:
//   selection  which blocks can be acted on          states   what a state of the server means
//   visits     the player's circle, range paints     replies  what an action has changed
//   taps       taps, and painting from afar
class CityBlockManager : public engine::Component {
 public:
  using Ids = std::vector<std::string>;

  CityBlockManager(const Map& map, state::Game& game);
  ~CityBlockManager() override;

  // Whether there is a session with the server. Without one, nothing on the map visits, taps or sends.
  static bool isGameOn();

  const Map& map() const { return map_; }
  CityBlockSelection& selection() const { return *selection_; }
  CityBlockStates& states() const { return *states_; }
  CityBlockReplies& replies() const { return *replies_; }
  CityBlockVisits& visits() const { return *visits_; }
  CityBlockTaps& taps() const { return *taps_; }

  // -- Tiles. Other managers own their places, spots and notes, and listen to these events. A tile stays
  // until DestroyGeoTile has been called as often as ApplyGeoTile.
  void ApplyGeoTile(const std::shared_ptr<const tiles::TileData>& response, const glm::ivec3& tileCoord);
  void DestroyGeoTile(const glm::ivec3& tileCoord);
  engine::Event<const tiles::TileData&, const glm::ivec3&> onTileApplied;
  engine::Event<const glm::ivec3&> onTileDestroyed;
  void DestroyUnused();  // destroys the builders that are kept for tiles that may come back

  // -- Blocks
  CityBlock* GetBlock(const std::string& uniqId) const;  // null while the block isn't loaded
  std::size_t loadedCount() const { return blocks_.size(); }
  template <class F>
  void ForEachBlock(F&& visit) const {
    for (const auto& [id, loaded] : blocks_) visit(*loaded.block);
  }
  // Returns how many ids a request for the block's state may contain, or 0 for no limit.
  int GetBatchLimit(const std::string& uniqId) const;
  // Returns the blocks in all cells that the square around a point overlaps. The result is valid until the
  // next call.
  const std::vector<CityBlock*>& BlocksNear(const glm::vec3& position, float radius);
  bool IsComplete(const glm::vec3& position, float radius) const;  // whether all blocks in reach are built
  engine::Event<const std::string&, const glm::vec3&> onPointerClick, onPointerLongClick;

  // -- Look
  struct Environment {
    glm::vec4 ground{1}, edge{1}, paintedEdge{1}, harvestedEdge{1};
    glm::vec4 kerb{1};       // the light on the kerbs of unpainted blocks
    glm::vec4 selection{1};  // the light on blocks that wait for a tap, such as ripe fields
  };
  void SetEnvironmentColor(const Environment& environment);
  const Environment& environment() const { return environment_; }
  // Shows or hides the blocks, and the props on them, depending on the zoom. Hidden blocks are still visited.
  void SetVisible(bool blocks, bool prop);
  bool isVisible() const { return blocksVisible_; }
  // Hides the props and things around a point, for screens that show something close up. `spared` is the id
  // of a thing that stays visible.
  void StoreInvisible(const glm::vec3& circlePosition, float circleRadius, const std::string& spared = {});
  void RestoreVisible();
  bool IsInvisible(const std::string& uniqId) const { return invisible_.contains(uniqId); }
  // Raised with the circle in which things are hidden, and the id of the one that stays. A radius of 0 shows
  // all again.
  engine::Event<const glm::vec3&, float, const std::string&> onCloseUp;

  void OnCreate() override;
  void OnDestroy() override;
  void OnStart() override;
  void OnUpdate() override;
  void OnLateUpdate() override;

 private:
  struct Loaded {
    std::unique_ptr<CityBlock> block;
    int tileCount = 0;  // loaded tiles that contain a part of the block
    int batchLimit = 0;
  };
  struct Tile {
    int holders = 1;
    Ids ids;
    std::size_t builtCount = 0;  // blocks whose part in this tile is built
    std::unique_ptr<TileLattice> lattice;
    std::shared_ptr<const std::vector<glm::vec3>> things;  // positions relative to the tile's centre
  };

  std::unique_ptr<CityBlock> MakeBlock(const tiles::TileBlock& tileBlock);
  void AddBuilder(CityBlock& block, std::shared_ptr<const tiles::TileBlock> tileBlock,
                  const glm::ivec3& tileCoord, Tile& tile);
  void OnBuilded(CityBlock& block, CityBlockBuilder& builder);
  void ReleaseBuilder(CityBlock& block, const glm::ivec3& tileCoord);
  void UpdateRenderer(float deltaTime);
  void SetVisibleInCloseUp(const Ids& uniqIds, bool visible);
  void OnResetPosition();

  const Map& map_;
  state::Game& game_;
  engine::Ref<CityBlockBuilders> builders_;
  std::unordered_map<std::string, Loaded> blocks_;
  tiles::TileMap<Tile> tiles_;
  std::vector<CityBlock*> near_;  // kept to avoid allocations
  std::unordered_set<std::string> invisible_;

  // The parts of this manager, in the order of their creation. Each may use the ones before it.
  std::unique_ptr<CityBlockSelection> selection_;
  std::unique_ptr<CityBlockStates> states_;
  std::unique_ptr<CityBlockReplies> replies_;
  std::unique_ptr<CityBlockVisits> visits_;
  std::unique_ptr<CityBlockTaps> taps_;

  Environment environment_;
  float blinkAngle_ = 0, pulseAngle_ = 0;
  bool blocksVisible_ = true, propVisible_ = false;
};

}  // namespace field
